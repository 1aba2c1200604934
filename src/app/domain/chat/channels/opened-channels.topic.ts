import { inject } from '@angular/core';

import type { ChatChannelMembership } from '../../../core/data/chat/chat-channel-membership.record';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import type { ChatSessionTopic } from '../chat-session.topic';
import { mapCell } from '../../../core/tools/map-cell';
import { buildAdminMemberships, buildPlatformSupportMemberships } from './channel-access.rules';
import type { ChatChannelsTopic } from './chat-channels.topic';
import type { ReadableChannels } from './readable-channels';

const pageSize = 30;

/** Loads archived channels, which have no listeners, when the user opens them. */
export function openedChannelsTopic(session: ChatSessionTopic, channels: ChatChannelsTopic) {
  const reader = inject(FirebaseReadService);
  /** The state of each league's archive: the last channel that was read, and whether there are no more. */
  const archives = mapCell<{ readonly last: string; readonly isWhole: boolean }>();
  const loading = new Map<string, Promise<void>>();

  /** Loads channels that no listener has returned, such as archived ones, if the user may read them. */
  async function ensureChannels(channelIds: readonly string[]): Promise<void> {
    const isUnknown = (id: string) => id && !(channels.getChannelById(id) && channels.getChannelMembership(id));
    const unknown = [...new Set(channelIds)].filter(isUnknown);
    if (!session.userId() || unknown.length === 0) return;
    const { found, rows } = await read(unknown);
    channels.keep(found, rows);
  }

  async function read(channelIds: readonly string[]): Promise<ReadableChannels> {
    const needsRow = (id: string) => !session.isSupport() && !session.runsChannel(id);
    const rows = await reader.getChatChannelMembershipsForChannels(session.userId(), channelIds.filter(needsRow));
    const readable = [...channelIds.filter((id) => !needsRow(id)), ...rows.map((row) => row.channelId)];
    const found = await reader.getChatChannelsByIds(readable);
    return { found, rows: [...rows, ...rowsOfAdmin(found.filter(({ id }) => !needsRow(id)))] };
  }

  /** The server has no rows for support staff, and none for admins in the archived channels of earlier seasons. */
  const rowsOfAdmin = (found: readonly ChatChannel[]): ChatChannelMembership[] => {
    const build = session.isSupport() ? buildPlatformSupportMemberships : buildAdminMemberships;
    return found.flatMap((channel) => build(session.userId(), channel.leagueId, [channel]));
  };

  /** Loads all archived custom channels of a league at once, because they are few compared to match channels. */
  async function loadArchivedCustomChannels(leagueId: string): Promise<void> {
    if (!session.userId()) return;
    const found = await reader.getArchivedCustomChannels(leagueId);
    channels.keep(found, rowsOfAdmin(found));
  }

  /** Loads the next page of a league's archive, latest first. Only for admins of the league. */
  async function loadArchivedChannels(leagueId: string): Promise<void> {
    if (!session.userId() || !hasMoreArchivedChannels(leagueId)) return;
    const page = loading.get(leagueId) ?? readArchivedPage(leagueId).finally(() => loading.delete(leagueId));
    loading.set(leagueId, page);
    await page;
  }

  async function readArchivedPage(leagueId: string): Promise<void> {
    // One more than a page shows whether there are others.
    const next = await reader.getArchivedChatChannels(leagueId, pageSize + 1, archives.get(leagueId)?.last);
    const found = next.slice(0, pageSize);
    channels.keep(found, rowsOfAdmin(found));
    archives.set(leagueId, { last: found.at(-1)?.id ?? '', isWhole: next.length <= pageSize });
  }

  async function loadWholeArchive(leagueId: string): Promise<void> {
    while (session.userId() && hasMoreArchivedChannels(leagueId)) await loadArchivedChannels(leagueId);
  }

  /**
   * Call this with channels that a listener no longer returns: either they were archived or deleted, or the user lost
   * access. Keeps them readable until the server says what has happened. Returns the archived ones.
   */
  async function keepIfArchived({ found, rows }: ReadableChannels): Promise<readonly ChatChannel[]> {
    if (found.length === 0) return [];
    channels.keep(
      found,
      rows.map((row) => ({ ...row, canWrite: false })),
    );
    const ids = found.map(({ id }) => id);
    const now = await read(ids).catch(() => ({ found: [], rows: [] }));
    channels.forget((channelId) => ids.includes(channelId));
    channels.keep(now.found, now.rows);
    return now.found;
  }

  const hasMoreArchivedChannels = (leagueId: string): boolean => !archives.get(leagueId)?.isWhole;

  return {
    ensureChannel: (channelId: string): Promise<void> => ensureChannels([channelId]),
    ensureChannels,
    loadArchivedChannels,
    loadWholeArchive,
    loadArchivedCustomChannels,
    hasMoreArchivedChannels,
    keepIfArchived,
    forget(): void {
      channels.forget(() => true);
      archives.clear();
    },
  };
}
