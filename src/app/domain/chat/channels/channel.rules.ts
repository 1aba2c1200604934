import type {
  ChatChannel,
  ChatChannelAccessMode,
  ChatChannelWriteMode,
} from '../../../core/data/chat/chat-channel.record';
import { slugOf } from '../../../core/names/text-keys';
import { naturalOrder } from '../../../core/language/text-order';
import { translateChannelSubtitle } from './division-subtitle.rules';

/** Trims the texts, and drops empty ones and duplicates. Keeps the order. */
export const cleanedTexts = (texts: readonly (string | undefined)[] = []): string[] => [
  ...new Set(texts.map((text) => text?.trim() ?? '').filter(Boolean)),
];

export const normalizeSharedLeagueIds = (leagueId: string, sharedLeagueIds: readonly string[] = []): string[] =>
  cleanedTexts([leagueId, ...sharedLeagueIds]).sort(naturalOrder);

/**
 * A hash of league ids, for the ids of shared channels. It must not depend on the locale, so the league ids are sorted
 * by character code.
 */
export function hashSharedLeagueIds(leagueIds: readonly string[]): string {
  const text = cleanedTexts(leagueIds).sort().join('|');
  let hash = 5381;
  for (let index = 0; index < text.length; index++) hash = Math.imul(hash, 33) ^ text.charCodeAt(index);
  return (hash >>> 0).toString(36);
}

export const getMatchChannelId = (leagueId: string, matchId: string): string => `${leagueId}__match__${matchId}`;
export const getDivisionChannelId = (leagueId: string, divisionId: string): string =>
  `${leagueId}__division__${divisionId}`;
export const getCustomChannelId = (leagueId: string, title: string, madeAt: number): string =>
  `${leagueId}__custom__${slugOf(title) || 'canal'}-${madeAt}`;

export const getClubChatContextKey = (clubId: string): string => `club:${clubId.trim()}`;

/** The leagues in which the channel appears. */
export const leagueIdsOf = (channel: ChatChannel): string[] =>
  normalizeSharedLeagueIds(channel.leagueId, channel.sharedLeagueIds);

export const isSharedChannel = ({ leagueId, sharedLeagueIds = [] }: ChatChannel): boolean =>
  cleanedTexts([leagueId, ...sharedLeagueIds]).length > 1;

export const isChannelAvailableForLeague = (channel: ChatChannel, leagueId: string): boolean =>
  leagueId !== '' && (channel.leagueId === leagueId || !!channel.sharedLeagueIds?.includes(leagueId));

/** `leagueId` if the channel belongs to that league, otherwise the channel's main league. */
export function getMessageLeagueIdForChannel(channel: ChatChannel, leagueId?: string): string {
  const asked = leagueId?.trim() ?? '';
  return asked && leagueIdsOf(channel).includes(asked) ? asked : channel.leagueId;
}

type ListedPeople = Pick<
  ChatChannel,
  | 'allowedDivisionIds'
  | 'allowedUserIds'
  | 'allowedPlayerIds'
  | 'allowedPlayerNames'
  | 'participantUserIds'
  | 'participantNames'
>;

const listsOfAccess: Record<ChatChannelAccessMode, readonly (keyof ListedPeople)[]> = {
  league: [],
  admins: [],
  divisions: ['allowedDivisionIds'],
  players: ['allowedUserIds', 'allowedPlayerIds', 'allowedPlayerNames'],
  custom: ['allowedDivisionIds', 'allowedUserIds', 'allowedPlayerIds', 'allowedPlayerNames'],
};

/** Returns the form in which channels are compared and stored, without lists that their access mode doesn't use. */
export function normalizeChatChannel(channel: ChatChannel): ChatChannel {
  const accessMode = accessModeOf(channel);
  const lists: (keyof ListedPeople)[] = [...listsOfAccess[accessMode]];
  if (channel.type === 'match') lists.push('participantUserIds', 'participantNames');
  const listed = (list: keyof ListedPeople) => (lists.includes(list) ? cleanedTexts(channel[list]) : []);
  // Keep duplicates: people can have the same name.
  const named = (list: keyof ListedPeople) =>
    lists.includes(list) ? (channel[list] ?? []).map((name) => name.trim()).filter(Boolean) : [];
  return {
    ...channel,
    title: channel.title.trim(),
    subtitle: channel.subtitle?.trim() || undefined,
    accessMode,
    writeMode: writeModeWithin(accessMode, channel.writeMode),
    sharedLeagueIds: leagueIdsOf(channel),
    sharedGroupId: channel.sharedGroupId?.trim() || undefined,
    clubWideAccess: channel.clubWideAccess === true || channel.type === 'global',
    adminVisible: true,
    allowedDivisionIds:
      channel.type === 'division' && channel.divisionId ? [channel.divisionId] : listed('allowedDivisionIds'),
    allowedUserIds: listed('allowedUserIds'),
    allowedPlayerIds: listed('allowedPlayerIds'),
    allowedPlayerNames: named('allowedPlayerNames'),
    participantUserIds: listed('participantUserIds'),
    participantNames: named('participantNames'),
  };
}

