import { inject, Injectable } from '@angular/core';

import { getLeagueIdFromSeasonId, getSeasonIdFromDivisionId } from '../../core/names/competition-id.rules';
import type { Division } from '../../core/data/competition/division.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { whenKnown, type Answer } from '../../core/data/live-records';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { derivedByKey } from '../../core/data/loaded/derived-by-key';
import { buildDivisionFromId, normalizeDivisions, type DivisionSettings } from './division.rules';
import { RecordsByKey } from '../../core/data/loaded/records-by-key';

const defaultSettings: DivisionSettings = { divisionsCount: 10, playersPerDivision: 8 };

/** The divisions of each season, as many as the league's settings say. Callers that change them must store them. */
@Injectable({ providedIn: 'root' })
export class DivisionService {
  private readonly backend = inject(FirebaseReadService);
  private readonly leagues = inject(LeagueContextService);
  private readonly divisions = new RecordsByKey<Division>(
    'divisões',
    ({ seasonId }) => seasonId,
    this.backend.followDivisions,
  );

  /** The divisions of a season, top division first. Without a season, there are none. */
  readonly getDivisionsForSeason = derivedByKey((seasonId) =>
    seasonId
      ? normalizeDivisions(seasonId, this.divisions.of(seasonId), this.getStructureSettingsForSeason(seasonId))
      : [],
  );
  /** The divisions of a season, or the reason why they failed to load. Undefined while they load. */
  readonly answerForSeason = (seasonId: string): Answer<readonly Division[]> =>
    whenKnown(this.divisions.answerOf(seasonId), () => this.getDivisionsForSeason(seasonId));
  readonly getSourceForSeason = this.divisions.sourceOf; // no page calls this
  readonly getErrorForSeason = this.divisions.errorOf; // no page calls this

  /** If the division is not loaded, it is generated from its id. */
  getDivisionById(divisionId: string): Division | undefined {
    const seasonId = getSeasonIdFromDivisionId(divisionId);
    return (
      this.divisions.all().find(({ id }) => id === divisionId) ??
      buildDivisionFromId(divisionId, this.getStructureSettingsForSeason(seasonId))
    );
  }

  async refreshSeasonDivisions(seasonId: string): Promise<void> {
    await this.divisions.load(seasonId);
  }

  /** The divisions that a new season would have. Changes nothing. */
  planDivisions(seasonId: string, settings = this.getStructureSettingsForSeason(seasonId)): readonly Division[] {
    return normalizeDivisions(seasonId, [], settings);
  }

  /** Replaces the divisions on this device, until the live query answers again. No page calls this. */
  setSeasonDivisions(seasonId: string, divisions: readonly Division[]): void {
    this.divisions.put(seasonId, divisions, true);
  }

  private getStructureSettingsForSeason(seasonId: string): DivisionSettings {
    return this.leagues.getLeagueById(getLeagueIdFromSeasonId(seasonId))?.structureSettings ?? defaultSettings;
  }
}
