import { effect, inject, signal, type Signal } from '@angular/core';

import { fetchLater } from '../../core/tools/fetch-later';
import { NewReleaseService } from './new-release.service';

interface Layer {
  readonly isOpen: () => unknown;
  readonly close: () => void;
}

/**
 * Whether the lazy content of a dialog is loaded, for `@defer (when …)`. Angular doesn't retry a failed `@defer` block.
 * So this loads the script first: a failure closes the dialog and shows why, and the next tap retries.
 */
export function fetchedOnceOpen(part: () => Promise<unknown>, ...layers: readonly Layer[]): Signal<boolean> {
  const release = inject(NewReleaseService);
  const isLoaded = signal(false);
  /** Prevents a second request if the state of a dialog changes while the script loads. */
  let isLoading = false;
  void fetchLater(part);

  async function load(): Promise<void> {
    if (isLoading) return;
    isLoading = true;
    try {
      await part();
      isLoaded.set(true);
    } catch (error) {
      isLoading = false;
      for (const { isOpen, close } of layers) if (isOpen()) close();
      await release.recover({ error });
    }
  }
  effect(() => {
    if (!isLoaded() && layers.some(({ isOpen }) => isOpen())) void load();
  });
  return isLoaded.asReadonly();
}
