import { spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { endWithThis, root } from './prepare.mjs';

/** Starts a child process that ends with this one. With `held`, it prints its output when it has ended. */
export function start(command, args, { env = {}, quiet = false, held = false } = {}) {
  const child = spawn(command, args, {
    cwd: root,
    env: { ...process.env, ...env },
    stdio: held ? ['ignore', 'pipe', 'pipe'] : quiet ? ['ignore', 'ignore', 'inherit'] : 'inherit',
    detached: true,
  });
  // Keeps the output of parallel processes from mixing.
  const said = [];
  for (const stream of held ? [child.stdout, child.stderr] : []) stream.on('data', (text) => said.push(text));
  if (held) child.once('close', () => process.stdout.write(Buffer.concat(said)));
  endWithThis(child, 'group');
  return child;
}

/** Runs a program and resolves with its exit code. */
export const finish = (command, args, options) =>
  new Promise((resolve) => start(command, args, options).once('exit', (code) => resolve(code ?? 1)));

const given = new Set();

/** Finds a free port. Returns each port only once, because its owner may start to listen minutes later. */
export const freePort = () =>
  new Promise((resolve) => {
    const probe = createServer().listen(0, '127.0.0.1', () => {
      const { port } = probe.address();
      const isNew = !given.has(port);
      given.add(port);
      probe.close(() => resolve(isNew ? port : freePort()));
    });
  });

/** Both addresses of "localhost": browsers may use either. */
const localAddresses = ['127.0.0.1', '::1'];

export const isPortFree = async (port) =>
  (await Promise.all(localAddresses.map((address) => isFreeAt(address, port)))).every(Boolean);

const isFreeAt = (address, port) =>
  new Promise((resolve) => {
    const probe = createServer()
      // Some machines have no IPv6.
      .once('error', ({ code }) => resolve(['EADDRNOTAVAIL', 'EAFNOSUPPORT'].includes(code)))
      .listen(port, address, () => probe.close(() => resolve(true)));
  });

export const freePortAfter = async (port) => ((await isPortFree(port + 1)) ? port + 1 : freePortAfter(port + 1));

/** Waits until a server responds at the address. Without a limit, the caller must notice when the server has ended. */
export async function answering(address, seconds = 120) {
  for (const end = Date.now() + seconds * 1000; Date.now() < end;) {
    try {
      await fetch(address);
      return;
    } catch {
      await new Promise((resolve) => setTimeout(resolve, 150));
    }
  }
  throw new Error(`No response from ${address}.`);
}

/**
 * Starts the Firebase emulators with the built functions. Resolves with false if they can't be installed, after printing
 * the reason.
 */
export async function startHostedProject(port, project, { seed = 'clube', quiet = true } = {}) {
  const env = { TOVALO_BACKEND_PORT: String(port), TOVALO_PROJECT: project };
  const suite = start('tsx', ['backend/hosted/suite/start.ts', seed], { env, quiet });
  const end = new Promise((resolve) => suite.once('exit', (code) => resolve(code ?? 1)));
  const code = await Promise.race([end, answering(`http://127.0.0.1:${port}/`, 300).then(() => undefined)]);
  if (code !== undefined && code !== 3) process.exit(1);
  return code === undefined;
}

/** Starts the local backend. It stores its data in the folder `data`, or in memory if there is none. */
export async function startBackend(port, { seed = 'clube', data = '', clock = {} } = {}) {
  const env = { ...clock, TZ: 'UTC', TOVALO_BACKEND_PORT: String(port), TOVALO_SEED: seed, TOVALO_DATA: data };
  const backend = start('tsx', ['backend/main.ts'], { env, quiet: true });
  backend.once('exit', (code) => process.exit(code || 1));
  await answering(`http://127.0.0.1:${port}/`, Infinity);
}
