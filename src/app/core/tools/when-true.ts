import { effect, type Injector } from '@angular/core';

/** Resolves as soon as `condition` is true. It runs again whenever a signal that it reads changes. */
export const whenTrue = (condition: () => boolean, injector: Injector): Promise<void> =>
  new Promise((resolve) => {
    const waiting = effect(
      () => {
        if (!condition()) return;
        waiting.destroy();
        resolve();
      },
      { injector, manualCleanup: true },
    );
  });
