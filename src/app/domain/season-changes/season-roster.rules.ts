import type { DivisionMember, PlacedBy } from '../../core/data/competition/division-member.record';
import type { Division } from '../../core/data/competition/division.record';
import type { Season } from '../../core/data/competition/season.record';
import { isDisabledPlace, takesPlace } from '../../core/data/competition/taken-places.rules';
import type { League } from '../../core/data/leagues/league.record';
import type { Match, MatchSubstitution } from '../../core/data/matches/match.record';
import { Refusal } from '../../core/connection/refusal';
import { naturalOrder } from '../../core/language/text-order';
import { divisionNumberOf } from '../../core/names/competition-id.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import { foldName } from '../../core/names/text-keys';
import { matchHasStarted, withReplacedPlayer, withSubstituteRequest } from '../matches/match-changes.rules';
import { matchStart } from '../matches/match-time.rules';
import { rosterRefusals } from './roster-refusal.texts';
import { partnerOf, playerIdsOf, withNamesOfNow } from '../matches/match-players.rules';

export type RosterLockState =
  | { readonly locked: false; readonly source: 'open'; readonly lockedAt?: undefined }
  | { readonly locked: true; readonly source: 'manual' | 'automatic'; readonly lockedAt: string };

export interface RosterCapacityState {
  readonly divisionCount: number;
  readonly missingSlots: number;
  readonly excessPlayers: number;
  readonly complete: boolean;
}

export interface RosterMemberAnalysis {
  readonly playedMatches: readonly Match[];
  readonly remainingMatches: readonly Match[];
  readonly canDirectReplace: boolean;
  /** Whether another player got the place before the season began: the division has matches, but none of this player. */
  readonly hasLostPlace: boolean;
}

const startOf = (match: Match): string | undefined => matchStart(match)?.toISOString();

/** When a match has locked the rosters of a season: by its result, or else by its start. Undefined if they are open. */
function automaticLockTime(season: Season, matches: readonly Match[], now: string): string | undefined {
  const begun = matches.find(matchHasStarted);
  if (begun) {
    const { submittedAt, confirmedAt, finalizedAt } = begun.workflowMeta ?? {};
    return submittedAt || confirmedAt || finalizedAt || startOf(begun) || season.startDate;
  }
  const [earliest] = matches
    .map(startOf)
    .filter((start) => start !== undefined)
    .sort();
  return earliest !== undefined && earliest <= now ? earliest : undefined;
}

export function getRosterLockState(season: Season, matches: readonly Match[], now: string): RosterLockState {
  if (season.rosterLockedAt) return { locked: true, source: 'manual', lockedAt: season.rosterLockedAt };
  const lockedAt = automaticLockTime(season, matches, now);
  return lockedAt === undefined ? { locked: false, source: 'open' } : { locked: true, source: 'automatic', lockedAt };
}

/** Stored instead of a name if a match has locked the rosters before an admin did. */
export const lockedByPlay = 'Sistema';

/** The fields of a season that say who has locked its rosters. */
export const rosterLockOf = (season: Season, matches: readonly Match[], { userId, name, at }: PlacedBy) => {
  const { locked, lockedAt } = getRosterLockState(season, matches, at);
  return {
    rosterLockedAt: lockedAt ?? at,
    rosterLockedByUserId: userId,
    rosterLockedByName: locked ? lockedByPlay : name,
  };
};

/** Who changes a roster, and how they are told that they can't. */
export interface RosterJudge {
  readonly by: PlacedBy;
  readonly texts: (typeof rosterRefusals)['pt-PT'];
  /** Throws an error with this text. */
  readonly fail: (sentence: string) => never;
}

/** Whether the division was removed: the league may have fewer divisions than when this device loaded it. */
export const isGone = (league: League | undefined, { divisionId }: Pick<DivisionMember, 'divisionId'>): boolean =>
  league !== undefined && (divisionNumberOf(divisionId) ?? 0) > league.structureSettings.divisionsCount;

