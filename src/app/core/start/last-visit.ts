import { signal } from '@angular/core';

const awaitsBackend = signal(false);

/** Whether the page shows cached data from the last visit. Actions should wait for current data. */
export const showsLastVisit = awaitsBackend.asReadonly();

export const showLastVisit = (isShown: boolean): void => awaitsBackend.set(isShown);
