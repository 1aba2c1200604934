import type { Page } from '@playwright/test';

import { delayNews } from '../src/testing/late-news';
import { accounts, blankPath, expect, expectAccessible, holdRequests, signIn, slowAccounts, test } from './club';
import { isOldBrowser } from './devices';
import { choose, coming, matchPath } from './match-page';
import { backend, disconnect, startOffline } from './offline-phone';
import { actAsPhoneApp } from './phone-app';

// The auth service takes up to 12 seconds here.
test.use({ actionTimeout: 45_000 });

const splash = (page: Page) => page.getByRole('status', { name: 'Tovalo a carregar' });

/** URLs for each user, the page that must open, and the delay of the auth service in seconds. */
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
  test(`opens every URL for ${uid} although the auth service is slow`, async ({ visitAs }) => {
    const page = await visitAs(uid);
    await expect(page.locator('app-home [data-ready]')).toBeVisible();
    const seen: string[] = [];
    page.on('framenavigated', (frame) => seen.push(new URL(frame.url()).pathname));
    for (const [address, shown, seconds] of places) {
      await page.unroute(accounts);
      await slowAccounts(page, seconds);
      const answered = page.waitForResponse(accounts);
      await page.goto(address);
      await expect(page.locator(shown)).toBeVisible({ timeout: 60_000 });
      await expect(splash(page)).toBeHidden();
      // The page opens from the cache, and must stay open after the response.
      await answered;
      await page.waitForTimeout(1000);
      await expect(page).toHaveURL(address === '/' ? '/app/home' : address);
      if (address !== '/') expect(seen).not.toContain('/auth/login');
    }
  });
}

test('opens the dashboard without waiting for the auth service, whose outage does not sign the user out', async ({
  visitAs,
}) => {
  const page = await visitAs('olga');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  // Only home has been opened. The app writes its cache shortly after reading.
  await page.waitForTimeout(2000);
  await page.route(accounts, () => undefined);
  await page.goto('/app/admin');
  await expect(page.locator('app-admin-dashboard')).toBeVisible();
  await expect(splash(page)).toBeHidden();
  await page.unroute(accounts);

  const json = { error: { code: 503, message: 'The service is currently unavailable.', status: 'UNAVAILABLE' } };
  const headers = { 'Access-Control-Allow-Origin': '*' };
  await page.route(accounts, (route) => route.fulfill({ status: 503, headers, json }), { times: 1 });
  const answered = page.waitForResponse(accounts);
  await page.goto('/app/admin');
  await answered;
  await page.waitForTimeout(2000);
  await expect(page.locator('app-admin-dashboard')).toBeVisible();
  await expect(page).toHaveURL('/app/admin');
});

test('shows "slow connection" on the splash', async ({ visitAs }) => {
  const page = await visitAs('ana', { path: blankPath });
  await slowAccounts(page, 8);
  await page.goto('/app/profile');
  await expect(splash(page)).toContainText('A ligação está lenta.');
  await expectAccessible(page);
  await expect(page.locator('app-profile [data-ready]')).toBeVisible({ timeout: 60_000 });
  await expect(page).toHaveURL('/app/profile');
});

test('reports a timeout at sign-in, and signs in on the next try', async ({ visit }) => {
  const page = await visit();
  const release: (() => void)[] = [];
  await page.route(/accounts-[\w-]+\.js/, async (route) => {
    await new Promise<void>((resolve) => release.push(resolve));
    await route.continue();
  });
  await page.clock.install();
  await page.goto('/auth/login');
  await signIn(page, 'ana@clube.test');
  await expect(page.getByRole('button', { name: 'A entrar' })).toBeVisible();
  await page.clock.fastForward(20_000);
  await expect(page.getByText('O servidor não respondeu a tempo.')).toBeVisible();
  release.forEach((arrive) => arrive());
  await page.locator('button[type=submit]').first().click();
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
});

test('shows "slow connection" to a platform admin, and then the clubs', async ({ visitAs }) => {
  const page = await visitAs('plataforma', { path: blankPath });
  await slowAccounts(page, 8);
  await page.goto('/platform/clubs');
  await expect(splash(page)).toContainText('A ligação está lenta.');
  await expect(page.getByRole('heading', { name: 'Lista de clubes' })).toBeVisible({ timeout: 60_000 });
  await expect(splash(page)).toBeHidden();
  await expect(page).toHaveURL('/platform/clubs');
});

