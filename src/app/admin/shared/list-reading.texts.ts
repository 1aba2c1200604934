import type { AppLanguage } from '../../core/language/app-language';

const ptPT = {
  read: (columns: string): string => `Colunas lidas: ${columns}`,
  ignored: (columns: string): string => `Colunas que não contam: ${columns}`,
  noPlayers: (lines: string): string => `Linhas sem jogador, que não contam: ${lines}`,
};
const enGB: typeof ptPT = {
  read: (columns) => `Columns read: ${columns}`,
  ignored: (columns) => `Columns left out: ${columns}`,
  noPlayers: (lines) => `Lines without a player, left out: ${lines}`,
};
const esES: typeof ptPT = {
  read: (columns) => `Columnas leídas: ${columns}`,
  ignored: (columns) => `Columnas que no cuentan: ${columns}`,
  noPlayers: (lines) => `Líneas sin jugador, que no cuentan: ${lines}`,
};
export const listReadingTexts: Readonly<Record<AppLanguage, typeof ptPT>> = {
  'pt-PT': ptPT,
  'en-GB': enGB,
  'es-ES': esES,
};
