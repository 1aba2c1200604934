import { safeLocalStorage } from '../../../core/tools/storage';

/** The storage key for pairs of players that an admin has marked as different people on this device. */
export const reviewedPairsKey = (leagueId: string, seasonId: string): string =>
  `tovalo-reviewed-player-risk-pairs:${leagueId}:${seasonId}`;

export function readStoredReviewedPlayerRiskPairs(key: string | undefined): ReadonlySet<string> {
  try {
    const stored: unknown = JSON.parse((key && safeLocalStorage.read(key)) || '{}');
    if (typeof stored !== 'object' || stored === null || Array.isArray(stored)) return new Set();
    return new Set(Object.entries(stored).flatMap(([pair, isReviewed]) => (isReviewed === true ? pair : [])));
  } catch {
    return new Set();
  }
}

export function persistReviewedPlayerRiskPairs(key: string | undefined, pairs: Iterable<string>): void {
  if (key) safeLocalStorage.write(key, JSON.stringify(Object.fromEntries([...pairs].map((pair) => [pair, true]))));
}
