import type {
  DivisionMember,
  PlacedBy,
  RosterExitDestination,
  SeasonRosterExit,
} from '../../core/data/competition/division-member.record';
import type { Division } from '../../core/data/competition/division.record';
import type { Season } from '../../core/data/competition/season.record';
import { losePlaceByLock, lostPlace, takesPlace } from '../../core/data/competition/taken-places.rules';
import type { League } from '../../core/data/leagues/league.record';
import type { Match } from '../../core/data/matches/match.record';
import type { PlacementScene } from '../../core/data/people/club-player.writes';
import type { RecordChanges } from '../../core/data/record-changes';
import { buildPlayerPoolId, isPlayerPoolDivisionId, parentsOf } from '../../core/names/competition-id.rules';
import { personIdOf } from '../../core/names/person-id.rules';
import { matchHasStarted } from '../matches/match-changes.rules';
import type { Newcomer } from './new-player.rules';
import {
  analyzeMember,
  buildPlaceholder,
  requireFullDivisions,
  getRosterCapacityState,
  getRosterLockState,
  isGone,
  judgeNewcomers,
  placeholderIdOf,
  refuseLocked,
  rosterLockOf,
  withdrawalRequestsOf,
  withMemberReplaced,
  withReturned,
  withWithdrawalRequest,
  type RosterJudge,
} from './season-roster.rules';

// Steps that change the roster of a season. Each one decides on the stored data, and changes all dependent records in
// the same transaction. They are idempotent.

/** The part of `RecordChanges` that a change of a roster needs. */
export type RosterRecords = Pick<
  RecordChanges,
  | 'season'
  | 'card'
  | 'place'
  | 'match'
  | 'placesIn'
  | 'matchesIn'
  | 'addCard'
  | 'addPlace'
  | 'changePlace'
  | 'removePlace'
  | 'changeSeason'
  | 'changeMatch'
  | 'league'
  | 'divisionsOf'
  | 'changeRules'
  | 'putDivision'
  | 'removeDivision'
>;

export interface RosterScene extends RosterJudge {
  readonly records: RosterRecords;
  /** The name of a place, as users see it. */
  readonly whereOf: (place: Placement) => string;
}

export type Placement = Pick<DivisionMember, 'divisionId' | 'leagueStatus'>;

const isAt = (place: Placement, { divisionId, leagueStatus }: Placement): boolean =>
  place.divisionId === divisionId && place.leagueStatus === leagueStatus;
const plays = ({ divisionId, leagueStatus }: Placement): boolean =>
  leagueStatus === 'active' && !isPlayerPoolDivisionId(divisionId);
/** Whether a disabled player can't make this move: into a division, or from outside a division to the substitutes. */
const gains = (place: Placement, to: Placement): boolean =>
  plays(to) || (to.leagueStatus === 'substitute' && !plays(place));

async function runningSeason({ records, texts, fail }: RosterScene, divisionId: string): Promise<Season | undefined> {
  const season = await records.season(parentsOf(divisionId)?.seasonId ?? '');
  return season?.status === 'closed' ? fail(texts.closed) : season;
}

const leagueOf = ({ records }: RosterScene, divisionId: string) =>
  records.league(parentsOf(divisionId)?.leagueId ?? '');

/** Throws an error that says who moved the player and where to, or that the player has left the season. */
function refuseMoved(
  { texts, whereOf, fail }: Omit<RosterScene, 'records'>,
  seen: DivisionMember,
  place?: DivisionMember,
): never {
  if (!place) return fail(texts.gone(seen.displayName));
  const by = place.placedBy?.name || texts.somebody;
  return fail(texts.moved(by, place.displayName, whereOf(place)));
}

const cardOf = ({ records }: RosterScene, { clubPlayerId, playerId }: DivisionMember) =>
  records.card(clubPlayerId ?? playerId ?? '');

/** Whether this many more players fit. The server updates the place of a disabled player a moment after the card. */
async function isRoomFor(
  arriving: number,
  scene: RosterScene,
  places: readonly DivisionMember[],
  maxPlayers: number,
): Promise<boolean> {
  const taken = places.filter(takesPlace);
  if (taken.length + arriving <= maxPlayers) return true;
  const cards = await Promise.all(taken.map((place) => cardOf(scene, place)));
  return cards.filter((card) => card?.accountStatus !== 'disabled').length + arriving <= maxPlayers;
}

