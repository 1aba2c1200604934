// `npm start` runs the app on the local backend with a seeded club, and keeps its data for the next start.
// `--seed=grande` takes another club, `--fresh` discards the stored data, `--demo` runs without a backend.
// `--firebase` runs the app on the Firebase emulators, which discard their data at the end.
import { existsSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './prepare.mjs';
import { answering, finish, freePortAfter, isPortFree, start, startBackend, startHostedProject } from './processes.mjs';

const demo = process.argv.includes('--demo');
const firebase = !demo && process.argv.includes('--firebase');
const fresh = process.argv.includes('--fresh');
const seed = process.argv.find((option) => option.startsWith('--seed='))?.slice('--seed='.length) ?? 'clube';
const appPort = Number(process.env.TOVALO_APP_PORT ?? 4200);
const usualBackendPort = 8787;
const backendPort = Number(process.env.TOVALO_BACKEND_PORT ?? usualBackendPort);

const platform = `plataforma@clube.test   platform admin, at http://admin.localhost:${appPort}`;
const withoutClub = 'nuno@clube.test         an account without a club';
const club = [
  'ana@clube.test          player (also bruno, carla, duarte, eva, filipe, gil, helena)',
  'rita@clube.test         admin of "Liga de Verão"',
  'olga@clube.test         owner of "Clube Marlume"',
  'sofia@clube.test        owner of "Clube Selvane", which has no league yet',
  withoutClub,
  platform,
];
const accounts = {
  clube: club,
  antigo: club,
  grande: [...club, 'p001@clube.test         another player (up to p300)'],
  vazio: ['olga@clube.test         owner of "Clube Novo", which has no league yet', withoutClub, platform],
  limpo: [platform],
};
if (!accounts[seed]) {
  console.error(`There is no seed "${seed}". Choose one of ${Object.keys(accounts).join(', ')}.`);
  process.exit(1);
}

// One folder for each seed and port, so that two backends never write to the same folder.
const data = join(root, '.data', backendPort === usualBackendPort ? seed : `${seed}-${backendPort}`);

const ports = { TOVALO_APP_PORT: appPort, ...(!demo && { TOVALO_BACKEND_PORT: backendPort }) };
const others = [];
let areFree = true;
for (const [name, port] of Object.entries(ports)) {
  const isFree = await isPortFree(port);
  if (!isFree) console.error(`Port ${port} is in use.`);
  areFree &&= isFree;
  if (!isFree || process.env[name]) others.push(`${name}=${isFree ? port : await freePortAfter(port)}`);
}
if (!areFree) {
  const options = process.argv.length > 2 ? ['--', ...process.argv.slice(2)] : [];
  console.error(
    `Stop the program that uses it (perhaps another Tovalo), or start on other ports:\n  ${[...others, 'npm start', ...options].join(' ')}`,
  );
  process.exit(1);
}

/** Projects with the prefix "demo-" only exist in the emulators. */
const emulated = 'demo-tovalo';

async function startEmulators() {
  console.log('Starting the Firebase emulators. This takes about a minute…');
  if (await finish('node', ['scripts/build-functions.mjs'], { quiet: true })) process.exit(1);
  if (await startHostedProject(backendPort, emulated, { seed, quiet: false })) return;
  console.error('Without them, `npm start` runs the app on its own local backend.');
  process.exit(1);
}

if (fresh && !demo && !firebase) rmSync(data, { recursive: true, force: true });
const isKept = existsSync(data);
if (firebase) await startEmulators();
else if (!demo) await startBackend(backendPort, { seed, data });
const app = start('ng', [
  'serve',
  `--configuration=${demo ? 'demo' : 'local'}`,
  `--port=${appPort}`,
  ...(demo ? [] : [`--define=TOVALO_BACKEND_PORT=${backendPort}`]),
  ...(firebase ? [`--define=TOVALO_PROJECT="${emulated}"`] : []),
]);
app.once('exit', (code) => process.exit(code ?? 1));
// On a slow computer, the first build takes minutes.
await answering(`http://localhost:${appPort}/`, Infinity);

console.log(`\n  Tovalo is ready: http://localhost:${appPort}`);
if (demo) {
  console.log('  Demo mode: there is no backend, and a reload discards most changes.\n');
} else {
  const password = process.env.TOVALO_SEED_PASSWORD ?? 'Padel2026';
  console.log(`\n  Sign in with one of these, password ${password}:`);
  console.log(`${accounts[seed].map((account) => `    ${account}`).join('\n')}\n`);
  console.log(`  Mails are not sent. Read them at http://localhost:${backendPort}/mails\n`);
  if (firebase) console.log('  The emulators discard your data when you stop them.\n');
  else if (isKept) console.log('  Your data from the last start is still there. `npm start -- --fresh` discards it.\n');
  else console.log('  Your data stays on this machine until `npm start -- --fresh`.\n');
}
