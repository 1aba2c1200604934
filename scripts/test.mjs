// `npm test`: everything. `npm test -- rules app backend roads hosted` runs the named parts only: the rules take seconds.
// `npm test -- hosted-all` takes all roads to the hosted project instead of a handful: an hour or two, for a night.
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ensureChromium } from './prepare.mjs';
import { finish, freePort, startBackend, startHostedProject } from './processes.mjs';

const wanted = process.argv.slice(2);
const reports = mkdtempSync(join(tmpdir(), 'tovalo-tests-'));
const total = { passed: 0, late: 0, failed: 0 };

const port = await freePort();
const env = {
  CHROME_BIN: ensureChromium(),
  TOVALO_BACKEND_PORT: String(port),
};

/** Roads that also run on the hosted project, with the vendor's emulators in the place of our backend. */
const hostedRoads = [
  'a new player signs up',
  'someone without a club asks to join one',
  'a result goes its whole way in the chat',
  'a club is created with its owner',
];
const hostedProject = 'demo-tovalo';
const hostedCommand = ['playwright', 'test', '--output=test-results/hosted', '--workers=1'];

const vitestCounts = ({ numPassedTests, numFailedTests }) => ({ passed: numPassedTests, failed: numFailedTests });
const roadCounts = ({ stats }) => ({ passed: stats.expected, late: stats.flaky, failed: stats.unexpected });
const inNode = (config) => ({
  command: ['vitest', 'run', `--config=${config}`, '--reporter=default', '--reporter=json'],
  report: '--outputFile.json=',
  counts: vitestCounts,
});
const parts = {
  rules: inNode('vitest.rules.config.ts'),
  backend: inNode('backend/vitest.config.ts'),
  app: {
    command: ['ng', 'test', '--reporters=default', '--reporters=json'],
    report: '--output-file=',
    counts: vitestCounts,
  },
  roads: { command: ['playwright', 'test'], counts: roadCounts },
  hosted: { command: [...hostedCommand, `--grep=${hostedRoads.join('|')}`], counts: roadCounts },
  // Those in the large club watch the screen, not the backend, and the emulators take minutes to clear it away again.
  'hosted-all': { command: [...hostedCommand, '--grep-invert=nothing moves under the thumb'], counts: roadCounts },
};

/** What this machine can't run, said where nobody has to look for it: at the end. */
const leftOut = [];

const isWanted = (name) => wanted.length === 0 || wanted.includes(name);
let failed = false;

/** One of them may speak while it runs, the others when they have ended. */
async function run(name, { held = false, ...own } = {}) {
  if (!isWanted(name)) return;
  const { command, report, counts } = parts[name];
  const file = join(reports, `${name}.json`);
  const code = await finish(command[0], [...command.slice(1), ...(report ? [report + file] : [])], {
    env: { ...env, TOVALO_ROAD_REPORT: file, ...own },
    held,
  });
  try {
    for (const [how, count] of Object.entries(counts(JSON.parse(readFileSync(file, 'utf8'))))) total[how] += count;
  } catch {
    console.error(`The ${name} tests left no report.`);
    failed = true;
  }
  failed ||= code !== 0;
}

const hostedPart = wanted.includes('hosted-all') ? 'hosted-all' : 'hosted';

async function runHosted() {
  if (!isWanted(hostedPart)) return;
  const hostedPort = String(await freePort());
  if (noEmulator || !(await startHostedProject(hostedPort, hostedProject))) {
    leftOut.push(`the roads on the hosted project: ${noEmulator || "the vendor's tools can't be had"}`);
    return;
  }
  // Beside the other roads, which stop their own server of the app when they end.
  const appPort = String(await freePort());
  const own = { TOVALO_BACKEND_PORT: hostedPort, TOVALO_PROJECT: hostedProject, TOVALO_APP_PORT: appPort };
  await run(hostedPart, { held: isWanted('roads') || isWanted('app'), ...own });
  // Another part may fail while this one is waited for.
  if (await lacksIndexes(hostedPort)) failed = true;
}

const noEmulator =
  isWanted('backend') || isWanted(hostedPart)
    ? execFileSync('tsx', ['backend/testing/bring-emulator.ts'], {
        encoding: 'utf8',
        stdio: ['ignore', 'pipe', 'inherit'],
      })
    : '';
if (noEmulator && isWanted('backend'))
  leftOut.push(`what the backend's tests ask the vendor's emulator: ${noEmulator}`);

// Most of a test is waiting, so the parts run side by side; the roads need the app built.
const build = async () => {
  if (!isWanted('roads') && !isWanted(hostedPart)) return;
  if (await finish('node', ['scripts/build.mjs', '--configuration=production,local'], { held: true })) process.exit(1);
};
// The app's tests begin with half a minute of building on one core: the others use the rest.
const held = { held: true };
const built = build();
// It waits more than it works, so it is half done when the other roads begin.
const hosted = built.then(runHosted);
await Promise.all([startBackend(port), run('app'), run('rules', held), run('backend', held), built]);
await Promise.all([run('roads'), hosted]);

for (const what of leftOut) console.log(`\nLeft out: ${what}.`);
console.log(`\n${total.passed} passed, ${total.late} only at the second try, ${total.failed} failed`);
process.exit(failed ? 1 : 0);

/** The emulator answers queries that the service refuses. */
async function lacksIndexes(hostedPort) {
  const queries = await (await fetch(`http://127.0.0.1:${hostedPort}/__local/indexes`)).json();
  for (const query of queries) console.error(`firestore.indexes.json has no index for ${query}`);
  return queries.length > 0;
}