test('reports a lost connection in a conversation, and loads it once online', async ({ visitAs }) => {
  const page = await visitAs('ana', { path: '/app/chats' });
  const channel = page.getByText('Divisão 1').first();
  await expect(channel).toBeVisible();
  // The channel list appears before the code of the conversation is loaded.
  await expect(page.locator('app-message-viewport')).toBeAttached();
  await page.context().setOffline(true);
  await channel.click();
  const messages = page.getByRole('log');
  await expect(messages).toContainText('Sem ligação');
  await page.context().setOffline(false);
  await expect(messages).toContainText('Levo eu as bolas');
  await expect(messages).not.toContainText('Sem ligação');
});

test('reports a lost connection if a dialog can’t be loaded, and opens it on the next tap', async ({
  browser,
  visitAs,
}) => {
  const page = await visitAs('ana', { path: blankPath });
  const scripts = /(match-details-dialog|open-games-modal|friendly-match-create-modal).*\.js/;
  await page.route(scripts, (route) => route.abort('internetdisconnected'));
  await page.goto('/app/home');
  const openers = {
    'Ver jogo': page.locator('app-upcoming-match button').first(),
    'Jogos Abertos': page.getByRole('button', { name: 'Jogos Abertos' }),
    'Publicar jogo': page.getByRole('button', { name: 'Criar jogo' }),
  };
  for (const opener of Object.values(openers)) {
    await opener.click();
    await expect(page.locator('.toast-line')).toContainText('Verifica a internet e tenta de novo');
    await expect(page.locator('.toast-line')).toHaveCount(0);
  }
  await page.unroute(scripts);
  // The message also tells the user to reopen the app.
  if (isOldBrowser(browser)) await page.reload();
  for (const [text, opener] of Object.entries(openers)) {
    await opener.click();
    await expect(page.getByRole('dialog')).toContainText(text);
    await page.keyboard.press('Escape');
    await expect(page.getByRole('dialog')).toHaveCount(0);
  }
});

test('says that a dialog does not load if its request is not answered, and opens it later', async ({ visitAs }) => {
  const page = await visitAs('ana', { path: blankPath });
  await page.clock.install();
  const release = await holdRequests(page, '**/match-details-dialog*.js');
  await page.goto('/app/home');
  const match = page.locator('app-upcoming-match button').first();
  await match.click();
  await page.clock.fastForward(20_000);
  await expect(page.locator('.toast-line')).toContainText('O servidor não respondeu a tempo.');
  release();
  await match.click();
  await expect(page.locator('dialog.app-dialog:visible')).toContainText('Ver jogo');
});

test('shows "slow connection" in a conversation, some seconds after the tap', async ({ visitAs }) => {
  const page = await visitAs('ana', { path: '/app/chats' });
  const channel = page.getByText('Divisão 1').first();
  await expect(channel).toBeVisible();
  await expect(page.locator('app-message-viewport')).toBeAttached();
  await page.route(backend, () => undefined);
  // The delay must count from the tap, and not from the start of the outage.
  await page.waitForTimeout(3500);
  await channel.click();
  await expect(page.getByRole('log')).toBeInViewport();
  expect(await page.getByRole('log').textContent()).not.toContain('A ligação está lenta.');
  await expect(page.getByRole('log')).toContainText('A ligação está lenta.');
});

