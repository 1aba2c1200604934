import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';

import { expect, test as base, type Locator, type Page, type Request } from '@playwright/test';
import { initializeApp } from 'firebase/app';
import {
  connectAuthEmulator,
  inMemoryPersistence,
  initializeAuth,
  signInWithEmailAndPassword,
  type User,
} from 'firebase/auth';

import { moveClockOf } from '../scripts/moved-clock.mjs';
import { addDays, localDate } from '../src/app/core/tools/calendar.rules';
import { blankPath, Devices } from './devices';

const backendPort = Number(process.env['TOVALO_BACKEND_PORT'] ?? 8787);
export const password = process.env['TOVALO_SEED_PASSWORD'] ?? 'Padel2026';

type Json = Record<string, unknown>;
type Seed = 'clube' | 'antigo' | 'grande' | 'vazio' | 'limpo';

/** A seeded project on the local backend, or the one of the Firebase emulators, with the backend's test hooks. */
export class Club {
  readonly project = process.env['TOVALO_PROJECT'] ?? `e2e-${randomUUID()}`;
  /** The globals that lead a page to this project. */
  readonly world = { TOVALO_PROJECT: this.project, TOVALO_BACKEND_PORT: backendPort };
  private readonly usedLinks = new Set<string>();

  async hook<T = unknown>(method: string, path: string, body?: Json): Promise<T> {
    const address = new URL(`http://127.0.0.1:${backendPort}/__local/${path}`);
    address.searchParams.set('project', this.project);
    const response = await fetch(address, {
      method,
      headers: { 'Content-Type': 'application/json' },
      body: body && JSON.stringify(body),
    });
    if (!response.ok) throw new Error(`${method} ${path}: ${response.status} ${await response.text()}`);
    return (await response.json().catch(() => undefined)) as T;
  }

  reset = (seed: Seed) => this.hook('POST', 'reset', { seed });
  document = async (path: string) => (await this.hook<{ data: Json }>('GET', `documents/${path}`)).data;
  collection = (path: string) => this.hook<{ id: string; data: Json }[]>('GET', `collections/${path}`);
  /** The channel of the whole club. Its id is another one if the club comes from an earlier release. */
  generalChannel = async () =>
    (await this.collection('chats')).find(({ data }) => data['sharedGroupId'] === 'club:clube-marlume')!;
  write = (path: string, data: Json) => this.hook('PUT', `documents/${path}`, data);
  fail = (call: string, code: string, times = 1) => this.hook('POST', 'fail', { call, code, times });
  /** Refuses a call for lack of rights until the returned function is called. The app retries it for a while. */
  async refuse(call: string): Promise<() => Promise<unknown>> {
    const isQuery = call.startsWith('listen ');
    base.skip(isQuery && 'TOVALO_PROJECT' in process.env, 'The Firebase emulators can’t refuse a single live query.');
    await this.fail(call, 'permission-denied', 100);
    return () => this.fail(call, 'permission-denied', 0);
  }
  /**
   * Delays the rows that the server derives from each write, as in the hosted project: rights, match players, channel
   * members. The app must then show that it is waiting, and not an error.
   */
  delayRows = () => this.hook('POST', 'late-rows', { milliseconds: 5000 });
  mails = () => this.hook<{ to: string; kind: string; link: string; sentAt: string }[]>('GET', 'mails');

  private async signIn(uid: string): Promise<User> {
    const app = initializeApp({ apiKey: this.project }, randomUUID());
    const auth = initializeAuth(app, { persistence: inMemoryPersistence });
    connectAuthEmulator(auth, `http://127.0.0.1:${backendPort}`, { disableWarnings: true });
    return (await signInWithEmailAndPassword(auth, `${uid}@clube.test`, password)).user;
  }

  /** The localStorage entries of a browser in which a seeded account is signed in. */
  async signedIn(uid: string): Promise<{ name: string; value: string }[]> {
    const appName = '[DEFAULT]';
    const user = { ...(await this.signIn(uid)).toJSON(), appName };
    return [
      { name: `firebase:authUser:${this.project}:${appName}`, value: JSON.stringify(user) },
      // Marks the user as signed in, so that the app waits for a slow auth service.
      { name: 'tovalo-signed-in', value: 'yes' },
    ];
  }

  /** Calls a server function as this user, without a browser. */
  async call(uid: string, name: string, data: Json): Promise<void> {
    const token = await (await this.signIn(uid)).getIdToken();
    const response = await fetch(`http://127.0.0.1:${backendPort}/${this.project}/europe-west1/${name}`, {
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        Authorization: `Bearer ${token}`,
        Origin: `http://localhost:${process.env['TOVALO_APP_PORT']}`,
      },
      body: JSON.stringify({ data }),
    });
    if (!response.ok) throw new Error(`${name}: ${response.status} ${await response.text()}`);
  }

  /** Waits for a new mail to this address and returns its link as a path of the app. Returns each link only once. */
  async mailedPath(to: string): Promise<string> {
    const newest = async () =>
      (await this.mails()).findLast((mail) => mail.to === to && !this.usedLinks.has(mail.link))?.link ?? '';
    await expect.poll(newest).not.toBe('');
    const link = await newest();
    this.usedLinks.add(link);
    const { pathname, search } = new URL(link);
    return pathname + search;
  }
}

