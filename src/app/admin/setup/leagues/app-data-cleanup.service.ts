import { Injectable } from '@angular/core';

import { safeLocalStorage } from '../../../core/tools/storage';

const rosterPrefix = 'tovalo-division-members:';

const developmentStoragePrefixes = [
  rosterPrefix,
  'tovalo-match-overrides:',
  'tovalo-chat-draft:',
  'tovalo-admin-mock-',
  'tovalo-seed-',
];

/** Removes data of demo mode and development from this browser. */
@Injectable({ providedIn: 'root' })
export class AppDataCleanupService {
  /** Removes these data and returns the number of keys. With `leagueId`, the rosters of other leagues stay. */
  clearLocalDevelopmentState(leagueId?: string): { readonly removedLocalStorageKeys: number } {
    const isLeftBehind = (key: string) =>
      developmentStoragePrefixes.some((prefix) => key.startsWith(prefix)) &&
      (leagueId === undefined || !key.startsWith(rosterPrefix) || key.startsWith(`${rosterPrefix}${leagueId}:`));
    const keys = safeLocalStorage.keys().filter(isLeftBehind);
    for (const key of keys) safeLocalStorage.remove(key);
    return { removedLocalStorageKeys: keys.length };
  }
}
