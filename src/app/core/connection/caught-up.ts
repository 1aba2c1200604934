import { pause } from '../tools/time';

const longestWait = 3000;
/** Reads one document from the server, not from the cache. */
type Probe = () => Promise<unknown>;
let defaultProbe: Probe | undefined;

export function setDefaultProbe(probe: Probe): void {
  defaultProbe = probe;
}

/**
 * Waits until all listeners have everything that was stored before this call, but at most three seconds. Returns whether
 * they have it. To find out, it reads a document from the server: the SDK applies updates in the order in which the
 * server stored them, so the answer to this read comes after them.
 */
export async function caughtUp(probe = defaultProbe): Promise<boolean> {
  // Before the database is open, no listener can be behind.
  if (!probe) return true;
  const answered = probe().then(
    () => true,
    () => false,
  );
  return Promise.race([answered, pause(longestWait).then(() => false)]);
}
