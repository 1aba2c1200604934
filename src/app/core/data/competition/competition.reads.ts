import { buildPlayerPoolId, roundNumberOf, seasonNumberOf } from '../../names/competition-id.rules';
import { byField, dictionaryOrder } from '../../language/text-order';
import { collectionNames, documentIds } from '../collections';
import { mapMatch, type Match, type MatchStatus, type MatchRescheduleStatus } from '../matches/match.record';
import { documentId, type Filter, type Unsubscribe } from '../document';
import { distinctIds, forId, idGroups, matching, mostFieldValues, type RecordReader } from '../record-reader';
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
      // The players without a division wait in a pool, which few leagues list among their divisions.
      const divisionIds = await inOrder(ofLeagues, async ({ id }) => [
        ...(await getDivisionsForSeason(id)).map((division) => division.id),
        buildPlayerPoolId(id),
      ]);
      return inOrder(distinctIds(divisionIds), (divisionId) =>
        reader.all(
          { ...matching(divisionMembers, { divisionId }), uncached: true },
          mapDivisionMember,
          byField('displayName'),
        ),
      );
    },

    /** The places of an account. An address alone gives nobody a place: several people may have it. */
    getDivisionMembersForUserIdentity: forId((userId) =>
      reader.all(matching(divisionMembers, { userId }), mapDivisionMember, byField('divisionId', 'displayName')),
    ),

    getRoundsForDivision: (divisionId: string) =>
      reader.all(matching(rounds, { divisionId }), mapRound, (a, b) => a.number - b.number),

    getMatchesForDivision: (divisionId: string) => reader.all(matching(matches, { divisionId }), mapMatch, byRound),

    getMatchesOn: (divisionIds: readonly string[], day: string) =>
      matchesWhen(divisionIds, ['scheduledDate', '==', day]),

    /** Of this day and of all that follow. */
    getMatchesFrom: (divisionIds: readonly string[], day: string) =>
      matchesWhen(divisionIds, ['scheduledDate', '>', addDays(day, -1)]),

    /** Those of these divisions in which somebody plays, also as a substitute. */
    getMatchesOfPlayer(userId: string, divisionIds: readonly string[]): Promise<Match[]> {
      return inOrder(idGroups(divisionIds, mostFieldValues), (ids) =>
        reader.all(
          matching(matches, {}, ['divisionId', 'in', ids], ['playerUserIds', 'array-contains', userId]),
          mapMatch,
          byRound,
        ),
      );
    },

    /**
     * What may wait for an admin, for the price of a few documents: how many matches of these divisions are undecided, or
     * neither played nor to be played from `today` on; and those of today and those with a request for another day,
     * which have to be looked at.
     */
    async getMatchesInQuestion(divisionIds: readonly string[], today: string) {
      // A query takes so many values in all its filters together.
      const parts = await inOrder(idGroups(divisionIds, mostFieldValues / undecided.length), async (ids) => {
        const having = (...filters: Filter[]) => matching(matches, {}, ['divisionId', 'in', ids], ...filters);
        const scheduled: Filter = ['status', '==', 'scheduled'];
        const [decisions, open, coming, ofToday, moving] = await Promise.all([
          reader.count(having(['status', 'in', undecided])),
          reader.count(having(scheduled)),
          reader.count(having(scheduled, ['scheduledDate', '>', addDays(today, -1)])),
          reader.all(having(scheduled, ['scheduledDate', '==', today]), mapMatch),
          reader.all(having(['rescheduleMeta.status', 'in', asksForAnotherDay]), mapMatch),
        ]);
        return [{ count: decisions + open - coming, matches: [...ofToday, ...moving] }];
      });
      return {
        count: parts.reduce((sum, { count }) => sum + count, 0),
        matches: uniqueById(parts.flatMap((part) => part.matches)),
      };
    },

    /** Calls `tell` after a season has begun or ended, or somebody has come, moved or gone. */
    followSeasons: (leagueId: string, tell: () => void): Unsubscribe =>
      reader.news([matching(seasons, { leagueId })], tell),

    /** Calls `tell` after each change of what a division's table shows, which may be asked for in the same moment. */
    followTable: (divisionId: string, isAsked: boolean, tell: () => void): Unsubscribe =>
      reader.news(
        [divisionMembers, matches, penalties].map((collection) => matching(collection, { divisionId })),
        tell,
        { isAsked },
      ),

    /** Calls `changed` now, and after every change of a match in these divisions. */
    watchMatches: (divisionIds: readonly string[], changed: () => Promise<void>): Unsubscribe =>
      reader.watch(matching(matches, {}, ['divisionId', 'in', divisionIds]), changed),

    getMatchById: (matchId: string) => reader.one(matches, matchId, mapMatch),

    /** Tells a list of one, or of none while there is no such match. */
    listenMatch: reader.live((matchId: string) => ({
      queries: idGroups([matchId]).map((ids) => matching(matches, {}, [documentId, 'in', ids])),
      map: mapMatch,
    })),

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

/** Reads for all at once and keeps their order. */
const inOrder = async <From, To>(items: readonly From[], read: (item: From) => Promise<To[]>): Promise<To[]> =>
  (await Promise.all(items.map(read))).flat();
