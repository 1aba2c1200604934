import { spawn } from 'node:child_process';
import { createServer } from 'node:net';
import { endWithThis, root } from './prepare.mjs';

/** Starts a program of the project that ends with this one. */
export function start(command, args, { env = {}, quiet = false, held = false } = {}) {
  const child = spawn(command, args, {
    cwd: root,
    env: { ...process.env, ...env },
    stdio: held ? ['ignore', 'pipe', 'pipe'] : quiet ? ['ignore', 'ignore', 'inherit'] : 'inherit',
    detached: true,
  });
  // What several programs say at once is read one after the other.
  const said = [];
  for (const stream of held ? [child.stdout, child.stderr] : []) stream.on('data', (text) => said.push(text));
  if (held) child.once('close', () => process.stdout.write(Buffer.concat(said)));
  endWithThis(child, { group: true });
  return child;
}

/** Runs a program to its end and answers its exit code. */
export const finish = (command, args, options) =>
  new Promise((resolve) => start(command, args, options).once('exit', (code) => resolve(code ?? 1)));

const given = new Set();

/** Each is given out once: whoever has it may use it minutes later. */
export const freePort = () =>
  new Promise((resolve) => {
    const probe = createServer().listen(0, '127.0.0.1', () => {
      const { port } = probe.address();
      const isNew = !given.has(port);
      given.add(port);
      probe.close(() => resolve(isNew ? port : freePort()));
    });
  });

export const isPortFree = (port) =>
  new Promise((resolve) => {
    const probe = createServer()
      .once('error', () => resolve(false))
      .listen(port, '127.0.0.1', () => probe.close(() => resolve(true)));
  });

export const freePortAfter = async (port) => ((await isPortFree(port + 1)) ? port + 1 : freePortAfter(port + 1));

/** Waits until something answers there. */
export async function answering(address, seconds = 120) {
  for (const end = Date.now() + seconds * 1000; Date.now() < end;) {
    try {
      await fetch(address);
      return;
    } catch {
      await new Promise((resolve) => setTimeout(resolve, 150));
    }
  }
  throw new Error(`Nothing answers at ${address}.`);
}

/**
 * Starts the hosted project on this machine, with the vendor's emulators and our functions in them, once these are
 * built. Answers whether it runs: where they can't be had, it says so.
 */
export async function startHostedProject(port, project) {
  const env = { TOVALO_BACKEND_PORT: String(port), TOVALO_PROJECT: project };
  const suite = start('tsx', ['backend/hosted/suite/start.ts'], { env, quiet: true });
  const end = new Promise((resolve) => suite.once('exit', (code) => resolve(code ?? 1)));
  const code = await Promise.race([end, answering(`http://127.0.0.1:${port}/`, 300).then(() => undefined)]);
  if (code !== undefined && code !== 3) process.exit(1);
  return code === undefined;
}

/** Keeps everything in memory, or in the folder `data`. */
export async function startBackend(port, { seed = 'clube', data = '', clock = {} } = {}) {
  const env = { ...clock, TZ: 'UTC', TOVALO_BACKEND_PORT: String(port), TOVALO_SEED: seed, TOVALO_DATA: data };
  const backend = start('tsx', ['backend/main.ts'], { env, quiet: true });
  backend.once('exit', (code) => code && process.exit(code));
  await answering(`http://127.0.0.1:${port}/`);
}
