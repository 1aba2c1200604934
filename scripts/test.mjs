// `npm test`: everything. `npm test -- backend app roads` runs the named parts only.
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ensureChromium, ensurePackages } from './prepare.mjs';
import { finish, freePort, startBackend } from './processes.mjs';

const wanted = process.argv.slice(2);
const reports = mkdtempSync(join(tmpdir(), 'tovalo-tests-'));
const total = { passed: 0, failed: 0 };

ensurePackages();
const port = await freePort();
const env = {
  CHROME_BIN: ensureChromium(),
  TOVALO_BACKEND_PORT: String(port),
  TOVALO_ROAD_REPORT: join(reports, 'roads.json'),
};

const vitestCounts = ({ numPassedTests, numFailedTests }) => [numPassedTests, numFailedTests];
const parts = {
  backend: {
    command: ['vitest', 'run', '--config=backend/vitest.config.ts', '--reporter=default', '--reporter=json'],
    report: '--outputFile.json=',
    counts: vitestCounts,
  },
  app: {
    command: ['ng', 'test', '--reporters=default', '--reporters=json'],
    report: '--output-file=',
    counts: vitestCounts,
  },
  roads: {
    command: ['playwright', 'test'],
    counts: ({ stats }) => [stats.expected + stats.flaky, stats.unexpected],
  },
};

await startBackend(port);
let failed = false;
for (const [name, { command, report, counts }] of Object.entries(parts)) {
  if (wanted.length > 0 && !wanted.includes(name)) continue;
  const file = join(reports, `${name}.json`);
  if (name === 'roads' && (await finish('node', ['scripts/build.mjs', '--configuration=production,local'])))
    process.exit(1);
  const code = await finish('npx', [...command, ...(report ? [report + file] : [])], { env });
  try {
    const [passed, broken] = counts(JSON.parse(readFileSync(file, 'utf8')));
    total.passed += passed;
    total.failed += broken;
  } catch {
    console.error(`The ${name} tests left no report.`);
    failed = true;
  }
  failed ||= code !== 0;
}

console.log(`\n${total.passed} passed, ${total.failed} failed`);
process.exit(failed ? 1 : 0);
