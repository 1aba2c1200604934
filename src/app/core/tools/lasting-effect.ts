import { DestroyRef, effect, EnvironmentInjector, inject } from '@angular/core';

/** An effect that also runs while its page is hidden: Ionic pauses the page's own effects. */
export function lastingEffect(run: Parameters<typeof effect>[0]): void {
  const follower = effect(run, { injector: inject(EnvironmentInjector), manualCleanup: true });
  inject(DestroyRef).onDestroy(() => follower.destroy());
}
