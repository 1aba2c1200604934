/*
 * Playwright tests for the app on a line that is slow, silent or broken. Most of them visit as one
 * person, then put a route in front of the backend, the accounts service or a script so that its
 * requests are delayed, refused or left without an answer, and then navigate or press something.
 * The checks cover both sides: what the page says while it waits, and that it keeps its address
 * and content or recovers afterwards. Where a test relies on what the device remembers, it first
 * lets the page load with a working line and gives it time to be stored.
 */
import type { Page } from '@playwright/test';

import { accounts, asleep, expect, expectAccessible, signIn, slowAccounts, test } from './club';

// The accounts service takes up to 12 seconds here.
test.use({ actionTimeout: 45_000 });

/**
 * Matches by the start of the address, whatever the port or path. The app's own pages must come
 * from another host name, or page.goto would hang in the tests that leave this route unanswered.
 */
const backend = /^http:\/\/127\.0\.0\.1:/;
const splash = (page: Page) => page.getByRole('status', { name: 'Tovalo a carregar' });

/** Where each of these people goes, and what must stand there after the wait. */
for (const [uid, places] of [
  [
    'olga',
    [
      ['/app/admin', 'app-admin-dashboard', 3.5],
      ['/app/admin?section=training', 'app-admin-dashboard', 12],
    ],
  ],
  [
    'ana',
    [
      ['/app/chats?filter=active', 'app-chats', 5],
      ['/', 'app-home', 5],
    ],
  ],
] as const) {
  // One page goes through the addresses of a person in turn, so the second address starts with
  // whatever the first one left on the device.
  test(`${uid} arrives at every address though it takes seconds to know who is here`, async ({ visitAs }) => {
    const page = await visitAs(uid);
    await expect(page.locator('app-home [data-ready]')).toBeVisible();
    // Gathers the path of every navigation over all addresses of this person and is not emptied
    // between them. A short detour to the login is caught this way even if the page has come back
    // by the time its address is checked.
    const seen: string[] = [];
    page.on('framenavigated', (frame) => seen.push(new URL(frame.url()).pathname));
    for (const [address, shown, seconds] of places) {
      // Takes away the delay of the address before, so that only the seconds of this one count.
      await page.unroute(accounts);
      await slowAccounts(page, seconds);
      // Waiting has to begin before goto. An answer that came during the navigation would be
      // missed otherwise.
      const answered = page.waitForResponse(accounts);
      await page.goto(address);
      await expect(page.locator(shown)).toBeVisible({ timeout: 60_000 });
      await expect(splash(page)).toBeHidden();
      // What the device remembers is there first; the answer must not take it away.
      await answered;
      // The checks below pass as soon as they are true once. Without this pause they could pass
      // just before the answer leads the page elsewhere.
      await page.waitForTimeout(1000);
      // The query counts too: '/app/admin?section=training' must still carry its section. Only '/'
      // is expected to lead elsewhere, to '/app/home'.
      await expect(page).toHaveURL(address === '/' ? '/app/home' : address);
      if (address !== '/') expect(seen).not.toContain('/auth/login');
    }
  });
}

test('the dashboard opens before it is known who is here, and an outage of the accounts service signs nobody out', async ({
  visitAs,
}) => {
  const page = await visitAs('olga');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  // This device has only shown home. It is kept a moment after it was read.
  await page.waitForTimeout(2000);
  // A handler that neither fulfils, continues nor aborts leaves the request open. The accounts
  // service is silent here, which is not the same as an error.
  await page.route(accounts, () => undefined);
  await page.goto('/app/admin');
  await expect(page.locator('app-admin-dashboard')).toBeVisible();
  await expect(splash(page)).toBeHidden();
  await page.unroute(accounts);

  const json = { error: { code: 503, message: 'The service is currently unavailable.', status: 'UNAVAILABLE' } };
  const headers = { 'Access-Control-Allow-Origin': '*' };
  // Only the first request gets the 503; with times: 1 the later ones pass through. The header
  // lets a page from another origin read the answer, which fetch would otherwise report as a
  // network failure without a status.
  await page.route(accounts, (route) => route.fulfill({ status: 503, headers, json }), { times: 1 });
  const answered = page.waitForResponse(accounts);
  await page.goto('/app/admin');
  await answered;
  // Time for a sign-out to happen, if the 503 were to cause one. The dashboard is likely to be
  // visible already, so the next check alone would prove little.
  await page.waitForTimeout(2000);
  await expect(page.locator('app-admin-dashboard')).toBeVisible();
  await expect(page).toHaveURL('/app/admin');
});

