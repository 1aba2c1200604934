import { pause } from '../tools/time';

const longestWait = 3000;
let readFromServer: (() => Promise<unknown>) | undefined;

/** `read` asks the server for one document that no live query has. */
export function catchUpWith(read: typeof readFromServer): void {
  readFromServer = read;
}

/**
 * Ends once all live queries show what was stored before this call: the SDK applies what its listeners hear in the order in
 * which the server stored it, so one more answer has everything before it.
 */
export async function caughtUp(): Promise<void> {
  await Promise.race([readFromServer?.().catch(() => undefined), pause(longestWait)]);
}
