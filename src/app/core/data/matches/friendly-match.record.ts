/*
 * Reads the stored documents of friendly matches and of their notifications into typed records.
 * Both exported mappers work in the same way: they first read the fields that a record can't do
 * without and return undefined if one is missing or invalid, then fill the rest with defaults or
 * leave it undefined. The lists inside a match go through mappers of their own, which drop an
 * incomplete entry but keep the match. Callers must therefore expect fewer records and entries
 * than are stored.
 */
import type { StoredFields } from '../document';
import { longAgo, mapped, oneOf, optionalInstant, trimmed, trimmedText, trimmedTexts } from '../stored-values';

/**
 * The array is needed at run time, where `oneOf` checks the stored value against it, and the type
 * is derived from it. A size added here is thus accepted by both. A stored 6 isn't in the list, so
 * such a match isn't read at all.
 */
export const friendlyMatchCapacities = [4, 8, 12] as const;
export type FriendlyMatchCapacity = (typeof friendlyMatchCapacities)[number];

/** The levels of players, from the strongest to beginners. */
export const friendlyMatchLevels = ['m1', 'm2', 'm3', 'm4', 'm5', 'm6'] as const;
export type FriendlyMatchLevel = (typeof friendlyMatchLevels)[number];

export type FriendlyMatchType = 'friendly' | 'event';

const friendlyMatchStatuses = ['open', 'closed', 'cancelled'] as const;
type FriendlyMatchStatus = (typeof friendlyMatchStatuses)[number];

interface FriendlyMatchParticipant {
  readonly userId: string;
  readonly displayName: string;
  readonly avatarUrl?: string;
  readonly joinedAt: string;
}

/** The chat message that announces the match in one channel. */
interface FriendlyMatchPublication {
  readonly channelId: string;
  readonly channelTitle: string;
  readonly messageId: string;
}

/** A match that others join until it is full, or an event of the club. Written by the server. */
export interface FriendlyMatch {
  readonly id: string;
  readonly leagueId: string;
  readonly creatorUserId: string;
  readonly creatorName: string;
  readonly startsAt: string;
  /** The local time at the club, such as "2030-05-04T19:00". */
  readonly localStart?: string;
  readonly capacity: FriendlyMatchCapacity;
  readonly level: FriendlyMatchLevel;
  readonly type: FriendlyMatchType;
  readonly description?: string;
  readonly imageUrl?: string;
  readonly imageStoragePath?: string;
  readonly status: FriendlyMatchStatus;
  readonly participants: readonly FriendlyMatchParticipant[];
  /**
   * Read from a stored list of its own, not derived from `participants`. An entry dropped there as
   * incomplete doesn't shorten this list, so the two can differ in length.
   */
  readonly participantUserIds: readonly string[];
  readonly publications: readonly FriendlyMatchPublication[];
  readonly createdAt: string;
  /**
   * Equals `startsAt` if no valid time is stored, as does `createdAt`. It is then not the time of
   * a real change.
   */
  readonly updatedAt: string;
  readonly closedAt?: string;
  readonly cancelledAt?: string;
}

const friendlyMatchNotificationKinds = [
  'open_match_created',
  'open_match_joined',
  'open_match_left',
  'open_match_cancelled',
] as const;
export type FriendlyMatchNotificationKind = (typeof friendlyMatchNotificationKinds)[number];

export interface FriendlyMatchNotification {
  readonly id: string;
  readonly kind: FriendlyMatchNotificationKind;
  readonly userId: string;
  readonly leagueId: string;
  readonly channelId: string;
  readonly channelTitle: string;
  readonly messageId: string;
  readonly matchId: string;
  readonly matchType: FriendlyMatchType;
  readonly senderUserId: string;
  readonly senderName: string;
  readonly preview: string;
  readonly createdAt: string;
  /** When the match starts. The server then deletes the notification, but not at once. */
  readonly forgetAt?: string;
}

/**
 * Rejects only what the app can't do without. A missing creator name becomes `unnamed`, an unknown
 * type becomes "friendly", and missing times of creation and update become the start, while the
 * optional texts stay undefined.
 */
