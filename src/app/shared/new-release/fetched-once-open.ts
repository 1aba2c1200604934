import { afterRenderEffect, inject, signal, type Signal } from '@angular/core';

import { withPatience } from '../../core/connection/patience';
import { whereabouts } from '../../core/tools/whereabouts';
import { NewReleaseService } from './new-release.service';

interface Layer {
  readonly isOpen: () => unknown;
  readonly close: () => void;
}

/**
 * Whether the lazy content of a dialog is loaded, for `@defer (when …)`. Angular doesn't retry a failed `@defer` block.
 * So this loads the script first: a failure closes the dialog and shows why, and the next tap retries. The dialog doesn't
 * open if its user has gone on meanwhile.
 */
export function fetchedOnceOpen(part: () => Promise<unknown>, ...layers: readonly Layer[]): Signal<boolean> {
  const release = inject(NewReleaseService);
  const isLoaded = signal(false);
  /** Prevents a second request if the state of a dialog changes while the script loads. */
  let isLoading = false;

  const close = (): void => layers.filter(({ isOpen }) => isOpen()).forEach((layer) => layer.close());

  async function load(): Promise<void> {
    if (isLoading) return;
    isLoading = true;
    const isHere = whereabouts();
    try {
      await withPatience(part());
      if (!isHere()) close();
      isLoaded.set(true);
    } catch (error) {
      isLoading = false;
      close();
      await release.recover({ error });
    }
  }
  // In the last phase, because some dialogs open before their content.
  afterRenderEffect({
    read: () => {
      if (!isLoaded() && layers.some(({ isOpen }) => isOpen())) void load();
    },
  });
  return isLoaded.asReadonly();
}