test('whoever waits for a slow line is told so', async ({ visitAs }) => {
  const page = await visitAs('ana', { path: asleep });
  // The 8 seconds have to be long enough for the words to appear and for expectAccessible to look
  // at the splash while it still stands.
  await slowAccounts(page, 8);
  await page.goto('/app/profile');
  await expect(splash(page)).toContainText('A ligação está lenta.');
  await expectAccessible(page);
  await expect(page.locator('app-profile [data-ready]')).toBeVisible({ timeout: 60_000 });
  await expect(page).toHaveURL('/app/profile');
});

test('a sign-in for which nothing arrives says so, and goes on at the next try', async ({ visit }) => {
  const page = await visit();
  // Each held request leaves its resolver here. The script goes on its way only when the test
  // calls it.
  const release: (() => void)[] = [];
  await page.route(/accounts-[\w-]+\.js/, async (route) => {
    await new Promise<void>((resolve) => release.push(resolve));
    await route.continue();
  });
  // Has to come before goto, so that the timers of the page are set on the clock that the test can
  // move.
  await page.clock.install();
  await page.goto('/auth/login');
  await signIn(page, 'ana@clube.test');
  // Shows that the sign-in is under way. If the clock jumped sooner, the time limit might not have
  // started yet.
  await expect(page.getByRole('button', { name: 'A entrar' })).toBeVisible();
  await page.clock.fastForward(20_000);
  await expect(page.getByText('O servidor não respondeu a tempo.')).toBeVisible();
  // Lets go of the requests held so far. The route stays, so the next try has to get on with the
  // scripts that arrive now.
  release.forEach((arrive) => arrive());
  await page.locator('button[type=submit]').first().click();
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
});

test('who runs the platform waits with a word too, and arrives at its clubs', async ({ visitAs }) => {
  const page = await visitAs('plataforma', { path: asleep });
  await slowAccounts(page, 8);
  await page.goto('/platform/clubs');
  await expect(splash(page)).toContainText('A ligação está lenta.');
  await expect(page.getByRole('heading', { name: 'Lista de clubes' })).toBeVisible({ timeout: 60_000 });
  await expect(splash(page)).toBeHidden();
  await expect(page).toHaveURL('/platform/clubs');
});

test('a conversation says that the line is broken, and comes as soon as it is back', async ({ visitAs }) => {
  const page = await visitAs('ana', { path: '/app/chats' });
  const channel = page.getByText('Divisão 1').first();
  await expect(channel).toBeVisible();
  // The list comes before the scripts of a conversation.
  await expect(page.locator('app-message-viewport')).toBeAttached();
  // Cuts off the whole context, unlike a route, which stops only the requests that match it.
  await page.context().setOffline(true);
  await channel.click();
  const messages = page.getByRole('log');
  await expect(messages).toContainText('Sem ligação');
  // Nothing is pressed or loaded again after this: the messages have to come by themselves.
  await page.context().setOffline(false);
  await expect(messages).toContainText('Levo eu as bolas');
  await expect(messages).not.toContainText('Sem ligação');
});

test('a tap that opens nothing without a line says so, and the next one opens it', async ({ visitAs }) => {
  const page = await visitAs('ana', { path: asleep });
  const scripts = '**/match-details-dialog*.js';
  // Fails at once instead of hanging, so the tap gets an error that it can tell of.
  await page.route(scripts, (route) => route.abort('internetdisconnected'));
  await page.goto('/app/home');
  const match = page.locator('app-upcoming-match button').first();
  await match.click();
  await expect(page.locator('.toast-line')).toContainText('Verifica a internet e tenta de novo');
  // The page is not loaded again. The same button must ask for the script anew after its first
  // failure.
  await page.unroute(scripts);
  await match.click();
  await expect(page.locator('dialog.app-dialog:visible')).toContainText('Ver jogo');
});

