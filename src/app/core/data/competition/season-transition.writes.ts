import { collectionNames } from '../collections';
import { fieldDeletion, serverTime, type DocumentTransaction } from '../document';
import type { DocumentStore } from '../document-store';
import { buildLeagueStructureSettingsPayload, type StructureField } from '../leagues/league.writes';
import type { League } from '../leagues/league.record';
import type { Match } from '../matches/match.record';
import { recordChanges } from '../record-changes';
import { optionalText } from '../stored-values';
import { merge, only, type Payload } from '../write-values';
import { requireSameRoster } from './calendar.writes';
import { divisionPath, seasonPath, storedDivision, storedSeason } from './competition.writes';
import { divisionMemberFields, divisionMemberPath } from './division-member.writes';
import type { DivisionMember } from './division-member.record';
import type { Division } from './division.record';
import type { SeasonTransitionSummary } from './season-transition.record';
import type { Season } from './season.record';
import { leagueRefusals } from '../leagues/league-refusals.texts';
import { Refusal } from '../../connection/refusal';

const mostAtOnce = 450;

/** All that changes when a season closes and the next one opens. */
export interface SeasonTransition {
  /** The league before and after its planned settings take effect; `after` is undefined without such settings. */
  readonly league?: { readonly before: League; readonly after: League | undefined };
  readonly closed: Season;
  readonly opened: Season;
  readonly divisions: readonly Division[];
  readonly members: readonly DivisionMember[];
  /** The players in the final tables of the closing season. */
  readonly played: readonly DivisionMember[];
  /** Substitutes and other players without a division. */
  readonly waiting: readonly DivisionMember[];
  /** The matches that the final tables are based on. */
  readonly matches: readonly Match[];
  readonly summary: SeasonTransitionSummary;
}

export const seasonTransitionWrites = (store: DocumentStore) => ({
  /** Closes the season and opens the next one. Returns false if the season is closed already. */
  async storeSeasonTransition({
    league,
    closed,
    opened,
    divisions,
    members,
    played,
    waiting,
    matches,
    summary,
  }: SeasonTransition): Promise<boolean> {
    const { leagueId } = closed;
    const places = [
      ...divisions.map((division) => merge(divisionPath(division.id), storedDivision(division))),
      ...members.map((member) => merge(divisionMemberPath(member.id), divisionMemberFields(member))),
    ];
    /** Returns false if the season is closed already, and throws if the plan is stale. */
    const isCurrent = async (transaction: DocumentTransaction): Promise<boolean> => {
      const season = await transaction.read(seasonPath(closed.id));
      if (season?.fields['status'] === 'closed') return false;
      await Promise.all([
        requireSameRoster(transaction, played),
        requireSameRoster(transaction, waiting, () => true),
        requireSameMatches(transaction, matches),
      ]);
      return true;
    };
    // Very large leagues take several transactions. The first ones store places that are not visible until the season
    // opens. Check the plan before, because the places of a stale plan would not be deleted.
    if (places.length > mostAtOnce && !(await store.transaction(isCurrent))) return false;
    while (places.length > mostAtOnce) await store.commit(places.splice(0, mostAtOnce));

    return store.transaction(async (transaction) => {
      const { read, apply } = transaction;
      if (!(await isCurrent(transaction))) return false;
      if (league) {
        const path = `${collectionNames.leagues}/${leagueId}`;
        const planned = optionalText((await read(path))?.fields['nextSeasonStructureSettingsUpdatedAt']);
        if (planned !== league.before.nextSeasonStructureSettingsUpdatedAt)
          throw new Refusal(leagueRefusals, 'plansChanged');
        if (league.after) apply(merge(path, settingsInForce(league.after)));
      }
      apply(merge(seasonPath(closed.id), { ...only(closed, 'status', 'endDate'), updatedAt: serverTime }));
      apply(merge(seasonPath(opened.id), storedSeason(opened)));
      places.forEach(apply);
      apply(merge(`${collectionNames.seasonTransitions}/${leagueId}`, { ...summary, updatedAt: serverTime }));
      return true;
    });
  },
});

/**
 * Throws if results have changed, because the promotions and relegations would be wrong, or if a match that was not
 * played has a new date.
 */
async function requireSameMatches(transaction: DocumentTransaction, known: readonly Match[]): Promise<void> {
  const stored = await recordChanges(transaction).matchesIn([...new Set(known.map(({ divisionId }) => divisionId))]);
  if (resultsKey(stored) !== resultsKey(known)) throw new Refusal(leagueRefusals, 'resultChanged');
  if (datesKey(stored) !== datesKey(known)) throw new Refusal(leagueRefusals, 'dateChanged');
}

const resultsKey = (matches: readonly Match[]): string =>
  matches
    .map(({ id, status, score = [] }) => [id, status, ...score.map((set) => `${set.teamA}-${set.teamB}`)].join(' '))
    .sort()
    .join();

const datesKey = (matches: readonly Match[]): string =>
  matches
    .filter(({ status }) => status === 'scheduled')
    .map(({ id, scheduledDate }) => `${id} ${scheduledDate ?? ''}`)
    .sort()
    .join();

const settingsInForce = ({
  structureSettings,
  setupUpdatedAt,
}: League): Payload<Pick<League, StructureField | 'setupUpdatedAt'>> => ({
  structureSettings: buildLeagueStructureSettingsPayload(structureSettings),
  setupUpdatedAt,
  nextSeasonStructureSettings: fieldDeletion,
  nextSeasonDivisionSchedulingPreferences: fieldDeletion,
  nextSeasonStructureSettingsUpdatedAt: fieldDeletion,
  updatedAt: serverTime,
});