export function refuseLocked(
  { texts, fail }: Omit<RosterJudge, 'by'>,
  { rosterLockedAt, rosterLockedByName: by }: Season,
): never {
  return fail(rosterLockedAt && by !== lockedByPlay ? texts.locked(by || texts.somebody) : texts.begun);
}

/** What decides whether new players can join a season. */
export interface ArrivalScene {
  readonly season?: Season;
  readonly league?: League;
  /** All places of the season, and the matches of its divisions. */
  readonly there: readonly DivisionMember[];
  readonly matches: readonly Match[];
}

/**
 * Throws if the new players can't join the season. `knownCardIds` are the cards that the user has seen: throws if
 * another admin has just added a player with the same name.
 */
export function judgeNewcomers(
  scene: RosterJudge,
  { season, league, there, matches }: ArrivalScene,
  newcomers: readonly DivisionMember[],
  knownCardIds: ReadonlySet<string>,
): void {
  const { by, texts, fail } = scene;
  if (season?.status === 'closed') fail(texts.closed);
  if (season && newcomers.some(({ leagueStatus }) => leagueStatus !== 'inactive')) {
    if (getRosterLockState(season, matches, by.at).locked) refuseLocked(scene, season);
  }
  if (newcomers.some((place) => isGone(league, place))) fail(texts.divisionGone);
  const names = new Set(newcomers.map(({ displayName }) => foldName(displayName)));
  const isJustAdded = ({ clubPlayerId, displayName }: DivisionMember) =>
    clubPlayerId && !knownCardIds.has(clubPlayerId) && names.has(foldName(displayName));
  const twin = there.find(isJustAdded);
  if (twin) fail(texts.justAdded(twin.placedBy?.name || texts.somebody, twin.displayName));
}

interface FilledDivision {
  readonly division: Division;
  readonly members: readonly DivisionMember[];
}

export function getRosterCapacityState(divisions: readonly FilledDivision[]): RosterCapacityState {
  const free = divisions.map(({ division, members }) => {
    const players = members.filter((member) => takesPlace(member) && !member.seasonPlaceholder);
    return Math.max(0, division.maxPlayers) - players.length;
  });
  const missingSlots = free.reduce((sum, slots) => sum + Math.max(0, slots), 0);
  const excessPlayers = free.reduce((sum, slots) => sum + Math.max(0, -slots), 0);
  const complete = divisions.length > 0 && missingSlots === 0 && excessPlayers === 0;
  return { divisionCount: divisions.length, missingSlots, excessPlayers, complete };
}

/** Throws if a division has too few or too many players. */
export function requireFullDivisions({ divisionCount, missingSlots, excessPlayers, complete }: RosterCapacityState) {
  if (divisionCount === 0) throw new Refusal(rosterRefusals, 'noDivisions');
  if (!complete) throw new Refusal(rosterRefusals, 'notFull', missingSlots, excessPlayers);
}

export function analyzeMember(member: DivisionMember, matches: readonly Match[]): RosterMemberAnalysis {
  const own = matches.filter((match) => playerIdsOf(match).includes(personIdOf(member)));
  const playedMatches = own.filter(matchHasStarted);
  return {
    playedMatches,
    remainingMatches: own.filter((match) => !matchHasStarted(match)),
    canDirectReplace: playedMatches.length === 0,
    hasLostPlace: matches.length > 0 && own.length === 0,
  };
}

export const eligibleReplacements = (member: DivisionMember, pool: readonly DivisionMember[]): DivisionMember[] =>
  pool
    .filter((waiting) => waiting.id !== member.id && !waiting.seasonPlaceholder && !isDisabledPlace(waiting))
    .sort((a, b) => naturalOrder(a.displayName, b.displayName));

/** Whether the player has left a division, and gets the place back if the season is reset. */
export const returnsWithReset = (member: DivisionMember): boolean =>
  !!member.seasonRosterExit && !isDisabledPlace(member);

export const placeholderIdOf = (member: DivisionMember): string => `${member.id}__season-sub`;
const placeholderUserIdOf = (userId: string): string => `season-sub:${userId}`;
const placeholderName = 'Sub';

