import type { Locator, Page } from '@playwright/test';

import { addMessages, blankPath, expect, expectAccessible, withAnimations, test, typeInto } from './club';
import { actAsPhoneApp } from './phone-app';

test.use({ contextOptions: withAnimations });

const openChats = (page: Page) => page.locator('ion-tab-button[tab=chats]').click();
const channel = (page: Page, name: string): Locator =>
  page.locator('app-channel-list').getByRole('button', { name: new RegExp(name) });
const field = (page: Page): Locator => page.getByRole('textbox', { name: 'Escreve mensagem' });
const messages = (page: Page): Locator => page.getByRole('log');

async function say(page: Page, text: string): Promise<void> {
  await typeInto(field(page), text);
  // The button is disabled while the previous message is being sent.
  await expect(page.getByRole('button', { name: 'Enviar' })).toBeEnabled();
  await page.keyboard.press('Enter');
  await expect(field(page)).toHaveValue('');
}

test('delivers messages at once, keeps drafts per channel, and sends offline messages in order', async ({
  club,
  visitAs,
}) => {
  const ana = await visitAs('ana');
  const bruno = await visitAs('bruno');
  for (const page of [ana, bruno]) await openChats(page);
  await expect(channel(ana, 'Divisão 1')).toBeVisible();
  await expectAccessible(ana);

  await channel(ana, 'Divisão 1').click();
  await say(ana, 'Levo bolas novas :)');
  await expect(channel(bruno, 'Divisão 1')).toContainText('Ana Reis: Levo bolas novas 🙂');
  await channel(bruno, 'Divisão 1').click();
  await expect(messages(bruno)).toContainText('Levo bolas novas 🙂');
  await expectAccessible(bruno);

  await typeInto(field(ana), 'Só para a divisão');
  await ana.getByRole('button', { name: 'Voltar às conversas' }).click();
  await channel(ana, 'Geral').click();
  await expect(field(ana)).toHaveValue('');
  await ana.goBack();
  await channel(ana, 'Divisão 1').click();
  await expect(field(ana)).toHaveValue('Só para a divisão');

  await ana.context().setOffline(true);
  await say(ana, 'Primeiro sem rede');
  await say(ana, 'Depois outra');
  await ana.context().setOffline(false);
  await expect(messages(bruno)).toContainText('Depois outra', { timeout: 20_000 });
  const sent = (await club.collection('messages'))
    .filter(({ data }) => String(data['channelId']).includes('__division__') && data['senderUserId'] === 'ana')
    .sort((a, b) => Number(a.data['sequence']) - Number(b.data['sequence']));
  expect(sent.map(({ data }) => data['text']).slice(-3)).toEqual([
    'Levo bolas novas 🙂',
    'Primeiro sem rede',
    'Depois outra',
  ]);
});

test('closes one layer per press of "back", and keeps the typed text after a refused file', async ({ visitAs }) => {
  const ana = await visitAs('ana', { width: 390 });
  await openChats(ana);
  await channel(ana, 'Geral').click();
  for (let time = 0; time < 2; time++) {
    await ana.getByRole('button', { name: 'Ações da mensagem' }).first().click();
    await ana.getByRole('menuitem', { name: 'Responder' }).click();
    await expect(field(ana)).toBeFocused();
  }
  await typeInto(field(ana), 'Vê o regulamento');
  await ana.getByRole('button', { name: 'Adicionar anexo' }).click();
  const chosen = ana.waitForEvent('filechooser');
  await ana.getByRole('button', { name: /Imagem até/ }).click();
  await (await chosen).setFiles({ name: 'regulamento.txt', mimeType: 'text/plain', buffer: Buffer.from('Artigo 1') });
  const refusal = ana.getByRole('dialog');
  await expect(refusal).toBeVisible();
  await expectAccessible(ana);
  // The app cancels a navigation that closes a layer, so `goBack` never resolves.
  await ana.goBack({ timeout: 2000 }).catch(() => undefined);
  await expect(refusal).toBeHidden();
  await expect(field(ana)).toHaveValue('Vê o regulamento');

  const answered = ana.getByText('A responder a');
  const emojis = ana.getByRole('dialog', { name: 'Emojis' });
  await ana.getByRole('button', { name: 'Emojis' }).click();
  await expect(emojis).toBeVisible();
  await ana.goBack();
  await expect(emojis).toBeHidden();
  await expect(answered).toBeVisible();
  await ana.goBack();
  await expect(answered).toBeHidden();
  await expect(field(ana)).toHaveValue('Vê o regulamento');
  await ana.goBack();
  await expect(channel(ana, 'Geral')).toBeInViewport();
  await expect(ana).toHaveURL(/\/app\/chats/);
});

