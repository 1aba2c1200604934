import type { ChatChannelMembership } from '../../../core/data/chat/chat-channel-membership.record';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { cleanedTexts } from './channel.rules';

/** Who looks at the channels. Without a backend, these facts alone decide what they may read and write. */
export interface ChatAccessContext {
  readonly currentUserId?: string;
  readonly currentDivisionId?: string;
  readonly isAdmin?: boolean;
  readonly includeArchived?: boolean;
}

const byCode = (ids: readonly string[]): string[] => cleanedTexts(ids).sort();

/** A user may reach one channel through several leagues: every right of any of them counts. */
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

/** Whoever runs the league may do everything in its channels, as the server's rows would say. */
export const buildAdminMemberships = (
  ...of: Parameters<typeof buildPlatformSupportMemberships>
): ChatChannelMembership[] =>
  buildPlatformSupportMemberships(...of).map((row) => ({ ...row, canWrite: true, canManage: true }));

/** A support session reads every channel of the league and writes in none. */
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

/** Who may read a channel where no server says it. */
export function canUserAccessLocalChannel(channel: ChatChannel, context: ChatAccessContext): boolean {
  if (context.isAdmin) return true;
  switch (channel.type) {
    case 'global':
      return true;
    case 'division':
      return !!context.currentDivisionId && context.currentDivisionId === channel.divisionId;
    case 'match':
      return isListed(context, channel.participantUserIds) || isAllowed(channel, context);
    case 'custom':
      return canUserAccessCustomChannel(channel, context);
  }
}

export function canUserSendToLocalChannel(channel: ChatChannel, context: ChatAccessContext): boolean {
  return context.isAdmin || (channel.writeMode !== 'admins' && canUserAccessLocalChannel(channel, context));
}

function canUserAccessCustomChannel(channel: ChatChannel, context: ChatAccessContext): boolean {
  const isInDivision = !!context.currentDivisionId && !!channel.allowedDivisionIds?.includes(context.currentDivisionId);
  switch (channel.accessMode ?? 'custom') {
    case 'league':
      return true;
    case 'admins':
      return !!context.isAdmin;
    case 'divisions':
      return isInDivision;
    case 'players':
      return isAllowed(channel, context);
    case 'custom':
      return isInDivision || isAllowed(channel, context);
  }
}

const isAllowed = (channel: ChatChannel, context: ChatAccessContext): boolean =>
  isListed(context, channel.allowedUserIds);

const isListed = ({ currentUserId }: ChatAccessContext, userIds?: readonly string[]): boolean =>
  !!currentUserId && !!userIds?.includes(currentUserId);
