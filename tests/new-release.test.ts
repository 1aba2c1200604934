import { readdirSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join } from 'node:path';

import type { Locator, Page } from '@playwright/test';

import { localHeaders } from '../scripts/hosted-headers.mjs';
import { blankPath, expect, signIn, test as base, typeInto } from './club';
import { isOldBrowser } from './devices';

const folder = 'dist/tovalo/browser';
const types: Readonly<Record<string, string>> = {
  '.css': 'text/css',
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.svg': 'image/svg+xml',
};

/** Serves the built app. After `release`, all scripts have new names, and the old ones are gone. */
class Host {
  starts = 0;
  /** Whether the server has the script of the profile page before the release. */
  hasProfile = false;
  private isReleased = false;
  private readonly server = createServer((request, response) => {
    const path = request.url?.split('?')[0] ?? '';
    const name = extname(path) ? path.slice(1) : 'index.html';
    if (name === 'index.html' && request.headers['sec-fetch-mode'] === 'navigate') this.starts++;
    const headers = { ...localHeaders(), 'Content-Type': types[extname(name)] ?? 'application/octet-stream' };
    this.read(name).then(
      (body) => response.writeHead(200, headers).end(body),
      () => response.writeHead(404).end(),
    );
  });

  release(): void {
    this.isReleased = true;
    this.starts = 0;
  }

  private async read(name: string): Promise<string | Buffer> {
    if (!this.isReleased && !this.hasProfile && name.startsWith('profile.page')) throw new Error(`${name} is missing.`);
    if (!this.isReleased || !/\.(js|html)$/.test(name)) return readFile(join(folder, name));
    // Reverse the hash in each script's name to get a new one.
    const next = (script: string) => script.replace(/[\w-]{8}(?=\.js$)/, (hash) => [...hash].reverse().join(''));
    const scripts = new Map(readdirSync(folder).map((known) => [known, next(known)]));
    if (name.endsWith('.js') && scripts.has(name)) throw new Error(`${name} belongs to the old release.`);
    const text = await readFile(join(folder, next(name)), 'utf8');
    return text.replace(/[\w.-]+\.js\b/g, (known) => scripts.get(known) ?? known);
  }

  open = (): Promise<string> =>
    new Promise((resolve) =>
      this.server.listen(0, '127.0.0.1', () =>
        resolve(`http://localhost:${(this.server.address() as AddressInfo).port}`),
      ),
    );
  close = (): unknown => this.server.close();
}

const test = base.extend<{ host: Host }>({
  host: async ({}, use) => {
    await use(new Host());
  },
  baseURL: async ({ host }, use) => {
    await use(await host.open());
    host.close();
  },
});

/** Simulates a return to the browser tab after some minutes. */
async function comeBack(page: Page, minutes: number): Promise<void> {
  await page.clock.setFixedTime(Date.now() + minutes * 60_000);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
}

test('opens a page that is not loaded yet with the new version after a release', async ({ host, visitAs }) => {
  const page = await visitAs('ana');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  host.release();
  await page.locator('#tab-button-profile').click();
  await expect(page.locator('app-profile [data-ready]')).toBeVisible();
  await expect(page).toHaveURL('/app/profile');
  expect(host.starts).toBe(1);
});

test('signs in after a release', async ({ host, visit }) => {
  const page = await visit('/auth/login');
  await expect(page.locator('button[type=submit]').first()).toBeVisible();
  host.release();
  await signIn(page, 'ana@clube.test');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
});

test('opens a match dialog after a release without a reload', async ({ host, visitAs }) => {
  const page = await visitAs('ana', { path: blankPath });
  const prepared = page.waitForResponse(/match-details-dialog/);
  await page.goto('/app/home');
  await prepared;
  // The scripts that the dialog shares with other pages arrive at the same time.
  await page.waitForTimeout(2000);
  host.release();
  await page.locator('app-upcoming-match button').first().click();
  await expect(page.locator('dialog.app-dialog:visible')).toContainText('Ver jogo');
  expect(host.starts).toBe(0);
});

