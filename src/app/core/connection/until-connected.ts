import { judgeFailure } from './failure.rules';

const retryAfterMs = 5000;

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
    const timer = setTimeout(stop, retryAfterMs);
    window.addEventListener('online', stop);
  });

/** Retries until the script loads. Some browsers never request a failed script again until the app restarts. */
export async function untilLoaded<T>(load: () => Promise<T>): Promise<T> {
  for (;;) {
    try {
      return await load();
    } catch (error) {
      if (judgeFailure(error).kind !== 'download') throw error;
      await nextConnection();
    }
  }
}

/** Retries `work` after each lost connection. The failed attempt may have succeeded, so `work` must be idempotent. */
export async function untilConnected<T>(work: () => Promise<T>): Promise<T> {
  for (;;) {
    try {
      return await work();
    } catch (error) {
      if (!isConnectionLost(error)) throw error;
      await nextConnection();
    }
  }
}
