import type { AppLanguage } from './app-language';

/** Points, wherever they stand: halves show, and from 10 000 on a space parts the thousands, as Portuguese writes them. */
export function formatLeagueRankingPoints(points = 0, language: AppLanguage = 'pt-PT'): string {
  // Adding zero turns -0 into 0.
  const rounded = Number.isFinite(points) ? Math.round(points * 100) / 100 + 0 : 0;
  const [whole = '', decimals] = String(rounded).split('.');
  const parted = Math.abs(rounded) < 10_000 ? whole : whole.replaceAll(/\B(?=(\d{3})+$)/g, ' ');
  return decimals ? `${parted}${language === 'en-GB' ? '.' : ','}${decimals}` : parted;
}

/** What is added or taken: "+1,5", "0" or "-1". */
export const formatSignedPoints = (points: number, language: AppLanguage): string =>
  `${points > 0 ? '+' : ''}${formatLeagueRankingPoints(points, language)}`;