/** Moves a player to another place of the season, while its rosters are open. */
export async function movePlayer(
  scene: RosterScene,
  seen: DivisionMember,
  to: Placement,
  /** All divisions of the season, including the target. */
  divisions: readonly Division[],
  /** Whether the user has accepted more players than the maximum of the division. */
  mayOverflow: boolean,
): Promise<DivisionMember> {
  const { records, by, texts, whereOf, fail } = scene;
  const [season, place, card, league] = await Promise.all([
    runningSeason(scene, seen.divisionId),
    records.place(seen.id),
    cardOf(scene, seen),
    leagueOf(scene, to.divisionId),
  ]);
  const division = mayOverflow ? undefined : divisions.find(({ id }) => id === to.divisionId);
  const [others, matches] = await Promise.all([
    division ? records.placesIn([division.id]) : [],
    records.matchesIn(divisions.map(({ id }) => id)),
  ]);
  if (place && isAt(place, to)) return place;
  if (season && getRosterLockState(season, matches, by.at).locked) refuseLocked(scene, season);
  if (!place || !isAt(place, seen)) return refuseMoved(scene, seen, place);
  if (gains(place, to) && card?.accountStatus === 'disabled') fail(texts.disabled(place.displayName));
  if (isGone(league, to)) fail(texts.divisionGone);
  if (division && !(await isRoomFor(1, scene, others, division.maxPlayers))) fail(texts.full(whereOf(to)));
  return records.changePlace(place, { ...to, placedBy: by });
}

/**
 * Takes a disabled player out of the division if another player got the place before the season began. Seasons that an
 * earlier release has locked still contain such players.
 */
export async function leaveLostPlace(
  { records, by }: Pick<RosterScene, 'records' | 'by'>,
  seen: DivisionMember,
): Promise<void> {
  const [place, season] = await Promise.all([
    records.place(seen.id),
    records.season(parentsOf(seen.divisionId)?.seasonId ?? ''),
  ]);
  if (!place || !isAt(place, seen) || season?.status === 'closed') return;
  const matches = await records.matchesIn([seen.divisionId]);
  if (analyzeMember(place, matches).hasLostPlace) records.changePlace(place, lostPlace(place, by));
}

/** Adds a new player to the season, unless an earlier attempt has stored them. */
export async function admitPlayer(
  scene: RosterScene,
  { card, place }: Newcomer,
  divisions: readonly Division[],
  mayOverflow: boolean,
  knownCardIds: ReadonlySet<string>,
): Promise<void> {
  const { records, by, texts, whereOf, fail } = scene;
  const { seasonId = '', leagueId = '' } = parentsOf(place.divisionId) ?? {};
  const [season, league] = await Promise.all([records.season(seasonId), records.league(leagueId)]);
  const ids = divisions.map(({ id }) => id);
  const [there, matches] = await Promise.all([
    records.placesIn([...ids, buildPlayerPoolId(seasonId)]),
    records.matchesIn(ids),
  ]);
  if (there.some(({ id }) => id === place.id)) return;
  judgeNewcomers(scene, { season, league, there, matches }, [place], knownCardIds);
  const division = mayOverflow ? undefined : divisions.find(({ id }) => id === place.divisionId);
  const others = there.filter(({ divisionId }) => divisionId === place.divisionId);
  if (division && takesPlace(place) && !(await isRoomFor(1, scene, others, division.maxPlayers))) {
    fail(texts.full(whereOf(place)));
  }
  records.addCard(card);
  records.addPlace({ ...place, placedBy: by });
}