test('opens a section on a second try, and keeps the unsaved edits of another', async ({ visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await olga.getByRole('button', { name: /^Estrutura & Regras/ }).click();
  const tieBreak = olga.getByLabel('Tie-break');
  const before = await tieBreak.isChecked();
  await tieBreak.click();
  await olga.route('**/*', (route) => route.abort('internetdisconnected'));
  await olga.getByRole('button', { name: /^Roles/ }).click();
  const again = olga.getByRole('alert').getByRole('button', { name: 'Tentar novamente' });
  await again.click();
  await expect(olga.locator('.toast-line')).toContainText('ligação');
  await olga.unrouteAll();
  await again.click();
  await expect(olga.locator('app-admins-tab')).toContainText('Olga Dias');
  await olga.getByRole('button', { name: /^Estrutura & Regras/ }).click();
  await expect(tieBreak).toBeChecked({ checked: !before });
});

test('opens the dashboard from the cache when offline, and completes it once online', async ({ visitAs }) => {
  const page = await visitAs('olga', { width: 1280 });
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  // The app writes its cache shortly after reading.
  await page.waitForTimeout(2000);
  await page.route(backend, (route) => route.abort('internetdisconnected'));
  await page.goto('/app/admin');
  const again = page.getByRole('button', { name: 'Tentar novamente' });
  await expect(again).toBeVisible();
  await page.waitForTimeout(10_000);
  await expect(page.getByRole('heading', { name: 'Health Check' })).toBeVisible();
  await expect(page).toHaveURL('/app/admin');

  await page.unroute(backend);
  await page.evaluate(() => void dispatchEvent(new Event('online')));
  await expect(again).toBeHidden();
  await page.getByRole('button', { name: 'Jogos', exact: false }).first().click();
  // One of the two matches is in a division that is not cached.
  await expect(page.getByRole('tab', { name: 'Todos 2' })).toBeVisible();
});

test('opens the conversation of a tapped notification, also on a slow connection', async ({ club, visitAs }) => {
  const page = await visitAs('ana');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  const text = 'Levo eu as bolas';
  const sent = (await club.collection('messages')).find(({ data }) => String(data['text']).includes(text));
  const { leagueId, channelId } = sent?.data as { leagueId: string; channelId: string };
  const target = { leagueId, channelId, messageId: sent?.id ?? '', userId: 'ana' };
  await actAsPhoneApp(page, { kind: 'mention', category: 'chat', targetType: 'chat', ...target });
  await slowAccounts(page, 5);
  await page.goto('/');
  await expect(page.getByRole('log')).toContainText(text);
  await expect(page).toHaveURL(/\/app\/chats\?channelId=/);
});

test('shows "slow connection" in a section of the dashboard', async ({ visitAs }) => {
  const page = await visitAs('olga');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  // The app writes its cache shortly after reading.
  await page.waitForTimeout(2000);
  await page.route(backend, () => undefined);
  await page.goto('/app/admin?section=players');
  await expect(page.locator('app-list-loading')).toContainText('A ligação está lenta.');
});

test('keeps loading the players however long the server takes', async ({ visitAs }) => {
  const page = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await expect(page.locator('app-admin-overview-section app-health-card.selected')).toBeVisible();
  await page.route(/Listen\/channel/, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 18_000));
    await route.continue().catch(() => undefined);
  });
  await page.locator('app-admin-navigation').getByRole('button', { name: 'Jogadores & Divisões' }).click();
  await expect(page.locator('app-list-loading')).toContainText('A ligação está lenta.');
  await page.waitForTimeout(9000);
  expect(await page.getByRole('alert').count()).toBe(0);
  await page.unroute(/Listen\/channel/);
  await expect(page.locator('app-directory-pane li', { hasText: 'Ana Reis' })).toBeVisible({ timeout: 90_000 });
});

test('shows players and admins from memory when their section is opened again', async ({ visitAs }) => {
  const page = await visitAs('olga', { path: '/app/admin', width: 1280 });
  const open = (name: string) => page.locator('app-admin-navigation').getByRole('button', { name }).click();
  const player = page.locator('app-directory-pane li', { hasText: 'Ana Reis' });
  const admin = page.locator('app-admins-tab li', { hasText: 'Rita' });
  await open('Jogadores & Divisões');
  await expect(player).toBeVisible();
  await open('Roles & Permissões');
  await expect(admin).toBeVisible();
  await page.route(backend, () => undefined);
  for (const [section, person] of [
    ['Jogadores & Divisões', player],
    ['Roles & Permissões', admin],
  ] as const) {
    await open(section);
    await expect(person).toBeVisible();
  }
});

