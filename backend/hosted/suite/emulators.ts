// Starts the vendor's emulators for accounts, documents and functions.
import { execFileSync, spawn, spawnSync, type ChildProcess } from 'node:child_process';
import { copyFileSync, cpSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type AddressInfo } from 'node:net';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { createInterface } from 'node:readline';

import { endWithThis, root } from '../../../scripts/prepare.mjs';
import { findEmulator, hasCommand, installEmulator, noJava, shortLived } from '../../testing/document-emulator';

const names = ['auth', 'firestore', 'functions', 'hub', 'logging', 'eventarc', 'tasks'] as const;
type Name = (typeof names)[number];
export type Ports = Readonly<Record<Name, number>>;

/** Returns free ports. All are reserved at the same time, so that they differ. `taken` is not used yet, but will be. */
async function freePorts(count: number, taken: number): Promise<number[]> {
  const probes = await Promise.all(
    Array.from({ length: count }, async () => {
      const probe = createServer();
      await new Promise<void>((resolve) => probe.listen(0, '127.0.0.1', resolve));
      return probe;
    }),
  );
  const ports = probes.map((probe) => (probe.address() as AddressInfo).port);
  await Promise.all(probes.map((probe) => new Promise((resolve) => probe.close(resolve))));
  return ports.includes(taken) ? freePorts(count, taken) : ports;
}

/** Wraps the emulator's jar for `java -jar`: Debian's package has no main class in its manifest. */
function wrapJar(jar: string, folder: string): string {
  const [wrapped, manifest] = [join(folder, 'suite.jar'), join(folder, 'suite-manifest.txt')];
  const lines = [
    'Main-Class: com.google.cloud.datastore.emulator.firestore.CloudFirestore',
    // Manifest lines have at most 72 bytes and continue after a space.
    `Class-Path: ${pathToFileURL(jar).href}`.replace(/.{70}/g, '$&\n '),
  ];
  writeFileSync(manifest, `${lines.join('\n')}\n`);
  execFileSync('jar', ['cfm', wrapped, manifest]);
  return wrapped;
}

/** Version 14 of the emulators, because version 15 requires Java 21 and Debian has 17. */
const packages = ['--package=firebase-tools@14'];
const env = {
  ...process.env,
  CI: 'true',
  // The parts that we use need no compiled packages.
  npm_config_ignore_scripts: 'true',
  // Stops the functions from looking for Google credentials on this machine.
  METADATA_SERVER_DETECTION: 'none',
  // On a busy machine, loading the functions takes longer than the default of ten seconds. The emulator would start
  // without them.
  FUNCTIONS_DISCOVERY_TIMEOUT: '120',
  JAVA_TOOL_OPTIONS: shortLived.join(' '),
};

/** Installs the emulators if they are missing. Returns the reason if that fails. */
export function installEmulators(): string | undefined {
  const problem = installEmulator();
  if (problem) return problem;
  // A JRE has no `jar`.
  if (!hasCommand('jar')) return noJava;
  const { status } = spawnSync('npx', ['--yes', ...packages, '-c', 'firebase --version'], { env, stdio: 'ignore' });
  return status === 0 ? undefined : "Firebase's tools could not be downloaded. Check your internet connection";
}

/** `ownPort` is the port on which the caller will listen. The emulators end with this process. */
export async function startEmulators(projectId: string, ownPort: number, hear: (line: string) => void): Promise<Ports> {
  // The emulators only read files from the folder in which they start. Several can start at the same time.
  const folder = join(root, 'dist/suites', projectId);
  mkdirSync(folder, { recursive: true });
  copyFileSync(join(root, 'firestore.rules'), join(folder, 'firestore.rules'));
  cpSync(join(root, 'dist/functions'), join(folder, 'functions'), { recursive: true });
  // `start.ts` fills the project itself.
  rmSync(join(folder, 'functions/lay-sample.mjs'), { force: true });
  const [websocketPort, ...free] = await freePorts(names.length + 1, ownPort);
  const ports = Object.fromEntries(names.map((name, index) => [name, free[index]])) as Ports;
  const { functions, emulators } = JSON.parse(readFileSync(join(root, 'firebase.json'), 'utf8')) as {
    functions: object;
    emulators: object;
  };
  const config = {
    firestore: { rules: 'firestore.rules' },
    functions: { ...functions, source: 'functions' },
    emulators: {
      ...emulators,
      ui: { enabled: false },
      ...Object.fromEntries(names.map((name) => [name, { host: '127.0.0.1', port: ports[name] }])),
      firestore: { host: '127.0.0.1', port: ports.firestore, websocketPort },
    },
  };
  writeFileSync(join(folder, 'suite.json'), JSON.stringify(config, undefined, 2));

  const command = `firebase emulators:start --only=auth,firestore,functions --project=${projectId} --config=suite.json`;
  const suite = spawn('npx', ['--yes', ...packages, '-c', command], {
    cwd: folder,
    env: { ...env, FIRESTORE_EMULATOR_BINARY_PATH: wrapJar(findEmulator()!, folder) },
    stdio: ['ignore', 'pipe', 'inherit'],
    // Without Ctrl+C, which the tool answers by leaving some of its processes behind.
    detached: true,
  });
  endWithThis(suite, 'tree');
  await untilReady(suite, hear);
  return ports;
}

const untilReady = (suite: ChildProcess, hear: (line: string) => void) =>
  new Promise<void>((ready, failed) => {
    suite.once('exit', (code) => failed(new Error(`The emulators exited with code ${code}.`)));
    createInterface(suite.stdout!).on('line', (line) => {
      hear(line);
      if (line.includes('All emulators ready')) ready();
    });
  });