export const buildPlaceholder = (member: DivisionMember, now: string): DivisionMember => ({
  id: placeholderIdOf(member),
  divisionId: member.divisionId,
  userId: placeholderUserIdOf(member.userId || member.id),
  displayName: placeholderName,
  accountStatus: 'local',
  accountRole: 'user',
  role: 'player',
  leagueStatus: 'active',
  seasonPlaceholder: {
    kind: 'sub',
    replacedMemberId: member.id,
    replacedUserId: member.userId || member.id,
    createdAt: now,
  },
  createdAt: now,
  updatedAt: now,
});

/** The substitute requests for players who have left the season. */
export const withdrawalRequestsOf = ({ substitutions = [] }: Match): readonly MatchSubstitution[] =>
  substitutions.filter(({ status, origin }) => status !== 'cancelled' && origin === 'season_withdrawal');

/** Whether a player has left the season, and this match has no substitute yet. */
export const needsSubstitute = (match: Match): boolean =>
  withdrawalRequestsOf(match).some(({ status }) => status === 'requested');

/** Requests that are not posted in the match's channel yet. */
export const unpostedRequestsOf = (match: Match): readonly MatchSubstitution[] =>
  withdrawalRequestsOf(match).filter(({ sourceChannelId }) => !sourceChannelId);

/** Returns the match's substitutions with a request for a player who leaves. Undefined if there is one already. */
export function withWithdrawalRequest(
  match: Match,
  member: DivisionMember,
  division: readonly DivisionMember[],
  now: string,
): readonly MatchSubstitution[] | undefined {
  const replacedPlayerId = personIdOf(member);
  if (withdrawalRequestsOf(match).some((one) => one.replacedPlayerId === replacedPlayerId)) return undefined;
  const partner = partnerOf(withNamesOfNow(match, division), replacedPlayerId);
  const { substitutions = [] } = withSubstituteRequest(
    match,
    {
      replacedPlayerId,
      replacedPlayerName: member.displayName,
      replacedPlayerUserId: member.userId,
      partnerPlayerName: partner?.name,
      partnerPlayerUserId: division.find((one) => personIdOf(one) === partner?.id)?.userId,
      requestedByName: member.displayName,
      requestedByUserId: member.userId,
      requestedAt: now,
      origin: 'season_withdrawal',
      displayPlaceholderName: placeholderName,
    },
    now,
  );
  // The new request must be posted. If it replaces an earlier one of the player, it needs a new time, which is part of
  // the message id. An assigned substitute stays.
  return substitutions.map((one) => {
    if (one.origin !== 'season_withdrawal' || one.replacedPlayerId !== replacedPlayerId) return one;
    return { ...one, sourceChannelId: undefined, requestedAt: one.status === 'requested' ? now : one.requestedAt };
  });
}

/**
 * The match's substitutions after a player has returned to the season: an open request is cancelled, an assigned
 * substitute still plays. Undefined if there is no request for the player.
 */
export function withReturned(
  { substitutions = [] }: Match,
  member: DivisionMember,
): readonly MatchSubstitution[] | undefined {
  const isOwn = ({ origin, status, replacedPlayerId }: MatchSubstitution) =>
    origin === 'season_withdrawal' && status !== 'cancelled' && replacedPlayerId === personIdOf(member);
  if (!substitutions.some(isOwn)) return undefined;
  return substitutions.map((one) =>
    isOwn(one)
      ? {
          ...one,
          status: one.status === 'requested' ? 'cancelled' : one.status,
          origin: 'player_request',
          displayPlaceholderName: undefined,
        }
      : one,
  );
}

/** The match with `replacement` in the place of `member`. */
export function withMemberReplaced(match: Match, member: DivisionMember, replacement: DivisionMember): Match {
  const arriving = { id: personIdOf(replacement), name: replacement.displayName };
  return withReplacedPlayer(match, personIdOf(member), arriving) ?? match;
}
