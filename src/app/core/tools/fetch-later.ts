import { pause } from './time';

/** How long to wait after the start, so that a slow phone can draw the first page. */
export const quietStart = 5000;

/**
 * Waits five seconds, then prefetches scripts, because a new release removes them from the server. Ignores failures:
 * the scripts are loaded again on demand.
 */
export async function fetchLater(...parts: readonly (() => Promise<unknown>)[]): Promise<void> {
  await pause(quietStart);
  for (const part of parts) part().catch(() => undefined);
}

/** Ignores errors of prefetched scripts: the page that needs a script reports them when it opens. */
export function ignoreFailures(scripts: readonly Promise<unknown>[]): void {
  for (const script of scripts) script.catch(() => undefined);
}
