// Takes screenshots of the app, to review its design. `node scripts/run.mjs node scripts/screens.mjs match` saves all
// screens with "match" in their name to `test-results/screens`; without a name it saves all of them.
// Options: `--widths=390,820,1280`, `--height=844`, `--scale=2` (pixel density), `--languages=pt-PT,en-GB,es-ES`,
// `--letters=2` (doubles the font size), `--without=dashboard` and `--out=FOLDER`.
// `--against=main` names the screens whose texts or pictures differ from those of this commit.
// Uses the running app at TOVALO_APP_PORT and TOVALO_BACKEND_PORT if they are set, otherwise builds and starts one.
import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { moveClockOf } from './moved-clock.mjs';
import { ensureChromium, root } from './prepare.mjs';
import { finish, freePort, startBackend } from './processes.mjs';
import { screensOfClub } from './screens-of-club.mjs';
import { screensOfDashboard } from './screens-of-dashboard.mjs';
import { screens as screensOfPlayers } from './screens-of-players.mjs';

const { chromium } = await import('playwright');

const options = process.argv.slice(2).filter((word) => word.startsWith('--'));
const words = process.argv.slice(2).filter((word) => !word.startsWith('--'));
const option = (name, fallback) =>
  options.find((each) => each.startsWith(`--${name}=`))?.slice(name.length + 3) ?? fallback;
const widths = option('widths', '390').split(',').map(Number);
const languages = option('languages', 'pt-PT').split(',');
const height = Number(option('height', '844'));
const scale = Number(option('scale', '1'));
const letters = Number(option('letters', '1'));
const folder = option('out', join(root, 'test-results/screens'));
const password = process.env.TOVALO_SEED_PASSWORD ?? 'Padel2026';

const against = option('against');
if (against) {
  const { compareScreens } = await import('./compare-screens.mjs');
  const others = options.filter((word) => !/^--(against|out)=/.test(word));
  await compareScreens(against, words, others, folder);
  process.exit();
}

const executablePath = ensureChromium();
const appPort = Number(process.env.TOVALO_APP_PORT) || (await serveNewBuild());
const backendPort = Number(process.env.TOVALO_BACKEND_PORT) || (await startNewBackend());
const origin = `http://localhost:${appPort}`;

async function serveNewBuild() {
  if (await finish('node', ['scripts/build.mjs', '--configuration=production,local'], { quiet: true })) process.exit(1);
  const { serveBuild } = await import('./serve-build.mjs');
  const port = await freePort();
  await serveBuild(port);
  return port;
}

async function startNewBackend() {
  const port = await freePort();
  await startBackend(port);
  return port;
}

/** A seeded project on the local backend, with the backend's test hooks. */
function worldOf(name, seed, language) {
  const project = `screens-${name}-${language}-${process.pid}`;
  const hook = async (method, path, body) => {
    const address = `http://127.0.0.1:${backendPort}/__local/${path}?project=${project}`;
    const answer = await fetch(address, { method, body: body && JSON.stringify(body) });
    if (!answer.ok) throw new Error(`${method} ${path}: ${await answer.text()}`);
    return answer.json().catch(() => undefined);
  };
  return {
    project,
    reset: () => hook('POST', 'reset', { seed }),
    collection: (path) => hook('GET', `collections/${path}`),
    document: async (path) => (await hook('GET', `documents/${path}`)).data,
    mails: () => hook('GET', 'mails'),
    write: (path, data) => hook('PUT', `documents/${path}`, data),
    fail: (call, code = 'unavailable', times = 1) => hook('POST', 'fail', { call, code, times }),
  };
}

const browser = await chromium.launch({ executablePath });

async function newDevice({ project }, language, state) {
  const context = await browser.newContext({
    storageState: state,
    locale: language,
    timezoneId: 'Europe/Lisbon',
    hasTouch: true,
    deviceScaleFactor: scale,
    reducedMotion: 'reduce',
  });
  await moveClockOf(context);
  await context.addInitScript(
    ([name, port]) => Object.assign(globalThis, { TOVALO_PROJECT: name, TOVALO_BACKEND_PORT: port }),
    [project, backendPort],
  );
  return context;
}

/** The browser storage after a sign-in: the session and the app's own cache. */
async function stateOf(world, language, who) {
  if (!who) return undefined;
  const profile = `users/${who}`;
  await world.write(profile, { ...(await world.document(profile)), language });
  const context = await newDevice(world, language);
  const page = await context.newPage();
  await page.goto(`${origin}/auth/login`);
  await page.locator('input[type=email]').first().fill(`${who}@clube.test`);
  await page.locator('input[type=password]').first().fill(password);
  await page.locator('button[type=submit]').first().click();
  await page.waitForURL((url) => !url.pathname.startsWith('/auth/'), { timeout: 60_000 });
  const ready = page.locator('[data-ready]').first().waitFor({ timeout: 30_000 });
  await ready.catch(() => undefined);
  // The app writes its cache shortly after reading.
  await page.waitForTimeout(5000);
  const state = await context.storageState();
  await context.close();
  return state;
}

/** Removes what `userCache` has stored, and keeps the session. */
const withoutCache = ({ cookies, origins }) => ({
  cookies,
  origins: origins.map(({ origin, localStorage }) => ({
    origin,
    localStorage: localStorage.filter(({ name }) => !name.startsWith('tovalo-user ')),
  })),
});

