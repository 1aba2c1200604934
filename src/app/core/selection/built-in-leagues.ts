import { InjectionToken } from '@angular/core';

import type { League } from '../data/leagues/league.record';

/** What the app shows to whom no league is open. Only the demo mode has some. */
export const builtInLeagues = new InjectionToken<readonly League[]>('built-in leagues', { factory: () => [] });
