// `npm start`: the app on the local backend with a seeded club, or as you left it. `npm start -- --seed=grande`: with
// another one. `npm start -- --fresh`: from the beginning. `npm start -- --demo`: without any backend.
import { existsSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { root } from './prepare.mjs';
import { answering, freePortAfter, isPortFree, start, startBackend } from './processes.mjs';

const demo = process.argv.includes('--demo');
const fresh = process.argv.includes('--fresh');
const seed = process.argv.find((option) => option.startsWith('--seed='))?.slice('--seed='.length) ?? 'clube';
const appPort = Number(process.env.TOVALO_APP_PORT ?? 4200);
const usualBackendPort = 8787;
const backendPort = Number(process.env.TOVALO_BACKEND_PORT ?? usualBackendPort);

const platform = `plataforma@clube.test   platform admin, at http://admin.localhost:${appPort}`;
const nobody = 'nuno@clube.test         an account without a club';
const club = [
  'ana@clube.test          player (also bruno, carla, duarte, eva, filipe, gil, helena)',
  'rita@clube.test         admin of "Liga de Verão"',
  'olga@clube.test         owner of "Clube Marlume"',
  'sofia@clube.test        owner of "Clube Selvane", which has no league yet',
  nobody,
  platform,
];
const accounts = {
  clube: club,
  grande: [...club, 'p001@clube.test         another player (up to p300)'],
  vazio: ['olga@clube.test         owner of "Clube Novo", which has no league yet', nobody, platform],
  limpo: [platform],
};
if (!accounts[seed]) {
  console.error(`There is no seed "${seed}": take ${Object.keys(accounts).join(', ')}.`);
  process.exit(1);
}

// Each seed goes on where it was left. Two backends never write to the same folder: they can't have the same port.
const data = join(root, '.data', backendPort === usualBackendPort ? seed : `${seed}-${backendPort}`);

const ports = { TOVALO_APP_PORT: appPort, ...(!demo && { TOVALO_BACKEND_PORT: backendPort }) };
const others = [];
for (const [name, port] of Object.entries(ports)) {
  if (await isPortFree(port)) continue;
  console.error(`Port ${port} is taken.`);
  others.push(`${name}=${await freePortAfter(port)}`);
}
if (others.length > 0) {
  const options = process.argv.length > 2 ? ['--', ...process.argv.slice(2)] : [];
  console.error(
    `Stop what runs there (another Tovalo, perhaps), or start on other ports:\n  ${[...others, 'npm start', ...options].join(' ')}`,
  );
  process.exit(1);
}

if (fresh && !demo) rmSync(data, { recursive: true, force: true });
const isKept = existsSync(data);
if (!demo) await startBackend(backendPort, { seed, data });
const app = start('ng', [
  'serve',
  `--configuration=${demo ? 'demo' : 'local'}`,
  `--port=${appPort}`,
  ...(demo ? [] : [`--define=TOVALO_BACKEND_PORT=${backendPort}`]),
]);
app.once('exit', (code) => process.exit(code ?? 1));
await answering(`http://localhost:${appPort}/`);

console.log(`\n  Tovalo is ready: http://localhost:${appPort}`);
if (demo) {
  console.log('  Demo mode: no backend, changes stay in this browser.\n');
} else {
  const password = process.env.TOVALO_SEED_PASSWORD ?? 'Padel2026';
  console.log(`\n  Sign in with one of these, password ${password}:`);
  console.log(`${accounts[seed].map((account) => `    ${account}`).join('\n')}\n`);
  console.log(`  Mails stay here: http://localhost:${backendPort}/mails\n`);
  console.log(
    isKept
      ? '  Everything is as you left it. `npm start -- --fresh` begins anew.\n'
      : '  What you enter stays on this machine until `npm start -- --fresh`.\n',
  );
}
