import { nextConnection, untilLoaded } from '../connection/retries';
import { pause } from './time';

/** How long to wait after the start, so that a slow phone can draw the first page. */
export const quietStart = 5000;

/**
 * Waits five seconds, then loads scripts in advance, one after the other, so that they don't slow down the open page. While
 * the device is offline, it requests no further script, because some browsers never request a failed one again.
 */
export async function fetchLater(...scripts: readonly (() => Promise<unknown>)[]): Promise<void> {
  await pause(quietStart);
  for (const load of scripts) {
    while (!navigator.onLine) await nextConnection();
    await untilLoaded(load);
  }
}

/** Ignores errors of prefetched scripts: the page that needs a script reports them when it opens. */
export function ignoreFailures(scripts: readonly Promise<unknown>[]): void {
  for (const script of scripts) script.catch(() => undefined);
}
