import { inject, Injector } from '@angular/core';

import { loadNeeded } from '../connection/needed-part';

/** Loads the write layer with the first write: it is large, and the first screens rarely write. */
export function injectDataService() {
  const injector = inject(Injector);
  return async () => injector.get((await loadNeeded(() => import('./firebase-data.service'))).FirebaseDataService);
}
