import { pause } from './time';

/** Time for a slow phone to draw the first page. */
export const quietStart = 5000;

/** Prefetches scripts, because a new release removes them. Ignores failures: they are loaded again on demand. */
export async function fetchLater(...parts: readonly (() => Promise<unknown>)[]): Promise<void> {
  await pause(quietStart);
  for (const part of parts) part().catch(() => undefined);
}

/** For prefetched scripts: opening the page reports the failure. */
export function ignoreFailures(scripts: readonly Promise<unknown>[]): void {
  for (const script of scripts) script.catch(() => undefined);
}