test('sends a photo from the camera in the Android app', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: blankPath, width: 390 });
  await actAsPhoneApp(ana);
  await ana.goto('/app/chats');
  await channel(ana, 'Geral').click();
  // The web view opens the camera only for this type with this attribute.
  const asked = ana.evaluate(
    () =>
      new Promise<string>((resolve) =>
        document.addEventListener('click', ({ target, defaultPrevented }) => {
          const isOpened = target instanceof HTMLInputElement && target.type === 'file' && !defaultPrevented;
          if (isOpened) resolve(`${target.accept} ${target.getAttribute('capture')}`);
        }),
      ),
  );
  await ana.getByRole('button', { name: 'Adicionar anexo' }).click();
  await ana.getByRole('button', { name: /Imagem até/ }).click();
  const camera = ana.waitForEvent('filechooser');
  await ana.getByRole('button', { name: 'Tirar fotografia' }).click();
  await (await camera).setFiles('public/assets/brand/tovalo-login-logo.png');
  expect(await asked).toBe('image/* environment');
  await ana.getByRole('button', { name: 'Enviar' }).click();
  const photo = ana.getByRole('log').getByRole('img', { name: /tovalo-login-logo/ });
  await expect(photo).toBeVisible();
  // An upright frame would cut off both sides of a wide photo.
  const { width, height } = (await photo.boundingBox())!;
  expect(height / width).toBeLessThan(1.2);
});

test('explains in the user’s language why a picture is refused', async ({ club, visitAs }) => {
  await club.write('users/ana', { ...(await club.document('users/ana')), language: 'en-GB' });
  const ana = await visitAs('ana');
  await openChats(ana);
  await channel(ana, 'Division 1').click();
  await ana.getByRole('button', { name: 'Add attachment' }).click();
  const picture = { name: 'campo.png', mimeType: 'image/png', buffer: Buffer.alloc(5 * 1024 * 1024 + 1) };
  await ana.locator('input[type=file]').first().setInputFiles(picture);
  await expect(ana.getByRole('dialog')).toContainText('The file is larger than 5 MB.');
});

test('slides a conversation in and out without vertical movement', async ({ visitAs }) => {
  const ana = await visitAs('ana', { width: 390 });
  await openChats(ana);
  const heights = (button: Locator) =>
    button.evaluate(async (pressed: HTMLElement) => {
      const seen = new Set<string>();
      pressed.click();
      for (const end = performance.now() + 600; performance.now() < end; await new Promise(requestAnimationFrame)) {
        const tops = ['app-channel-list', 'app-conversation'].map((name) =>
          Math.round(document.querySelector(name)?.getBoundingClientRect().top ?? NaN),
        );
        seen.add(tops.join(' '));
      }
      return seen.size;
    });
  await expect(ana.locator('app-conversation')).toBeAttached();
  expect(await heights(channel(ana, 'Geral'))).toBe(1);
  expect(await heights(ana.getByRole('button', { name: 'Voltar às conversas' }))).toBe(1);
});

test('keeps text that is typed right after tapping "send"', async ({ visitAs }) => {
  const ana = await visitAs('ana');
  await openChats(ana);
  await channel(ana, 'Geral').click();
  await typeInto(field(ana), 'Primeira');
  await expect(ana.getByRole('button', { name: 'Enviar' })).toBeEnabled();
  await field(ana).evaluate((box: HTMLTextAreaElement) => {
    document.querySelector<HTMLElement>('app-composer .send')?.click();
    box.value += 'Segunda frase';
    box.dispatchEvent(new InputEvent('input', { bubbles: true }));
  });
  await expect(messages(ana).getByText('Primeira', { exact: true })).toBeVisible();
  await expect(field(ana)).toHaveValue('Segunda frase');
});