/** Throws if a player can't get or lose a place in the season. `seen` is the place that the form showed. */
export function judgePlacement(
  scene: Omit<RosterScene, 'records'>,
  { card, season, place, league }: PlacementScene,
  seen: DivisionMember | undefined,
  to: Placement | undefined,
): void {
  const { texts, fail } = scene;
  if (season?.status === 'closed') fail(texts.closed);
  if (season?.rosterLockedAt) refuseLocked(scene, season);
  if (to && card?.accountStatus === 'disabled') fail(texts.disabled(card.displayName));
  if (to && isGone(league, to)) fail(texts.divisionGone);
  const isAsWanted = to ? place && isAt(place, to) : !place;
  const isAsSeen = seen ? place && isAt(place, seen) : !place;
  if (!isAsWanted && !isAsSeen) refuseMoved(scene, seen ?? place!, place);
}

/**
 * Locks the rosters for the rest of the season. Throws if a division has too few or too many players. From then on, each
 * place in a division belongs to its player, even while they are disabled.
 */
export async function lockSeason(scene: RosterScene, seen: Season, known: readonly Division[]): Promise<Season> {
  const { records, by, texts, fail } = scene;
  const season = (await records.season(seen.id)) ?? seen;
  if (season.rosterLockedAt) return season;
  const [league, stored] = await Promise.all([records.league(season.leagueId), records.divisionsOf(season.id)]);
  if (league && league.structureSettings.divisionsCount !== known.length) fail(texts.sizeChanged);
  const divisions = known.map((division) => stored.find(({ id }) => id === division.id) ?? division);
  const ids = divisions.map(({ id }) => id);
  const [places, matches] = await Promise.all([records.placesIn(ids), records.matchesIn(ids)]);
  requireFullDivisions(
    getRosterCapacityState(
      divisions.map((division) => ({
        division,
        members: places.filter(({ divisionId }) => divisionId === division.id),
      })),
    ),
  );
  for (const place of losePlaceByLock(places)) records.changePlace(place, lostPlace(place, by));
  // A first result that is submitted at this moment may be missed, because the matches are not read one by one.
  return records.changeSeason(season, rosterLockOf(season, matches, by));
}

export interface SeasonShape {
  /** Applies the new rules to the stored league. Throws if another user has changed the rules. */
  readonly withRules: (stored: League) => League;
  readonly divisions: readonly Division[];
  /** The places that change, as the user saw them, and their new divisions. Players without one become substitutes. */
  readonly moves: readonly { readonly seen: DivisionMember; readonly divisionId: string | undefined }[];
}

/**
 * Changes the divisions of a season, their players and the rules of the league, as long as there are no matches and the
 * rosters are open.
 */
export async function reshapeSeason(
  scene: RosterScene,
  { id: seasonId, leagueId }: Season,
  known: readonly Division[],
  { withRules, divisions, moves }: SeasonShape,
): Promise<League> {
  const { records, by, texts, fail } = scene;
  const [season, stored] = await Promise.all([records.season(seasonId), records.league(leagueId)]);
  if (!season || !stored || season.status === 'closed') return fail(texts.closed);
  const changed = withRules(stored);
  const storedDivisions = (await records.divisionsOf(season.id)).filter(({ id }) => !isPlayerPoolDivisionId(id));
  const staying = new Set(divisions.map(({ id }) => id));
  const gone = [...new Set([...storedDivisions, ...known].map(({ id }) => id))].filter((id) => !staying.has(id));
  const poolId = buildPlayerPoolId(seasonId);
  const all = [...staying, ...gone, poolId];
  const [places, matches] = await Promise.all([records.placesIn(all), records.matchesIn(all)]);
  if (season.rosterLockedAt) refuseLocked(scene, season);
  if (matches.length > 0) fail(texts.hasMatches);
  const isKnown = ({ id }: DivisionMember) => moves.some(({ seen }) => seen.id === id);
  if (places.some((place) => gone.includes(place.divisionId) && !isKnown(place))) fail(texts.rostersChanged);
  for (const division of storedDivisions) if (!staying.has(division.id)) records.removeDivision(division);
  divisions.forEach(records.putDivision);
  for (const { seen, divisionId = poolId } of moves) {
    const place = places.find(({ id }) => id === seen.id);
    const isLeaving = divisionId === poolId && seen.leagueStatus === 'active';
    const to: Placement = { divisionId, leagueStatus: isLeaving ? 'substitute' : seen.leagueStatus };
    if (place && isAt(place, to)) continue;
    if (!place || !isAt(place, seen)) return refuseMoved(scene, seen, place);
    records.changePlace(place, { ...to, placedBy: by });
  }
  records.changeSeason(season, {}); // Concurrent transactions that have read it are retried.
  return records.changeRules(changed);
}

