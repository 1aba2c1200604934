import { settledNumber } from '../../core/data/leagues/league-settings';
import type { MatchSetScore } from '../../core/data/matches/match.record';
import type { DivisionMatchSettings } from './match-settings.rules';

export type TeamSide = 'teamA' | 'teamB';

interface CheckedScore {
  /** The submitted sets, without those that lack a number. */
  readonly score: readonly MatchSetScore[];
  readonly teamASetWins: number;
  readonly teamBSetWins: number;
}

export type ScoreValidationResult =
  | (CheckedScore & { readonly valid: true; readonly winningTeam: TeamSide; readonly error?: undefined })
  | (CheckedScore & { readonly valid: false; readonly winningTeam?: undefined; readonly error: string });

type ScoreRules = Pick<DivisionMatchSettings, 'setsPerMatch' | 'tieBreakEnabled' | 'allowAllSetsAfterWinner'>;

const sets = (count: number): string => `${count} set${count === 1 ? '' : 's'}`;

/** Removes the sets that lack a number. */
const normalizeSubmittedScore = (score: readonly (MatchSetScore | undefined)[] | undefined): MatchSetScore[] =>
  Array.from(Array.isArray(score) ? score : [], (set) => ({
    teamA: Math.trunc(Number(set?.teamA)),
    teamB: Math.trunc(Number(set?.teamB)),
  })).filter(({ teamA, teamB }) => Number.isFinite(teamA) && Number.isFinite(teamB));

/** The most games of a team in a set. Input fields only show this limit; the validation enforces it. */
export const mostGames = 7;

export function getPadelSetScoreError(
  { teamA, teamB }: MatchSetScore,
  setIndex: number,
  tieBreakEnabled: boolean,
): string | undefined {
  const set = `Set ${setIndex + 1}`;
  if (!Number.isInteger(teamA) || !Number.isInteger(teamB)) return `${set}: usa apenas números inteiros.`;
  if (teamA < 0 || teamB < 0) return `${set}: o resultado não pode ter valores negativos.`;
  if (teamA === teamB) return `${set}: um set não pode terminar empatado.`;

  const higher = Math.max(teamA, teamB);
  const lower = Math.min(teamA, teamB);
  if ((higher === 6 && lower <= 4) || (higher === 7 && lower === 5)) return undefined;
  if (higher === 7 && lower === 6) {
    return tieBreakEnabled ? undefined : `${set}: 7-6 só é permitido quando o tie-break está ativo na liga.`;
  }
  return `${set}: resultado inválido. Usa ${tieBreakEnabled ? '6-0 a 6-4, 7-5 ou 7-6' : '6-0 a 6-4 ou 7-5'}.`;
}

export function validateResultScore(
  submitted: readonly (MatchSetScore | undefined)[] | undefined,
  { setsPerMatch, tieBreakEnabled, allowAllSetsAfterWinner }: ScoreRules,
): ScoreValidationResult {
  const score = normalizeSubmittedScore(submitted);
  const refused = (error: string, teamASetWins = 0, teamBSetWins = 0): ScoreValidationResult => ({
    valid: false,
    score,
    teamASetWins,
    teamBSetWins,
    error,
  });
  const most = settledNumber('setsPerMatch', setsPerMatch);
  const toWin = Math.floor(most / 2) + 1;
  if (score.length === 0) return refused('Preenche pelo menos um set do resultado.');
  if (score.length > most) return refused(`Este jogo permite no máximo ${sets(most)}.`);

  let teamASetWins = 0;
  let teamBSetWins = 0;
  for (const [index, set] of score.entries()) {
    if (!allowAllSetsAfterWinner && Math.max(teamASetWins, teamBSetWins) >= toWin) {
      return refused(
        `O jogo já tinha vencedor antes do set ${index + 1}. ` +
          'Remove os sets extra ou ativa a opção de jogar todos os sets em Estrutura e Regras.',
      );
    }
    const error = getPadelSetScoreError(set, index, tieBreakEnabled);
    if (error) return refused(error);
    if (set.teamA > set.teamB) teamASetWins++;
    else teamBSetWins++;
  }
  if (Math.max(teamASetWins, teamBSetWins) < toWin) {
    return refused(`Resultado incompleto: uma equipa tem de ganhar ${sets(toWin)}.`, teamASetWins, teamBSetWins);
  }
  const winningTeam = teamASetWins >= toWin ? 'teamA' : 'teamB';
  return { valid: true, score, teamASetWins, teamBSetWins, winningTeam };
}

/** Returns the played sets. Throws if they are not a valid result. */
export function validScore(
  submitted: readonly MatchSetScore[] | undefined,
  rules: ScoreRules,
): readonly MatchSetScore[] {
  const { score, error } = validateResultScore(submitted, rules);
  if (error !== undefined) throw new Error(error);
  return score;
}

/** The team with more sets; undefined if they have the same number. */
export function winnerOf(score: readonly MatchSetScore[] = []): TeamSide | undefined {
  const lead = score.reduce((sum, { teamA, teamB }) => sum + Math.sign(teamA - teamB), 0);
  if (lead === 0) return undefined;
  return lead > 0 ? 'teamA' : 'teamB';
}

/** What a score means for one team. A match that was stored without a winner is neither won nor lost. */
export function outcomeFor(team: TeamSide | 'none', score: readonly MatchSetScore[]): 'won' | 'lost' | 'undecided' {
  const winner = winnerOf(score);
  if (!winner) return 'undecided';
  return winner === team ? 'won' : 'lost';
}
