import { inject, Injectable } from '@angular/core';

import {
  getLeagueIdFromDivisionId,
  getSeasonIdFromDivisionId,
  parseRoundId,
} from '../../core/names/competition-id.rules';
import type { Round } from '../../core/data/competition/round.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { whenKnown, type Answer } from '../../core/data/live-records';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { derivedByKey } from '../../core/data/loaded/derived-by-key';
import { DivisionService } from '../divisions/division.service';
import { RecordsByKey } from '../../core/data/loaded/records-by-key';
import { buildRound, roundCalendarOf, type RoundCalendar } from './round.rules';
import { SeasonContextService } from '../seasons/season-context.service';

/** The rounds of each division. Callers that set them must store them. */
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

  readonly getRoundsForDivision = derivedByKey((divisionId): readonly Round[] =>
    [...this.rounds.of(divisionId)].sort((a, b) => a.number - b.number),
  );
  /** The rounds of a division, or the reason why they failed to load. Undefined while they load. */
  readonly answerForDivision = (divisionId: string): Answer<readonly Round[]> =>
    whenKnown(this.rounds.answerOf(divisionId), () => this.getRoundsForDivision(divisionId));
  readonly getSourceForDivision = this.rounds.sourceOf; // no page calls this
  readonly getErrorForDivision = this.rounds.errorOf; // no page calls this

  /** If the round is not loaded, it is generated from its id. */
  getRoundById(roundId: string): Round | undefined {
    const { divisionId, number } = parseRoundId(roundId) ?? {};
    if (divisionId === undefined || number === undefined) return this.rounds.all().find(({ id }) => id === roundId);
    const loaded = this.rounds.of(divisionId).find(({ id }) => id === roundId);
    return loaded ?? buildRound(divisionId, number, this.getSchedulingSettingsForDivision(divisionId));
  }

  async refreshDivisionRounds(divisionId: string): Promise<void> {
    await this.rounds.load(divisionId);
  }

  /** No page calls this. */
  setSeasonRounds(seasonId: string, rounds: readonly Round[]): void {
    this.rounds.replace((round) => round.seasonId === seasonId, rounds, true);
  }

  private getSchedulingSettingsForDivision(divisionId: string): RoundCalendar {
    const leagueId = getLeagueIdFromDivisionId(divisionId);
    const seasonId = getSeasonIdFromDivisionId(divisionId);
    const scheduling = this.leagues.getLeagueById(leagueId)?.structureSettings.scheduling;
    const season = this.seasons.getSeasonsForLeague(leagueId).find(({ id }) => id === seasonId);
    return roundCalendarOf(season, this.divisions.getDivisionById(divisionId), scheduling);
  }
}
