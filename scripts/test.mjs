// `npm test`: everything. `npm test -- rules app backend roads hosted` runs the named parts only: the rules take seconds.
// `npm test -- src/app/core/names tests/profile.test.ts` runs the tests of these folders and files, of whatever part;
// what begins with a dash goes to the program that runs them, with all behind it: `-g 'a name'` for a road.
// Tests start at the same moment on every day: see `usualMoment`. `TOVALO_NOW=2027-03-28T00:50 npm test` starts them at
// another one (UTC), `TOVALO_NOW=now npm test` at the present.
// `npm test -- access` asks the access rules alone who may do what: half a minute, a part of `backend`.
// `npm test -- hosted-all` takes all roads to the hosted project instead of a handful: a quarter of an hour.
import { execFileSync } from 'node:child_process';
import { mkdtempSync } from 'node:fs';
import { availableParallelism, tmpdir } from 'node:os';
import { join } from 'node:path';
import { ensureChromium } from './prepare.mjs';
import { isBuiltForRoads, markBuiltForRoads, namedTests } from './named-tests.mjs';
import { answering, finish, freePort, start, startBackend, startHostedProject } from './processes.mjs';
import { readReport } from './test-report.mjs';

/**
 * A Wednesday, 10:00 in Lisbon. The seeds hold weekly events beside events "in three days", so their order would change
 * with the weekday. Later than all dates in the code, such as those of the demo leagues.
 */
const usualMoment = '2027-05-12T09:00';
const { TOVALO_NOW: givenMoment } = process.env;
const clock = clockAt(givenMoment || usualMoment);

const said = process.argv.slice(2);
const firstOption = said.findIndex((word) => word.startsWith('-'));
const names = firstOption < 0 ? said : said.slice(0, firstOption);
const options = firstOption < 0 ? [] : said.slice(firstOption);
const named = namedTests(names.filter((name) => name.includes('/')));
const wanted = [...names.filter((name) => !name.includes('/')), ...named.keys()];
const reports = join(mkdtempSync(join(tmpdir(), 'tovalo-tests-')), 'of-');
const total = { passed: 0, late: [], failed: [] };

const port = await freePort();
const env = {
  // Not the machine's time zone: the players are in Lisbon. The local backend runs in UTC, like the hosted functions.
  TZ: 'Europe/Lisbon',
  TOVALO_BACKEND_PORT: String(port),
  TOVALO_APP_PORT: String(await freePort()),
};

/** Roads that also run on the hosted project, with the vendor's emulators in the place of our backend. */
const hostedRoads = [
  'a new player signs up',
  'someone without a club asks to join one',
  'a result goes its whole way in the chat',
  'a club is created with its owner',
];
const shards = Math.max(3, availableParallelism() - 2);
/**
 * All roads, each group on emulators of its own: these keep every version of every document and look through all of
 * them, so a large club, or a long evening, slows down whatever comes after it.
 */
const allHostedRoads = [
  ['--grep=large club', '--grep-invert=nothing moves under the thumb'],
  ...Array.from({ length: shards }, (_, index) => [
    `--shard=${index + 1}/${shards}`,
    '--grep-invert=large club|nothing moves under the thumb',
  ]),
];

const inNode = (config) => ({
  command: ['vitest', 'run', `--config=${config}`, '--reporter=default', '--reporter=json'],
  report: '--outputFile.json=',
});
const parts = {
  rules: inNode('vitest.rules.config.ts'),
  backend: inNode('backend/vitest.config.ts'),
  access: inNode('backend/vitest.config.ts'),
  app: {
    command: ['ng', 'test', '--reporters=default', '--reporters=json'],
    report: '--output-file=',
  },
  roads: { command: ['playwright', 'test'] },
  hosted: { command: ['playwright', 'test', '--workers=1'] },
};

/** What this machine can't run, said where nobody has to look for it: at the end. */
const leftOut = [];

const areAllHosted = wanted.includes('hosted-all');
const isWanted = (name) =>
  (wanted.length === 0 && name !== 'access') || wanted.includes(name) || (name === 'hosted' && areAllHosted);
/** Why the vendor's emulators can't run here. */
const noEmulator =
  isWanted('backend') || isWanted('hosted')
    ? execFileSync('tsx', ['backend/testing/bring-emulator.ts'], {
        encoding: 'utf8',
        stdio: ['ignore', 'pipe', 'inherit'],
      })
    : '';
/**
 * Nothing moves the clock of the vendor's emulators, so the tests that ask them use the real one and must pass on every
 * weekday: roads on the hosted project always, the backend's tests unless a moment is given, which leaves the emulator out.
 */
const hasRealClock = (name) => name === 'hosted' || (name === 'backend' && !noEmulator && !givenMoment);
// `access` and `rules` run without a browser.
if (['app', 'backend', 'roads', 'hosted'].some(isWanted)) env.CHROME_BIN = ensureChromium();
let failed = false;

