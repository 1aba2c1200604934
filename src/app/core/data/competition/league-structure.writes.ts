import { collectionNames } from '../collections';
import { serverTime } from '../document';
import type { DocumentStore } from '../document-store';
import { mapLeague, type League } from '../leagues/league.record';
import { structureFields } from '../leagues/league.writes';
import { merge, only, update } from '../write-values';
import { divisionPath, seasonPath, storedDivision, storedSeason } from './competition.writes';
import type { Division } from './division.record';
import type { Season } from './season.record';
import { leagueRefusals } from '../leagues/league-refusals.texts';
import { Refusal } from '../../connection/refusal';

/** A new season that starts with the saved rules. */
export interface OpenedSeason {
  readonly season: Season;
  readonly divisions: readonly Division[];
}

export const leagueStructureWrites = (store: DocumentStore) => ({
  /** Changes the rules of the stored league, and adds the `opened` season in the same transaction. */
  saveLeagueStructure: (leagueId: string, change: (stored: League) => League, opened?: OpenedSeason): Promise<League> =>
    store.transaction(async ({ read, apply }) => {
      const path = `${collectionNames.leagues}/${leagueId}`;
      const stored = await read(path);
      if (!stored) throw new Refusal(leagueRefusals, 'leagueDeleted');
      if (opened) {
        const found = await read(seasonPath(opened.season.id));
        // A season with the same creation time was stored by an earlier attempt, whose response was lost.
        if (found && found.fields['createdAt'] !== opened.season.createdAt)
          throw new Refusal(leagueRefusals, 'seasonCreated');
      }
      const changed = change(mapLeague(leagueId, stored.fields));
      apply(
        update(path, {
          ...only(changed, 'setupStatus', 'setupUpdatedAt'),
          ...structureFields(changed),
          updatedAt: serverTime,
        }),
      );
      if (opened) {
        apply(merge(seasonPath(opened.season.id), storedSeason(opened.season)));
        for (const division of opened.divisions) apply(merge(divisionPath(division.id), storedDivision(division)));
      }
      return changed;
    }),
});
