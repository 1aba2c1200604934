import { signal } from '@angular/core';

const awaitsBackend = signal(false);

/** What is shown may be as it was when this device was last here: nobody should decide anything by it yet. */
export const showsLastVisit = awaitsBackend.asReadonly();

export const showLastVisit = (isShown: boolean): void => awaitsBackend.set(isShown);
