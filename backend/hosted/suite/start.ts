// Runs the hosted project on this machine, on the port of the local backend, for `npm start -- --firebase` and tests.
import type { AddressInfo } from 'node:net';

import { initializeApp } from 'firebase-admin/app';

import { fileRoutes } from '../../files/file.routes';
import { createLocalServer } from '../../http/server';
import { isSeed, type SeedName } from '../../seeds/seeds';
import type { World } from '../../world';
import { installEmulators, startEmulators } from './emulators';
import { hooks } from './hooks';
import { laySeed } from './lay-seed';
import { createProxy } from './proxy';

const [seed = 'clube'] = process.argv.slice(2);
if (!isSeed(seed)) throw new Error(`Unknown seed "${seed}".`);
const projectId = process.env['TOVALO_PROJECT'] ?? 'demo-tovalo';
const port = Number(process.env['TOVALO_BACKEND_PORT'] ?? 8787);

const problem = installEmulators();
if (problem) {
  console.error(`The Firebase emulators can't start: ${problem}.`);
  // With this exit code, the tests are skipped. All others count as failures.
  process.exit(3);
}
const emulators = await startEmulators(projectId, port, (line) => {
  // Only what our functions log. The rest is in `dist/suites/…/firebase-debug.log`.
  if (/^(>|⚠ +functions)/.test(line) && !line.includes('"severity":"DEBUG"')) console.log(line);
});

const at = (place: 'auth' | 'firestore' | 'functions' | 'hub') => `127.0.0.1:${emulators[place]}`;
// Set after the start, because the emulators set these for the functions themselves.
process.env['METADATA_SERVER_DETECTION'] = 'none';
process.env['FIRESTORE_EMULATOR_HOST'] = at('firestore');
process.env['FIREBASE_AUTH_EMULATOR_HOST'] = at('auth');
initializeApp({ projectId });

/** Files come from the local backend, not from an emulator. Their access rules read the documents of the seed. */
const worlds = new Map<string, World>();
let laidSeed: SeedName | undefined;
let resets = 0;
const files = createLocalServer(fileRoutes, worlds);
await new Promise<void>((resolve) => files.listen(0, '127.0.0.1', resolve));

await reset(seed);
const ports = {
  accounts: emulators.auth,
  documents: emulators.firestore,
  functions: emulators.functions,
  files: (files.address() as AddressInfo).port,
};
createProxy(ports, hooks(projectId, reset)).listen(port, '127.0.0.1');

/**
 * Removes the triggers for documents that the emulators have registered since the last reset. They only register new ones
 * when triggers are turned on again, and each write would then call all of them: after 50 resets, a mail took 45 seconds.
 */
async function removeTriggers(): Promise<void> {
  const { backends } = (await (await fetch(`http://${at('functions')}/backends`)).json()) as {
    backends: { functionTriggers: { id: string; eventTrigger?: { eventType: string } }[] }[];
  };
  const registered = new Map(
    backends.flatMap(({ functionTriggers }) =>
      functionTriggers.flatMap(({ id, eventTrigger }) =>
        eventTrigger?.eventType.includes('.firestore.') ? [[id, eventTrigger.eventType] as const] : [],
      ),
    ),
  );
  for (const [id, eventType] of registered) {
    // Nothing can be removed, only replaced.
    const nothing = {
      database: '(default)',
      namespace: '(default)',
      document: { value: 'none/none', matchType: 'EXACT' },
    };
    const path = `emulator/v1/projects/${projectId}/eventarcTrigger?eventarcTriggerId=${id}-${resets}`;
    const request = { method: 'POST', body: JSON.stringify({ eventType, ...nothing }) };
    const { ok, status } = await fetch(`http://${at('firestore')}/${path}`, request);
    if (!ok) throw new Error(`The trigger ${id} could not be removed: ${status}`);
  }
  resets += 1;
}

/** Replaces all data by a seed. Triggers are off meanwhile, because the seed includes derived rows. */
async function reset(seed: SeedName): Promise<World> {
  const laid = worlds.get(projectId);
  // Seeding the large club takes minutes and fills the emulator's memory. Its tests only read, so it is reused.
  if (laid && seed === 'grande' && seed === laidSeed) return laid;
  laidSeed = undefined;
  const triggers = (state: string) =>
    fetch(`http://${at('hub')}/functions/${state}BackgroundTriggers`, { method: 'PUT' });
  await triggers('disable');
  await removeTriggers();
  const world = await laySeed(seed, projectId);
  worlds.set(projectId, world);
  await triggers('enable');
  laidSeed = seed;
  return world;
}
