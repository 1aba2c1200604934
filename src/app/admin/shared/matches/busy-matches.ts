import { signal } from '@angular/core';

import type { MatchReference } from '../../../domain/matches/match-changes.rules';

/** Tells the matches of a season apart. */
export const matchKeyOf = ({ divisionId, matchId }: MatchReference): string => `${divisionId}:${matchId}`;

/** For which matches something is under way: once for each of them, side by side for several. */
export function busyMatches() {
  const busy = signal<ReadonlySet<string>>(new Set());
  const has = (match: MatchReference): boolean => busy().has(matchKeyOf(match));
  const set = (key: string, isBusy: boolean): void =>
    busy.update((keys) => new Set(isBusy ? [...keys, key] : [...keys].filter((other) => other !== key)));
  return {
    has,
    /** Does nothing for a match that is busy already. */
    async run<T>(match: MatchReference, work: () => Promise<T>): Promise<T | undefined> {
      if (has(match)) return undefined;
      const key = matchKeyOf(match);
      set(key, true);
      try {
        return await work();
      } finally {
        set(key, false);
      }
    },
  };
}
