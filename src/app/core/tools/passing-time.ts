import { DestroyRef, effect, EnvironmentInjector, inject, signal, untracked, type Signal } from '@angular/core';

/**
 * How often the time is updated. Some things change without an update from the backend: a match ends, or a day begins.
 */
const periodMs = 30_000;

/** The current time in milliseconds, updated while `isShown`. */
export function passingTime(isShown: Signal<boolean>): Signal<number> {
  const now = signal(Date.now());
  // Ionic pauses the effects of a hidden page, but this one has to run in order to stop the timer.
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
