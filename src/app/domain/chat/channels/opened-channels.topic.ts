import { inject } from '@angular/core';

import type { ChatChannelMembership } from '../../../core/data/chat/chat-channel-membership.record';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import type { ChatSessionTopic } from '../chat-session.topic';
import { mapCell } from '../map-cell';
import { buildPlatformSupportMemberships } from './channel-access.rules';
import type { ChatChannelsTopic } from './chat-channels.topic';

const pageSize = 30;

/** Loads archived channels, which have no listeners, when the user opens them. */
export function openedChannelsTopic(session: ChatSessionTopic, channels: ChatChannelsTopic, prune: () => void) {
  const reader = inject(FirebaseReadService);
  const rows = new Map<string, ChatChannelMembership>();
  /** The state of each league's archive: the last channel that was read, and whether there are no more. */
  const archives = mapCell<{ readonly last: string; readonly isWhole: boolean }>();
  const loading = new Map<string, Promise<void>>();

  const updateMemberships = (): void => channels.replaceReadMemberships([...rows.values()]);

  /** Loads channels that no listener has returned, such as archived ones, if the user may read them. */
  async function ensureChannels(channelIds: readonly string[]): Promise<void> {
    const isUnknown = (id: string) => id && !(channels.getChannelById(id) && channels.getChannelMembership(id));
    const unknown = [...new Set(channelIds)].filter(isUnknown);
    if (!session.userId() || unknown.length === 0) return;
    const isCurrent = session.watch();
    const [found, mine] = await read(unknown);
    if (isCurrent()) take(found, mine);
  }

  function take(found: readonly ChatChannel[], mine: readonly ChatChannelMembership[]): void {
    for (const row of mine) rows.set(row.channelId, row);
    updateMemberships();
    channels.mergeChannels(found);
    prune();
  }

  async function readForSupport(channelIds: readonly string[]): Promise<[ChatChannel[], ChatChannelMembership[]]> {
    const read = await Promise.all(channelIds.map((channelId) => reader.getChatChannelById(channelId)));
    const found = read.filter((channel) => !!channel);
    const rowsOf = (channel: ChatChannel) =>
      buildPlatformSupportMemberships(session.userId(), channel.leagueId, [channel]);
    return [found, found.flatMap(rowsOf)];
  }

  async function readOwn(channelIds: readonly string[]): Promise<[ChatChannel[], ChatChannelMembership[]]> {
    const mine = await reader.getChatChannelMembershipsForChannels(session.userId(), channelIds);
    return [await reader.getChatChannelsByIds(mine.map((row) => row.channelId)), mine];
  }

  const read = (channelIds: readonly string[]) =>
    session.isSupport() ? readForSupport(channelIds) : readOwn(channelIds);

  const rowsIn = async (leagueId: string, found: readonly ChatChannel[]): Promise<ChatChannelMembership[]> =>
    session.isSupport()
      ? buildPlatformSupportMemberships(session.userId(), leagueId, found)
      : reader.getChatChannelMembershipsForChannels(
          session.userId(),
          found.map(({ id }) => id),
        );

  /** Loads all archived custom channels of a league at once, because they are few compared to match channels. */
  async function loadArchivedCustomChannels(leagueId: string): Promise<void> {
    if (!session.userId()) return;
    const isCurrent = session.watch();
    const found = await reader.getArchivedCustomChannels(leagueId);
    const mine = await rowsIn(leagueId, found);
    if (isCurrent()) take(found, mine);
  }

  /** Loads the next page of a league's archive, latest first. Only for admins of the league. */
  async function loadArchivedChannels(leagueId: string): Promise<void> {
    if (!session.userId() || !hasMoreArchivedChannels(leagueId)) return;
    const page = loading.get(leagueId) ?? readArchivedPage(leagueId).finally(() => loading.delete(leagueId));
    loading.set(leagueId, page);
    await page;
  }

  async function readArchivedPage(leagueId: string): Promise<void> {
    const isCurrent = session.watch();
    const found = await reader.getArchivedChatChannels(leagueId, pageSize, archives.get(leagueId)?.last);
    const mine = await rowsIn(leagueId, found);
    if (!isCurrent()) return;
    archives.set(leagueId, { last: found.at(-1)?.id ?? '', isWhole: found.length < pageSize });
    take(found, mine);
  }

  async function loadWholeArchive(leagueId: string): Promise<void> {
    const isCurrent = session.watch();
    while (session.userId() && isCurrent() && hasMoreArchivedChannels(leagueId)) await loadArchivedChannels(leagueId);
  }

  /**
   * Call this with access rows that a listener no longer returns: either the channel was archived, or the user lost
   * access. Keeps the channels readable until the server says which of the two has happened. Returns the archived ones.
   */
  async function keepIfArchived(removed: readonly ChatChannelMembership[]): Promise<readonly ChatChannel[]> {
    if (removed.length === 0) return [];
    for (const row of removed) rows.set(row.channelId, { ...row, canWrite: false });
    updateMemberships();
    const isCurrent = session.watch();
    const channelIds = removed.map((row) => row.channelId);
    const [found, mine] = await read(channelIds).catch(() => [[], []]);
    if (!isCurrent()) return [];
    for (const channelId of channelIds) rows.delete(channelId);
    take(found, mine);
    return found;
  }

  const hasMoreArchivedChannels = (leagueId: string): boolean => !archives.get(leagueId)?.isWhole;

  function forget(): void {
    rows.clear();
    archives.clear();
    updateMemberships();
  }

  return {
    ensureChannel: (channelId: string): Promise<void> => ensureChannels([channelId]),
    ensureChannels,
    loadArchivedChannels,
    loadWholeArchive,
    loadArchivedCustomChannels,
    hasMoreArchivedChannels,
    keepIfArchived,
    forget,
  };
}
