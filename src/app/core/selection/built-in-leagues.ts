import { InjectionToken } from '@angular/core';

import type { League } from '../data/leagues/league.record';

/** Leagues to fall back on when the user has none. Only demo mode provides them. */
export const builtInLeagues = new InjectionToken<readonly League[]>('built-in leagues', { factory: () => [] });
