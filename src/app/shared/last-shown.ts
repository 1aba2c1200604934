import { linkedSignal, type Signal } from '@angular/core';

/** A dialog goes on showing what it was about while it closes. */
export const lastShown = <T>(source: () => T | null): Signal<T | null> =>
  linkedSignal<T | null, T | null>({ source, computation: (now, before) => now ?? before?.value ?? null });
