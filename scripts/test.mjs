// `npm test` runs all tests. `npm test -- fast app backend e2e webkit hosted` runs only the named parts.
// `npm test -- src/app/core/names tests/profile.test.ts` runs the tests in these folders and files. The first option and
// everything after it go to the test runner. `npm test -- -g 'part of a title'` runs these end-to-end tests.
// `npm test -- rules` runs only the tests of the access rules, a part of `backend` that takes half a minute.
// `npm test -- hosted` runs a few end-to-end tests on the Firebase emulators, `hosted-all` runs all of them in 25 to 35
// minutes.
// `TOVALO_APP=running npm test -- tests/home.test.ts` tests the app of a running `npm start` instead of a production build.
// Every run starts at the same simulated time, see `defaultTime`. `TOVALO_NOW=2027-03-28T00:50 npm test` sets another one
// (UTC), `TOVALO_NOW=now npm test` uses the real time.
import { execFileSync } from 'node:child_process';
import { mkdtempSync } from 'node:fs';
import { availableParallelism, tmpdir } from 'node:os';
import { join } from 'node:path';
import { ensureChromium, ensureWebKit } from './prepare.mjs';
import { isBuiltForE2e, markBuiltForE2e, namedTests } from './named-tests.mjs';
import { answering, finish, freePort, start, startBackend, startHostedProject } from './processes.mjs';
import { clockAt, defaultTime } from './test-clock.mjs';
import { readReport } from './test-report.mjs';

const { TOVALO_NOW: givenTime } = process.env;
const clock = clockAt(givenTime || defaultTime);

const args = process.argv.slice(2);
const firstOption = args.findIndex((word) => word.startsWith('-'));
const options = firstOption < 0 ? [] : args.slice(firstOption);
const names = options[0] === '-g' && firstOption === 0 ? ['tests'] : args.slice(0, args.length - options.length);
const reports = join(mkdtempSync(join(tmpdir(), 'tovalo-tests-')), 'of-');
const total = { passed: 0, flaky: [], failed: [] };

const isAppRunning = process.env.TOVALO_APP === 'running';
const port = await freePort();
const env = {
  // The players' time zone. The local backend runs in UTC, like the hosted functions.
  TZ: 'Europe/Lisbon',
  TOVALO_BACKEND_PORT: String(port),
  TOVALO_APP_PORT: isAppRunning ? (process.env.TOVALO_APP_PORT ?? '4200') : String(await freePort()),
};

/** Parts of the titles of the end-to-end tests that also run on the hosted project: the Firebase emulators. */
const hostedTests = [
  'signs up a new player',
  'handles a request to join a club',
  'settles a result in the match chat',
  'creates a club with its owner',
];
const shards = Math.max(3, availableParallelism() - 2);
/**
 * All end-to-end tests, each group on its own emulators. The emulators keep every version of every document, so a large
 * club or a long run slows down all later tests.
 */
const allHostedTests = [
  ['--grep=large club', '--grep-invert=keeps its controls in place'],
  ...Array.from({ length: shards }, (_, index) => [
    `--shard=${index + 1}/${shards}`,
    '--grep-invert=large club|keeps its controls in place',
  ]),
];

const inNode = (config) => ({
  command: ['vitest', 'run', `--config=${config}`, '--reporter=default', '--reporter=json'],
  report: '--outputFile.json=',
  byTitle: '-t',
});
const parts = {
  fast: inNode('vitest.fast.config.ts'),
  backend: inNode('backend/vitest.config.ts'),
  rules: inNode('backend/vitest.config.ts'),
  app: {
    command: ['ng', 'test', '--reporters=default', '--reporters=json'],
    report: '--output-file=',
    byTitle: '--filter',
  },
  e2e: { command: ['playwright', 'test', '--project=chromium', '--pass-with-no-tests'] },
  webkit: {
    command: ['playwright', 'test', '--project=webkit', '--pass-with-no-tests', '--output=test-results/webkit'],
  },
  hosted: { command: ['playwright', 'test', '--project=chromium', '--workers=1'] },
};

