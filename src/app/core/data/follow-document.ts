import { computed, DestroyRef, effect, EnvironmentInjector, inject, untracked } from '@angular/core';

import type { StoredFields } from './document';
import { DocumentStore } from './document-store';

/**
 * As long as the caller lives, tells what the backend holds at `place`, and each change of it; nothing while `place` is
 * empty. `failed` begins the line in the console when it can't be followed.
 */
export function followDocument(
  place: () => string,
  found: (stored: StoredFields | undefined) => void,
  failed: string,
): void {
  const store = inject(DocumentStore);
  const path = computed(place);
  const follower = effect(
    (onCleanup) => {
      const followed = path();
      if (!followed) return;
      const stop = untracked(() =>
        store.listenToDocument(
          followed,
          (document, fromCache) => {
            // The caller may follow another document before this listener stops.
            if (!fromCache && untracked(path) === followed) found(document?.fields);
          },
          (error) => console.error(failed, error),
        ),
      );
      onCleanup(stop);
    },
    // Ionic puts a hidden page's own effects to sleep; the app's injector keeps this one awake.
    { injector: inject(EnvironmentInjector), manualCleanup: true },
  );
  inject(DestroyRef).onDestroy(() => follower.destroy());
}
