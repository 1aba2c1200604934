// `npm run bench` measures loading times of a production build on a simulated phone, and the speed of the rules.
// `npm run bench -- grande home chats` measures only these clubs and pages, `npm run bench -- day` the billed reads and
// writes of a club's day.
import { createHash, X509Certificate } from 'node:crypto';
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { getCertificate } from '@vitejs/plugin-basic-ssl';
import { measureConversation } from './bench-conversation.mjs';
import { measureDay } from './bench-day.mjs';
import { firstSignIn, pages, sections } from './bench-pages.mjs';
import { newPhone } from './bench-phone.mjs';
import { ensureChromium, root } from './prepare.mjs';
import { finish, freePort, startBackend } from './processes.mjs';

const { chromium } = await import('playwright');
const { serveBuild } = await import('./serve-build.mjs');

/** A phone outdoors: CPU four times slower than this machine, 1 MB/s, 60 ms latency. */
const phone = { cpu: 4, bytesPerSecond: 1_000_000, latency: 60 };
/** The same phone where the network is weak. */
const slowLine = { ...phone, bytesPerSecond: 200_000, latency: 150 };
const password = process.env.TOVALO_SEED_PASSWORD ?? 'Padel2026';
const runs = 3;

const asked = process.argv.slice(2);
const seeds = ['clube', 'grande'].filter(
  (seed, _, all) => asked.includes(seed) || !all.some((name) => asked.includes(name)),
);
const wanted = pages.filter(
  ({ name }, _, all) => asked.includes(name) || !all.some((page) => asked.includes(page.name)),
);

const executablePath = ensureChromium({ whole: true });
const [appPort, backendPort] = [await freePort(), await freePort()];
if (await finish('node', ['scripts/build.mjs', '--configuration=production,local'], { quiet: true })) process.exit(1);
// The backend counts reads and writes as the hosted project would bill them.
process.env.TOVALO_METER = '1';
await startBackend(backendPort);
// Over HTTP/2, as on Firebase Hosting. Browsers speak it only with a certificate.
const certificate = await getCertificate(join(root, 'node_modules/.cache/certificate'));
const server = await serveBuild(appPort, certificate);
const origin = `https://localhost:${appPort}`;
const hook = (method, path, body) =>
  fetch(`http://127.0.0.1:${backendPort}/__local/${path}`, { method, body: body && JSON.stringify(body) });

if (asked.length === 0) await measureRules();
const isWholeDay = asked.length === 0 || asked.includes('day');
if (isWholeDay) {
  console.log('\nfunctions and record updates of the large club, on the hosted database');
  await finish('tsx', ['backend/hosted/costs.ts']);
}
// Trust only this certificate: with `--ignore-certificate-errors`, Chromium would cache no scripts.
const publicKey = new X509Certificate(certificate).publicKey.export({ type: 'spki', format: 'der' });
const trusted = createHash('sha256').update(publicKey).digest('base64');
const args = [`--ignore-certificate-errors-spki-list=${trusted}`];
const browser = await chromium.launch({ executablePath, args });
if (isWholeDay) await measureDay({ hook, newDevice, origin });
for (const seed of asked.join() === 'day' ? [] : seeds) {
  console.log(`\n${seed}`);
  const start = performance.now();
  await hook('POST', 'reset', { seed });
  console.log(`seeded in ${seconds(performance.now() - start)}`);
  await measurePages();
  await measureFirstSignIns();
  if (wanted.some(({ name }) => name === 'dashboard')) await measureSections();
  if (seed === 'grande' && wanted.some(({ name }) => name === 'chats')) await measureLongConversation();
}
if (asked.length === 0) await measureMemory();
await browser.close();
server.close();
process.exit(0);

async function measureRules() {
  const report = join(mkdtempSync(join(tmpdir(), 'tovalo-bench-')), 'rules.json');
  const benches = ['test', '--include=src/**/*.bench.ts', '--reporters=json', `--output-file=${report}`];
  const env = { CHROME_BIN: executablePath, TOVALO_BACKEND_PORT: String(backendPort) };
  if (await finish('ng', benches, { quiet: true, env })) process.exit(1);
  for (const { assertionResults } of JSON.parse(readFileSync(report, 'utf8')).testResults) {
    for (const { title, meta } of assertionResults) console.log(`${title}: ${meta.milliseconds.toFixed(1)} ms`);
  }
}

async function measurePages() {
  const columns = [
    '',
    'first time',
    'target',
    'scripts on the device',
    'target',
    'on a slow line',
    'scripts until usable',
    'target',
    'documents',
  ];
  const widths = [12, 10, 8, 21, 8, 14, 20, 8, 14];
  const print = (cells) => console.log(cells.map((cell, index) => cell.padEnd(widths[index])).join('  '));
  print(columns);
  const phones = new Map();
  for (const { name, who, path, usable, targets } of wanted) {
    if (!phones.has(who)) {
      const newcomer = await newPhone(browser, { origin, backendPort });
      if (who) await newcomer.signIn(`${who}@clube.test`, password);
      phones.set(who, newcomer);
    }
    const device = phones.get(who);
    const open = async (options) => {
      await hook('POST', 'usage/reset');
      const opened = await device.open(path, usable, options);
      const { read } = await (await hook('GET', 'usage')).json();
      return { ...opened, documents: read };
    };
    // Measure repeated visits: the first one fills the cache.
    await open();
    const [first, onDevice, onSlowLine] = [[], [], []];
    for (let run = 0; run < runs; run += 1) {
      first.push(await open({ cached: false, slowed: phone }));
      // The page appears without the network.
      onDevice.push(await open({ slowed: { cpu: phone.cpu } }));
      onSlowLine.push(await open({ slowed: slowLine }));
    }
    const middle = (list, value) => median(list.map((opened) => opened[value]));
    print([
      name,
      seconds(middle(first, 'milliseconds')),
      targets ? `${targets.firstTime} s` : '',
      seconds(middle(onDevice, 'milliseconds')),
      targets ? `${targets.onDevice} s` : '',
      seconds(middle(onSlowLine, 'milliseconds')),
      `${(middle(first, 'scriptBytes') / 1000).toFixed(0)} kB`,
      targets?.kilobytes ? `${targets.kilobytes} kB` : '',
      String(middle(first, 'documents')),
    ]);
  }
  for (const device of phones.values()) await device.close();
}

