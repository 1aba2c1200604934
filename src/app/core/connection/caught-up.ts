import { pause } from '../tools/time';

const longestWait = 3000;
/** Asks the server for one document that no live query has. */
type Question = () => Promise<unknown>;
let ofApp: Question | undefined;

export function catchUpWith(question: Question): void {
  ofApp = question;
}

/**
 * Ends once all live queries show what was stored before this call: the SDK applies what its listeners hear in the order in
 * which the server stored it, so one more answer has everything before it.
 */
export async function caughtUp(question = ofApp): Promise<void> {
  await Promise.race([question?.().catch(() => undefined), pause(longestWait)]);
}
