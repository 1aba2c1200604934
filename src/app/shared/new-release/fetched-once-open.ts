import { effect, inject, signal, type Signal } from '@angular/core';

import { fetchLater } from '../../core/tools/fetch-later';
import { NewReleaseService } from './new-release.service';

interface Layer {
  readonly isOpen: () => unknown;
  readonly close: () => void;
}

/**
 * Whether what a tap opens is here, for a `@defer (when …)`. The framework asks for it once and never again, so that a tap
 * without a line would leave it shut: here that closes the layers, says why, and the next tap asks anew.
 */
export function fetchedOnceOpen(part: () => Promise<unknown>, ...layers: readonly Layer[]): Signal<boolean> {
  const release = inject(NewReleaseService);
  const isHere = signal(false);
  /** What is open may change while its part is on the way: that is no second tap. */
  let isOnTheWay = false;
  void fetchLater(part);

  async function fetchNow(): Promise<void> {
    if (isOnTheWay) return;
    isOnTheWay = true;
    try {
      await part();
      isHere.set(true);
    } catch (error) {
      isOnTheWay = false;
      for (const { isOpen, close } of layers) if (isOpen()) close();
      await release.recover({ error });
    }
  }
  effect(() => {
    if (!isHere() && layers.some(({ isOpen }) => isOpen())) void fetchNow();
  });
  return isHere.asReadonly();
}
