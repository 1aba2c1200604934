import { pause } from '../tools/time';

/** How long a write waits. After that, live queries show it on top of their data. */
const afterWrite = 3000;
/** A server function waits longer, because the app does not know what it has written. So does a reload by the user. */
export const afterFunction = 15_000;
/** Reads one document from the server, not from the cache. */
type Probe = () => Promise<unknown>;
let defaultProbe: Probe | undefined;

export function setDefaultProbe(probe: Probe): void {
  defaultProbe = probe;
}

/**
 * Waits until all listeners have everything that was stored before this call, or for `patience`. Returns whether they
 * have it. To find out, it reads a document from the server: the SDK applies updates in the order in which the
 * server stored them, so the answer to this read comes after them.
 */
export async function caughtUp(probe = defaultProbe, patience = afterWrite): Promise<boolean> {
  // Before the database is open, no listener can be behind.
  if (!probe) return true;
  const answered = probe().then(
    () => true,
    () => false,
  );
  return Promise.race([answered, pause(patience).then(() => false)]);
}
