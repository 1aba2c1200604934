import type { InLanguages } from '../../../core/language/app-language';

interface FormulaTexts {
  readonly formula: (base: string, step: string) => string;
  readonly noPlayers: string;
}

/** Explains in one sentence how the ranking awards points. */
export const leagueRankingFormulaTexts: InLanguages<FormulaTexts> = {
  'pt-PT': {
    formula: (base, step) =>
      `o primeiro da Liga 1 ganha ${base} pontos. Depois divide-se ${base} pelo número total de jogadores da liga; esse resultado (${step}) é o valor a subtrair a cada jogador seguinte até ao último jogador da última liga.`,
    noPlayers: 'Ainda não existem jogadores elegíveis para calcular o ranking.',
  },
  'en-GB': {
    formula: (base, step) =>
      `1st place in League 1 earns ${base} points. Then ${base} is divided by the total number of players in the league; that result (${step}) is subtracted from each following player down to the last player in the final league.`,
    noPlayers: 'There are no eligible players to calculate the ranking yet.',
  },
  'es-ES': {
    formula: (base, step) =>
      `El 1.º de la Liga 1 gana ${base} puntos. Después se divide ${base} por el número total de jugadores de la liga; ese resultado (${step}) es el valor que se resta a cada jugador siguiente hasta el último jugador de la última liga.`,
    noPlayers: 'Todavía no hay jugadores elegibles para calcular el ranking.',
  },
};
