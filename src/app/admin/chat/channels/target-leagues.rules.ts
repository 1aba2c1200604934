import type { ChatChannel, ChatChannelAccessMode } from '../../../core/data/chat/chat-channel.record';
import type { League } from '../../../core/data/leagues/league.record';
import { naturalOrder } from '../../../core/language/text-order';
import { cleanedTexts } from '../../../domain/chat/channels/channel.rules';

export interface Audience {
  /** Whether all leagues of the club have access, also those that are added later. */
  readonly clubWideAccess: boolean;
  readonly leagueIds: readonly string[];
}

type NamedLeague = Pick<League, 'id' | 'name'>;

/** The leagues of a new channel. The default is the selected league. */
export function getAdminChatCreateTargetLeagueIds(
  { clubWideAccess, leagueIds }: Audience,
  leagues: readonly NamedLeague[],
  selectedLeagueId: string,
): string[] {
  const known = leagues.map(({ id }) => id);
  if (clubWideAccess) return known;
  const chosen = leagueIds.filter((id) => known.includes(id));
  return chosen.length > 0 ? chosen : [selectedLeagueId];
}

/** The leagues of an edited channel. They always include the league in which the channel is stored. */
export function getAdminChatEditTargetLeagueIds(
  { clubWideAccess, leagueIds }: Audience,
  leagues: readonly NamedLeague[],
  ownLeagueId: string,
): string[] {
  const known = leagues.map(({ id }) => id);
  return cleanedTexts([...(clubWideAccess ? known : leagueIds.filter((id) => known.includes(id))), ownLeagueId]);
}

/** Adds or removes a league. The last league can't be removed. */
export function toggledLeagues(targetIds: readonly string[], leagueId: string): readonly string[] {
  if (!targetIds.includes(leagueId)) return [...targetIds, leagueId];
  return targetIds.length > 1 ? targetIds.filter((id) => id !== leagueId) : targetIds;
}

/** False for channels of certain divisions or players, because these belong to a single league. */
export const canAdminChatChannelBeShared = (accessMode: ChatChannelAccessMode): boolean =>
  accessMode === 'league' || accessMode === 'admins';

const longestPart = 48;

/**
 * Builds the id that links the copies of a shared channel. The time makes it unique, and the title makes it readable.
 */
export function buildAdminChatSharedGroupId(title: string, madeAt: number): string {
  const words = title
    .trim()
    .toLowerCase()
    .normalize('NFD')
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
  return `shared-${madeAt}-${words.slice(0, longestPart) || 'canal'}`;
}

function getAdminChatChannelLeagueIds(
  { type, leagueId, sharedLeagueIds = [] }: ChatChannel,
  leagues: readonly NamedLeague[],
): string[] {
  if (type !== 'global') return cleanedTexts([...sharedLeagueIds, leagueId]);
  return sharedLeagueIds.length > 0 ? [...sharedLeagueIds] : leagues.map(({ id }) => id);
}

export const getAdminChatLeagueNameById = (leagueId: string, leagues: readonly NamedLeague[]): string =>
  leagues.find(({ id }) => id === leagueId)?.name ?? leagueId;

export const getAdminChatChannelLeagueNames = (channel: ChatChannel, leagues: readonly NamedLeague[]): string[] =>
  cleanedTexts(
    getAdminChatChannelLeagueIds(channel, leagues).map((id) => getAdminChatLeagueNameById(id, leagues)),
  ).sort(naturalOrder);
