import { execFileSync, spawn, spawnSync } from 'node:child_process';
import { existsSync, readdirSync } from 'node:fs';
import { createServer, type AddressInfo } from 'node:net';
import { homedir } from 'node:os';
import { join } from 'node:path';

import { endWithThis } from '../../scripts/prepare.mjs';

const package_ = 'google-cloud-cli-firestore-emulator';

export const hasCommand = (name: string): boolean => spawnSync(name, ['--version'], { stdio: 'ignore' }).status === 0;
export const noJava = 'Java is missing. Install a JDK, version 17 or later';

/** The path of the hosted database's emulator, if the emulator and Java are installed. */
export const findEmulator = (): string | undefined =>
  hasCommand('java') ? (process.env['FIRESTORE_EMULATOR_JAR'] ?? fromPackage() ?? fromDeployTool()) : undefined;

/** Installs the hosted database's emulator if it is missing. Returns the reason if that fails. */
export function installEmulator(): string | undefined {
  if (findEmulator()) return undefined;
  if (!hasCommand('java')) return noJava;
  const tool = ['--yes', '--package=firebase-tools@14', '-c', 'firebase setup:emulators:firestore'];
  spawnSync('npx', tool, { stdio: ['ignore', 'ignore', 'inherit'] });
  return findEmulator() ? undefined : 'the Firestore emulator could not be downloaded. Check your internet connection';
}

function fromPackage(): string | undefined {
  try {
    const files = execFileSync('dpkg', ['-L', package_], { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] });
    return files.split('\n').find((file) => file.endsWith('.jar') && existsSync(file));
  } catch {
    return undefined;
  }
}

/** Returns the path of the emulator that `firebase setup:emulators:firestore` has installed. */
function fromDeployTool(): string | undefined {
  const folder = process.env['FIREBASE_EMULATORS_PATH'] ?? join(homedir(), '.cache/firebase/emulators');
  const jars = existsSync(folder) ? readdirSync(folder).filter((name) => /^cloud-firestore-.*\.jar$/.test(name)) : [];
  const newest = jars.sort((a, b) => a.localeCompare(b, 'en', { numeric: true })).at(-1);
  return newest && join(folder, newest);
}

const freePort = () =>
  new Promise<number>((resolve) => {
    const probe = createServer().listen(0, '127.0.0.1', () => {
      const { port } = probe.address() as AddressInfo;
      probe.close(() => resolve(port));
    });
  });

/** JVM options for a run of a minute or two, in which full optimisation takes longer than it saves. */
export const shortLived = ['-XX:TieredStopAtLevel=1', '-XX:+UseSerialGC'];

export interface DocumentEmulator {
  /** Host and port. */
  readonly address: string;
  stop(): void;
}

/** Returns undefined without an installed emulator, or if the tests run at another date: its clock can't be changed. */
export async function startEmulator(): Promise<DocumentEmulator | undefined> {
  const jar = process.env['TOVALO_CLOCK_AHEAD'] ? undefined : findEmulator();
  if (!jar) return undefined;
  const port = await freePort();
  const main = 'com.google.cloud.datastore.emulator.firestore.CloudFirestore';
  const options = [...shortLived, '-Duser.language=en', '-cp', jar, main, '--host=127.0.0.1', `--port=${port}`];
  const emulator = spawn('java', options, { stdio: 'ignore' });
  endWithThis(emulator);
  return { address: `127.0.0.1:${port}`, stop: () => emulator.kill() };
}

/** Waits until the emulator responds, which takes a while on a busy machine. */
export async function answering(address: string): Promise<void> {
  for (const end = Date.now() + 60_000; ;) {
    try {
      await fetch(`http://${address}`);
      return;
    } catch (error) {
      if (Date.now() > end) throw error;
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
  }
}
