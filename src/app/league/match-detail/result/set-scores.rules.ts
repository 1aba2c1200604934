import type { Match, MatchSetScore } from '../../../core/data/matches/match.record';
import { setsLabelOf } from '../../../domain/matches/match-words.rules';

type Scored = Pick<Match, 'score'>;
const isPlayed = ({ teamA, teamB }: MatchSetScore): boolean => teamA > 0 || teamB > 0;

/** The sets with at least one game. */
const getSubmittedSetScores = ({ score = [] }: Scored): MatchSetScore[] =>
  // If the user types a later set first, the list has gaps. `Array.from` fills them.
  Array.from(score, (set?: MatchSetScore) => ({ teamA: Number(set?.teamA ?? 0), teamB: Number(set?.teamB ?? 0) }))
    .filter(({ teamA, teamB }) => Number.isFinite(teamA) && Number.isFinite(teamB))
    .filter(isPlayed);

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
  readonly winner: 'teamA' | 'teamB' | undefined;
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
    winner: setsA === setsB ? undefined : setsA > setsB ? 'teamA' : 'teamB',
  };
}

/** Reads the games typed in a field; 0 for invalid text. The upper limit is checked with the whole result. */
export function gamesIn(typed: string): number {
  const games = Number(typed);
  return Number.isFinite(games) ? Math.max(0, Math.floor(games)) : 0;
}

/** The indexes of the sets in the form: at least three, and more if the league plays more sets. */
export const setIndexesFor = (setsPerMatch = 3): number[] =>
  Array.from({ length: Math.max(3, Math.round(setsPerMatch) || 3) }, (_, index) => index);
