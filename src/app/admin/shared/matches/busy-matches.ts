import { signal } from '@angular/core';

import type { MatchReference } from '../../../domain/matches/match-changes.rules';

/** Returns a key that is unique within a season. */
export const matchKeyOf = ({ divisionId, matchId }: MatchReference): string => `${divisionId}:${matchId}`;

/** Tracks which matches have an action in progress. Several matches can be busy at once. */
export function busyMatches() {
  const busy = signal<ReadonlySet<string>>(new Set());
  const has = (match: MatchReference): boolean => busy().has(matchKeyOf(match));
  const set = (key: string, isBusy: boolean): void =>
    busy.update((keys) => new Set(isBusy ? [...keys, key] : [...keys].filter((other) => other !== key)));
  return {
    has,
    /** Does nothing if the match is already busy. */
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
