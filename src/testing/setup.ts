import { inject } from 'vitest';

declare module 'vitest' {
  interface ProvidedContext {
    backendPort: number;
    /** How many random orders of steps the matches go through. */
    matchOrders: number;
  }
}

(globalThis as { TOVALO_BACKEND_PORT?: number }).TOVALO_BACKEND_PORT = inject('backendPort');

// The files that run in one browser share its storage: each begins as on a device that knows nobody.
localStorage.clear();
sessionStorage.clear();
