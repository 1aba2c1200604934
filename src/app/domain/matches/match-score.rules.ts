import { Refusal } from '../../core/connection/refusal';
import { settledNumber } from '../../core/data/leagues/league-settings';
import type { MatchSetScore } from '../../core/data/matches/match.record';
import { scoreRefusals, type ScoreRefusals } from './match-score.texts';
import type { DivisionMatchSettings } from './match-settings.rules';

export type TeamSide = 'teamA' | 'teamB';

interface CheckedScore {
  /** The submitted sets, without those that lack a number. */
  readonly score: readonly MatchSetScore[];
  readonly teamASetWins: number;
  readonly teamBSetWins: number;
}

type ScoreRefusal = Refusal<ScoreRefusals, keyof ScoreRefusals>;

export type ScoreValidationResult =
  | (CheckedScore & {
      readonly valid: true;
      readonly winningTeam: TeamSide;
      readonly refusal?: undefined;
      readonly error?: undefined;
    })
  | (CheckedScore & {
      readonly valid: false;
      readonly winningTeam?: undefined;
      readonly refusal: ScoreRefusal;
      /** The refusal in Portuguese. */
      readonly error: string;
    });

type ScoreRules = Pick<DivisionMatchSettings, 'setsPerMatch' | 'tieBreakEnabled' | 'allowAllSetsAfterWinner'>;

/** Removes the sets that lack a number. */
const normalizeSubmittedScore = (score: readonly (MatchSetScore | undefined)[] | undefined): MatchSetScore[] =>
  Array.from(Array.isArray(score) ? score : [], (set) => ({
    teamA: Math.trunc(Number(set?.teamA)),
    teamB: Math.trunc(Number(set?.teamB)),
  })).filter(({ teamA, teamB }) => Number.isFinite(teamA) && Number.isFinite(teamB));

/** The most games of a team in a set. Input fields only show this limit; the validation enforces it. */
export const mostGames = 7;

function refusalOfSet(
  { teamA, teamB }: MatchSetScore,
  setIndex: number,
  tieBreakEnabled: boolean,
): ScoreRefusal | undefined {
  const set = setIndex + 1;
  if (!Number.isInteger(teamA) || !Number.isInteger(teamB)) return new Refusal(scoreRefusals, 'notWhole', set);
  if (teamA < 0 || teamB < 0) return new Refusal(scoreRefusals, 'negative', set);
  if (teamA === teamB) return new Refusal(scoreRefusals, 'tied', set);

  const higher = Math.max(teamA, teamB);
  const lower = Math.min(teamA, teamB);
  if ((higher === 6 && lower <= 4) || (higher === 7 && lower === 5)) return undefined;
  if (higher === 7 && lower === 6) {
    return tieBreakEnabled ? undefined : new Refusal(scoreRefusals, 'noTieBreak', set);
  }
  return new Refusal(scoreRefusals, tieBreakEnabled ? 'invalid' : 'invalidWithoutTieBreak', set);
}

/** The error in Portuguese. */
export const getPadelSetScoreError = (...checked: Parameters<typeof refusalOfSet>): string | undefined =>
  refusalOfSet(...checked)?.message;

export function validateResultScore(
  submitted: readonly (MatchSetScore | undefined)[] | undefined,
  { setsPerMatch, tieBreakEnabled, allowAllSetsAfterWinner }: ScoreRules,
): ScoreValidationResult {
  const score = normalizeSubmittedScore(submitted);
  const refused = (refusal: ScoreRefusal, teamASetWins = 0, teamBSetWins = 0): ScoreValidationResult => ({
    valid: false,
    score,
    teamASetWins,
    teamBSetWins,
    refusal,
    error: refusal.message,
  });
  const most = settledNumber('setsPerMatch', setsPerMatch);
  const toWin = Math.floor(most / 2) + 1;
  if (score.length === 0) return refused(new Refusal(scoreRefusals, 'empty'));
  if (score.length > most) return refused(new Refusal(scoreRefusals, 'tooManySets', most));

  let teamASetWins = 0;
  let teamBSetWins = 0;
  for (const [index, set] of score.entries()) {
    if (!allowAllSetsAfterWinner && Math.max(teamASetWins, teamBSetWins) >= toWin) {
      return refused(new Refusal(scoreRefusals, 'alreadyWon', index + 1));
    }
    const refusal = refusalOfSet(set, index, tieBreakEnabled);
    if (refusal) return refused(refusal);
    if (set.teamA > set.teamB) teamASetWins++;
    else teamBSetWins++;
  }
  if (Math.max(teamASetWins, teamBSetWins) < toWin) {
    return refused(new Refusal(scoreRefusals, 'incomplete', toWin), teamASetWins, teamBSetWins);
  }
  const winningTeam = teamASetWins >= toWin ? 'teamA' : 'teamB';
  return { valid: true, score, teamASetWins, teamBSetWins, winningTeam };
}

/** Returns the played sets. Throws if they are not a valid result. */
export function validScore(
  submitted: readonly MatchSetScore[] | undefined,
  rules: ScoreRules,
): readonly MatchSetScore[] {
  const { score, refusal } = validateResultScore(submitted, rules);
  if (refusal) throw refusal;
  return score;
}

/** The team with more sets; undefined if they have the same number. */
export function winnerOf(score: readonly MatchSetScore[] = []): TeamSide | undefined {
  const lead = score.reduce((sum, { teamA, teamB }) => sum + Math.sign(teamA - teamB), 0);
  if (lead === 0) return undefined;
  return lead > 0 ? 'teamA' : 'teamB';
}

export type MatchOutcome = 'won' | 'lost' | 'undecided';

/** What a score means for one team. A match that was stored without a winner is neither won nor lost. */
export function outcomeFor(team: TeamSide | 'none', score: readonly MatchSetScore[]): MatchOutcome {
  const winner = winnerOf(score);
  if (!winner) return 'undecided';
  return winner === team ? 'won' : 'lost';
}
