// `npm run bench`: what a player with a phone pays, measured on a production build, and what the rules take here.
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { ensureChromium, ensurePackages } from './prepare.mjs';
import { finish, freePort, startBackend } from './processes.mjs';

ensurePackages();
const { chromium } = await import('playwright');
const { serveBuild } = await import('./serve-build.mjs');

/** A phone on the terrace: four times slower than this machine, 1 MB/s, 60 ms away. */
const phone = { cpu: 4, bytesPerSecond: 1_000_000, latency: 60 };
const password = process.env.TOVALO_SEED_PASSWORD ?? 'Padel2026';

const screens = [
  { name: 'sign-in', path: '/auth/login', usable: 'button[type=submit]' },
  { name: 'home', path: '/app/home', usable: 'app-home [data-ready]', signedIn: true },
  { name: 'league', path: '/app/league', usable: 'app-league [data-ready]', signedIn: true },
  { name: 'chats', path: '/app/chats', usable: 'app-chats ion-content', signedIn: true },
];

const executablePath = ensureChromium();
const [appPort, backendPort] = [await freePort(), await freePort()];
if (await finish('npx', ['ng', 'build', '--configuration=production,local'], { quiet: true })) process.exit(1);
await startBackend(backendPort);
const server = await serveBuild(appPort);
const origin = `http://localhost:${appPort}`;
const hook = (method, path, body) =>
  fetch(`http://127.0.0.1:${backendPort}/__local/${path}`, { method, body: body && JSON.stringify(body) });

const report = join(mkdtempSync(join(tmpdir(), 'tovalo-bench-')), 'rules.json');
const benches = ['test', '--include=src/**/*.bench.ts', '--reporters=json', `--output-file=${report}`];
const env = { CHROME_BIN: executablePath, TOVALO_BACKEND_PORT: String(backendPort) };
if (await finish('npx', ['ng', ...benches], { quiet: true, env })) process.exit(1);
for (const { assertionResults } of JSON.parse(readFileSync(report, 'utf8')).testResults) {
  for (const { title, meta } of assertionResults) console.log(`${title}: ${meta.milliseconds.toFixed(1)} ms`);
}
console.log();

const browser = await chromium.launch({ executablePath });

/** A phone on which the app was never opened. */
async function newDevice() {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, locale: 'pt-PT' });
  await context.addInitScript((port) => Object.assign(globalThis, { TOVALO_BACKEND_PORT: port }), backendPort);
  return context;
}

async function signIn(context, uid = 'ana') {
  const page = await context.newPage();
  await page.goto(`${origin}/auth/login`);
  await page.locator('input[type=email]').first().fill(`${uid}@clube.test`);
  await page.locator('input[type=password]').first().fill(password);
  await page.locator('button[type=submit]').first().click();
  await page.locator('app-home [data-ready]').first().waitFor();
  await page.waitForTimeout(3000);
  return page;
}

const context = await newDevice();

async function openSlowly({ path, usable }, device = context) {
  const page = await device.newPage();
  const devtools = await device.newCDPSession(page);
  const headersOf = new Map();
  let scriptBytes = 0;
  devtools.on('Network.responseReceived', ({ requestId, type, response }) => {
    if (type === 'Script') headersOf.set(requestId, response.encodedDataLength);
  });
  devtools.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    if (headersOf.has(requestId)) scriptBytes += encodedDataLength - headersOf.get(requestId);
  });
  await devtools.send('Network.enable');
  await devtools.send('Network.setCacheDisabled', { cacheDisabled: true });
  await devtools.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: phone.latency,
    downloadThroughput: phone.bytesPerSecond,
    uploadThroughput: phone.bytesPerSecond,
  });
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: phone.cpu });
  const start = performance.now();
  await page.goto(origin + path, { waitUntil: 'commit' });
  await page.locator(usable).first().waitFor();
  const milliseconds = performance.now() - start;
  const bytesUntilUsable = scriptBytes;
  await page.waitForTimeout(3000);
  return { page, devtools, milliseconds, bytesUntilUsable, scriptBytes };
}

const median = (values) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];
const kB = (bytes) => `${(bytes / 1000).toFixed(0)} kB`.padStart(8);

async function measure(screen, device) {
  const runs = [];
  for (let run = 0; run < 3; run += 1) {
    const opened = await openSlowly(screen, device);
    runs.push(opened);
    await opened.page.close();
  }
  const time = `${(median(runs.map(({ milliseconds }) => milliseconds)) / 1000).toFixed(2)} s`;
  console.log(
    `${screen.name.padEnd(10)} ${kB(median(runs.map(({ bytesUntilUsable }) => bytesUntilUsable)))}               ${kB(median(runs.map(({ scriptBytes }) => scriptBytes)))}         ${time}`,
  );
}

console.log('screen     scripts until usable   scripts in all   usable after');
let signedIn = false;
for (const screen of screens) {
  if (screen.signedIn && !signedIn) {
    await (await signIn(context)).close();
    signedIn = true;
  }
  await measure(screen);
}

/** Documents read, as the hosted service bills them, since the last call. */
async function documentsRead() {
  const { read } = await (await hook('GET', 'usage')).json();
  await hook('POST', 'usage/reset');
  return read;
}

await documentsRead();
const device = await newDevice();
let page = await signIn(device);
console.log(`\ndocuments read from the first sign-in on a device to home: ${await documentsRead()}`);
const openTab = async (tab) => {
  await page.locator(`ion-tab-bar a[href='/app/${tab}']`).click();
  await page.waitForURL(`**/app/${tab}`);
};
for (const tab of ['league', 'chats']) {
  await openTab(tab);
  await page.waitForTimeout(2500);
  console.log(`documents read for opening ${tab}: ${await documentsRead()}`);
}
await page.close();
page = await device.newPage();
await page.goto(`${origin}/app/home`);
await page.locator('app-home [data-ready]').first().waitFor();
await page.waitForTimeout(3000);
console.log(`documents read from the next cold start to home: ${await documentsRead()}`);

const devtools = await device.newCDPSession(page);
const memory = async () => {
  await devtools.send('HeapProfiler.enable');
  await devtools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devtools.send('Runtime.getHeapUsage');
  return usedSize / 1e6;
};
const atFirst = await memory();
for (let change = 0; change < 50; change += 1)
  for (const tab of ['home', 'league', 'chats', 'profile']) await openTab(tab);
console.log(`\nmemory: ${atFirst.toFixed(1)} MB, after 200 changes of page ${(await memory()).toFixed(1)} MB`);

// The dashboard of a club with three good years behind it.
const dashboard = { name: 'admin', path: '/app/admin', usable: 'app-section-host app-admin-overview-section' };
await hook('POST', 'reset', { seed: 'grande' });
const office = await newDevice();
await (await signIn(office, 'olga')).close();
console.log();
await measure(dashboard, office);
await documentsRead();
await openSlowly(dashboard, office);
console.log(`documents read from a cold start to the dashboard: ${await documentsRead()}`);

await browser.close();
server.close();
process.exit(0);
