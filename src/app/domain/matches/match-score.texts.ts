import type { InLanguages } from '../../core/language/app-language';

const sets = (count: number): string => `${count} set${count === 1 ? '' : 's'}`;

/** Why a result is refused. The texts about one set begin with its number, see `setProblemIn`. */
const ptPT = {
  empty: 'Preenche pelo menos um set do resultado.',
  tooManySets: (most: number) => `Este jogo permite no máximo ${sets(most)}.`,
  alreadyWon: (set: number) =>
    `O jogo já tinha vencedor antes do set ${set}. Remove os sets extra ou ativa a opção de jogar todos os sets em Estrutura e Regras.`,
  incomplete: (toWin: number) => `Resultado incompleto: uma equipa tem de ganhar ${sets(toWin)}.`,
  notWhole: (set: number) => `Set ${set}: usa apenas números inteiros.`,
  negative: (set: number) => `Set ${set}: o resultado não pode ter valores negativos.`,
  tied: (set: number) => `Set ${set}: um set não pode terminar empatado.`,
  noTieBreak: (set: number) => `Set ${set}: 7-6 só é permitido quando o tie-break está ativo na liga.`,
  invalid: (set: number) => `Set ${set}: resultado inválido. Usa 6-0 a 6-4, 7-5 ou 7-6.`,
  invalidWithoutTieBreak: (set: number) => `Set ${set}: resultado inválido. Usa 6-0 a 6-4 ou 7-5.`,
};
export type ScoreRefusals = typeof ptPT;

const enGB: ScoreRefusals = {
  empty: 'Enter at least one set.',
  tooManySets: (most) => `This match can have up to ${sets(most)}.`,
  alreadyWon: (set) =>
    `The match was already won before set ${set}. Remove the extra sets, or allow playing all sets under Structure & Rules.`,
  incomplete: (toWin) => `Incomplete result: a team has to win ${sets(toWin)}.`,
  notWhole: (set) => `Set ${set}: use whole numbers only.`,
  negative: (set) => `Set ${set}: the games cannot be negative.`,
  tied: (set) => `Set ${set}: a set cannot end in a tie.`,
  noTieBreak: (set) => `Set ${set}: 7-6 is only allowed if the league plays tie-breaks.`,
  invalid: (set) => `Set ${set}: invalid score. Use 6-0 to 6-4, 7-5 or 7-6.`,
  invalidWithoutTieBreak: (set) => `Set ${set}: invalid score. Use 6-0 to 6-4 or 7-5.`,
};

const esES: ScoreRefusals = {
  empty: 'Rellena al menos un set.',
  tooManySets: (most) => `Este partido permite como máximo ${sets(most)}.`,
  alreadyWon: (set) =>
    `El partido ya tenía ganador antes del set ${set}. Quita los sets extra o activa jugar todos los sets en Estructura y Reglas.`,
  incomplete: (toWin) => `Resultado incompleto: un equipo tiene que ganar ${sets(toWin)}.`,
  notWhole: (set) => `Set ${set}: usa solo números enteros.`,
  negative: (set) => `Set ${set}: los juegos no pueden ser negativos.`,
  tied: (set) => `Set ${set}: un set no puede terminar empatado.`,
  noTieBreak: (set) => `Set ${set}: 7-6 solo se permite si la liga juega tie-break.`,
  invalid: (set) => `Set ${set}: resultado no válido. Usa de 6-0 a 6-4, 7-5 o 7-6.`,
  invalidWithoutTieBreak: (set) => `Set ${set}: resultado no válido. Usa de 6-0 a 6-4 o 7-5.`,
};

export const scoreRefusals: InLanguages<ScoreRefusals> = { 'pt-PT': ptPT, 'en-GB': enGB, 'es-ES': esES };

export interface SetProblem {
  readonly place: number;
  readonly text: string;
}

/** Finds the set that a refusal is about. Such refusals begin with "Set 2: " in all languages. */
export function setProblemIn(refusal: string | null | undefined): SetProblem | undefined {
  const number = /^Set (\d+): /.exec(refusal ?? '')?.[1];
  return refusal && number ? { place: Number(number) - 1, text: refusal } : undefined;
}