/** Changes the rules of a league in a season without matches. The rosters can be locked. */
export async function changeRulesBeforeMatches(
  { records, texts, fail }: RosterScene,
  seen: Season,
  known: readonly Division[],
  withRules: SeasonShape['withRules'],
): Promise<League> {
  const [season, stored] = await Promise.all([records.season(seen.id), records.league(seen.leagueId)]);
  if (!season || !stored || season.status === 'closed') return fail(texts.closed);
  const changed = withRules(stored);
  const matches = await records.matchesIn(known.map(({ id }) => id));
  if (matches.length > 0) fail(texts.hasMatches);
  records.changeSeason(season, {}); // A concurrent start of the season is retried.
  return records.changeRules(changed);
}

interface Exit {
  readonly destination: RosterExitDestination;
  readonly reason?: string;
  readonly annulHistoricalPoints: boolean;
}

const exitOf = ({ destination, reason, annulHistoricalPoints }: Exit, by: PlacedBy): SeasonRosterExit => ({
  status: 'withdrawn',
  destination,
  effectiveAt: by.at,
  reason: reason?.trim() || undefined,
  performedByUserId: by.userId,
  performedByName: by.name,
  preserveHistoricalPoints: !annulHistoricalPoints,
  annulHistoricalPoints,
});

const isSameExit = (stored: SeasonRosterExit, exit: Exit): boolean =>
  stored.destination === exit.destination && stored.annulHistoricalPoints === exit.annulHistoricalPoints;

function refuseLeft({ texts, fail }: RosterScene, { displayName, seasonRosterExit }: DivisionMember): never {
  return fail(texts.left(seasonRosterExit?.performedByName || texts.somebody, displayName));
}

/**
 * Returns the matches without a result. Reads each one by its id: results do not update the season, so the transaction
 * would not notice a result that is submitted meanwhile.
 */
async function openMatches(records: RosterRecords, matches: readonly Match[]): Promise<Match[]> {
  const stored = await Promise.all(matches.map(({ id }) => records.match(id)));
  return stored.flatMap((match) => (match && !matchHasStarted(match) ? match : []));
}

interface Withdrawal {
  readonly withdrawn: DivisionMember;
  readonly placeholder: DivisionMember;
  /** The matches in which a substitute is requested. */
  readonly matches: readonly Match[];
}

/**
 * Takes a player out of the season. A placeholder named "Sub" keeps the place for the rest of the season, and each open
 * match requests a substitute.
 */
export async function withdraw(scene: RosterScene, seen: DivisionMember, wanted: Exit): Promise<Withdrawal> {
  const { records, by } = scene;
  const [place] = await Promise.all([records.place(seen.id), runningSeason(scene, seen.divisionId)]);
  const [places, matches] = await Promise.all([
    records.placesIn([seen.divisionId]),
    records.matchesIn([seen.divisionId]),
  ]);
  const exit = place?.seasonRosterExit;
  const known = places.find(({ id }) => id === placeholderIdOf(seen));
  if (place && exit && known && isSameExit(exit, wanted)) {
    const asking = matches.filter((match) =>
      withdrawalRequestsOf(match).some((one) => one.replacedPlayerId === personIdOf(place)),
    );
    return { withdrawn: place, placeholder: known, matches: asking };
  }
  if (place && exit) return refuseLeft(scene, place);
  if (!place || !isAt(place, seen)) return refuseMoved(scene, seen, place);

  const open = await openMatches(records, analyzeMember(place, matches).remainingMatches);
  const withdrawn = records.changePlace(place, {
    leagueStatus: wanted.destination,
    seasonRosterExit: { ...exitOf(wanted, by), placeholderMemberId: placeholderIdOf(place) },
    placedBy: by,
  });
  const placeholder = records.addPlace(buildPlaceholder(place, by.at));
  const asking = open.flatMap((match) => {
    const substitutions = withWithdrawalRequest(match, place, places, by.at);
    return substitutions ? records.changeMatch(match, { substitutions }) : [];
  });
  return { withdrawn, placeholder, matches: asking };
}