/** One of them may speak while it runs, the others when they have ended. */
async function run(name, { held = false, only = [], ...own } = {}) {
  if (!isWanted(name)) return;
  const { command, report } = parts[name];
  only = [...(named.get(name) ?? only), ...options];
  const file = join(mkdtempSync(reports), `${name}.json`);
  const code = await finish(command[0], [...command.slice(1), ...only, ...(report ? [report + file] : [])], {
    env: { ...env, ...(hasRealClock(name) ? {} : clock), TOVALO_ROAD_REPORT: file, ...own },
    held,
  });
  try {
    const found = readReport(file);
    total.passed += found.passed;
    total.late.push(...found.late);
    total.failed.push(...found.failed);
  } catch {
    total.failed.push({ name: `the ${name} tests`, why: 'They left no report: what they printed tells more.' });
    failed = true;
  }
  failed ||= code !== 0;
}

async function runHosted() {
  if (!isWanted('hosted')) return;
  if (!noEmulator && (await finish('node', ['scripts/build-functions.mjs']))) process.exit(1);
  const groups = areAllHosted ? allHostedRoads : [[`--grep=${hostedRoads.join('|')}`]];
  const running = [];
  for (const [index, only] of groups.entries()) {
    const port = String(await freePort());
    const project = `demo-tovalo-${index + 1}`;
    if (noEmulator || !(await startHostedProject(port, project))) {
      leftOut.push(`the roads on the hosted project: ${noEmulator || "the vendor's tools can't be had"}`);
      break;
    }
    running.push(runOnHosted(port, project, [...only, `--output=test-results/${project}`]));
  }
  await Promise.all(running);
}

async function runOnHosted(port, project, only) {
  const own = { TOVALO_BACKEND_PORT: port, TOVALO_PROJECT: project };
  await run('hosted', { held: wanted.length !== 1, only, ...own });
  // Another part may fail while this one is waited for.
  if (await lacksIndexes(port)) failed = true;
}

if (noEmulator && isWanted('backend'))
  leftOut.push(`what the backend's tests ask the vendor's emulator: ${noEmulator}`);

// Most of a test is waiting, so the parts run side by side; the roads need the app built.
const build = async () => {
  if (named.has('roads') && isBuiltForRoads()) return;
  const begun = new Date();
  if (await finish('node', ['scripts/build.mjs', '--configuration=production,local'], { held: true })) process.exit(1);
  markBuiltForRoads(begun);
};
const serveBuilt = async () => {
  if (!isWanted('roads') && !isWanted('hosted')) return;
  await build();
  // Not Playwright's `webServer`: a SIGTERM ends Playwright, and leaves that server running.
  start('node', ['scripts/serve-build.mjs', env.TOVALO_APP_PORT], { quiet: true });
  await answering(`http://127.0.0.1:${env.TOVALO_APP_PORT}/`);
};
// The app's tests begin with half a minute of building on one core: the others use the rest.
const held = { held: wanted.length !== 1 };
const built = serveBuilt();
// It waits more than it works, so it is half done when the other roads begin.
const hosted = built.then(runHosted);
// The emulator would take minutes: here our own judge answers alone.
const access = () =>
  (!isWanted('backend') || named.has('access')) &&
  run('access', { ...held, only: ['rules/'], FIRESTORE_EMULATOR_JAR: '' });
await Promise.all([
  startBackend(port, { clock }),
  run('app'),
  run('rules', held),
  run('backend', held),
  access(),
  built,
]);
await Promise.all([run('roads'), hosted]);

for (const what of leftOut) console.log(`\nLeft out: ${what}.`);
// Last, since of a long output often only the end is kept.
for (const { name, why } of total.late) console.log(`\nOnly at the second try: ${name}\n  ${why}`);
for (const { name, why } of total.failed) console.log(`\nFailed: ${name}\n  ${why}`);
console.log(`\n${total.passed} passed, ${total.late.length} only at the second try, ${total.failed.length} failed`);
process.exit(failed ? 1 : 0);

/** The emulator answers queries that the service refuses. */
async function lacksIndexes(hostedPort) {
  const queries = await (await fetch(`http://127.0.0.1:${hostedPort}/__local/indexes`)).json();
  for (const query of queries) console.error(`firestore.indexes.json has no index for ${query}`);
  return queries.length > 0;
}

/** The settings with which a program, and each program that it starts, takes `moment` for the present. */
function clockAt(moment) {
  if (moment === 'now') return {};
  const ahead = Date.parse(`${moment}Z`) - Date.now();
  if (Number.isNaN(ahead)) throw new Error(`TOVALO_NOW is neither a moment nor "now": ${moment}`);
  const { NODE_OPTIONS: options = '' } = process.env;
  const preload = new URL('preload-clock.mjs', import.meta.url).href;
  return { TOVALO_CLOCK_AHEAD: String(ahead), NODE_OPTIONS: `${options} --import=${preload}`.trim() };
}
