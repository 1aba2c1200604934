import { computed, DestroyRef, effect, EnvironmentInjector, inject, untracked } from '@angular/core';

/** Holds what `hold` opens for the present key, and lets go of exactly that when the key changes; "" holds nothing. */
export function heldFor(key: () => string, hold: (key: string) => () => void): void {
  const wanted = computed(key);
  // The kit puts a hidden page's own effects to sleep, and a page lets go when it is hidden.
  const holder = effect(
    (onCleanup) => {
      const present = wanted();
      if (present) onCleanup(untracked(() => hold(present)));
    },
    { injector: inject(EnvironmentInjector), manualCleanup: true },
  );
  inject(DestroyRef).onDestroy(() => holder.destroy());
}