/** Adds messages to a channel that already has one, as its first sender. */
export async function addMessages(club: Club, channelId: string, texts: readonly string[]): Promise<void> {
  const [stored, all] = [await club.document(`chats/${channelId}`), await club.collection('messages')];
  const said = all.find(({ data }) => data['channelId'] === channelId && data['kind'] !== 'system')!.data;
  const before = Number(stored['messageCount']);
  // One after the other: the server updates the same documents after each message.
  for (const [index, text] of texts.entries()) {
    const id = `${channelId}__added-${index}`;
    await club.write(`messages/${id}`, { ...said, id, text, sequence: before + index + 1 });
  }
  await club.write(`chats/${channelId}`, { ...stored, messageCount: before + texts.length });
}

/** Turns on animations, which are off by default (see playwright.config.ts). */
export const withAnimations = { reducedMotion: 'no-preference' } as const;

export interface Visit {
  readonly language?: 'pt-PT' | 'en-GB' | 'es-ES';
  readonly width?: number;
  /** The seeded account that is signed in on this device. */
  readonly uid?: string;
}

interface Fixtures {
  seed: Seed;
  club: Club;
  /** Opens the app at a path, in a separate browser context. */
  visit: (path?: string, visit?: Visit) => Promise<Page>;
  /** Like `visit`, with a seeded account signed in. Without a path, waits for the user's start page. */
  visitAs: (uid: string, visit?: Visit & { readonly path?: string }) => Promise<Page>;
}

export const test = base.extend<Fixtures, { devices: Devices }>({
  context: async ({ context }, use) => {
    await moveClockOf(context);
    await use(context);
  },
  devices: [({ browser }, use) => use(new Devices(browser)), { scope: 'worker' }],
  // `TOVALO_SEED=antigo npm test -- tests/home.test.ts` runs the tests on a club with older data.
  seed: [(process.env['TOVALO_SEED'] as Seed | undefined) ?? 'clube', { option: true }],
  club: [
    async ({ seed }, use) => {
      const club = new Club();
      await club.reset(seed);
      await use(club);
      // Frees the backend's memory. The Firebase emulators are reset by the next test.
      if (!process.env['TOVALO_PROJECT']) await club.reset('limpo');
    },
    // Seeding a large club on the Firebase emulators takes minutes.
    { timeout: 600_000 },
  ],
  visit: async (
    { devices, club, baseURL, locale, timezoneId, viewport, contextOptions, actionTimeout, navigationTimeout },
    use,
    testInfo,
  ) => {
    const used: Awaited<ReturnType<Devices['take']>>[] = [];
    await use(async (path = '/', { language = locale, width, uid } = {}) => {
      const screen = width ? { width, height: 844 } : viewport;
      const device = await devices.take({
        ...contextOptions,
        baseURL,
        locale: language,
        timezoneId,
        viewport: screen,
      });
      used.push(device);
      const { page } = device;
      page.context().setDefaultTimeout(actionTimeout ?? 0);
      page.context().setDefaultNavigationTimeout(navigationTimeout ?? 0);
      await device.open(path, club.world, uid ? await club.signedIn(uid) : []);
      return page;
    });
    // The content policy is part of `firebase.json`. It must allow all that the app needs.
    expect.soft(used.flatMap(({ problems }) => problems.splice(0))).toEqual([]);
    // No page may go on using the app, because on the Firebase emulators all tests share one project.
    const hasPassed = testInfo.status === testInfo.expectedStatus;
    await Promise.all(used.map((device) => devices.giveBack(device, hasPassed)));
  },
  visitAs: async ({ visit }, use) => {
    await use(async (uid, { path, ...options } = {}) => {
      const page = await visit(path, { ...options, uid });
      if (!path) await page.waitForURL(({ pathname }) => pathname !== '/' && !pathname.startsWith('/auth/'));
      return page;
    });
  },
});

export type Visits = Pick<Fixtures, 'visit' | 'visitAs'>;

/** Types into the field that has the focus, in place of its text. `fill()` would bring its own focus, and press no keys. */
export async function type(page: Page, text: string): Promise<void> {
  await expect(page.locator(':is(input, textarea):focus')).toBeVisible();
  await page.keyboard.press('ControlOrMeta+A');
  await page.keyboard.type(text);
}

/** Taps the field and types. */
export async function typeInto(field: Locator, text: string): Promise<void> {
  await field.click({ timeout: 45_000 });
  await type(field.page(), text);
}

export async function signIn(page: Page, email: string, secret = password): Promise<void> {
  await typeInto(page.locator('input[type=email]').first(), email);
  await typeInto(page.locator('input[type=password]').first(), secret);
  await page.keyboard.press('Enter');
}

/** Chooses an item of the menu that this button opens. */
export async function chooseFrom(button: Locator, item: string): Promise<void> {
  await button.click();
  await button.page().getByRole('menuitem', { name: item }).click();
}

export const oneDivisionOfFour = {
  'Número de divisões': '1',
  'Jogadores por divisão': '4',
  'Jornadas por época': '3',
};