const partNames = [...Object.keys(parts), 'hosted-all'];
const named = namedTests(
  names.filter((name) => !partNames.includes(name)),
  partNames,
);
const wanted = [...names.filter((name) => partNames.includes(name)), ...named.keys()];

/** What this machine can't run. Printed before the tests, and at the end. */
const skipped = [];
const impossible = new Set();
/** `part` is the part of which no test can run. */
function skip(what, part) {
  skipped.push(what);
  impossible.add(part);
  console.log(`Skipped: ${what}.`);
}

const areAllHosted = wanted.includes('hosted-all');
const isWanted = (name) =>
  (wanted.length === 0 && name !== 'rules') || wanted.includes(name) || (name === 'hosted' && areAllHosted);
/** The reason why the Firebase emulators can't run here, or an empty string. */
const noEmulator =
  isWanted('backend') || isWanted('hosted')
    ? execFileSync('tsx', ['backend/testing/bring-emulator.ts'], {
        encoding: 'utf8',
        stdio: ['ignore', 'pipe', 'inherit'],
      })
    : '';
/**
 * The clock of the Firebase emulators can't be changed, so tests that use them run at the real time and must pass on every
 * weekday. The backend's tests skip the emulator if `TOVALO_NOW` is set.
 */
const hasRealClock = (name) => name === 'hosted' || (name === 'backend' && !noEmulator && !givenTime);
if (noEmulator && isWanted('backend')) skip(`the backend's tests on the Firebase emulator: ${noEmulator}`);
if (noEmulator && isWanted('hosted')) skip(`end-to-end tests on the hosted project: ${noEmulator}`, 'hosted');
const webkitPort = isWanted('webkit') ? await startWebKit() : undefined;
const possible = Object.keys(parts).filter((name) => isWanted(name) && !impossible.has(name));
if (possible.length === 0) process.exit(1);
// `fast` and `rules` run without a browser.
if (possible.some((name) => !['fast', 'rules'].includes(name))) env.CHROME_BIN = ensureChromium();
let failed = false;

async function run(name, { held = false, only = [], ...own } = {}) {
  if (!isWanted(name)) return;
  const { command, report, byTitle = '-g' } = parts[name];
  only = [...(named.get(name) ?? only), ...options.map((option) => (option === '-g' ? byTitle : option))];
  const file = join(mkdtempSync(reports), `${name}.json`);
  const code = await finish(command[0], [...command.slice(1), ...only, ...(report ? [report + file] : [])], {
    env: { ...env, ...(hasRealClock(name) ? {} : clock), TOVALO_E2E_REPORT: file, ...own },
    held,
  });
  try {
    const found = readReport(file);
    total.passed += found.passed;
    total.flaky.push(...found.flaky);
    total.failed.push(...found.failed);
    if (code !== 0 && found.failed.length === 0) {
      const why = `They ended with exit code ${code}, although no test failed: see "Unhandled Errors" in their output.`;
      total.failed.push({ name: `the ${name} tests`, why });
    }
  } catch {
    total.failed.push({ name: `the ${name} tests`, why: 'They wrote no report: see their output.' });
    failed = true;
  }
  failed ||= code !== 0;
}

/** Starts the driver of WebKit and returns its port, or undefined if this machine has none. */
async function startWebKit() {
  const tests = 'end-to-end tests in WebKit, the engine of iPhones';
  const { command, missing } = ensureWebKit();
  if (missing) return skip(`${tests}. ${missing}`, 'webkit');
  const port = String(await freePort());
  start(command[0], [...command.slice(1), `--port=${port}`], { env, quiet: true });
  const address = `http://127.0.0.1:${port}`;
  await answering(`${address}/status`);
  if (process.platform !== 'darwin' || (await canOpenSafari(address))) return port;
  return skip(`${tests}. Allow them once with \`sudo safaridriver --enable\``, 'webkit');
}