test('opens each tab and the sign-in page without a connection, and signs in once it is back', async ({
  browser,
  host,
  visitAs,
}) => {
  host.hasProfile = isOldBrowser(browser);
  const page = await visitAs('ana', { path: blankPath });
  const requested = page.waitForResponse(/profile\.page/, { timeout: 45_000 });
  // The app loads this script after those that it needs here.
  const prepared = page.waitForRequest(/notification-panel/, { timeout: 45_000 });
  await page.goto('/app/home');
  // The app retries a script that failed to load in advance.
  await requested;
  host.hasProfile = true;
  await prepared;
  await page.context().setOffline(true);
  for (const tab of ['league', 'chats', 'profile']) {
    await page.locator(`#tab-button-${tab}`).click();
    await expect(page.locator(`app-${tab} [data-ready]`)).toBeVisible();
  }
  await page.getByRole('button', { name: 'Terminar sessão' }).click();
  await expect(page.locator('button[type=submit]').first()).toBeVisible();
  await page.context().setOffline(false);
  await signIn(page, 'ana@clube.test');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
});

test('keeps a draft message over a release', async ({ host, visitAs }) => {
  const page = await visitAs('ana');
  await page.locator('#tab-button-chats').click();
  const conversation = page.locator('app-channel-list .row', { hasText: 'Geral' }).first();
  await conversation.click();
  const message = page.getByRole('textbox', { name: 'Escreve mensagem' });
  await message.pressSequentially('Levo bolas novas');
  host.release();
  await page.locator('app-conversation-header button').first().click();
  await page.locator('#tab-button-profile').click();
  await expect(page.locator('app-profile [data-ready]')).toBeVisible();
  await page.locator('#tab-button-chats').click();
  await conversation.click();
  await expect(message).toHaveValue('Levo bolas novas');
});

test('sends all messages written offline after a release, once and in order', async ({ club, host, visitAs }) => {
  const page = await visitAs('ana');
  await page.locator('#tab-button-chats').click();
  await page.locator('app-channel-list .row', { hasText: 'Geral' }).first().click();
  const message = page.getByRole('textbox', { name: 'Escreve mensagem' });
  await page.context().setOffline(true);
  const written = Array.from({ length: 11 }, (_, index) => `Do pavilhão, ${index + 1}`);
  for (const text of written) {
    await typeInto(message, text);
    await expect(page.locator('app-composer .send')).toBeEnabled();
    await message.press('Enter');
  }
  await page.locator('app-conversation-header button').first().click();
  host.release();
  await page.context().setOffline(false);
  await page.locator('#tab-button-profile').click();
  await expect(page.locator('app-profile [data-ready]')).toBeVisible();
  expect(host.starts).toBe(1);
  const arrived = async () =>
    (await club.collection('messages'))
      .filter(({ data }) => String(data['text']).startsWith('Do pavilhão'))
      .sort((a, b) => Number(a.data['sequence']) - Number(b.data['sequence']))
      .map(({ data }) => data['text']);
  await expect.poll(arrived, { timeout: 40_000 }).toEqual(written);
});

test('reports a new version if the code for saving can no longer be loaded', async ({ host, visitAs }) => {
  host.hasProfile = true;
  const page = await visitAs('ana', { path: blankPath });
  // The code for saving normally loads some seconds after the page.
  await page.route(/firebase-data\.service/, (route) => route.abort());
  await page.goto('/app/profile');
  await page.getByRole('button', { name: 'Definir horários' }).click();
  const dialog = page.locator('dialog.app-dialog:visible');
  await page.locator('[data-availability-day="1"][data-availability-time="08:00"]').click();
  host.release();
  await dialog.getByRole('button', { name: 'Guardar horários' }).click();
  await expect(dialog.getByRole('alert')).toContainText('Há uma versão nova da Tovalo.');
  // The selection is still visible.
  await expect(dialog.getByText(/^1 período/)).toBeVisible();
});

