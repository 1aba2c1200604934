import { computed, inject } from '@angular/core';

import type { MatchScoringImpact } from '../../domain/matches/match-impact.rules';
import { calledPair, calledTeams } from '../../core/names/called-names.rules';
import { StandingsService } from '../../domain/standings/standings.service';
import type { MatchLabelsTopic } from './match-labels.topic';
import type { MatchSceneTopic } from './match-scene.topic';

export type MatchImpactTopic = ReturnType<typeof matchImpactTopic>;

/** "+1.5", "0" or "-1". */
const formatSignedPoints = (value: number, withSign = true): string =>
  `${withSign && value > 0 ? '+' : ''}${Number.isInteger(value) ? value : value.toFixed(1)}`;

/** "Sets +2 · Ajustes 0" in a narrow place: no number leaves its word. */
const brokenAtDots = (facts: string): string => facts.replaceAll(' ', '\u00a0').replaceAll('\u00a0·\u00a0', '\u00a0· ');

/** What the match gives each player in the table, or would give with the result as it stands. */
export function matchImpactTopic(scene: MatchSceneTopic, labels: MatchLabelsTopic) {
  const standings = inject(StandingsService);
  const { match, sentences } = scene;

  const scoringImpactRows = computed((): readonly MatchScoringImpact[] => {
    const shown = match();
    return shown?.score?.length ? standings.getMatchScoringImpact(shown) : [];
  });

  const teams = computed(() => {
    const players = labels.players();
    const [teamA = [], teamB = []] = calledTeams([players.slice(0, 2), players.slice(2)]);
    return { none: sentences().guest, teamA: calledPair(teamA), teamB: calledPair(teamB) };
  });

  return {
    hasScoringImpact: computed(() => scoringImpactRows().length > 0),
    subtitle: computed(() => (match()?.status === 'final' ? sentences().impactApplied : sentences().impactPreview)),
    rows: computed(() =>
      scoringImpactRows().map((row) => ({
        ...labels.shownPlayer({ id: row.playerId, name: row.playerName }),
        id: row.id,
        isZero: row.totalPoints === 0,
        isSpecial: row.role !== 'regular',
        role: sentences().roles[row.role],
        breakdown: brokenAtDots(
          sentences().breakdown(
            formatSignedPoints(row.presencePoints),
            formatSignedPoints(row.setPoints),
            formatSignedPoints(row.adjustmentPoints),
          ),
        ),
        games: `${teams()[row.team]} · ${sentences().games(row.gamesWon, row.gamesLost, formatSignedPoints(row.gameDiff, false))}`,
        note: row.notes[0],
        total: `${formatSignedPoints(row.totalPoints)} pts`,
      })),
    ),
  };
}
