import { DestroyRef, effect, EnvironmentInjector, inject, signal, untracked, type Signal } from '@angular/core';

/** Matches end and days turn without any news from the backend. */
const periodMs = 30_000;

/** The time in ms, which passes while `isShown`. */
export function passingTime(isShown: Signal<boolean>): Signal<number> {
  const now = signal(Date.now());
  // The kit puts a hidden page's own effects to sleep, and the clock stops when it is hidden.
  const clock = effect(
    (onCleanup) => {
      if (!isShown()) return;
      const tick = (): void => now.set(Date.now());
      untracked(tick);
      const timer = setInterval(tick, periodMs);
      onCleanup(() => clearInterval(timer));
    },
    { injector: inject(EnvironmentInjector), manualCleanup: true },
  );
  inject(DestroyRef).onDestroy(() => clock.destroy());
  return now.asReadonly();
}