function accessModeOf({ type, accessMode }: ChatChannel): ChatChannelAccessMode {
  switch (type) {
    case 'global':
      return 'league';
    case 'division':
      return 'divisions';
    case 'match':
      return 'players';
    case 'custom':
      return accessMode ?? 'custom';
  }
}

export function writeModeWithin(accessMode: ChatChannelAccessMode, asked?: ChatChannelWriteMode): ChatChannelWriteMode {
  if (accessMode === 'admins' || asked === 'admins') return 'admins';
  return accessMode === 'league' ? 'all' : 'members';
}

const metadataFields = [
  'leagueId',
  'type',
  'status',
  'writeMode',
  'accessMode',
  'allowedDivisionIds',
  'allowedUserIds',
  'allowedPlayerIds',
  'allowedPlayerNames',
  'title',
  'subtitle',
  'avatarUrl',
  'avatarStoragePath',
  'avatarTemplateKey',
  'sharedGroupId',
  'sharedLeagueIds',
  'clubWideAccess',
  'divisionId',
  'matchId',
  'participantUserIds',
  'participantNames',
  'archivedAt',
  'archivedByUserId',
  'friendlyMatchesEnabled',
  'matchPublicationsEnabled',
] as const satisfies readonly (keyof ChatChannel)[];

/** Compares the settings of two channels, but not their counters and last messages. */
export const hasSameChannelMetadata = (some: ChatChannel, other: ChatChannel): boolean =>
  metadataFields.every((field) => isSameValue(some[field], other[field]));

/** The settings that differ between the two versions of a channel. Removed ones are undefined. */
export function editedMetadata(stored: ChatChannel, edited: ChatChannel): Partial<ChatChannel> {
  const names = ([...metadataFields, 'clubAccountId'] as const).filter(
    (name) => !isSameValue(stored[name], edited[name]),
  );
  return Object.assign({}, ...names.map((name) => ({ [name]: edited[name] }))) as Partial<ChatChannel>;
}

/** A missing list equals an empty one, and a missing flag equals false. */
function isSameValue(some: unknown, other: unknown): boolean {
  if (Array.isArray(some) || Array.isArray(other)) {
    const [left, right] = [some ?? [], other ?? []] as [unknown[], unknown[]];
    return left.length === right.length && left.every((value, index) => value === right[index]);
  }
  return some === other || ((some ?? false) === false && (other ?? false) === false);
}

const orHeld = (asked: readonly string[] | undefined, held: readonly string[] | undefined) =>
  asked?.length ? asked : held;

/**
 * Keeps a subtitle that differs only in its language. Otherwise each visit of an admin with another language would
 * change the channel, and a changed channel without messages moves to the top of the list.
 */
const mergeSubtitle = (held: string | undefined, asked: string | undefined): string | undefined =>
  translateChannelSubtitle(held ?? '', 'pt-PT') === translateChannelSubtitle(asked ?? '', 'pt-PT') ? held : asked;

/** Takes the title from the request, adds its leagues and players, and keeps the settings that users can change. */
export function mergeChannelRequest(held: ChatChannel, request: ChatChannel): ChatChannel {
  return normalizeChatChannel({
    ...held,
    title: request.title,
    subtitle: mergeSubtitle(held.subtitle, request.subtitle),
    divisionId: request.divisionId ?? held.divisionId,
    matchId: request.matchId ?? held.matchId,
    participantNames: orHeld(request.participantNames, held.participantNames),
    // The request may have only some players of the match.
    participantUserIds: [...(held.participantUserIds ?? []), ...(request.participantUserIds ?? [])],
    allowedDivisionIds: orHeld(request.allowedDivisionIds, held.allowedDivisionIds),
    allowedUserIds: orHeld(request.allowedUserIds, held.allowedUserIds),
    allowedPlayerIds: orHeld(request.allowedPlayerIds, held.allowedPlayerIds),
    allowedPlayerNames: orHeld(request.allowedPlayerNames, held.allowedPlayerNames),
    accessMode: held.accessMode ?? request.accessMode,
    writeMode: held.writeMode ?? request.writeMode,
    avatarUrl: held.avatarUrl ?? request.avatarUrl,
    avatarStoragePath: held.avatarStoragePath ?? request.avatarStoragePath,
    avatarTemplateKey: held.avatarTemplateKey ?? request.avatarTemplateKey,
    sharedGroupId: held.sharedGroupId ?? request.sharedGroupId,
    sharedLeagueIds: [...(held.sharedLeagueIds ?? []), ...(request.sharedLeagueIds ?? [])],
    clubWideAccess: held.clubWideAccess ?? request.clubWideAccess,
    friendlyMatchesEnabled: held.friendlyMatchesEnabled ?? request.friendlyMatchesEnabled,
    matchPublicationsEnabled: held.matchPublicationsEnabled ?? request.matchPublicationsEnabled,
  });
}
