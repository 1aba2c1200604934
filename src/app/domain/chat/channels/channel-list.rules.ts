import type { ChatChannel, ChatChannelType } from '../../../core/data/chat/chat-channel.record';
import { naturalOrder, timeOf } from '../../../core/language/text-order';
import { getClubChatContextKey, isChannelAvailableForLeague, isSharedChannel, leagueIdsOf } from './channel.rules';

const rankOfType: Record<ChatChannelType, number> = { global: 0, division: 1, match: 2, custom: 3 };

/** Latest activity first. `lastMessageTime` adds loaded messages that the channel's summary doesn't include yet. */
export function sortChannels(
  channels: readonly ChatChannel[],
  lastMessageTime: (channelId: string) => number,
): ChatChannel[] {
  const activity = new Map(
    channels.map((channel) => {
      const lastMessageAt = Math.max(lastMessageTime(channel.id), timeOf(channel.lastMessageAt));
      return [channel, lastMessageAt || Math.max(timeOf(channel.updatedAt), timeOf(channel.createdAt))];
    }),
  );
  const activityOf = (channel: ChatChannel) => activity.get(channel) ?? 0;
  return [...channels].sort(
    (a, b) =>
      activityOf(b) - activityOf(a) || rankOfType[a.type] - rankOfType[b.type] || naturalOrder(a.title, b.title),
  );
}

const isGlobal = (channel: ChatChannel): boolean => channel.type === 'global';

/** The channels of a league, with only one general channel, even if there are several. */
export function channelsOfLeague(channels: readonly ChatChannel[], leagueId: string): ChatChannel[] {
  const available = channels.filter((channel) => isChannelAvailableForLeague(channel, leagueId));
  const preferred = preferredGlobalChannel(available.filter(isGlobal), leagueId);
  return available.filter((channel) => !isGlobal(channel) || channel === preferred);
}

function preferredGlobalChannel(globals: readonly ChatChannel[], leagueId: string): ChatChannel | undefined {
  const shared = globals.filter(isSharedChannel);
  const own = globals.filter((channel) => channel.leagueId === leagueId);
  return firstActive(shared) ?? firstActive(own) ?? globals[0];
}

const firstActive = (channels: readonly ChatChannel[]): ChatChannel | undefined =>
  channels.find((channel) => channel.status !== 'archived') ?? channels[0];

/** The club-wide channels of a club: those with its id or group, and those shared with one of its leagues. */
export function clubWideChannelsOf(channels: readonly ChatChannel[], club: string): ChatChannel[] {
  const clubId = club.trim();
  if (!clubId) return [];
  const group = getClubChatContextKey(clubId);
  const clubLeagues = new Set(channels.filter((channel) => channel.sharedGroupId === group).flatMap(leagueIdsOf));
  const found = channels.filter((channel) => {
    const owner = channel.clubAccountId?.trim();
    const isOfClub =
      owner === clubId ||
      channel.sharedGroupId === group ||
      (!owner && leagueIdsOf(channel).some((id) => clubLeagues.has(id)));
    return channel.clubWideAccess === true && isOfClub;
  });
  const [preferred] = found
    .filter(isGlobal)
    .sort(
      (a, b) =>
        firstIf((channel) => channel.id === `${clubId}__global`, a, b) ||
        firstIf((channel) => channel.status !== 'archived', a, b) ||
        firstIf((channel) => channel.clubAccountId?.trim() === clubId, a, b) ||
        firstIf((channel) => channel.sharedGroupId === group, a, b) ||
        byAge(a, b),
    );
  return found.filter((channel) => !isGlobal(channel) || channel === preferred);
}

const firstIf = (test: (channel: ChatChannel) => boolean, a: ChatChannel, b: ChatChannel): number =>
  Number(test(b)) - Number(test(a));

const compareTexts = (a: string, b: string): number => (a < b ? -1 : Number(a > b));

const byAge = (a: ChatChannel, b: ChatChannel): number =>
  compareTexts(a.createdAt, b.createdAt) || compareTexts(a.id, b.id);

export interface GlobalChannelRequest {
  readonly id?: string;
  readonly sharedGroupId?: string;
  readonly sharedLeagueIds?: readonly string[];
}

/** Finds a general channel to reuse: of the same group, or of some of the leagues. */
export function globalChannelFor(
  channels: readonly ChatChannel[],
  leagueIds: readonly string[],
  groupId?: string,
): ChatChannel | undefined {
  const isInGroup = (channel: ChatChannel) => !!groupId && channel.sharedGroupId === groupId;
  const reaches = (channel: ChatChannel) => (leagueId: string) => isChannelAvailableForLeague(channel, leagueId);
  return channels
    .filter((channel) => isGlobal(channel) && channel.status !== 'archived')
    .filter((channel) => isInGroup(channel) || leagueIds.some(reaches(channel)))
    .sort(
      (a, b) =>
        firstIf(isInGroup, a, b) || firstIf((channel) => leagueIds.every(reaches(channel)), a, b) || byAge(a, b),
    )[0];
}
