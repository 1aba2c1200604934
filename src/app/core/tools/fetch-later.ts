import { pause } from './time';

/** A slow phone has the first page to itself. */
export const quietStart = 5000;

/**
 * Fetches what a tap needs before anybody taps: after a release it is gone. What fails here is asked for by the tap.
 */
export async function fetchLater(...parts: readonly (() => Promise<unknown>)[]): Promise<void> {
  await pause(quietStart);
  for (const part of parts) part().catch(() => undefined);
}

/** For scripts that are fetched before anybody needs them: what fails here is told when the page itself is opened. */
export function ignoreFailures(scripts: readonly Promise<unknown>[]): void {
  for (const script of scripts) script.catch(() => undefined);
}