for (const isKept of [true, false]) {
  const title = isKept ? 'restarts for a release with' : 'asks before a restart for a release would lose';
  test(`${title} an unsent picture that the device ${isKept ? 'has stored' : 'could not store'}`, async ({
    host,
    visitAs,
  }) => {
    const page = await visitAs('ana');
    const chat = page.locator('app-channel-list .row', { hasText: 'Geral' }).first();
    const picture = page.locator('.chat-composer img');
    await page.locator('#tab-button-chats').click();
    await chat.click();
    if (!isKept) {
      await page.evaluate(() => {
        IDBObjectStore.prototype.put = () => {
          throw new DOMException('Closed', 'InvalidStateError');
        };
      });
    }
    await page.getByRole('button', { name: 'Adicionar anexo' }).click();
    await page.locator('input[type=file]').first().setInputFiles('public/assets/brand/tovalo-login-logo.png');
    await expect(picture).toBeVisible();
    host.release();
    await page.locator('app-conversation-header button').first().click();
    await page.locator('#tab-button-profile').click();
    if (isKept) {
      await expect(page.locator('app-profile [data-ready]')).toBeVisible();
      await page.locator('#tab-button-chats').click();
    } else await page.getByRole('alertdialog').getByRole('button', { name: 'Guardar primeiro' }).click();
    await chat.click();
    await expect(picture).toBeVisible();
    expect(host.starts).toBe(isKept ? 1 : 0);
  });
}

test('does not reload for a new release while a conversation is open', async ({ host, visitAs }) => {
  const page = await visitAs('ana');
  await page.locator('#tab-button-chats').click();
  await page.locator('app-channel-list .row', { hasText: 'Geral' }).first().click();
  const message = page.getByRole('textbox', { name: 'Escreve mensagem' });
  await message.pressSequentially('Levo bolas novas');
  host.release();
  await comeBack(page, 2);
  await page.waitForTimeout(2000);
  await expect(message).toHaveValue('Levo bolas novas');
  expect(host.starts).toBe(0);
  // On a page that its URL restores completely, the app reloads.
  await page.locator('app-conversation-header button').first().click();
  await page.locator('#tab-button-home').click();
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  await comeBack(page, 4);
  await expect.poll(() => host.starts).toBe(1);
  await expect(page).toHaveURL('/app/home');
});

/** Inputs in the dashboard, and whether they are still there after the restart. */
for (const [entry, section, field, enter, isKept] of [
  ['an address', 'Transmissões e Vídeos', 'URL, @handle', (typed: Locator) => typed.fill('@clube-marlume'), true],
  ['a switch', 'Estrutura & Regras', 'Tie-break', (typed: Locator) => typed.click(), true],
  ['a filter', 'Jogos', 'Ordenar', (typed: Locator) => typed.selectOption({ index: 1 }), false],
] as const) {
  test(`restarts for a release without a question after an admin has changed ${entry}`, async ({ host, visitAs }) => {
    const page = await visitAs('olga', { path: '/app/admin', width: 1280 });
    const typed = page.getByLabel(field);
    const state = () => typed.evaluate((input: HTMLInputElement) => `${input.value} ${input.checked}`);
    await page.getByRole('button', { name: section }).first().click();
    await typed.waitFor();
    await expect(page.locator('.skeleton:visible')).toHaveCount(0);
    const before = await state();
    await enter(typed);
    // Known fault: a switch that is tapped less than a second before the restart can fall back.
    await page.waitForTimeout(1000);
    const after = await state();
    host.release();
    await page.locator('#tab-button-profile').click();
    await expect(page.locator('app-profile [data-ready]')).toBeVisible();
    expect(host.starts).toBe(1);
    await page.goBack();
    await expect.poll(state).toBe(isKept ? after : before);
  });
}

test('does not restart for a new release while an admin has chosen players', async ({ club, host, visitAs }) => {
  const zita = { displayName: 'Zita', email: 'zita@clube.test', accountStatus: 'local' };
  await club.write('clubPlayers/zita', { clubId: 'clube-marlume', ...zita });
  const page = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await page
    .getByRole('button', { name: /^Jogadores/ })
    .first()
    .click();
  await page.getByRole('tab', { name: 'Contas & Convites' }).click();
  const choice = page.getByLabel('Selecionar Zita para convite');
  await choice.click();
  host.release();
  await comeBack(page, 2);
  await page.waitForTimeout(2000);
  await expect(choice).toBeChecked();
  await choice.click();
  await comeBack(page, 4);
  await expect.poll(() => host.starts).toBe(1);
  await expect(page.getByRole('tab', { name: 'Contas & Convites' })).toBeVisible();
});