/** Breaks the connection once the tabs are visible: `silent` never responds, and `broken` fails every request. */
async function spoilLine(page, line) {
  let isSpoilt = false;
  await page.route(/127\.0\.0\.1/, (route) => {
    if (!isSpoilt) return route.continue();
    return line === 'broken' ? route.abort('internetdisconnected') : undefined;
  });
  const spoil = () => (isSpoilt = true);
  page.locator('ion-tab-bar').waitFor({ state: 'attached', timeout: 60_000 }).then(spoil, spoil);
}

await mkdir(folder, { recursive: true });
const screens = [...screensOfPlayers, ...screensOfDashboard, ...screensOfClub];
const without = option('without', undefined);
const wanted = screens.filter(
  ({ name }) =>
    (words.length === 0 || words.some((word) => name.includes(word))) && !(without && name.includes(without)),
);
let failures = 0;
function reportError(name, error) {
  failures += 1;
  console.error(`${name}: ${String(error).split('\n')[0]}`);
}

/** Waits until the page shows no loading state. */
async function complete(page) {
  const coming = ['.skeleton', 'app-section-loading', '[aria-busy=true]'].map(
    (part) => `.ion-page:not(.ion-page-hidden) ${part}:visible`,
  );
  for (const part of coming) {
    await page
      .locator(part)
      .first()
      .waitFor({ state: 'hidden', timeout: 20_000 })
      .catch(() => undefined);
  }
}

const openContents = '.ion-page:not(.ion-page-hidden) ion-content';
const isAtEndOf = (contents) =>
  Promise.all(
    [...document.querySelectorAll(contents)].map(async (content) => {
      const { scrollTop, scrollHeight, clientHeight } = await content.getScrollElement();
      return scrollTop > 0 && scrollTop + clientHeight > scrollHeight - 4;
    }),
  ).then((ends) => ends.some(Boolean));
const toEndOf = (contents) => [...document.querySelectorAll(contents)].at(-1)?.scrollToBottom(0);

/** Takes a screenshot in this width. All widths use the same page, because opening it takes most of the time. */
async function picture(page, { name, line }, language, width) {
  const isAtEnd = await page.evaluate(isAtEndOf, openContents);
  await page.setViewportSize({ width, height });
  await page.waitForTimeout(500);
  if (isAtEnd) await page.evaluate(toEndOf, openContents);
  const file = [name, width, ...(languages.length > 1 ? [language] : [])].join('-');
  await page.screenshot({ path: join(folder, `${file}.png`) });
  // Has the names of buttons, and what is disabled or chosen. A page on a bad line is never twice the same.
  if (!line) await writeFile(join(folder, `${file}.txt`), `${await page.locator('body').ariaSnapshot()}\n`);
}

async function draw(world, language, state, screen) {
  const { name, line, path, section, isNew, show, settle = 1500 } = screen;
  const context = await newDevice(world, language, isNew ? withoutCache(state) : state);
  const page = await context.newPage();
  try {
    await page.setViewportSize({ width: widths[0], height });
    const browserOfPage = await context.newCDPSession(page);
    await browserOfPage.send('Page.setFontSizes', { fontSizes: { standard: 16 * letters, fixed: 13 * letters } });
    if (line) await spoilLine(page, line);
    const address = typeof path === 'function' ? await path(world) : path;
    await page.goto(origin + address + (section ? `?section=${section}` : ''));
    await page.locator('.startup-splash').waitFor({ state: 'detached', timeout: 60_000 });
    // Admins who don't play land on the dashboard, which shows only training if the club has no league.
    const ofDashboard = 'app-section-host, app-first-league-card, app-admin-training-section';
    const ready = section ? ofDashboard : `[data-ready], ${ofDashboard}`;
    if (!line && page.url().includes('/app/')) await page.locator(ready).first().waitFor({ timeout: 40_000 });
    if (!line) await complete(page);
    await page.waitForTimeout(settle);
    if (show) {
      await show(page, world);
      await page.waitForTimeout(800);
      if (!line) await complete(page);
    }
  } catch (error) {
    reportError(name, error);
  }
  // Also take the picture after an error: it shows what went wrong.
  try {
    for (const width of widths) await picture(page, screen, language, width);
  } catch (error) {
    reportError(name, error);
  }
  await context.close();
}

/** Loads several pages in parallel, because they mostly wait. */
async function inPool(tasks, size = 6) {
  const left = [...tasks];
  const work = async () => {
    for (let task = left.shift(); task; task = left.shift()) await task();
  };
  await Promise.all(Array.from({ length: size }, work));
}

/** `after` is a function that changes the seeded data. Screens with the same seed and `after` share a project. */
const worldNameOf = ({ seed, after }) => [seed, after?.name].filter(Boolean).join('-');

for (const language of languages) {
  for (const name of new Set(wanted.map(worldNameOf))) {
    const ofWorld = wanted.filter((screen) => worldNameOf(screen) === name);
    const [{ seed, after }] = ofWorld;
    const world = worldOf(name, seed, language);
    await world.reset();
    await after?.(world);
    const states = new Map();
    for (const who of new Set(ofWorld.map((screen) => screen.who))) {
      states.set(who, await stateOf(world, language, who));
    }
    await inPool(ofWorld.map((screen) => () => draw(world, language, states.get(screen.who), screen)));
  }
}
await browser.close();
console.log(`${wanted.length} screens in ${folder}${failures ? `, ${failures} with errors` : ''}`);
process.exit(failures ? 1 : 0);
