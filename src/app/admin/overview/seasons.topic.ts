import { inject } from '@angular/core';

import type { Division } from '../../core/data/competition/division.record';
import type { Season } from '../../core/data/competition/season.record';
import type { Match } from '../../core/data/matches/match.record';
import { DivisionService } from '../../domain/divisions/division.service';
import { MatchService } from '../../domain/matches/match.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';

export type SeasonsTopic = ReturnType<typeof seasonsTopic>;

/** The active seasons of all leagues, as far as this device has read them. */
export function seasonsTopic() {
  const seasons = inject(SeasonContextService);
  const divisions = inject(DivisionService);
  const matches = inject(MatchService);

  const activeSeasonOf = (leagueId: string | undefined): Season | undefined =>
    leagueId ? seasons.getActiveSeasonForLeague(leagueId) : undefined;
  const activeDivisionsOf = (leagueId: string | undefined): readonly Division[] => {
    const season = activeSeasonOf(leagueId);
    return season ? divisions.getDivisionsForSeason(season.id) : [];
  };
  const activeMatchesOf = (leagueId: string | undefined): readonly Match[] =>
    activeDivisionsOf(leagueId).flatMap(({ id }) => matches.getMatchesForDivision(id));

  return { activeSeasonOf, activeDivisionsOf, activeMatchesOf };
}
