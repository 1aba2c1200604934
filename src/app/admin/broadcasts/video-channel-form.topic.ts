import { computed, inject, linkedSignal, signal } from '@angular/core';

import type { ClubYouTubeChannel } from '../../core/data/media/club-youtube-channel.record';
import { ClubMediaService } from '../../domain/media/club-media.service';
import type { ClubLibraryTopic } from './club-library.topic';

export type VideoChannelFormTopic = ReturnType<typeof videoChannelFormTopic>;

const typed = ({ target }: Event): HTMLInputElement => target as HTMLInputElement;

/** Links the club's YouTube channel, enables or disables it, and imports its videos. */
export function videoChannelFormTopic(library: ClubLibraryTopic) {
  const media = inject(ClubMediaService);

  const fields: { readonly hasChanged: () => boolean; readonly reset: () => void }[] = [];
  /** Creates the signal of a form field. It keeps an edit when only other fields of the channel change. */
  const field = <T>(read: (channel: ClubYouTubeChannel | null) => T) => {
    const stored = computed(() => ({ clubId: library.clubId(), value: read(library.channel()) }), {
      equal: (a, b) => a.clubId === b.clubId && a.value === b.value,
    });
    const edited = linkedSignal(() => stored().value);
    fields.push({ hasChanged: () => edited() !== stored().value, reset: () => edited.set(stored().value) });
    return edited;
  };
  const channelSource = field((channel) => channel?.sourceUrl ?? '');
  const channelEnabled = field((channel) => channel?.enabled ?? true);
  const autoPublishLive = field((channel) => channel?.autoPublishLive ?? false);
  const savingChannel = signal(false);
  const syncing = signal(false);

  async function saveChannel(): Promise<void> {
    const [clubId, sourceUrl] = [library.clubId(), channelSource().trim()];
    if (!clubId || !sourceUrl || savingChannel()) return;
    savingChannel.set(true);
    await library.run(async () => {
      await media.saveChannel({
        clubId,
        sourceUrl,
        enabled: channelEnabled(),
        autoPublishLive: autoPublishLive(),
      });
      return (texts) => texts.channelSaved;
    });
    savingChannel.set(false);
  }

  async function syncNow(): Promise<void> {
    const clubId = library.clubId();
    if (!clubId || syncing()) return;
    syncing.set(true);
    await library.run(async () => {
      const { importedCount, updatedCount } = await media.syncChannel(clubId);
      return (texts) => texts.synced(importedCount, updatedCount);
    });
    syncing.set(false);
  }

  /** Enables or disables the channel. Inverts the stored value, not the one in the form. */
  async function toggleConfiguredChannel(): Promise<void> {
    const [clubId, channel] = [library.clubId(), library.channel()];
    if (!clubId || !channel || savingChannel()) return;
    savingChannel.set(true);
    await library.run(async () => {
      await media.setChannelEnabled(clubId, !channel.enabled);
      return (texts) => (channel.enabled ? texts.switchedOff : texts.switchedOn);
    });
    savingChannel.set(false);
  }

  return {
    channelSource: channelSource.asReadonly(),
    channelEnabled: channelEnabled.asReadonly(),
    autoPublishLive: autoPublishLive.asReadonly(),
    hasChanges: computed(() => fields.some(({ hasChanged }) => hasChanged())),
    discard: (): void => fields.forEach(({ reset }) => reset()),
    savingChannel: savingChannel.asReadonly(),
    syncing: syncing.asReadonly(),
    updateChannelSource: (event: Event): void => channelSource.set(typed(event).value),
    updateChannelEnabled: (enabled: boolean): void => channelEnabled.set(enabled),
    updateAutoPublishLive: (publish: boolean): void => autoPublishLive.set(publish),
    saveChannel,
    syncNow,
    toggleConfiguredChannel,
  };
}
