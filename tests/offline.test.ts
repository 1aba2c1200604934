import type { Page } from '@playwright/test';

import { expect, signIn, test, typeInto, type Visits } from './club';
import { blankPath } from './devices';
import { matchPath, played } from './match-page';
import { backend, disconnect, reconnect, startOffline } from './offline-phone';

const division = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
const offlineLine = (page: Page) => page.getByText('Sem ligação. Estás a ver os últimos dados guardados.');
const errors = (page: Page) => page.getByText(/Sem ligação ao servidor/);

/** The pages of players, and what each shows. */
const pages: Readonly<Record<string, (page: Page) => Promise<void>>> = {
  '/app/home': (page) => expect.soft(page.locator('app-upcoming-match').first()).toBeVisible(),
  '/app/league': (page) => expect.soft(page.locator('app-league').getByText('Ana Reis').first()).toBeVisible(),
  '/app/chats': async (page) => {
    const channel = page.locator('app-channel-list').getByRole('button', { name: /Geral/ });
    await expect.soft(channel.locator('.count')).toHaveText('3');
  },
  [`/app/chats?channelId=${division}`]: (page) => expect.soft(page.getByRole('log')).toContainText('Levo eu as bolas'),
  '/app/profile': (page) => expect.soft(page.locator('app-profile').getByText('Ana Reis').first()).toBeVisible(),
  '/app/aulas': (page) => expect.soft(page.getByRole('button', { name: /Ver horários/ }).first()).toBeVisible(),
  [matchPath(played)]: (page) => expect.soft(page.locator('app-match-court-lineup')).toBeVisible(),
};

/** The app writes its cache shortly after reading. */
const cached = (page: Page) => page.waitForTimeout(2000);

/** A phone on which Ana has opened all pages. */
async function usedPhone(visitAs: Visits['visitAs']): Promise<Page> {
  const page = await visitAs('ana');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  for (const [path, shows] of Object.entries(pages)) {
    await page.goto(path);
    await shows(page);
    await cached(page);
  }
  return page;
}

test('shows all pages without a connection after a restart, and updates them once it is back', async ({ visitAs }) => {
  const first = await usedPhone(visitAs);
  const phone = first.context();
  await first.close();
  await disconnect(phone);
  for (const [path, shows] of Object.entries(pages)) {
    const page = await startOffline(phone, path);
    await shows(page);
    await expect.soft(offlineLine(page), path).toBeVisible();
    await expect.soft(errors(page), path).toHaveCount(0);
    await page.close();
  }

  const page = await startOffline(phone, `/app/chats?channelId=${division}`);
  await expect(offlineLine(page)).toBeVisible();
  const bruno = await visitAs('bruno', { path: `/app/chats?channelId=${division}` });
  const field = bruno.getByRole('textbox', { name: 'Escreve mensagem' });
  await field.fill('E eu a água');
  await field.press('Enter');
  await expect(bruno.getByRole('log')).toContainText('E eu a água');
  await reconnect(page);
  await expect(page.getByRole('log')).toContainText('E eu a água');
  await expect(offlineLine(page)).toBeHidden();
  await expect(errors(page)).toHaveCount(0);
});

test('opens the club of a member on a new device that counts as offline but has a connection', async ({ visit }) => {
  const blank = await visit(blankPath, { uid: 'ana' });
  const page = await startOffline(blank.context(), '/');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  await expect(page).toHaveURL('/app/home');
});

test('shows no error beside or above the chats after a visit to a conversation without a connection', async ({
  visitAs,
}) => {
  const path = `/app/chats?channelId=${division}`;
  const first = await visitAs('ana', { path });
  await expect(first.getByRole('log')).toContainText('Levo eu as bolas');
  await cached(first);
  const phone = first.context();
  await first.close();
  await disconnect(phone);

  const page = await startOffline(phone, path);
  await page.setViewportSize({ width: 1280, height: 844 });
  await expect(page.getByRole('log')).toContainText('Levo eu as bolas');
  const unread = page.locator('app-channel-list').getByRole('button', { name: /Geral/ });
  await expect(unread).toBeVisible();
  // The app waits ten seconds for the server.
  await page.waitForTimeout(11_000);
  await expect(errors(page)).toHaveCount(0);

  // The device has no messages of this channel.
  await unread.click();
  await expect(errors(page)).toBeVisible();
  await page.setViewportSize({ width: 390, height: 844 });
  await page.getByRole('button', { name: 'Voltar' }).click();
  await expect(unread).toBeVisible();
  await expect(errors(page)).toHaveCount(0);
});

