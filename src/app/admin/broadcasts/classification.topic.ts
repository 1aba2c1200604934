import { computed, inject, signal, untracked } from '@angular/core';

import { LeagueContextService } from '../../core/selection/league-context.service';
import { DivisionService } from '../../domain/divisions/division.service';
import { MatchService } from '../../domain/matches/match.service';
import { RoundService } from '../../domain/matches/round.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';

/** Where a video belongs in the competition. Levels that aren't selected are "". */
export interface Classification {
  readonly leagueId: string;
  readonly seasonId: string;
  readonly divisionId: string;
  readonly roundId: string;
  readonly matchId: string;
}

export type ClassificationLevel = keyof Classification;

const levels: readonly ClassificationLevel[] = ['leagueId', 'seasonId', 'divisionId', 'roundId', 'matchId'];
export const unclassified: Classification = { leagueId: '', seasonId: '', divisionId: '', roundId: '', matchId: '' };

export type ClassificationTopic = ReturnType<typeof classificationTopic>;

/**
 * Selects where a video belongs: league, season, division, round and match. Each selection loads the options of the
 * levels below it, and clears what was selected there.
 */
export function classificationTopic({ presetSeason }: { readonly presetSeason: boolean }) {
  const leagues = inject(LeagueContextService).availableLeagues;
  const seasonContext = inject(SeasonContextService);
  const divisionService = inject(DivisionService);
  const roundService = inject(RoundService);
  const matchService = inject(MatchService);
  const chosen = signal(unclassified);

  const seasons = computed(() => (chosen().leagueId ? seasonContext.getSeasonsForLeague(chosen().leagueId) : []));
  const divisions = computed(() => (chosen().seasonId ? divisionService.getDivisionsForSeason(chosen().seasonId) : []));
  const rounds = computed(() => (chosen().divisionId ? roundService.getRoundsForDivision(chosen().divisionId) : []));
  const matches = computed(() => {
    const { divisionId, roundId } = chosen();
    const found = divisionId ? matchService.getMatchesForDivision(divisionId) : [];
    return roundId ? found.filter((match) => match.roundId === roundId) : found;
  });

  const activeSeasonOf = (leagueId: string): string =>
    (leagueId && untracked(() => seasonContext.getActiveSeasonForLeague(leagueId))?.id) || '';

  /**
   * Loads the options of each level. If that fails, the list stays empty, and the video can be saved without that
   * level.
   */
  function load({ leagueId, seasonId, divisionId }: Classification): void {
    const reads = [
      leagueId && seasons().length === 0 && seasonContext.refreshLeagueSeasons(leagueId),
      seasonId && divisionService.refreshSeasonDivisions(seasonId),
      divisionId && roundService.refreshDivisionRounds(divisionId),
      divisionId && matchService.refreshDivisionMatches(divisionId),
    ];
    void Promise.allSettled(reads).then(() => {
      // Preselect the active season, which may only be known now that the league's seasons are loaded.
      const now = chosen();
      if (!presetSeason || now.seasonId || now.leagueId !== leagueId || !leagueId || seasonId) return;
      const active = activeSeasonOf(leagueId);
      if (active) choose('seasonId', active);
    });
  }

  function open(classification: Classification): void {
    const { leagueId } = classification;
    const seasonId = classification.seasonId || (presetSeason ? activeSeasonOf(leagueId) : '');
    chosen.set({ ...classification, seasonId });
    load(chosen());
  }

  function choose(level: ClassificationLevel, id: string): void {
    const below = levels.slice(levels.indexOf(level) + 1);
    const next = { ...chosen(), [level]: id, ...Object.fromEntries(below.map((name) => [name, ''])) };
    chosen.set(level === 'leagueId' && presetSeason ? { ...next, seasonId: activeSeasonOf(id) } : next);
    if (id) load(chosen());
  }

  function getMatchLabel(matchId: string): string {
    const match = matches().find(({ id }) => id === matchId);
    if (!match) return '';
    const [a, b] = [match.teamA, match.teamB].map(({ player1Name, player2Name }) => `${player1Name} / ${player2Name}`);
    return `${a} vs ${b}`;
  }

  return { chosen: chosen.asReadonly(), leagues, seasons, divisions, rounds, matches, open, choose, getMatchLabel };
}
