import { buildPlayerPoolId, roundNumberOf, seasonNumberOf } from '../../names/competition-id.rules';
import { byField, dictionaryOrder } from '../../language/text-order';
import { collectionNames, documentIds } from '../collections';
import { mapMatch, type Match, type MatchStatus, type MatchRescheduleStatus } from '../matches/match.record';
import { type Filter, type Unsubscribe } from '../document';
import {
  distinctIds,
  forId,
  idGroups,
  matching,
  mostFieldValues,
  type ResultCallbacks,
  type RecordReader,
} from '../record-reader';
import { uniqueById } from '../../tools/lists';
import { addDays } from '../../tools/calendar.rules';
import { mapDivisionMember, type DivisionMember } from './division-member.record';
import { mapDivision } from './division.record';
import { mapPenalty } from './penalty.record';
import { mapPlayerAvailability } from './player-availability.record';
import { mapRound } from './round.record';
import { mapSeasonTransitionSummary } from './season-transition.record';
import { mapSeason } from './season.record';

const { divisionMembers, divisions, matches, penalties, playerAvailabilities, rounds, seasons, seasonTransitions } =
  collectionNames;

const undecided: readonly MatchStatus[] = ['submitted', 'confirmed', 'conflict'];
const asksForAnotherDay: readonly MatchRescheduleStatus[] = ['requested', 'waiting_new_date'];

