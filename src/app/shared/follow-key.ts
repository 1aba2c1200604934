import { computed, DestroyRef, effect, EnvironmentInjector, inject, untracked } from '@angular/core';

/**
 * Calls `start` with each new key, except an empty one. `start` returns a cleanup function, which runs when the key
 * changes or the page is destroyed.
 */
export function followKey(key: () => string, start: (key: string) => () => void): void {
  const wanted = computed(key);
  // Ionic pauses the effects of hidden pages. This one belongs to the app's injector, so its cleanup also runs there.
  const follower = effect(
    (onCleanup) => {
      const present = wanted();
      if (present) onCleanup(untracked(() => start(present)));
    },
    { injector: inject(EnvironmentInjector), manualCleanup: true },
  );
  inject(DestroyRef).onDestroy(() => follower.destroy());
}
