import { inject, Injector } from '@angular/core';

import { loadNeeded } from '../connection/needed-part';

/** Most people never send a file: what stores it loads with the first one. */
export function injectFileStorage() {
  const injector = inject(Injector);
  return async () =>
    injector.get((await loadNeeded(() => import('./firebase-storage.service'))).FirebaseStorageService);
}