const unreadPath = `/app/chats?channelId=${division}`;
const divisionChannel = (page: Page) => page.locator('app-channel-list').getByRole('button', { name: /Divisão 1/ });
const unreadCount = (page: Page) => divisionChannel(page).locator('.count');

/** Opens the list of chats as Ana. The conversation of her division is on the device, without its newest message. */
async function receiveUnread(visitAs: Visits['visitAs']): Promise<Page> {
  const ana = await visitAs('ana', { path: unreadPath });
  await expect(ana.getByRole('log')).toContainText('Levo eu as bolas');
  await cached(ana);
  await ana.goto('/app/chats');
  await expect(divisionChannel(ana)).toBeVisible();
  const bruno = await visitAs('bruno', { path: unreadPath });
  await typeInto(bruno.getByRole('textbox', { name: 'Escreve mensagem' }), 'E eu a água');
  await bruno.getByRole('textbox', { name: 'Escreve mensagem' }).press('Enter');
  await expect(unreadCount(ana)).toHaveText('1');
  await cached(ana);
  return ana;
}

/** Opens the conversation, which lacks the newest message, and leaves it again. */
async function expectStaysUnread(page: Page): Promise<void> {
  await expect(page.getByRole('log')).toContainText('Levo eu as bolas');
  // Here the app would mark the conversation as read.
  await cached(page);
  await page.getByRole('button', { name: 'Voltar' }).click();
  await expect(unreadCount(page)).toHaveText('1');
}

async function expectReadOnceLoaded(page: Page): Promise<void> {
  await divisionChannel(page).click();
  await expect(page.getByRole('log')).toContainText('E eu a água');
  await expect(unreadCount(page)).toHaveCount(0);
}

test('keeps messages unread, without an error, that were opened without a connection', async ({ visitAs }) => {
  const first = await receiveUnread(visitAs);
  const phone = first.context();
  await first.close();
  await disconnect(phone);
  const page = await startOffline(phone, unreadPath);
  await expectStaysUnread(page);
  await expect(errors(page)).toHaveCount(0);
  await reconnect(page);
  await expectReadOnceLoaded(page);
});

test('keeps messages unread that were not there yet when the user left the conversation', async ({ visitAs }) => {
  const ana = await receiveUnread(visitAs);
  // On a poor connection, short requests can succeed while live queries fail.
  await ana.route('**/Listen/channel*', (route) => route.abort());
  await ana.goto(unreadPath);
  await expectStaysUnread(ana);
  await ana.unroute('**/Listen/channel*');
  await expectReadOnceLoaded(ana);
});

test('shows another league without matches when the user opens it without a connection', async ({ visitAs }) => {
  const change = async (page: Page, from: string, to: string) => {
    await page.getByRole('button', { name: from }).click();
    await page.getByRole('button', { name: to }).click();
  };
  const noMatches = (page: Page) => page.locator('app-home').getByText('Sem jogos futuros');
  const first = await visitAs('ana');
  await change(first, 'Liga de Verão', 'Liga Noturna');
  await expect(noMatches(first)).toBeVisible();
  await cached(first);
  await change(first, 'Liga Noturna', 'Liga de Verão');
  await expect(first.locator('app-upcoming-match').first()).toBeVisible();
  await cached(first);
  const phone = first.context();
  await first.close();
  await disconnect(phone);
  const page = await startOffline(phone, '/app/home');
  await change(page, 'Liga de Verão', 'Liga Noturna');
  await expect(noMatches(page)).toBeVisible();
  await expect(errors(page)).toHaveCount(0);
});

test('shows an owner without matches the last data, and a line that moves nothing', async ({ visitAs }) => {
  const first = await visitAs('olga');
  await expect(first.locator('app-home [data-ready]')).toBeVisible();
  await cached(first);
  await first.goto('/app/admin');
  await expect(first.locator('.mobile-bar')).toBeVisible();
  await cached(first);
  const phone = first.context();
  await first.close();
  await disconnect(phone);

  const page = await startOffline(phone, '/app/home');
  // After the first screen, the app asks the server.
  await page.waitForTimeout(4000);
  await expect(offlineLine(page)).toBeVisible();
  await expect(page.locator('app-home').getByText('Sem jogos futuros')).toBeVisible();
  await expect(errors(page)).toHaveCount(0);

  const browser = await phone.newCDPSession(page);
  await browser.send('Emulation.setSafeAreaInsetsOverride', { insets: { top: 47 } });
  await page.locator('#tab-button-admin').click();
  const bar = page.locator('.mobile-bar');
  await expect(bar).toHaveCSS('padding-top', '55px');
  const place = await bar.boundingBox();
  await reconnect(page);
  await expect(offlineLine(page)).toBeHidden();
  expect(await bar.boundingBox()).toEqual(place);
});

