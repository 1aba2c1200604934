import { inject, Injector } from '@angular/core';

import { loadNeeded } from '../connection/needed-part';

/** The write layer is large and the first screens rarely write: it loads with the first thing to store. */
export function injectDataService() {
  const injector = inject(Injector);
  return async () => injector.get((await loadNeeded(() => import('./firebase-data.service'))).FirebaseDataService);
}
