import { computed, untracked } from '@angular/core';

import { lastingEffect } from '../core/tools/lasting-effect';

/**
 * Calls `start` with each new key, except an empty one. `start` returns a cleanup function, which runs when the key
 * changes or the page is destroyed.
 */
export function followKey(key: () => string, start: (key: string) => () => void): void {
  const wanted = computed(key);
  lastingEffect((onCleanup) => {
    const present = wanted();
    if (present) onCleanup(untracked(() => start(present)));
  });
}
