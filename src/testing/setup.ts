import { inject, vi } from 'vitest';

import { moveClock } from '../../scripts/moved-clock.mjs';

declare module 'vitest' {
  interface ProvidedContext {
    backendPort: number;
    /** By how much the clock of this run is moved. */
    clockAhead: number;
    /** How many random orders of steps the matches go through. */
    matchOrders: number;
    /** What the long races draw their orders from: the one of a failed run plays it again. */
    raceSeed: number;
  }
}

if (inject('clockAhead')) moveClock(inject('clockAhead'));
(globalThis as { TOVALO_BACKEND_PORT?: number }).TOVALO_BACKEND_PORT = inject('backendPort');

// The files that run in one browser share its storage: each begins as on a device that knows nobody.
localStorage.clear();
sessionStorage.clear();

// As patient as `expect.poll`: the machine may be building beside the tests, and a second is over soon.
const [waitFor, waitUntil] = [vi.waitFor, vi.waitUntil];
const patient = { timeout: 10_000 };
vi.waitFor = (callback, options = patient) => waitFor(callback, options);
vi.waitUntil = (callback, options = patient) => waitUntil(callback, options);
