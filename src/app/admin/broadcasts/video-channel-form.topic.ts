import { computed, inject } from '@angular/core';

import { oneAtATime } from '../../core/connection/one-at-a-time';
import { ClubMediaService } from '../../domain/media/club-media.service';
import { keptForm } from '../../shared/kept-form';
import type { ClubLibraryTopic } from './club-library.topic';

export type VideoChannelFormTopic = ReturnType<typeof videoChannelFormTopic>;

const typed = ({ target }: Event): HTMLInputElement => target as HTMLInputElement;

/** Links the club's YouTube channel, enables or disables it, and imports its videos. */
export function videoChannelFormTopic(library: ClubLibraryTopic) {
  const media = inject(ClubMediaService);

  const form = keptForm(
    () => {
      const { sourceUrl = '', enabled = true, autoPublishLive = false } = library.channel() ?? {};
      return { sourceUrl, enabled, autoPublishLive };
    },
    () => `video-channel ${library.clubId()}`,
    () => library.channel() !== null,
  );
  const saving = oneAtATime(library.showError);
  const syncing = oneAtATime(library.showError);

  async function saveChannel(): Promise<void> {
    const clubId = library.clubId();
    const channel = { ...form.value(), sourceUrl: form.value().sourceUrl.trim() };
    if (!clubId || !channel.sourceUrl) return;
    await saving.run(async () => {
      await form.save((edits) => media.saveChannel({ clubId, ...channel, edited: Object.keys(edits) }));
      library.showResult({ message: library.texts().channelSaved });
    }, library.texts().failed);
  }

  async function syncNow(): Promise<void> {
    const clubId = library.clubId();
    if (!clubId) return;
    await syncing.run(async () => {
      const { importedCount, updatedCount } = await media.syncChannel(clubId);
      library.showResult({ message: library.texts().synced(importedCount, updatedCount) });
    }, library.texts().failed);
  }

  /** Enables or disables the channel. Inverts the stored value, not the one in the form. */
  async function toggleConfiguredChannel(): Promise<void> {
    const [clubId, channel] = [library.clubId(), library.channel()];
    if (!clubId || !channel) return;
    await saving.run(async () => {
      await media.setChannelEnabled(clubId, !channel.enabled);
      library.showResult({ message: channel.enabled ? library.texts().switchedOff : library.texts().switchedOn });
    }, library.texts().failed);
  }

  return {
    channelSource: computed(() => form.value().sourceUrl),
    channelEnabled: computed(() => form.value().enabled),
    autoPublishLive: computed(() => form.value().autoPublishLive),
    hasChanges: form.hasEdits,
    discard: form.discard,
    savingChannel: saving.busy,
    syncing: syncing.busy,
    updateChannelSource: (event: Event): void => form.edit({ sourceUrl: typed(event).value }),
    updateChannelEnabled: (enabled: boolean): void => form.edit({ enabled }),
    updateAutoPublishLive: (autoPublishLive: boolean): void => form.edit({ autoPublishLive }),
    saveChannel,
    syncNow,
    toggleConfiguredChannel,
  };
}
