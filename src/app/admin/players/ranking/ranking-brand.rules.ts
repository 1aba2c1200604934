import type { League } from '../../../core/data/leagues/league.record';

/** URL of the picture above a league's ranking: its banner, else its logo, else "". */
export const getLeagueRankingBrandAssetUrl = ({ bannerUrl, logoUrl }: League): string => bannerUrl ?? logoUrl ?? '';
