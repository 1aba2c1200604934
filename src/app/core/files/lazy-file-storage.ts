import { inject, Injector } from '@angular/core';

import { loadNeeded } from '../connection/needed-part';

/** Returns a function that loads the upload service on demand, because most users never send a file. */
export function injectFileStorage() {
  const injector = inject(Injector);
  return async () =>
    injector.get((await loadNeeded(() => import('./firebase-storage.service'))).FirebaseStorageService);
}
