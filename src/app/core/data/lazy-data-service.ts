import { inject, Injector } from '@angular/core';

/** The write layer is large and the first screens rarely write: it loads with the first thing to store. */
export function injectDataService() {
  const injector = inject(Injector);
  return async () => injector.get((await import('./firebase-data.service')).FirebaseDataService);
}