test('confirms rules that are saved while the dashboard is still loading', async ({ visitAs }) => {
  const page = await visitAs('olga', { path: '/app/admin', width: 1280 });
  const open = () => page.getByRole('button', { name: 'Estrutura & Regras' }).first().click();
  await open();
  const overtime = page.getByRole('switch', { name: 'Jogar todos os sets' });
  await expect(overtime).toBeEnabled();
  // The app writes its cache shortly after reading.
  await page.waitForTimeout(2000);
  await page.route(backend, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 600));
    await route.continue().catch(() => undefined);
  });
  await page.goto('/app/admin');
  await open();
  await overtime.click();
  await page.getByRole('button', { name: 'Guardar para a próxima época' }).click();
  await page.getByRole('button', { name: 'Guardar para próxima época' }).click();
  await expect(page.getByText('Alterações guardadas para a próxima época.')).toBeVisible({ timeout: 30_000 });
  await page.waitForTimeout(3000);
  await expect(page.getByText('Alterações guardadas para a próxima época.')).toBeVisible();
});

test('keeps the audit log visible when a refresh fails, and shows the reason', async ({ club, visitAs }) => {
  const entry = { leagueId: 'liga-de-verao', actorUserId: 'olga', actorName: 'Olga Dias', entityType: 'user' };
  const createdAt = new Date().toISOString();
  await club.write('adminAuditLogs/x', { ...entry, action: 'league_admin.promoted', entityId: 'rita', createdAt });
  const page = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await page.getByRole('button', { name: 'Auditoria' }).first().click();
  const logged = page.getByText('Admin da liga promovido');
  await expect(logged).toBeVisible();
  await page.route(backend, (route) => route.abort('internetdisconnected'));
  await page.getByRole('button', { name: 'Atualizar' }).click();
  await expect(page.locator('app-load-failed')).toContainText('ligação');
  await expect(logged).toBeVisible();
});

test('shows what was saved although live queries are ten seconds late, and never the old value again', async ({
  visitAs,
}) => {
  const olga = await visitAs('olga', { path: blankPath });
  await olga.addInitScript(delayNews);
  await olga.goto(matchPath(coming));
  const save = async (code: string) => {
    await choose(olga, 'Inserir cód. porta');
    await olga.getByRole('textbox', { name: 'Cód. porta' }).fill(code);
    await olga.getByRole('button', { name: 'Guardar alterações' }).click();
    await expect(olga.getByText(`Porta · ${code}`)).toBeVisible({ timeout: 9000 });
  };
  await save('1111');
  await olga.evaluate(() => {
    sessionStorage['newsDelay'] = 10_000;
    const shown: string[] = [];
    Object.assign(window, { shown });
    const note = () => {
      const code = /Porta · (\d+)/.exec(document.body.innerText)?.[1] ?? '';
      if (code !== shown.at(-1)) shown.push(code);
      requestAnimationFrame(note);
    };
    note();
  });
  await save('4711');
  await olga.waitForTimeout(12_000);
  expect(await olga.evaluate(() => (window as unknown as { shown: string[] }).shown)).toEqual(['1111', '4711']);
});

test('does not call a player free because of what the device has kept from an earlier visit', async ({
  club,
  visitAs,
}) => {
  const match = await club.document(`matches/${coming}`);
  await club.write(`matches/${coming}`, { ...match, status: 'final' });
  const ana = await visitAs('ana', { path: '/app/home' });
  await expect(ana.getByText('Sem jogos futuros')).toBeVisible();
  await ana.addInitScript(delayNews);
  await ana.goto(blankPath);
  await club.write(`matches/${coming}`, match);
  await ana.evaluate(() => (sessionStorage['newsDelay'] = 3000));
  await ana.goto('/app/home');
  const shown = await ana.getByRole('region', { name: 'Próximos jogos' }).evaluate(
    (card) =>
      new Promise<string>((resolve) => {
        const look = () => {
          const [text] = /Sem jogos futuros|Jornada 3/.exec(card.textContent) ?? [];
          if (text) resolve(text);
          else requestAnimationFrame(look);
        };
        look();
      }),
  );
  expect(shown).toBe('Jornada 3');

  await club.write(`matches/${coming}`, { ...match, status: 'final' });
  await expect(ana.getByText('Sem jogos futuros')).toBeVisible({ timeout: 20_000 });
  await ana.goto(blankPath);
  const phone = ana.context();
  await disconnect(phone);
  const offline = await startOffline(phone, '/app/home');
  await expect(offline.getByText('Sem ligação')).toBeVisible();
  await expect(offline.getByText('Sem jogos futuros')).toBeVisible();
});
