import { spawn } from 'node:child_process';
import { existsSync } from 'node:fs';
import { join } from 'node:path';

const script = join(import.meta.dirname, 'lay-sample.mjs');

/**
 * Starts to fill an empty project with a sample club when `firebase emulators:start` loads the functions. It doesn't wait:
 * the emulators give up on functions that take ten seconds to load. A deploy leaves the script out.
 */
export function laySampleClub(): void {
  const isStart = process.env['FUNCTIONS_CONTROL_API'] === 'true' && process.env['FIRESTORE_EMULATOR_HOST'];
  if (isStart && existsSync(script)) {
    spawn(process.execPath, [script], { stdio: ['ignore', 'inherit', 'inherit'], detached: true }).unref();
  }
}