/** Fills in the wizard for a new league, up to the list of players. */
export async function enterLeague(
  page: Page,
  name: string,
  players = '',
  structure: Readonly<Record<string, string>> = {},
): Promise<Locator> {
  await page.getByRole('button', { name: 'Criar Liga' }).first().click({ timeout: 40_000 });
  const wizard = page.locator('dialog.app-dialog:visible');
  const goOn = wizard.getByRole('button', { name: 'Continuar' });
  await goOn.click();
  await wizard.getByLabel('Nome da liga').fill(name);
  await goOn.click();
  for (const [label, value] of Object.entries(structure)) await wizard.getByLabel(label, { exact: true }).fill(value);
  await goOn.click();
  await goOn.click();
  if (players) await wizard.getByRole('textbox', { name: 'Importar jogadores' }).fill(players);
  return wizard;
}

export async function finishLeague(wizard: Locator, hasPlayersOutside = false): Promise<void> {
  await wizard.getByRole('button', { name: 'Continuar' }).click();
  await wizard.getByRole('button', { name: 'Concluir setup' }).click();
  if (hasPlayersOutside) await wizard.page().getByRole('button', { name: 'Sim, continuar' }).click();
}

/** Presses the Tab key until this element has the focus. */
export async function tabTo(page: Page, wanted: Locator): Promise<void> {
  await expect(wanted).toBeVisible();
  for (let presses = 0; presses < 60; presses++) {
    if (await wanted.evaluate((element) => element.matches(':focus'))) return;
    await page.keyboard.press('Tab');
  }
  throw new Error('The Tab key does not reach this element.');
}

/**
 * Whether all animations have ended, apart from endless ones and those that follow scrolling. During a fade, colours have
 * the wrong contrast.
 */
export function isAtRest(): boolean {
  const shadows = [...document.querySelectorAll('*')].flatMap(({ shadowRoot }) => shadowRoot ?? []);
  const roots = [document, ...shadows];
  return roots
    .flatMap((root) => root.getAnimations())
    .filter(({ timeline }) => timeline === document.timeline)
    .every(({ playState, effect }) => playState !== 'running' || effect?.getComputedTiming().endTime === Infinity);
}

export async function expectAtRest(page: Page): Promise<void> {
  // During a page transition both pages are visible.
  const twoPages = 'ion-router-outlet > .ion-page:not(.ion-page-hidden) ~ .ion-page:not(.ion-page-hidden)';
  await expect(page.locator(twoPages)).toHaveCount(0);
  await page.waitForFunction(isAtRest, undefined, { timeout: 10_000 });
}

declare global {
  var axe: typeof import('axe-core');
}

const checker = readFileSync(new URL('../node_modules/axe-core/axe.min.js', import.meta.url), 'utf8');

/** Names that two buttons side by side have in common, such as the arrows of a calendar. */
function sharedNames(): string[] {
  const nameOf = (button: Element) => button.getAttribute('aria-label');
  const named = [...document.querySelectorAll('button[aria-label]:not([aria-pressed])')];
  const isShared = (button: Element) =>
    [...button.parentElement!.children].some((other) => other !== button && nameOf(other) === nameOf(button));
  return named.filter(isShared).map((button) => `two buttons: ${nameOf(button)}`);
}

/** Runs axe on the current page and expects no violations, and no buttons with the same name side by side. */
export async function expectAccessible(page: Page): Promise<void> {
  await expectAtRest(page);
  // Loading axe takes longer than running it.
  if (!(await page.evaluate(() => 'axe' in globalThis))) await page.evaluate(checker);
  const found = await page.evaluate(async () => {
    const { violations } = await globalThis.axe.run({ resultTypes: ['violations'] });
    return violations.map(({ id, nodes }) => `${id}: ${nodes.map(({ target }) => target.join(' ')).join(', ')}`);
  });
  expect([...found, ...(await page.evaluate(sharedNames))]).toEqual([]);
}

export { blankPath, expect };

/** The date in `days` days. The tests run in the same time zone as their browsers. */
export const dateIn = (days: number): string => addDays(localDate(new Date()), days);

/** Lets one request reach the backend but drops its response. All other requests work. */
export async function dropResponse(page: Page, address: string, isMeant = (_: Request) => true): Promise<void> {
  let isLost = false;
  await page.route(address, async (route) => {
    const request = route.request();
    if (isLost || request.method() !== 'POST' || !isMeant(request)) return route.fallback();
    isLost = true;
    await route.fetch();
    await route.abort();
  });
}

/** Holds the page's requests to this address until the returned function is called. */
export async function holdRequests(page: Page, address: string): Promise<() => void> {
  let release!: () => void;
  const released = new Promise<void>((resolve) => (release = resolve));
  await page.route(address, async (route) => {
    await released;
    await route.continue();
  });
  return release;
}

export const accounts = '**/accounts:lookup*';

/** Delays each response of the auth service about the signed-in user. */
export const slowAccounts = (page: Page, seconds: number) =>
  page.route(accounts, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, seconds * 1000));
    await route.continue().catch(() => undefined);
  });
