import type { Match, MatchSetScore } from '../../../core/data/matches/match.record';
import { winnerOf, type TeamSide } from '../../../domain/matches/match-score.rules';
import { setsLabelOf } from '../../../domain/matches/match-words.rules';

type Scored = Pick<Match, 'score'>;
const isPlayed = ({ teamA, teamB }: MatchSetScore): boolean => teamA > 0 || teamB > 0;

const getSubmittedSetScores = ({ score = [] }: Scored): MatchSetScore[] => score.filter(isPlayed);

/** The result as text, such as "6-4 · 6-3". Empty if no set has a score. */
export const compactScoreLabel = (match: Scored): string => setsLabelOf(getSubmittedSetScores(match));

/** Removes empty sets at the end. */
export const withoutOpenSets = (score: readonly MatchSetScore[] = []): MatchSetScore[] =>
  score.slice(0, score.map(isPlayed).lastIndexOf(true) + 1);

export interface ScoreSummary {
  readonly setsA: number;
  readonly setsB: number;
  readonly gamesA: number;
  readonly gamesB: number;
  readonly winner: TeamSide | undefined;
}

export function summarizeScore(match: Scored): ScoreSummary | null {
  const sets = getSubmittedSetScores(match);
  if (sets.length === 0) return null;
  const setsA = sets.filter(({ teamA, teamB }) => teamA > teamB).length;
  const setsB = sets.filter(({ teamA, teamB }) => teamB > teamA).length;
  return {
    setsA,
    setsB,
    gamesA: sets.reduce((sum, { teamA }) => sum + teamA, 0),
    gamesB: sets.reduce((sum, { teamB }) => sum + teamB, 0),
    winner: winnerOf(sets),
  };
}

/** The indexes of the sets to show: those of the league's matches, and all that have a score. */
export const setIndexesFor = (setsPerMatch = 3, score?: readonly MatchSetScore[]): number[] =>
  Array.from({ length: Math.max(setsPerMatch, withoutOpenSets(score).length) }, (_, index) => index);
