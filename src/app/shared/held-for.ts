import { computed, DestroyRef, effect, EnvironmentInjector, inject, untracked } from '@angular/core';

/**
 * Calls `hold` with each new key, except an empty one. `hold` returns a cleanup function, which runs when the key
 * changes or the page is destroyed.
 */
export function heldFor(key: () => string, hold: (key: string) => () => void): void {
  const wanted = computed(key);
  // Ionic pauses the effects of hidden pages. This one belongs to the app's injector, so its cleanup also runs there.
  const holder = effect(
    (onCleanup) => {
      const present = wanted();
      if (present) onCleanup(untracked(() => hold(present)));
    },
    { injector: inject(EnvironmentInjector), manualCleanup: true },
  );
  inject(DestroyRef).onDestroy(() => holder.destroy());
}
