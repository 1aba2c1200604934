import type { AppLanguage } from '../../core/language/app-language';

const ptPT = {
  read: (columns: string): string => `Colunas lidas: ${columns}`,
  ignored: (columns: string): string => `Colunas que não contam: ${columns}`,
  level: (column: string): string => `Se “${column}” for a divisão, chama “Divisão” à coluna.`,
  pairs: (names: string): string => `Duplas, que contam como dois jogadores: ${names}`,
  noPlayers: (lines: string): string => `Linhas sem jogador, que não contam: ${lines}`,
};
const enGB: typeof ptPT = {
  read: (columns) => `Columns read: ${columns}`,
  ignored: (columns) => `Columns left out: ${columns}`,
  level: (column) => `If “${column}” is the division, name the column “Division”.`,
  pairs: (names) => `Pairs, which count as two players: ${names}`,
  noPlayers: (lines) => `Lines without a player, left out: ${lines}`,
};
const esES: typeof ptPT = {
  read: (columns) => `Columnas leídas: ${columns}`,
  ignored: (columns) => `Columnas que no cuentan: ${columns}`,
  level: (column) => `Si “${column}” es la división, llama “División” a la columna.`,
  pairs: (names) => `Parejas, que cuentan como dos jugadores: ${names}`,
  noPlayers: (lines) => `Líneas sin jugador, que no cuentan: ${lines}`,
};
export const listReadingTexts: Readonly<Record<AppLanguage, typeof ptPT>> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
