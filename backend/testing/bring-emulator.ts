// Brings the emulator of the hosted database where there is none yet, as the deploy tool does. Prints why, if it can't.
import { execFileSync, spawnSync } from 'node:child_process';

import { findEmulator } from './document-emulator';

function whatIsMissing(): string | undefined {
  if (findEmulator()) return undefined;
  try {
    execFileSync('java', ['-version'], { stdio: 'ignore' });
  } catch {
    return 'Java is not installed';
  }
  const tool = ['--yes', '--package=firebase-tools@14', '-c', 'firebase setup:emulators:firestore'];
  spawnSync('npx', tool, { stdio: ['ignore', 'ignore', 'inherit'] });
  return findEmulator() ? undefined : "the hosted database's emulator can't be had";
}

process.stdout.write(whatIsMissing() ?? '');
