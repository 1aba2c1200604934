import { judgeFailure } from './failure.rules';

const patienceMs = 5000;

export const isConnectionLost = (failure: unknown): boolean =>
  ['connection', 'late'].includes(judgeFailure(failure).kind);

/** The device says when it is back; where it does not know, trying tells. */
export const nextConnection = (): Promise<void> =>
  new Promise((resolve) => {
    const stop = () => {
      clearTimeout(timer);
      window.removeEventListener('online', stop);
      resolve();
    };
    const timer = setTimeout(stop, patienceMs);
    window.addEventListener('online', stop);
  });

/** Waits for a part of the app that did not load. A browser may ask for it only once: then the next start has it. */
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

/**
 * Does the work again after each lost connection; whatever else goes wrong ends it. An attempt without an answer may
 * have been carried out, so the work has to notice that itself.
 */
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
