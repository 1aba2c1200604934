import { InjectionToken } from '@angular/core';

/** Fetches the scripts of the page that comes after a sign-in. Whoever leads people there knows which these are. */
export const FETCH_HOME = new InjectionToken<() => void>('FETCH_HOME', { factory: () => () => undefined });
