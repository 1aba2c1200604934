import { inject, vi } from 'vitest';

import { moveClock } from '../../scripts/moved-clock.mjs';

declare module 'vitest' {
  interface ProvidedContext {
    backendPort: number;
    /** Offset of this run's clock, in milliseconds. */
    clockAhead: number;
    /** Number of random step orders in the match tests. */
    matchOrders: number;
    /** Seed for the random orders in the race tests. Pass the seed of a failed run to replay it. */
    raceSeed: number;
  }
}

if (inject('clockAhead')) moveClock(inject('clockAhead'));
(globalThis as { TOVALO_BACKEND_PORT?: number }).TOVALO_BACKEND_PORT = inject('backendPort');

// Test files in one browser share its storage, so each one starts by clearing it.
localStorage.clear();
sessionStorage.clear();

// The default of one second is too short on a busy machine. Use the timeout of `expect.poll`.
const [waitFor, waitUntil] = [vi.waitFor, vi.waitUntil];
const patient = { timeout: 10_000 };
vi.waitFor = (callback, options = patient) => waitFor(callback, options);
vi.waitUntil = (callback, options = patient) => waitUntil(callback, options);
