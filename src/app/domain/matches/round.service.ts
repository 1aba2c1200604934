import { inject, Injectable } from '@angular/core';

import {
  getLeagueIdFromDivisionId,
  getSeasonIdFromDivisionId,
  parseRoundId,
} from '../../core/names/competition-id.rules';
import type { Round } from '../../core/data/competition/round.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { localDate } from '../../core/tools/calendar.rules';
import { derivedByKey } from '../../core/data/kept/derived-by-key';
import { DivisionService } from '../divisions/division.service';
import { RecordsByKey } from '../../core/data/kept/records-by-key';
import { buildRound, type RoundCalendar } from './round.rules';
import { SeasonContextService } from '../seasons/season-context.service';

/** The rounds of each division. Whoever sets them also stores them. */
@Injectable({ providedIn: 'root' })
export class RoundService {
  private readonly backend = inject(FirebaseReadService);
  private readonly leagues = inject(LeagueContextService);
  private readonly seasons = inject(SeasonContextService);
  private readonly divisions = inject(DivisionService);
  private readonly rounds = new RecordsByKey<Round>(
    'jornadas',
    ({ divisionId }) => divisionId,
    this.backend.followRounds,
  );

  readonly getRoundsForDivision = derivedByKey((divisionId): readonly Round[] => {
    const rounds = this.rounds.of(divisionId);
    const shown =
      rounds.length > 0 || this.backend.isConfigured() ? rounds : this.buildMockRoundsForDivision(divisionId);
    return [...shown].sort((a, b) => a.number - b.number);
  });
  readonly getSourceForDivision = this.rounds.sourceOf;
  readonly getErrorForDivision = this.rounds.errorOf;

  /** Also a round that is not loaded: its id tells enough. */
  getRoundById(roundId: string): Round | undefined {
    const { divisionId, number } = parseRoundId(roundId) ?? {};
    if (divisionId === undefined || number === undefined) return this.rounds.all().find(({ id }) => id === roundId);
    const loaded = this.rounds.of(divisionId).find(({ id }) => id === roundId);
    return loaded ?? buildRound(divisionId, number, this.getSchedulingSettingsForDivision(divisionId));
  }

  async refreshDivisionRounds(divisionId: string): Promise<void> {
    if (this.backend.isConfigured()) {
      await this.rounds.load(divisionId);
    } else {
      this.rounds.forget(divisionId);
    }
  }

  setSeasonRounds(seasonId: string, rounds: readonly Round[]): void {
    this.rounds.replace(
      (round) => round.seasonId === seasonId,
      rounds,
      this.backend.isConfigured() ? 'firestore' : 'mock',
    );
  }

  private buildMockRoundsForDivision(divisionId: string): Round[] {
    const league = this.leagues.getLeagueById(getLeagueIdFromDivisionId(divisionId));
    const calendar = this.getSchedulingSettingsForDivision(divisionId);
    const length = league?.structureSettings.roundsPerSeason ?? 7;
    return Array.from({ length }, (_, index) => buildRound(divisionId, index + 1, calendar));
  }

  private getSchedulingSettingsForDivision(divisionId: string): RoundCalendar {
    const leagueId = getLeagueIdFromDivisionId(divisionId);
    const seasonId = getSeasonIdFromDivisionId(divisionId);
    const scheduling = this.leagues.getLeagueById(leagueId)?.structureSettings.scheduling;
    const season = this.seasons.getSeasonsForLeague(leagueId).find(({ id }) => id === seasonId);
    const preferences = [
      this.divisions.getDivisionById(divisionId)?.preferredDaysOfWeek,
      scheduling?.preferredDaysOfWeek,
      [2, 4],
    ];
    return {
      startDate: season?.startDate || localDate(),
      preferredDaysOfWeek: preferences.find((days) => days !== undefined && days.length > 0) ?? [],
      gapBetweenRoundsDays: scheduling?.gapBetweenRoundsDays ?? 7,
    };
  }
}