async function measureFirstSignIns() {
  const { documents, liveQueries, seconds: fastest } = firstSignIn.targets;
  for (const who of firstSignIn.people) {
    // Closed devices drop their listeners after a short delay.
    await until(async () => Object.keys((await (await hook('GET', 'usage')).json()).liveQueries).length === 0);
    await hook('POST', 'usage/reset');
    const device = await newDevice(who);
    const usage = await (await hook('GET', 'usage')).json();
    const live = Object.values(usage.liveQueries).reduce((sum, count) => sum + count, 0);
    console.log(
      `${who}, first sign-in to home: ${usage.read} documents (target ${documents}), ${live} live queries (target ${liveQueries})`,
    );
    await device.close();

    const taps = [];
    for (let run = 0; run < runs; run += 1) {
      const newcomer = await newPhone(browser, { origin, backendPort });
      taps.push(await newcomer.signIn(`${who}@clube.test`, password, phone));
      await newcomer.close();
    }
    console.log(`${who}, from the tap on "Entrar" to home: ${seconds(median(taps))} (target ${fastest} s)`);
  }
}

async function measureSections() {
  const { who, all, targets } = sections;
  for (const { name, entry, complete } of all) {
    const [first, later] = [[], []];
    for (let run = 0; run < runs; run += 1) {
      const device = await newDevice(who);
      const [page] = device.pages();
      const devtools = await device.newCDPSession(page);
      for (const openings of [first, later]) {
        await page.goto(`${origin}/app/admin`);
        await page.locator('app-admin-overview-section app-health-card.selected').waitFor();
        await page.waitForTimeout(3000);
        await devtools.send('Emulation.setCPUThrottlingRate', { rate: phone.cpu });
        openings.push(await page.evaluate(openSection, { entry, complete }));
        await devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
      }
      await device.close();
    }
    console.log(
      `${name}, complete after the tap: ${seconds(median(later))} (target ${targets.later} s), ` +
        `the first time on a device: ${seconds(median(first))} (target ${targets.first} s)`,
    );
  }
}

/** Runs in the page: opens a section of the dashboard, and returns the milliseconds until its list is complete. */
async function openSection({ entry, complete }) {
  const start = performance.now();
  [...document.querySelectorAll('button')].find((button) => button.textContent.includes(entry)).click();
  while (!document.querySelector(complete)) await new Promise((done) => requestAnimationFrame(done));
  return performance.now() - start;
}

async function measureLongConversation() {
  const device = await newDevice('ana');
  const [page] = device.pages();
  await page.goto(`${origin}/app/chats`);
  await measureConversation(page, phone.cpu);
  await device.close();
}

/** A new phone on which `who` signs in. */
async function newDevice(who) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, locale: 'pt-PT' });
  await context.addInitScript((port) => Object.assign(globalThis, { TOVALO_BACKEND_PORT: port }), backendPort);
  const page = await context.newPage();
  await page.goto(`${origin}/auth/login`);
  await page.locator('input[type=email]').first().fill(`${who}@clube.test`);
  await page.locator('input[type=password]').first().fill(password);
  await page.locator('button[type=submit]').first().click();
  await page.locator('app-home [data-ready]').first().waitFor();
  await page.waitForTimeout(3000);
  return context;
}

async function measureMemory() {
  const device = await newDevice('ana');
  const [page] = device.pages();
  const devtools = await device.newCDPSession(page);
  const memory = async () => {
    await devtools.send('HeapProfiler.enable');
    await devtools.send('HeapProfiler.collectGarbage');
    const { usedSize } = await devtools.send('Runtime.getHeapUsage');
    return usedSize / 1e6;
  };
  const atFirst = await memory();
  for (let change = 0; change < 50; change += 1) {
    for (const tab of ['home', 'league', 'chats', 'profile']) {
      await page.locator(`ion-tab-bar a[href='/app/${tab}']`).click();
      await page.waitForURL(`**/app/${tab}`);
    }
  }
  console.log(`\nmemory: ${atFirst.toFixed(1)} MB, after 200 changes of page ${(await memory()).toFixed(1)} MB`);
}

async function until(isSo) {
  for (let attempt = 0; attempt < 50 && !(await isSo()); attempt += 1)
    await new Promise((resolve) => setTimeout(resolve, 200));
}

function median(values) {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];
}

function seconds(milliseconds) {
  return `${(milliseconds / 1000).toFixed(2)} s`;
}
