import type { ChatChannelMembership } from '../../../core/data/chat/chat-channel-membership.record';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { cleanedTexts } from './channel.rules';

export interface ChatAccessContext {
  readonly includeArchived?: boolean;
}

const byCode = (ids: readonly string[]): string[] => cleanedTexts(ids).sort();

/** Merges a user's access rows for one channel. Several leagues can give access to it, and the rights add up. */
export function mergeMemberships(rows: readonly ChatChannelMembership[]): ChatChannelMembership | null {
  const [first, ...others] = rows;
  if (!first || others.length === 0) return first ?? null;
  return {
    ...first,
    leagueIds: byCode(rows.flatMap((row) => row.leagueIds)),
    canRead: rows.some((row) => row.canRead),
    canWrite: rows.some((row) => row.canWrite),
    canManage: rows.some((row) => row.canManage),
    channelStatus: rows.some((row) => row.channelStatus === 'active') ? 'active' : 'archived',
    updatedAt: rows.reduce((latest, row) => (row.updatedAt > latest ? row.updatedAt : latest), first.updatedAt),
  };
}

/** Access rows for an admin with all rights in these channels. The server maintains them only for active channels. */
export const buildAdminMemberships = (
  ...of: Parameters<typeof buildPlatformSupportMemberships>
): ChatChannelMembership[] =>
  buildPlatformSupportMemberships(...of).map((row) => ({
    ...row,
    canWrite: row.channelStatus === 'active',
    canManage: true,
  }));

/** Access rows for a support session, which may only read. */
export const buildPlatformSupportMemberships = (
  userId: string,
  leagueId: string,
  channels: readonly ChatChannel[],
): ChatChannelMembership[] =>
  channels.map((channel) => ({
    version: 1,
    channelId: channel.id,
    userId,
    leagueIds: byCode([leagueId, channel.leagueId, ...(channel.sharedLeagueIds ?? [])]),
    canRead: true,
    canWrite: false,
    canManage: false,
    channelType: channel.type,
    channelStatus: channel.status,
    updatedAt: channel.updatedAt ?? channel.createdAt,
  }));
