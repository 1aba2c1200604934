import { pause } from '../tools/time';

const longestWait = 3000;
/** Reads one document from the server, not from the cache. */
type Probe = () => Promise<unknown>;
let defaultProbe: Probe | undefined;
let isBehind = false;

export function setDefaultProbe(probe: Probe): void {
  defaultProbe = probe;
}

/**
 * Waits until all listeners have everything that was stored before this call, but at most three seconds. To find out,
 * it reads a document from the server: the SDK applies updates in the order in which the server stored them, so the
 * answer to this read comes after them.
 */
export async function caughtUp(probe = defaultProbe): Promise<void> {
  const answered = probe?.().then(
    () => true,
    () => false,
  );
  // Before the database is open, no listener can be behind.
  isBehind = !(await Promise.race([answered ?? true, pause(longestWait)]));
}

/** Whether listeners may lack the last write of this device, because the connection is slow or lost. */
export const areLiveQueriesBehind = (): boolean => isBehind;
