import { computed, inject, type Signal } from '@angular/core';

import type { Match } from '../../core/data/matches/match.record';
import type { MatchScoringImpact } from '../../domain/matches/match-impact.rules';
import { impactNotes } from '../../domain/matches/match-impact.texts';
import { formatLeagueRankingPoints, formatSignedPoints } from '../../core/language/points.rules';
import { StandingsService } from '../../domain/standings/standings.service';
import type { MatchLabelsTopic } from './match-labels.topic';
import type { MatchSceneTopic } from './match-scene.topic';

export type MatchImpactTopic = ReturnType<typeof matchImpactTopic>;

/** Allows a line break in "Sets +2 · Ajustes 0" only after a dot. */
const brokenAtDots = (facts: string): string => facts.replaceAll(' ', '\u00a0').replaceAll('\u00a0·\u00a0', '\u00a0· ');

/** The points that the match brings each player, or would bring with `score`, which may be typed and not sent yet. */
export function matchImpactTopic(scene: MatchSceneTopic, labels: MatchLabelsTopic, score: Signal<Match['score']>) {
  const standings = inject(StandingsService);
  const { match, sentences, language } = scene;
  const signed = (points: number) => formatSignedPoints(points, language());

  const scoringImpactRows = computed((): readonly MatchScoringImpact[] => {
    const [shown, sets] = [match(), score()];
    return shown && sets?.length && !scene.isUnplayed()
      ? standings.getMatchScoringImpact({ ...shown, score: sets })
      : [];
  });

  const teams = computed(() => {
    const [teamA = '', teamB = ''] = labels.teams();
    return { none: sentences().guest, teamA, teamB };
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
          sentences().breakdown(signed(row.presencePoints), signed(row.setPoints), signed(row.adjustmentPoints)),
        ),
        games: `${teams()[row.team]} · ${sentences().games(row.gamesWon, row.gamesLost, formatLeagueRankingPoints(row.gameDiff, language()))}`,
        note: row.role === 'regular' ? undefined : impactNotes[language()][row.role],
        total: `${signed(row.totalPoints)} pts`,
      })),
    ),
  };
}
