import { pause } from '../tools/time';
import { judgeFailure, type FailureKind } from './failure.rules';

const seconds = 1000;
const always = Infinity;

/**
 * How long each kind of work is retried after a failure, measured from its first attempt. Other failures are reported at
 * once.
 */
const retriedFor = {
  /**
   * A transaction. Firestore's own retries end after five attempts: too few for a busy channel. Ends before
   * `usualPatience`, so that the user sees the reason and not a timeout.
   */
  write: { changed: 15 * seconds, connection: 8 * seconds, late: 8 * seconds, busy: 8 * seconds },
  /**
   * A write to a document that many users change at once, such as a busy channel. The conflict says nothing about what the
   * user does, so they never read of it.
   */
  shared: { changed: always },
  /** What the user has sent. The device keeps it until the server has stored or refused it. */
  sent: { changed: always, connection: always, late: always, busy: always },
  /** What the app needs before it can go on. */
  needed: { connection: always, late: always },
  /** Some browsers never request a failed script again until the app restarts. */
  script: { download: always },
} satisfies Record<string, Partial<Record<FailureKind, number>>>;

/** The pause before each retry of work that is only retried a few times. */
export const pausesOf = {
  /** The live query of a friendly match, after any failure. */
  friendlyMatch: [250, 750, 2 * seconds, 5 * seconds],
  /** A list of what the user may open, after a refusal. The last pause repeats. */
  ownAccess: [seconds, 5 * seconds, 20 * seconds, 60 * seconds],
  /** The first read after a sign-in. The database may not know the new token yet. */
  profile: [200, 600],
  /** A server function whose response was lost on a working connection. */
  lostResponse: [0],
};

/** Clients that disturb each other must not try again at the same time. */
const longestPause = (kind: FailureKind): number => (kind === 'changed' ? 200 : 2 * seconds);

/**
 * Runs `attempt`, and retries it after the failures in the table above. A failed attempt may have succeeded on the
 * server, so `attempt` must be idempotent.
 */
export async function retried<T>(work: keyof typeof retriedFor, attempt: () => Promise<T>): Promise<T> {
  const begun = Date.now();
  const limits: Partial<Record<FailureKind, number>> = retriedFor[work];
  for (;;) {
    try {
      return await attempt();
    } catch (error) {
      const { kind } = judgeFailure(error);
      const limit = limits[kind] ?? 0;
      const isOver = Date.now() - begun >= limit || (limit < always && !navigator.onLine);
      if (isOver) throw error;
      await (limit === always && kind !== 'changed' ? nextConnection() : pause(Math.random() * longestPause(kind)));
    }
  }
}

/** Runs `attempt`, and again after each pause. `prepare` is called before the pause, and throws if a retry is useless. */
export async function retriedAfter<T>(
  pauses: readonly number[],
  attempt: () => Promise<T>,
  prepare: (error: unknown) => unknown,
): Promise<T> {
  for (const length of pauses) {
    try {
      return await attempt();
    } catch (error) {
      await prepare(error);
    }
    await pause(length);
  }
  return attempt();
}

/** Whether what the user has sent is sent again after this failure. */
export const isSentAgain = (failure: unknown): boolean => judgeFailure(failure).kind in retriedFor.sent;

export const untilConnected = <T>(work: () => Promise<T>): Promise<T> => retried('needed', work);
export const untilFree = <T>(write: () => Promise<T>): Promise<T> => retried('shared', write);
export const untilLoaded = <T>(load: () => Promise<T>): Promise<T> => retried('script', load);

export const isConnectionLost = (failure: unknown): boolean =>
  ['connection', 'late'].includes(judgeFailure(failure).kind);

/** Resolves when the device is online again, or after five seconds: not every lost connection counts as offline. */
export const nextConnection = (): Promise<void> =>
  new Promise((resolve) => {
    const stop = () => {
      clearTimeout(timer);
      window.removeEventListener('online', stop);
      resolve();
    };
    const timer = setTimeout(stop, 5 * seconds);
    window.addEventListener('online', stop);
  });