test('whoever waits for a conversation is told that the line is slow', async ({ visitAs }) => {
  const page = await visitAs('ana', { path: '/app/chats' });
  const channel = page.getByText('Divisão 1').first();
  await expect(channel).toBeVisible();
  await expect(page.locator('app-message-viewport')).toBeAttached();
  await page.route(backend, () => undefined);
  // So long nobody waits for it: it counts from the tap.
  await page.waitForTimeout(3500);
  await channel.click();
  // The conversation must be open before its text is read, since the next line reads it once and
  // does not try again.
  await expect(page.getByRole('log')).toBeInViewport();
  // Read a single time, right after the tap. If the 3.5 seconds before it counted, the words would
  // stand there already.
  expect(await page.getByRole('log').textContent()).not.toContain('A ligação está lenta.');
  await expect(page.getByRole('log')).toContainText('A ligação está lenta.');
});

test('without a line a section that did not load waits for it, and the dashboard with it', async ({ visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await expect(olga.locator('app-admin-overview-section app-health-card.selected')).toBeVisible();
  // Stops scripts as well as data, so a section that was not opened before cannot load its code.
  await olga.route('**/*', (route) => route.abort('internetdisconnected'));
  await olga.getByRole('button', { name: /^Roles/ }).click();
  const again = olga.getByRole('alert').getByRole('button', { name: 'Tentar outra vez' });
  // Pressed while the line is still broken. The button must survive this, because the same one is
  // pressed again after the routes are gone.
  await again.click();
  await expect(olga.locator('.toast-line')).toContainText('ligação');
  await olga.unrouteAll();
  await again.click();
  await expect(olga.locator('app-admins-tab')).toContainText('Olga Dias');
});

test('without a line the dashboard opens with what the device remembers, and is complete once it is back', async ({
  visitAs,
}) => {
  const page = await visitAs('olga', { width: 1280 });
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  // It is kept a moment after it was read.
  await page.waitForTimeout(2000);
  // Only the backend is out of reach. The page and its scripts still load, so what is missing is
  // data.
  await page.route(backend, (route) => route.abort('internetdisconnected'));
  await page.goto('/app/admin');
  const again = page.getByRole('button', { name: 'Tentar novamente' });
  await expect(again).toBeVisible();
  // Long enough for a late failure to show itself. The heading and the address must outlast it.
  await page.waitForTimeout(10_000);
  await expect(page.getByRole('heading', { name: 'Health Check' })).toBeVisible();
  await expect(page).toHaveURL('/app/admin');

  await page.unroute(backend);
  // Aborted requests do not change what the browser thinks of its connection, so it would not send
  // this event by itself.
  await page.evaluate(() => void dispatchEvent(new Event('online')));
  await expect(again).toBeHidden();
  await page.getByRole('button', { name: 'Jogos', exact: false }).first().click();
  // One of them is in a division that this device had not read before.
  await expect(page.getByRole('tab', { name: 'Todos 2' })).toBeVisible();
});

/** The page runs as in the phone app, whose device hands over the notification that has just opened it. */
const openedBy = (page: Page, data: Readonly<Record<string, string>>) =>
  page.addInitScript((tapped) => {
    // These answer with a promise, while addListener takes a callback. Capacitor reads this list
    // to learn what the device offers.
    const promised = ['checkPermissions', 'register', 'unregister', 'createChannel', 'getLaunchUrl'];
    const methods = [
      { name: 'addListener', rtype: 'callback' },
      ...promised.map((name) => ({ name, rtype: 'promise' })),
    ];
    const Capacitor = {
      PluginHeaders: ['App', 'PushNotifications'].map((name) => ({ name, methods })),
      // Every call gets the same answer, so a question about permission is refused.
      nativePromise: async () => ({ receive: 'denied' }),
      nativeCallback(_plugin: string, _method: string, asked: { eventName: string }, tell: (event: object) => void) {
        // Tells the listener in the moment when it is added. Listeners for other events hear
        // nothing.
        if (asked.eventName === 'pushNotificationActionPerformed') tell({ notification: { data: tapped } });
      },
    };
    // Capacitor takes the page for an Android app when androidBridge exists. As an init script
    // this runs before the scripts of the page.
    Object.assign(globalThis, { androidBridge: {}, Capacitor });
  }, data);

test('a notification on a phone that was asleep leads to its conversation, however slow the line', async ({
  club,
  visitAs,
}) => {
  const page = await visitAs('ana');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  const text = 'Levo eu as bolas';
  const sent = (await club.collection('messages')).find(({ data }) => String(data['text']).includes(text));
  const { leagueId, channelId } = sent?.data as { leagueId: string; channelId: string };
  const target = { leagueId, channelId, messageId: sent?.id ?? '', userId: 'ana' };
  // Takes effect from the next navigation. The visit above ran as in a browser, and only the goto
  // below starts as the phone app.
  await openedBy(page, { kind: 'mention', category: 'chat', targetType: 'chat', ...target });
  await slowAccounts(page, 5);
  // Starts at '/', so the address of the chat can only come from the notification.
  await page.goto('/');
  await expect(page.getByRole('log')).toContainText(text);
  await expect(page).toHaveURL(/\/app\/chats\?channelId=/);
});

test('whoever waits for a section of the dashboard is told that the line is slow', async ({ visitAs }) => {
  const page = await visitAs('olga');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  // It is kept a moment after it was read.
  await page.waitForTimeout(2000);
  await page.addInitScript(() => sessionStorage.setItem('tovalo-dashboard-section', 'players'));
  // Nothing is answered from here on, so the list keeps waiting and has to say why.
  await page.route(backend, () => undefined);
  await page.goto('/app/admin');
  await expect(page.locator('app-list-loading')).toContainText('A ligação está lenta.');
});

test('players and admins stand there at once when their section is opened again', async ({ visitAs }) => {
  const page = await visitAs('olga', { path: '/app/admin', width: 1280 });
  const open = (name: string) => page.locator('app-admin-navigation').getByRole('button', { name }).click();
  const player = page.locator('app-directory-pane li', { hasText: 'Ana Reis' });
  const admin = page.locator('app-admins-tab li', { hasText: 'Rita' });
  await open('Jogadores & Divisões');
  await expect(player).toBeVisible();
  await open('Roles & Permissões');
  await expect(admin).toBeVisible();
  // Both sections have been read by now. Whatever shows up after this comes from what the page
  // kept.
  await page.route(backend, () => undefined);
  for (const [section, person] of [
    ['Jogadores & Divisões', player],
    ['Roles & Permissões', admin],
  ] as const) {
    await open(section);
    await expect(person).toBeVisible();
  }
});

test('rules that are saved in the first seconds of the dashboard are told as saved', async ({ visitAs }) => {
  const page = await visitAs('olga', { path: '/app/admin', width: 1280 });
  const open = () => page.getByRole('button', { name: 'Estrutura & Regras' }).first().click();
  await open();
  const overtime = page.getByRole('switch', { name: 'Jogar todos os sets' });
  await expect(overtime).toBeEnabled();
  // It is kept a moment after it was read.
  await page.waitForTimeout(2000);
  await page.route(backend, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 600));
    // The page may have moved on during the 600 milliseconds. The request is then gone, and the
    // rejection must not fail the test.
    await route.continue().catch(() => undefined);
  });
  await page.goto('/app/admin');
  await open();
  await overtime.click();
  await page.getByRole('button', { name: 'Guardar para a próxima época' }).click();
  // This name lacks the "a" of the one before, so neither text is part of the other and each finds
  // its own button.
  await page.getByRole('button', { name: 'Guardar para próxima época' }).click();
  await expect(page.getByText('Alterações guardadas para a próxima época.')).toBeVisible({ timeout: 30_000 });
  // Data that arrives late must not take the message away again.
  await page.waitForTimeout(3000);
  await expect(page.getByText('Alterações guardadas para a próxima época.')).toBeVisible();
});

test('the trail that could not be read anew stays, beside the reason', async ({ club, visitAs }) => {
  const entry = { leagueId: 'liga-de-verao', actorUserId: 'olga', actorName: 'Olga Dias', entityType: 'user' };
  const createdAt = new Date().toISOString();
  // Written before the visit, so that the first reading of the trail finds it.
  await club.write('adminAuditLogs/x', { ...entry, action: 'league_admin.promoted', entityId: 'rita', createdAt });
  const page = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await page.getByRole('button', { name: 'Auditoria' }).first().click();
  const logged = page.getByText('Liga Admin promovido');
  await expect(logged).toBeVisible();
  await page.route(backend, (route) => route.abort('internetdisconnected'));
  await page.getByRole('button', { name: 'Atualizar' }).click();
  await expect(page.locator('app-load-failed')).toContainText('ligação');
  await expect(logged).toBeVisible();
});
