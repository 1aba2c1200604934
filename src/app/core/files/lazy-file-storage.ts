import { inject, Injector } from '@angular/core';

import { loadNeeded } from '../connection/needed-part';

/** Loads the upload code with the first file: most users never send one. */
export function injectFileStorage() {
  const injector = inject(Injector);
  return async () =>
    injector.get((await loadNeeded(() => import('./firebase-storage.service'))).FirebaseStorageService);
}
