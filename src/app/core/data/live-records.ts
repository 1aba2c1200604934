import { DestroyRef, effect, EnvironmentInjector, inject, signal, untracked, type Signal } from '@angular/core';

import type { Unsubscribe } from './document';

/** Starts one listener of the read layer and answers how to stop it. */
export type LiveSource<T> = (found: (records: T) => void, failed: (message: string) => void) => Unsubscribe;

/** Follows `source` with one listener, or none while it returns undefined. Undefined until the first answer. */
export function liveRecords<T>(
  source: () => LiveSource<T> | undefined,
  failed: (message: string) => void = (message) => console.error('A live listener failed:', message),
): Signal<T | undefined> {
  const records = signal<T | undefined>(undefined);
  // Ionic puts a hidden page's own effects to sleep; the app's injector keeps this one awake.
  const follower = effect(
    (onCleanup) => {
      const start = source();
      records.set(undefined);
      if (start) onCleanup(untracked(() => start((found) => records.set(found), failed)));
    },
    { injector: inject(EnvironmentInjector), manualCleanup: true },
  );
  inject(DestroyRef).onDestroy(() => follower.destroy());
  return records.asReadonly();
}
