import { readdirSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join } from 'node:path';

import type { Page } from '@playwright/test';

import { asleep, expect, signIn, test as road } from './club';

const folder = 'dist/tovalo/browser';
const types: Readonly<Record<string, string>> = {
  '.css': 'text/css',
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.svg': 'image/svg+xml',
};

/** A host of the built app, and then of the next build: none of the scripts that an open app knows is there any more. */
class Host {
  starts = 0;
  private isReleased = false;
  private readonly server = createServer((request, response) => {
    const path = request.url?.split('?')[0] ?? '';
    const name = extname(path) ? path.slice(1) : 'index.html';
    if (name === 'index.html' && request.headers['sec-fetch-mode'] === 'navigate') this.starts++;
    const headers = { 'Content-Type': types[extname(name)] ?? 'application/octet-stream' };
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
    if (!this.isReleased || !/\.(js|html)$/.test(name)) return readFile(join(folder, name));
    // The other way round, the hash in each script's name is a new one.
    const next = (script: string) => script.replace(/[\w-]{8}(?=\.js$)/, (hash) => [...hash].reverse().join(''));
    const scripts = new Map(readdirSync(folder).map((known) => [known, next(known)]));
    if (name.endsWith('.js') && scripts.has(name)) throw new Error('It is gone.');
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

const test = road.extend<{ host: Host }>({
  host: async ({}, use) => {
    await use(new Host());
  },
  baseURL: async ({ host }, use) => {
    await use(await host.open());
    host.close();
  },
});

test('after a release a tap on a page that was not open yet leads there, in the new app', async ({ host, visitAs }) => {
  const page = await visitAs('ana');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  host.release();
  await page.locator('#tab-button-profile').click();
  await expect(page.locator('app-profile [data-ready]')).toBeVisible();
  await expect(page).toHaveURL('/app/profile');
  expect(host.starts).toBe(1);
});

test('after a release the sign-in still leads in', async ({ host, visit }) => {
  const page = await visit('/auth/login');
  await expect(page.locator('button[type=submit]').first()).toBeVisible();
  host.release();
  await signIn(page, 'ana@clube.test');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
});

test('after a release a tap on a match still opens it', async ({ host, visitAs }) => {
  const page = await visitAs('ana', { path: asleep });
  const prepared = page.waitForResponse(/match-details-dialog/);
  await page.goto('/app/home');
  await prepared;
  host.release();
  await page.locator('app-upcoming-match button').first().click();
  await expect(page.locator('dialog.app-dialog:visible')).toContainText('Ver jogo');
  expect(host.starts).toBe(0);
});

test('after a release a message that was being written is still there', async ({ host, visitAs }) => {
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

test('after an hour without a line and a release, all that was written arrives, once and in order', async ({
  club,
  host,
  visitAs,
}) => {
  const page = await visitAs('ana');
  await page.locator('#tab-button-chats').click();
  await page.locator('app-channel-list .row', { hasText: 'Geral' }).first().click();
  const message = page.getByRole('textbox', { name: 'Escreve mensagem' });
  await page.context().setOffline(true);
  const written = Array.from({ length: 11 }, (_, index) => `Do pavilhão, ${index + 1}`);
  for (const text of written) {
    await message.fill(text);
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

test('whoever saves in the first seconds after a release hears that there is a new version', async ({
  host,
  visitAs,
}) => {
  const page = await visitAs('ana', { path: asleep });
  // What stores things comes some seconds after the page.
  await page.route(/firebase-data\.service/, (route) => route.abort());
  await page.goto('/app/profile');
  await page.getByRole('button', { name: 'Definir horários' }).click();
  const dialog = page.locator('dialog.app-dialog:visible');
  await page.locator('[data-availability-day="1"][data-availability-time="08:00"]').click();
  host.release();
  await dialog.getByRole('button', { name: 'Guardar horários' }).click();
  await expect(dialog.getByRole('alert')).toContainText('Há uma versão nova do Tovalo.');
  // What was chosen can still be read.
  await expect(dialog.getByText(/^1 período/)).toBeVisible();
});

test('after a release the app asks before it loses a picture that was not sent', async ({ host, visitAs }) => {
  const page = await visitAs('ana');
  await page.locator('#tab-button-chats').click();
  await page.locator('app-channel-list .row', { hasText: 'Geral' }).first().click();
  const picture = page.locator('.chat-composer img');
  await page.getByRole('button', { name: 'Adicionar anexo' }).click();
  await page.locator('input[type=file]').first().setInputFiles('public/assets/brand/tovalo-login-logo.png');
  await expect(picture).toBeVisible();
  host.release();
  await page.locator('app-conversation-header button').first().click();
  await page.locator('#tab-button-profile').click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Guardar primeiro' }).click();
  await page.locator('app-channel-list .row', { hasText: 'Geral' }).first().click();
  await expect(picture).toBeVisible();
  expect(host.starts).toBe(0);
});

test('after a release nobody is led out of a conversation for having looked elsewhere', async ({ host, visitAs }) => {
  const page = await visitAs('ana');
  await page.locator('#tab-button-chats').click();
  await page.locator('app-channel-list .row', { hasText: 'Geral' }).first().click();
  const message = page.getByRole('textbox', { name: 'Escreve mensagem' });
  await message.pressSequentially('Levo bolas novas');
  host.release();
  const comeBack = async (minutes: number) => {
    await page.clock.setFixedTime(Date.now() + minutes * 60_000);
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  };
  await comeBack(2);
  await page.waitForTimeout(2000);
  await expect(message).toHaveValue('Levo bolas novas');
  expect(host.starts).toBe(0);
  // Where the address leads back to the same place, the app renews itself.
  await page.locator('app-conversation-header button').first().click();
  await page.locator('#tab-button-home').click();
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  await comeBack(4);
  await expect.poll(() => host.starts).toBe(1);
  await expect(page).toHaveURL('/app/home');
});

/** Where an admin enters something, and whether a new start would lose it. */
for (const [entry, section, enter, isLost] of [
  ['an address', 'Transmissões e Vídeos', (page: Page) => page.getByLabel('URL, @handle').fill('@clube-marlume'), true],
  ['a switch', 'Estrutura & Regras', (page: Page) => page.getByLabel('Tie-break').click(), true],
  ['a filter', 'Jogos', (page: Page) => page.getByLabel('Ordenar').selectOption({ index: 1 }), false],
] as const) {
  test(`after a release ${isLost ? 'the app asks before it loses' : 'nobody is asked about'} ${entry}`, async ({
    host,
    visitAs,
  }) => {
    const page = await visitAs('olga', { path: '/app/admin', width: 1280 });
    const question = page.getByRole('alertdialog', { name: 'Há uma versão nova do Tovalo' });
    // What a question needs comes while there is nothing to ask yet.
    const prepared = page.waitForResponse(/question\.component/);
    await page.getByRole('button', { name: section }).first().click();
    await enter(page);
    await prepared;
    host.release();
    await page.locator('#tab-button-profile').click();
    if (isLost) {
      await question.getByRole('button', { name: 'Guardar primeiro' }).click();
      expect(host.starts).toBe(0);
      await page.locator('#tab-button-profile').click();
      await question.getByRole('button', { name: 'Recomeçar' }).click();
    }
    await expect(page.locator('app-profile [data-ready]')).toBeVisible();
    expect(host.starts).toBe(1);
  });
}
