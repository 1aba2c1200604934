import { signal } from '@angular/core';

import type { League } from '../data/leagues/league.record';
import { isUnfinishedLeague } from '../data/leagues/unfinished-league';
import { safeLocalStorage } from '../tools/storage';

/** How often a device that is storing a new league renews its `setupUpdatedAt`. */
export const signOfLifeMs = 15_000;
/** After this time without a sign, the device must have stopped. */
const longestSilenceMs = 3 * signOfLifeMs;

const textKey = (leagueId: string): string => `tovalo-unfinished-league:${leagueId}`;

/** The pasted list of players for a league that this device has not stored completely. */
export const enteredPlayersOf = (leagueId: string): string | undefined => safeLocalStorage.read(textKey(leagueId));
export const keepEnteredPlayersOf = (leagueId: string, text: string): void =>
  safeLocalStorage.write(textKey(leagueId), text);
export const forgetEnteredPlayersOf = (leagueId: string): void => safeLocalStorage.remove(textKey(leagueId));

/** The leagues that this page is storing. */
const storedHere = signal<readonly string[]>([]);
/** Call the returned function at the end. */
export function noteStoring(leagueId: string): () => void {
  storedHere.update((ids) => [...ids, leagueId]);
  return () => storedHere.update((ids) => ids.filter((id) => id !== leagueId));
}

/** "storing" while a device stores the new league, "unfinished" if that device has stopped before the end. */
export type LeagueSetupState = 'done' | 'storing' | 'unfinished';

export function setupStateOf(
  league: Pick<League, 'id' | 'setupStatus' | 'setupUpdatedAt'>,
  now: number,
): LeagueSetupState {
  if (!isUnfinishedLeague(league)) return 'done';
  if (storedHere().includes(league.id)) return 'storing';
  // The device that has begun need not wait for a sign of itself.
  if (enteredPlayersOf(league.id) !== undefined) return 'unfinished';
  return now - Date.parse(league.setupUpdatedAt ?? '') < longestSilenceMs ? 'storing' : 'unfinished';
}