/** A Mac has the driver, but refuses to open Safari until an admin of the computer has allowed it. */
async function canOpenSafari(driver) {
  const body = JSON.stringify({ capabilities: { alwaysMatch: { browserName: 'safari' } } });
  const answer = await fetch(`${driver}/session`, { method: 'POST', body });
  if (answer.ok) await fetch(`${driver}/session/${(await answer.json()).value.sessionId}`, { method: 'DELETE' });
  return answer.ok;
}

async function runHosted() {
  if (!possible.includes('hosted')) return;
  if (await finish('node', ['scripts/build-functions.mjs'])) process.exit(1);
  const groups = areAllHosted ? allHostedTests : [[`--grep=${hostedTests.join('|')}`]];
  const running = [];
  for (const [index, only] of groups.entries()) {
    const port = String(await freePort());
    const project = `demo-tovalo-${index + 1}`;
    if (!(await startHostedProject(port, project))) {
      skip('end-to-end tests on the hosted project: see the reason above', 'hosted');
      break;
    }
    running.push(runOnHosted(port, project, [...only, `--output=test-results/${project}`]));
  }
  await Promise.all(running);
}

async function runOnHosted(port, project, only) {
  const own = { TOVALO_BACKEND_PORT: port, TOVALO_PROJECT: project };
  await run('hosted', { held: wanted.length !== 1, only, ...own });
}

// Tests mostly wait, so the parts run in parallel. The end-to-end tests need a build of the app.
const build = async () => {
  if ((named.has('e2e') || named.has('webkit')) && isBuiltForE2e()) return;
  const begun = new Date();
  if (await finish('node', ['scripts/build.mjs', '--configuration=production,local'], { held: true })) process.exit(1);
  markBuiltForE2e(begun);
};
const serveBuilt = async () => {
  if (!['e2e', 'webkit', 'hosted'].some((name) => possible.includes(name))) return;
  if (isAppRunning) return requireApp();
  await build();
  // Not Playwright's `webServer`, which keeps running when a SIGTERM ends Playwright.
  start('node', ['scripts/serve-build.mjs', env.TOVALO_APP_PORT], { quiet: true });
  await answering(`http://127.0.0.1:${env.TOVALO_APP_PORT}/`);
};
async function requireApp() {
  const address = `http://localhost:${env.TOVALO_APP_PORT}/`;
  if (await fetch(address).catch(() => undefined)) return;
  console.error(`No app runs at ${address}. Start it with \`npm start\`.`);
  process.exit(1);
}
// Parts that run beside the app's tests print their output when they have ended.
const held = { held: wanted.length !== 1 };
const built = serveBuilt();
// The hosted tests mostly wait, so they can start before the other end-to-end tests.
const hosted = built.then(runHosted);
// `rules` only tests our own implementation of the access rules, because the emulator would take minutes.
const rules = () =>
  (!isWanted('backend') || named.has('rules')) &&
  run('rules', { ...held, only: ['rules/'], FIRESTORE_EMULATOR_JAR: '' });
await Promise.all([startBackend(port, { clock }), run('app'), run('fast', held), run('backend', held), rules(), built]);
const runWebKit = () => webkitPort && run('webkit', { ...held, TOVALO_WEBKIT_PORT: webkitPort });
await Promise.all([run('e2e'), runWebKit(), hosted]);

for (const what of skipped) console.log(`\nSkipped: ${what}.`);
// Print the failures at the end, because logs are often cut to their last lines.
for (const { name, why } of total.flaky) console.log(`\nOnly at the second try: ${name}\n  ${why}`);
for (const { name, why } of total.failed) console.log(`\nFailed: ${name}\n  ${why}`);
console.log(`\n${total.passed} passed, ${total.flaky.length} only at the second try, ${total.failed.length} failed`);
if (total.passed + total.flaky.length + total.failed.length === 0) {
  console.error(skipped.length > 0 ? 'No test ran.' : 'No test ran: none matches the options.');
  failed = true;
}
process.exit(failed ? 1 : 0);
