import type { AppLanguage } from './app-language';

/** Formats points, such as "2,5" or "10 000". Thousands are separated from 10 000 on, as in Portuguese. */
export function formatLeagueRankingPoints(points = 0, language: AppLanguage = 'pt-PT'): string {
  // Adding zero turns -0 into 0.
  const rounded = Number.isFinite(points) ? Math.round(points * 100) / 100 + 0 : 0;
  const [whole = '', decimals] = String(rounded).split('.');
  const grouped = Math.abs(rounded) < 10_000 ? whole : whole.replaceAll(/\B(?=(\d{3})+$)/g, ' ');
  return decimals ? `${grouped}${language === 'en-GB' ? '.' : ','}${decimals}` : grouped;
}

/** Formats a change of points, such as "+1,5", "0" or "-1". */
export const formatSignedPoints = (points: number, language: AppLanguage): string =>
  `${points > 0 ? '+' : ''}${formatLeagueRankingPoints(points, language)}`;
