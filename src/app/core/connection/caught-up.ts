import { pause } from '../tools/time';

const longestWait = 3000;
/** Asks the server for one document that no live query has. */
type Question = () => Promise<unknown>;
let ofApp: Question | undefined;
let isBehind = false;

export function catchUpWith(question: Question): void {
  ofApp = question;
}

/**
 * Ends once all live queries show what was stored before this call: the SDK applies what its listeners hear in the order in
 * which the server stored it, so one more answer has everything before it.
 */
export async function caughtUp(question = ofApp): Promise<void> {
  const answered = question?.().then(
    () => true,
    () => false,
  );
  isBehind = !(await Promise.race([answered, pause(longestWait)]));
}

/** Whether the live queries may lack what this device has stored last: their line is slow or down. */
export const areLiveQueriesBehind = (): boolean => isBehind;
