// Installs the hosted database's emulator if it is missing. Prints the reason if that fails.
import { execFileSync, spawnSync } from 'node:child_process';

import { findEmulator } from './document-emulator';

function installationError(): string | undefined {
  if (findEmulator()) return undefined;
  try {
    execFileSync('java', ['-version'], { stdio: 'ignore' });
  } catch {
    return 'Java is not installed';
  }
  const tool = ['--yes', '--package=firebase-tools@14', '-c', 'firebase setup:emulators:firestore'];
  spawnSync('npx', tool, { stdio: ['ignore', 'ignore', 'inherit'] });
  return findEmulator() ? undefined : "the hosted database's emulator could not be installed";
}

process.stdout.write(installationError() ?? '');
