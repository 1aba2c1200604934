import { effect, inject, signal, untracked } from '@angular/core';

import { ClubMediaService } from '../../domain/media/club-media.service';
import type { ClubLibraryTopic } from './club-library.topic';

export type VideoChannelFormTopic = ReturnType<typeof videoChannelFormTopic>;

const typed = ({ target }: Event): HTMLInputElement => target as HTMLInputElement;

/** Links the club's channel, switches it on and off, and brings its videos in. */
export function videoChannelFormTopic(library: ClubLibraryTopic) {
  const media = inject(ClubMediaService);
  const channelSource = signal('');
  const channelEnabled = signal(true);
  const autoPublishLive = signal(false);
  const savingChannel = signal(false);
  const syncing = signal(false);

  /** The form follows what is stored, and is left alone as long as that stays the same. */
  let hydratedChannelKey = '';
  effect(() => {
    const [clubId, channel] = [library.clubId(), library.channel()];
    const key = `${clubId}:${channel ? channel.updatedAt : 'not-configured'}`;
    if (!clubId || key === hydratedChannelKey) return;
    hydratedChannelKey = key;
    untracked(() => {
      channelSource.set(channel?.sourceUrl ?? '');
      channelEnabled.set(channel?.enabled ?? true);
      autoPublishLive.set(channel?.autoPublishLive ?? false);
    });
  });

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

  /** Turns the stored switch, whatever the form shows. */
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
