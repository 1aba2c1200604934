import { CodedError } from '../connection/failure.rules';
import { inTurn } from '../tools/in-turn';

const takeTurn = inTurn();

/**
 * Runs `work` in one tab at a time, in the order of the calls. When a tab is closed, the next one follows. After
 * `isMine` has returned false, another tab may be at work.
 */
export async function inOneTab<T>(name: string, work: (isMine: () => boolean) => Promise<T>): Promise<T> {
  const workWithoutLock = () => takeTurn(name, () => work(() => true));
  // Only pages without HTTPS have no locks.
  if (!('locks' in navigator)) return workWithoutLock();
  // Safari suspends a page that the user has left, and would keep its locks.
  const left = new AbortController();
  const leave = () => left.abort(new CodedError('page-left'));
  const untilLeft = () =>
    new Promise<never>((_, reject) => left.signal.addEventListener('abort', () => reject(left.signal.reason as Error)));
  window.addEventListener('pagehide', leave);
  let hasBegun = false;
  try {
    const run = () => {
      hasBegun = true;
      return Promise.race([work(() => !left.signal.aborted), untilLeft()]);
    };
    return await navigator.locks.request(name, { signal: left.signal }, run);
  } catch (error) {
    if (!left.signal.aborted) {
      if (hasBegun) throw error;
      // A browser that refuses storage also refuses locks.
      return workWithoutLock();
    }
  } finally {
    window.removeEventListener('pagehide', leave);
  }
  await new Promise((resolve) => window.addEventListener('pageshow', resolve, { once: true }));
  return inOneTab(name, work);
}