test('keeps letters in order that are typed right after a mention was chosen', async ({ visitAs }) => {
  const ana = await visitAs('ana');
  await openChats(ana);
  await channel(ana, 'Divisão 1').click();
  await field(ana).pressSequentially('@Bru');
  await ana.getByRole('option', { name: /Bruno Sá/ }).evaluate((person: HTMLElement) => {
    person.click();
    document.execCommand('insertText', false, 'v');
  });
  await ana.evaluate(() => new Promise(requestAnimationFrame));
  await ana.keyboard.type('ens?');
  await expect(field(ana)).toHaveValue('@Bruno Sá vens?');
});

test('offers people again after a message that is only a mention', async ({ visitAs }) => {
  const ana = await visitAs('ana');
  await openChats(ana);
  await channel(ana, 'Divisão 1').click();
  for (let time = 0; time < 2; time++) {
    await field(ana).pressSequentially('@');
    await ana.getByRole('option', { name: /Bruno Sá/ }).click();
    await ana.getByRole('button', { name: 'Enviar' }).click();
    await expect(field(ana)).toHaveValue('');
  }
});

test('supports reactions and emoji by keyboard alone', async ({ visitAs }) => {
  const ana = await visitAs('ana', { width: 1280 });
  const press = async (...keys: readonly string[]) => {
    for (const key of keys) await ana.keyboard.press(key);
  };
  const focused = ana.locator('*:focus');
  await openChats(ana);
  await channel(ana, 'Geral').click();
  const more = ana.getByRole('button', { name: 'Ações da mensagem' }).first();
  await more.focus();
  await press('Enter');
  await expect(ana.getByRole('menuitem', { name: 'Reagir' })).toBeFocused();
  await press('Escape');
  await expect(more).toBeFocused();

  await press('Enter');
  await expect(ana.getByRole('menuitem', { name: 'Reagir' })).toBeFocused();
  await press('Enter');
  await expect(focused).toHaveText('🙂');
  await press('ArrowRight', 'ArrowDown', 'ArrowUp', 'Enter');
  await expect(messages(ana).getByRole('button', { name: '😂' })).toBeVisible();
  await expect(more).toBeFocused();

  await typeInto(field(ana), 'Boa');
  await press('Tab', 'Enter');
  await expect(focused).toHaveText('🙂');
  await press('Enter');
  await expect(field(ana)).toBeFocused();
  await ana.getByRole('button', { name: '🎾', exact: true }).click();
  await press('Escape');
  await expect(ana.getByRole('button', { name: '🎾', exact: true })).toBeHidden();
  await expect(field(ana)).toHaveValue('Boa 🙂 🎾 ');
  await expect(field(ana)).toBeFocused();
  await press('Enter');
  await expect(messages(ana)).toContainText('Boa 🙂 🎾');
});

test('finds an old message and scrolls to it', async ({ club, visitAs }) => {
  const id = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
  const texts = Array.from({ length: 100 }, (_, index) =>
    index === 15 ? 'Quem tem a garrafa azul?' : `Ponto ${index}`,
  );
  await addMessages(club, id, texts);

  const ana = await visitAs('ana');
  await openChats(ana);
  await channel(ana, 'Divisão 1').click();
  await expect(messages(ana)).toContainText('Ponto 99');
  await ana.getByRole('button', { name: 'Pesquisar nesta conversa' }).click();
  await expect(ana.getByRole('searchbox', { name: 'Pesquisar nesta conversa' })).toBeFocused();
  await ana.keyboard.type('garrafa');
  await expect(messages(ana).getByText('Quem tem a garrafa azul?')).toBeInViewport({ ratio: 1 });
  await expect(ana.getByText('1/1')).toBeVisible();
  await expectAccessible(ana);
  await ana.keyboard.press('Escape');
  await expect(ana.getByRole('searchbox', { name: 'Pesquisar nesta conversa' })).toBeHidden();
});

test('leaves room for messages on a phone in landscape', async ({ visitAs }) => {
  const ana = await visitAs('ana');
  await ana.setViewportSize({ width: 844, height: 390 });
  await openChats(ana);
  await expect.poll(async () => (await messages(ana).boundingBox())?.height).toBeGreaterThan(150);
  await expect(ana.getByRole('button', { name: 'Abrir notificações' })).toBeHidden();
});
