import { signal } from '@angular/core';

import { getMatchValidationItemKey, type MatchItem } from './lists/match-items';

type MatchReference = Pick<MatchItem, 'divisionId' | 'matchId'>;

/** For which matches something is under way: once for each of them, side by side for several. */
export function busyMatches() {
  const busy = signal<ReadonlySet<string>>(new Set());
  const set = (key: string, isBusy: boolean): void =>
    busy.update((keys) => new Set(isBusy ? [...keys, key] : [...keys].filter((other) => other !== key)));
  return {
    has: (match: MatchReference): boolean => busy().has(getMatchValidationItemKey(match)),
    async while<T>(match: MatchReference, work: () => Promise<T>): Promise<T> {
      const key = getMatchValidationItemKey(match);
      set(key, true);
      try {
        return await work();
      } finally {
        set(key, false);
      }
    },
  };
}