export function mapFriendlyMatch(id: string, stored: StoredFields): FriendlyMatch | undefined {
  const leagueId = trimmedText(stored['leagueId']);
  const creatorUserId = trimmedText(stored['creatorUserId']);
  const startsAt = optionalInstant(stored['startsAt']);
  const capacity = oneOf(friendlyMatchCapacities, stored['capacity']);
  const level = mapFriendlyMatchLevel(stored['level']);
  const status = oneOf(friendlyMatchStatuses, trimmed(stored['status']));
  // Testing for falsy values is enough: no allowed capacity is 0, and a league id of blanks only
  // is already undefined here. Beyond this line the compiler knows that all six values are
  // present.
  if (!leagueId || !creatorUserId || !startsAt || !capacity || !level || !status) return undefined;
  return {
    id,
    leagueId,
    creatorUserId,
    creatorName: trimmedText(stored['creatorName']) ?? unnamed,
    startsAt,
    localStart: trimmedText(stored['localStart']),
    capacity,
    level,
    type: mapFriendlyMatchType(stored['type']),
    description: trimmedText(stored['description']),
    imageUrl: trimmedText(stored['imageUrl']),
    imageStoragePath: trimmedText(stored['imageStoragePath']),
    status,
    participants: mapped(stored['participants'], mapParticipant),
    participantUserIds: trimmedTexts(stored['participantUserIds']),
    publications: mapped(stored['publications'], mapPublication),
    createdAt: optionalInstant(stored['createdAt']) ?? startsAt,
    updatedAt: optionalInstant(stored['updatedAt']) ?? startsAt,
    closedAt: optionalInstant(stored['closedAt']),
    cancelledAt: optionalInstant(stored['cancelledAt']),
  };
}

/** The start in the local time of the club, independent of the device's time zone. */
export const writtenStartOf = ({ localStart, startsAt }: Pick<FriendlyMatch, 'localStart' | 'startsAt'>): string =>
  localStart ?? startsAt;

/**
 * Shown for a creator, participant or sender without a name. The mappers above can use it because
 * they read it when called, after the module has loaded. A call during loading would throw.
 */
const unnamed = 'Jogador';

/**
 * The comparison is exact, so "Event" with a capital letter is read as "friendly". Unlike an
 * unknown level, an unknown type doesn't reject the match.
 */
const mapFriendlyMatchType = (value: unknown): FriendlyMatchType => (value === 'event' ? 'event' : 'friendly');

/** Older friendly matches have the levels of training classes. */
const levelOfClass = new Map<unknown, FriendlyMatchLevel>([
  ['advanced', 'm1'],
  ['intermediate', 'm3'],
  ['all', 'm3'],
  ['beginner', 'm5'],
]);

/**
 * Current levels take precedence, then the old names are translated: "m6" stays "m6", and
 * "intermediate" isn't in the list but becomes "m3". A value in neither, such as "m7", gives
 * undefined, and `mapFriendlyMatch` then rejects the match.
 */
const mapFriendlyMatchLevel = (value: unknown): FriendlyMatchLevel | undefined =>
  oneOf(friendlyMatchLevels, trimmed(value)) ?? levelOfClass.get(trimmed(value));

/**
 * Only the user id is required. Without a valid time of joining, the participant gets `longAgo`,
 * the start of 1970, instead of being dropped.
 */
function mapParticipant(stored: StoredFields): FriendlyMatchParticipant | undefined {
  const userId = trimmedText(stored['userId']);
  return userId === undefined
    ? undefined
    : {
        userId,
        displayName: trimmedText(stored['displayName']) ?? unnamed,
        avatarUrl: trimmedText(stored['avatarUrl']),
        joinedAt: optionalInstant(stored['joinedAt']) ?? longAgo,
      };
}

function mapPublication(stored: StoredFields): FriendlyMatchPublication | undefined {
  const channelId = trimmedText(stored['channelId']);
  const messageId = trimmedText(stored['messageId']);
  // Both ids must be there. A missing title does no harm and becomes an empty text.
  return channelId && messageId ? { channelId, channelTitle: trimmed(stored['channelTitle']), messageId } : undefined;
}

/**
 * Stricter about time than `mapFriendlyMatch`: there is no start to fall back on, so a
 * notification without a valid `createdAt` is rejected. It is more lenient about the league, whose
 * id may be empty here.
 */
export function mapFriendlyMatchNotification(id: string, stored: StoredFields): FriendlyMatchNotification | undefined {
  // The kind is passed on untrimmed, unlike the status of a match.
  const kind = oneOf(friendlyMatchNotificationKinds, stored['kind']);
  const userId = trimmedText(stored['userId']);
  const channelId = trimmedText(stored['channelId']);
  const messageId = trimmedText(stored['messageId']);
  const matchId = trimmedText(stored['matchId']);
  const createdAt = optionalInstant(stored['createdAt']);
  if (!kind || !userId || !channelId || !messageId || !matchId || !createdAt) return undefined;
  return {
    id,
    kind,
    userId,
    leagueId: trimmed(stored['leagueId']),
    channelId,
    channelTitle: trimmed(stored['channelTitle']),
    messageId,
    matchId,
    matchType: mapFriendlyMatchType(stored['matchType']),
    senderUserId: trimmed(stored['senderUserId']),
    senderName: trimmedText(stored['senderName']) ?? unnamed,
    preview: trimmed(stored['preview']),
    createdAt,
    forgetAt: optionalInstant(stored['forgetAt']),
  };
}
