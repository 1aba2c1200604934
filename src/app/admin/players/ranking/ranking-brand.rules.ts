/** URL of the picture above a league's ranking: its banner, else its logo, else "". */
export function getLeagueRankingBrandAssetUrl(league: unknown): string {
  if (typeof league !== 'object' || league === null) return '';
  const fields = new Map<string, unknown>(Object.entries(league));
  const addresses = ['bannerUrl', 'logoUrl', 'banner', 'logo'].map((name) => fields.get(name));
  return addresses.find((address): address is string => typeof address === 'string' && address !== '') ?? '';
}