interface Return {
  readonly returned: DivisionMember;
  /** The matches in which the player plays again. */
  readonly matches: readonly Match[];
}

/** Gives a withdrawn player back the place, and all matches that have no substitute yet. */
export async function comeBack(scene: RosterScene, seen: DivisionMember): Promise<Return> {
  const { records, by, texts, fail } = scene;
  const [place, placeholder, card] = await Promise.all([
    records.place(seen.id),
    records.place(placeholderIdOf(seen)),
    cardOf(scene, seen),
    runningSeason(scene, seen.divisionId),
  ]);
  if (place && !place.seasonRosterExit && plays(place)) return { returned: place, matches: [] };
  if (!place?.seasonRosterExit || !placeholder) return refuseMoved(scene, seen, place);
  if (card?.accountStatus === 'disabled') fail(texts.disabled(place.displayName));
  const matches = await records.matchesIn([place.divisionId]);
  const missed = matches.filter((match) => withReturned(match, place) !== undefined);
  const open = await openMatches(records, missed);
  const returned = records.changePlace(place, { leagueStatus: 'active', seasonRosterExit: undefined, placedBy: by });
  records.removePlace(placeholder);
  const changed = open.flatMap((match) => {
    const substitutions = withReturned(match, place);
    return substitutions ? records.changeMatch(match, { substitutions }) : [];
  });
  return { returned, matches: changed };
}

interface Replacement {
  readonly withdrawn: DivisionMember;
  readonly replacement: DivisionMember;
  /** The matches in which the new player plays. */
  readonly matches: readonly Match[];
}

/** Replaces a player who has not played yet by one from the season's pool, also in all matches. */
export async function replacePlayer(
  scene: RosterScene,
  seen: DivisionMember,
  seenReplacement: DivisionMember,
  wanted: Exit,
): Promise<Replacement> {
  const { records, by, texts, fail } = scene;
  const { divisionId } = seen;
  const poolId = buildPlayerPoolId(parentsOf(divisionId)?.seasonId ?? '');
  const [place, arriving, card] = await Promise.all([
    records.place(seen.id),
    records.place(seenReplacement.id),
    cardOf(scene, seenReplacement),
    runningSeason(scene, divisionId),
  ]);
  const matches = await records.matchesIn([divisionId]);
  const exit = place?.seasonRosterExit;
  const isDone = exit && arriving?.divisionId === divisionId && arriving.placedBy?.at === exit.effectiveAt;
  if (place && isDone && isSameExit(exit, wanted)) {
    const own = analyzeMember(arriving, matches).remainingMatches;
    return { withdrawn: place, replacement: arriving, matches: own };
  }
  if (place && exit) return refuseLeft(scene, place);
  if (!place || !isAt(place, seen)) return refuseMoved(scene, seen, place);
  if (!arriving || arriving.divisionId !== poolId) return refuseMoved(scene, seenReplacement, arriving);
  if (card?.accountStatus === 'disabled') fail(texts.disabled(arriving.displayName));

  const { playedMatches, remainingMatches } = analyzeMember(place, matches);
  const open = await openMatches(records, remainingMatches);
  if (playedMatches.length > 0 || open.length < remainingMatches.length) fail(texts.hasPlayed);
  const withdrawn = records.changePlace(place, {
    divisionId: poolId,
    leagueStatus: wanted.destination,
    seasonRosterExit: exitOf(wanted, by),
    placedBy: by,
  });
  const replacement = records.changePlace(arriving, {
    divisionId,
    leagueStatus: 'active',
    seasonRosterExit: undefined,
    placedBy: by,
  });
  const renamed = open.map((match) => {
    const { teamA, teamB } = withMemberReplaced(match, place, arriving);
    return records.changeMatch(match, { teamA, teamB });
  });
  return { withdrawn, replacement, matches: renamed };
}
