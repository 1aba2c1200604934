import { collectionNames } from '../collections';
import { serverTime, type DocumentTransaction, type DocumentWrite, type StoredDocument } from '../document';
import type { DocumentStore } from '../document-store';
import { settingsIn } from '../leagues/league-settings';
import type { LeagueStructureSettings } from '../leagues/league-structure.record';
import { schedulingPayload } from '../leagues/league.writes';
import { mapLeague, type League } from '../leagues/league.record';
import type { Match } from '../matches/match.record';
import { matchPath, matchPayload } from '../matches/match.writes';
import { inParts, sameContent } from '../../tools/lists';
import { filled, merge, only, remove, update } from '../write-values';
import { recordChanges } from '../record-changes';
import { seasonPath } from './competition.writes';
import type { DivisionMember } from './division-member.record';
import type { Round } from './round.record';
import type { Season } from './season.record';
import { divisionMemberPath } from './division-member.writes';
import { losePlaceByLock, lostPlace, takesPlace } from './taken-places.rules';
import { leagueRefusals } from '../leagues/league-refusals.texts';
import { Refusal } from '../../connection/refusal';

interface SeasonStart {
  readonly leagueId: string;
  readonly setupStatus: League['setupStatus'];
  /** Also identifies this start: a retry finds this time in the league if an earlier attempt was stored. */
  readonly setupUpdatedAt: string;
  /** The settings that the calendar is based on. */
  readonly settings: LeagueStructureSettings;
  /** The season to store, with its roster lock. */
  readonly season: Season;
  /** The players that the calendar is based on. */
  readonly players: readonly DivisionMember[];
  readonly rounds: readonly Round[];
  readonly matches: readonly Match[];
}

// A transaction takes 500 writes. The last one also takes out the disabled players.
const mostWrites = 450;

const rosterKey = (places: readonly DivisionMember[], isCounted: (place: DivisionMember) => boolean): string =>
  places
    .filter(isCounted)
    .map(({ id, divisionId, leagueStatus }) => `${divisionId} ${id} ${leagueStatus}`)
    .sort()
    .join();

/**
 * Returns all places in these divisions. Throws if their players have changed. Read the season first in the same
 * transaction: every roster change updates the season, so a concurrent one causes a retry.
 */
export async function requireSameRoster(
  transaction: DocumentTransaction,
  known: readonly DivisionMember[],
  isCounted: (place: DivisionMember) => boolean = takesPlace,
): Promise<DivisionMember[]> {
  const places = await recordChanges(transaction).placesIn(known.map(({ divisionId }) => divisionId));
  if (rosterKey(places, isCounted) !== rosterKey(known, isCounted)) throw new Refusal(leagueRefusals, 'rostersChanged');
  return places;
}

const haveSameNumbers = (stored: LeagueStructureSettings, used: LeagueStructureSettings): boolean =>
  sameContent(settingsIn(stored), settingsIn(used));

export const calendarWrites = (store: DocumentStore) => ({
  /**
   * Stores the calendar and its settings in one transaction, and locks the rosters. Returns false if the season has a
   * calendar already. Large calendars take several transactions. If one fails, the earlier ones are undone.
   */
  async startSeason(start: SeasonStart): Promise<boolean> {
    const { season, setupUpdatedAt } = start;
    const leaguePath = `${collectionNames.leagues}/${start.leagueId}`;
    const seasonAndLeague = [
      update(seasonPath(season.id), {
        ...filled(season, 'rosterLockedAt', 'rosterLockedByUserId', 'rosterLockedByName'),
        updatedAt: serverTime,
      }),
      merge(leaguePath, {
        ...only(start, 'setupStatus', 'setupUpdatedAt'),
        dataMode: 'real',
        structureSettings: { scheduling: schedulingPayload(start.settings.scheduling) },
        updatedAt: serverTime,
      }),
    ];
    const calendar = [
      ...start.matches.map((match) => merge(matchPath(match.id), matchPayload(match))),
      ...start.rounds.map((round) =>
        merge(`${collectionNames.rounds}/${round.id}`, { ...round, updatedAt: serverTime }),
      ),
    ];

    const isStored = (league: StoredDocument | undefined) => league?.fields['setupUpdatedAt'] === setupUpdatedAt;
    const by = { userId: season.rosterLockedByUserId ?? '', name: season.rosterLockedByName ?? '', at: setupUpdatedAt };
    const storeNew = (writes: readonly DocumentWrite[], isLast: boolean): Promise<boolean> =>
      store.transaction(async (transaction) => {
        const [first, league, storedSeason] = await Promise.all([
          transaction.read(writes[0]!.path),
          transaction.read(leaguePath),
          transaction.read(seasonPath(season.id)),
        ]);
        // An earlier attempt has stored this, but its response was lost.
        if (isStored(league)) return true;
        const known = league && mapLeague(start.leagueId, league.fields);
        if (first) return false;
        if (known && !haveSameNumbers(known.structureSettings, start.settings)) {
          throw new Refusal(leagueRefusals, 'rulesChanged');
        }
        const places = await requireSameRoster(transaction, start.players);
        writes.forEach(transaction.apply);
        // In rosters that were locked before, a disabled player keeps the place.
        if (isLast && !storedSeason?.fields['rosterLockedAt']) {
          for (const place of losePlaceByLock(places)) {
            transaction.apply(merge(divisionMemberPath(place.id), { ...lostPlace(place, by), updatedAt: serverTime }));
          }
        }
        return true;
      });
    const undo = (writes: readonly DocumentWrite[]): Promise<void> =>
      store.transaction(async (transaction) => {
        if (isStored(await transaction.read(leaguePath))) return;
        for (const { path } of writes) transaction.apply(remove(path));
      });

    const steps = inParts(calendar, mostWrites - seasonAndLeague.length);
    const done: DocumentWrite[][] = [];
    try {
      for (const writes of steps) {
        const isLast = writes === steps.at(-1);
        if (!(await storeNew(isLast ? [...writes, ...seasonAndLeague] : writes, isLast))) break;
        done.push(writes);
      }
    } finally {
      if (done.length < steps.length) for (const writes of done) await undo(writes);
    }
    return done.length === steps.length;
  },
});
