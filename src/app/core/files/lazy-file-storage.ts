import { inject, Injector } from '@angular/core';

/** Most people never send a file: what stores it loads with the first one. */
export function injectFileStorage() {
  const injector = inject(Injector);
  return async () => injector.get((await import('./firebase-storage.service')).FirebaseStorageService);
}