test('does not say that a hidden club is visible while its join requests are not loaded', async ({ club, visitAs }) => {
  const path = 'clubAccounts/clube-marlume';
  await club.write(path, { ...(await club.document(path)), joinRequestsEnabled: false });
  const first = await visitAs('olga');
  await expect(first.locator('app-home [data-ready]')).toBeVisible();
  await cached(first);
  const phone = first.context();
  await first.close();
  await disconnect(phone);
  const page = await startOffline(phone, '/app/admin?section=players');
  await page.getByRole('tab', { name: 'Pedidos de Entrada' }).click();
  const visible = page.getByRole('switch', { name: 'Visível em Procurar Clubes' });
  await expect(page.getByRole('alert')).toHaveCount(1);
  await expect(visible).toHaveCount(0);
  await reconnect(page);
  await expect(visible).not.toBeChecked();
});

test('shows the line in a running app only after a longer loss of the connection', async ({ visitAs }) => {
  const page = await visitAs('ana', { path: blankPath });
  await page.clock.install();
  await page.goto('/app/home');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  const lose = (isLost: boolean) => page.context().setOffline(isLost);
  await lose(true);
  await page.clock.runFor(9000);
  await lose(false);
  await page.clock.runFor(2000);
  await expect(offlineLine(page)).toBeHidden();
  await lose(true);
  await page.clock.runFor(10_100);
  await expect(offlineLine(page)).toBeVisible();
  await lose(false);
  await expect(offlineLine(page)).toBeHidden();
});

test('shows the next user nothing of the first one, also without a connection', async ({ visitAs }) => {
  const page = await usedPhone(visitAs);
  const phone = page.context();
  await page.goto('/app/profile');
  await page.getByRole('button', { name: 'Terminar sessão' }).click();
  await page.waitForURL('**/auth/login');
  await expect.poll(() => databases(page)).not.toContain('firestore/');
  await signIn(page, 'nuno@clube.test');
  await page.waitForURL(/select-league|app\/home/);
  await cached(page);
  await page.close();
  await disconnect(phone);
  for (const path of Object.keys(pages)) {
    const other = await startOffline(phone, path);
    await other.waitForTimeout(3000);
    await expect(other.locator('body')).not.toContainText(/Ana Reis|Helena|Levo eu as bolas|Divisão 1/);
    await other.close();
  }
});

const databases = (page: Page) =>
  page.evaluate(async () => (await indexedDB.databases()).map(({ name }) => name).join());

/** A phone on which Ana has started the app twice, so that it caches her documents. */
async function phoneWithCache(visitAs: Visits['visitAs']): Promise<Page> {
  const page = await visitAs('ana');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  await cached(page);
  await page.reload();
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  await expect.poll(() => databases(page)).toContain('firestore/');
  return page;
}

test('keeps a tab connected while another one deletes the cache or cannot use it', async ({ visitAs }) => {
  const page = await phoneWithCache(visitAs);
  await page.goto(`/app/chats?channelId=${division}`);
  await expect(page.getByRole('log')).toContainText('Levo eu as bolas');
  // The app stores this when a club is closed to the user.
  await page.evaluate(() => localStorage.setItem('tovalo-cache-owner', 'none'));
  const second = await page.context().newPage();
  await second.goto(`/app/chats?channelId=${division}`);
  await expect(second.getByRole('log')).toContainText('Levo eu as bolas');
  for (const [from, to] of [
    [page, second],
    [second, page],
  ] as const) {
    const text = `Aqui ${from === page ? 'um' : 'dois'}`;
    await typeInto(from.getByRole('textbox', { name: 'Escreve mensagem' }), text);
    await from.getByRole('textbox', { name: 'Escreve mensagem' }).press('Enter');
    await expect(to.getByRole('log')).toContainText(text);
  }
});

