import { Injectable } from '@angular/core';

const rosterPrefix = 'tovalo-division-members:';

const developmentStoragePrefixes = [
  rosterPrefix,
  'tovalo-match-overrides:',
  'tovalo-chat-draft:',
  'tovalo-admin-mock-',
  'tovalo-seed-',
];

/** Removes what the demo mode and development leave behind in this browser. */
@Injectable({ providedIn: 'root' })
export class AppDataCleanupService {
  /** With a league, the rosters of the others stay. */
  clearLocalDevelopmentState(leagueId?: string): { readonly removedLocalStorageKeys: number } {
    try {
      const isLeftBehind = (key: string) =>
        developmentStoragePrefixes.some((prefix) => key.startsWith(prefix)) &&
        (leagueId === undefined || !key.startsWith(rosterPrefix) || key.startsWith(`${rosterPrefix}${leagueId}:`));
      const keys = Object.keys(localStorage).filter(isLeftBehind);
      for (const key of keys) localStorage.removeItem(key);
      return { removedLocalStorageKeys: keys.length };
    } catch {
      // The browser keeps nothing for the app.
      return { removedLocalStorageKeys: 0 };
    }
  }
}