export function competitionReads(reader: RecordReader) {
  const getSeasonsForLeague = (leagueId: string) =>
    reader.all(matching(seasons, { leagueId }), mapSeason, (a, b) => seasonNumberOf(b.id) - seasonNumberOf(a.id));

  const getDivisionsForSeason = (seasonId: string) =>
    reader.all(matching(divisions, { seasonId }), mapDivision, (a, b) => a.order - b.order);

  const getDivisionMembersForDivision = (divisionId: string) =>
    reader.all(matching(divisionMembers, { divisionId }), mapDivisionMember, byField('displayName'));

  const matchesWhen = (divisionIds: readonly string[], when: Filter): Promise<Match[]> =>
    inOrder(idGroups(divisionIds, mostFieldValues), (ids) =>
      reader.all(matching(matches, {}, ['divisionId', 'in', ids], when), mapMatch, byRound),
    );

  return {
    getSeasonsForLeague,
    getDivisionsForSeason,
    getDivisionMembersForDivision,

    async getDivisionMembersForLeagues(leagueIds: readonly string[]): Promise<DivisionMember[]> {
      const ofLeagues = await inOrder(distinctIds(leagueIds), getSeasonsForLeague);
      // Add the season's player pool, where substitutes wait: few leagues store it as a division.
      const divisionIds = await inOrder(ofLeagues, async ({ id }) => [
        ...(await getDivisionsForSeason(id)).map((division) => division.id),
        buildPlayerPoolId(id),
      ]);
      return inOrder(distinctIds(divisionIds), (divisionId) =>
        reader.all(matching(divisionMembers, { divisionId }), mapDivisionMember, byField('displayName')),
      );
    },

    /** Finds places by account only, because several people may share an e-mail address. */
    getDivisionMembersForUserIdentity: forId((userId) =>
      reader.all(matching(divisionMembers, { userId }), mapDivisionMember, byField('divisionId', 'displayName')),
    ),

    getRoundsForDivision: (divisionId: string) =>
      reader.all(matching(rounds, { divisionId }), mapRound, (a, b) => a.number - b.number),

    getMatchesForDivision: (divisionId: string) => reader.all(matching(matches, { divisionId }), mapMatch, byRound),

    getMatchesOn: (divisionIds: readonly string[], day: string) =>
      matchesWhen(divisionIds, ['scheduledDate', '==', day]),

    getMatchesFrom: (divisionIds: readonly string[], day: string) =>
      matchesWhen(divisionIds, ['scheduledDate', '>', addDays(day, -1)]),

    /**
     * Matches that may need an admin: with a result that is not final, without a result on or after their date, without a
     * court, or with an open reschedule request.
     */
    listenMatchesInQuestion: reader.live((divisionIds: readonly string[], today: string) => ({
      // Firestore multiplies the numbers of values in all `in` filters of a query, and limits the product.
      queries: idGroups(divisionIds, mostFieldValues / undecided.length).flatMap((ids) =>
        [
          [['status', 'in', undecided] as const],
          [['status', '==', 'scheduled'] as const, ['scheduledDate', '<=', today] as const],
          [['status', '==', 'scheduled'] as const, ['courtName', '==', ''] as const],
          [['rescheduleMeta.status', 'in', asksForAnotherDay] as const],
        ].map((filters) => matching(matches, {}, ['divisionId', 'in', ids], ...filters)),
      ),
      map: mapMatch,
      shape: (found: Match[]) => uniqueById(found),
    })),

    /**
     * Scheduled matches without a date or time. Firestore can't query for a missing field, so this subtracts two counts.
     */
    async countMatchesWithoutTime(divisionIds: readonly string[]): Promise<number> {
      const counts = await inOrder(idGroups(divisionIds, mostFieldValues), async (ids) => {
        const scheduled = [['divisionId', 'in', ids] as const, ['status', '==', 'scheduled'] as const];
        return Promise.all([
          reader.count(matching(matches, {}, ...scheduled)),
          reader.count(
            matching(matches, {}, ...scheduled, ['scheduledDate', '>', ''], ['scheduledStartTime', '>', '']),
          ),
        ]);
      });
      return counts.reduce((sum, count, index) => sum + (index % 2 === 0 ? count : -count), 0);
    },

    /** The `follow…` methods take several ids. One live query covers up to 30 of them. */
    followSeasons: reader.follow(seasons, 'leagueId', mapSeason),
    followDivisions: reader.follow(divisions, 'seasonId', mapDivision),
    followDivisionMembers: reader.follow(divisionMembers, 'divisionId', mapDivisionMember, byField('displayName')),
    followPlacesOfUsers: reader.follow(divisionMembers, 'userId', mapDivisionMember),
    followRounds: reader.follow(rounds, 'divisionId', mapRound),
    followMatches: reader.follow(matches, 'divisionId', mapMatch, byRound),
    /** The matches in these divisions in which an account plays, also as a substitute. */
    followMatchesOfPlayer: (
      userId: string,
      divisionIds: readonly string[],
      ...callbacks: ResultCallbacks<Match>
    ): Unsubscribe =>
      reader.follow(matches, 'divisionId', mapMatch, byRound, ['playerUserIds', 'array-contains', userId])(
        divisionIds,
        ...callbacks,
      ),
    followPenalties: reader.follow(penalties, 'divisionId', mapPenalty),

    getMatchById: (matchId: string) => reader.one(matches, matchId, mapMatch),

    getPenaltiesForDivision: (divisionId: string) =>
      reader.all(matching(penalties, { divisionId }), mapPenalty, byField('playerId')),

    getPlayerAvailability: (leagueId: string, seasonId: string, userId: string) =>
      reader.one(playerAvailabilities, documentIds.playerAvailability(seasonId, userId), (id, stored) =>
        mapPlayerAvailability(id, stored, { leagueId, seasonId, userId }),
      ),

    getSeasonTransitionSummaryForLeague: (leagueId: string) =>
      reader.one(seasonTransitions, documentIds.seasonTransitionSummary(leagueId), (_, stored) =>
        mapSeasonTransitionSummary(stored),
      ),
  };
}

const byRound = (a: Match, b: Match): number =>
  roundNumberOf(a.roundId) - roundNumberOf(b.roundId) || dictionaryOrder(a.id, b.id);

/** Calls `read` for all items in parallel. Returns the results in the order of the items. */
const inOrder = async <From, To>(items: readonly From[], read: (item: From) => Promise<To[]>): Promise<To[]> =>
  (await Promise.all(items.map(read))).flat();