test('works with a full local storage', async ({ visitAs }) => {
  const page = await phoneWithCache(visitAs);
  await page.evaluate(() => {
    for (let size = 1_000_000; size >= 1; size = Math.floor(size / 2)) {
      for (let index = 0; index < 20; index += 1) {
        try {
          localStorage.setItem(`full ${size} ${index}`, 'x'.repeat(size));
        } catch {
          break;
        }
      }
    }
  });
  for (const path of ['/app/home', '/app/chats']) {
    await page.goto(path);
    await expect(page.locator('app-home, app-chats').locator('[data-ready]').first()).toBeVisible();
    await cached(page);
    await expect(errors(page)).toHaveCount(0);
  }
  await page
    .locator('app-channel-list')
    .getByRole('button', { name: /Divisão 1/ })
    .click();
  await expect(page.getByRole('log')).toContainText('Levo eu as bolas');
});

test('restarts without the cache if documents can not be stored in it', async ({ club, visitAs }) => {
  const page = await phoneWithCache(visitAs);
  await page.addInitScript(() => {
    const put = IDBObjectStore.prototype.put;
    IDBObjectStore.prototype.put = function (value, key) {
      if (this.name.startsWith('remoteDocument')) throw new DOMException('', 'UnknownError');
      return put.call(this, value, key);
    };
  });
  for (const text of ['Primeiro arranque', 'Segundo arranque']) {
    await club.write(`chats/${division}`, { ...(await club.document(`chats/${division}`)), lastMessageText: text });
    await page.goto('/app/chats');
    await expect(page.locator('app-channel-list')).toContainText(text);
  }
});

test('deletes cached documents at the next start if the app was closed during a sign-out', async ({ visitAs }) => {
  const page = await phoneWithCache(visitAs);
  await page.evaluate(() => {
    for (const key of Object.keys(localStorage))
      if (/^(firebase:authUser|tovalo-signed-in)/.test(key)) localStorage.removeItem(key);
  });
  await page.goto('/auth/login');
  await expect.poll(() => databases(page)).not.toContain('firestore/');
});

test('requests a database script that does not load only every few seconds', async ({ visitAs }) => {
  const page = await visitAs('ana');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  await cached(page);
  const script = /document-gateway[\w-]*\.js/;
  let requests = 0;
  await page.route(script, (route) => {
    requests += 1;
    return route.abort('internetdisconnected');
  });
  await page.goto('/app/home');
  await page.waitForTimeout(10_000);
  expect(requests).toBeGreaterThan(0);
  expect(requests).toBeLessThan(10);
  await page.unroute(script);
  await page.locator('#tab-button-chats').click();
  await expect(page.locator('app-channel-list').getByText('Divisão 1').first()).toBeVisible();
  await expect(errors(page)).toHaveCount(0);
});

for (const [what, names] of [
  ['its part with documents', 'firestore/'],
  ['all of IndexedDB', ''],
] as const) {
  test(`keeps a user signed in and loads new data if ${what} never answers`, async ({ club, visitAs }) => {
    const page = await visitAs('ana');
    await expect(page.locator('app-home [data-ready]')).toBeVisible();
    await cached(page);
    await page.addInitScript((start) => {
      const open = IDBFactory.prototype.open;
      IDBFactory.prototype.open = function (name, version) {
        return name.startsWith(start) ? (new EventTarget() as IDBOpenDBRequest) : open.call(this, name, version);
      };
    }, names);
    for (const text of ['Primeiro arranque', 'Segundo arranque']) {
      await club.write(`chats/${division}`, { ...(await club.document(`chats/${division}`)), lastMessageText: text });
      await page.goto('/app/chats');
      await expect(page.locator('app-channel-list')).toContainText(text);
      await expect(offlineLine(page)).toBeHidden();
    }
  });
}

for (const [uid, path] of [
  ['olga', '/app/admin?section=players'],
  ['ana', matchPath(played)],
  ['ana', '/app/league'],
] as const) {
  test(`asks the server without a timeout on a device that knows only home: ${path}`, async ({ visitAs }) => {
    const page = await visitAs(uid);
    await expect(page.locator('app-home [data-ready]')).toBeVisible();
    await cached(page);
    // Without this timer, a start that waits for data of the device waits forever.
    await page.addInitScript((longestStart) => {
      const start = globalThis.setTimeout;
      const others = (run: () => void, milliseconds?: number) =>
        milliseconds === longestStart ? 0 : start(run, milliseconds);
      Object.assign(globalThis, { setTimeout: others });
    }, 4000);
    const asked = page.waitForRequest((request) => backend.test(request.url()) && /Listen/.test(request.url()));
    await page.goto(path);
    await asked;
  });
}
