import { InjectionToken } from '@angular/core';

/** Prefetches the scripts of the page that follows the sign-in. */
export const FETCH_HOME = new InjectionToken<() => void>('FETCH_HOME', { factory: () => () => undefined });
