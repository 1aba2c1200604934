import { computed, inject, untracked } from '@angular/core';

import { lastingEffect } from '../tools/lasting-effect';
import type { StoredFields } from './document';
import { DocumentStore } from './document-store';

/**
 * Follows the document at `wantedPath` until the caller is destroyed, and ignores cached versions. `failed` is the
 * console message for errors.
 */
export function followDocument(
  wantedPath: () => string,
  found: (stored: StoredFields | undefined) => void,
  failed: string,
): void {
  const store = inject(DocumentStore);
  const path = computed(wantedPath);
  lastingEffect((onCleanup) => {
    const followed = path();
    if (!followed) return;
    const stop = untracked(() =>
      store.listenToDocument(
        followed,
        (document, fromCache) => {
          // `wantedPath` may have changed before this listener stops.
          if (!fromCache && untracked(path) === followed) found(document?.fields);
        },
        (error) => console.error(failed, error),
      ),
    );
    onCleanup(stop);
  });
}
