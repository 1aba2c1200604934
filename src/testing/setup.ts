import { inject } from 'vitest';

declare module 'vitest' {
  interface ProvidedContext {
    backendPort: number;
  }
}

(globalThis as { TOVALO_BACKEND_PORT?: number }).TOVALO_BACKEND_PORT = inject('backendPort');
