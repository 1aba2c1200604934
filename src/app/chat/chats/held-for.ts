import { computed, DestroyRef, effect, EnvironmentInjector, inject, untracked } from '@angular/core';

/** Calls `hold` for each new key, and the function that it returns when the key changes. Skips an empty key. */
export function heldFor(key: () => string, hold: (key: string) => () => void): void {
  const wanted = computed(key);
  // Ionic pauses the effects of hidden pages, but not those of the app's injector. The cleanup must run then, too.
  const holder = effect(
    (onCleanup) => {
      const present = wanted();
      if (present) onCleanup(untracked(() => hold(present)));
    },
    { injector: inject(EnvironmentInjector), manualCleanup: true },
  );
  inject(DestroyRef).onDestroy(() => holder.destroy());
}
