import type { Page } from '@playwright/test';

import { expect, test } from './club';

/** The host has other files from now on. Whoever loads the app anew gets them; what was open finds its own gone. */
async function release(page: Page): Promise<{ readonly starts: () => number }> {
  let starts = 0;
  await page.route(/localhost:\d+\/([^?]*\.js)?$/, async (route) => {
    const isGone = starts === 0;
    if (route.request().resourceType() === 'script') {
      return isGone ? route.fulfill({ status: 404 }) : route.continue();
    }
    const page = await (await route.fetch()).text();
    await route.fulfill({ contentType: 'text/html', body: page.replaceAll(/main-[\w-]+\.js/g, 'main-NEWER000.js') });
  });
  page.on('request', (request) => {
    if (request.isNavigationRequest()) starts++;
  });
  return { starts: () => starts };
}

test('after a release a tap on a page that was not open yet leads there, in the new app', async ({ visitAs }) => {
  const page = await visitAs('ana');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  const { starts } = await release(page);
  await page.locator('#tab-button-profile').click();
  await expect(page.locator('app-profile [data-ready]')).toBeVisible();
  await expect(page).toHaveURL('/app/profile');
  expect(starts()).toBe(1);
});

test('after a release a message that was being written is still there', async ({ visitAs }) => {
  const page = await visitAs('ana');
  await page.locator('#tab-button-chats').click();
  const conversation = page.locator('app-channel-list .row', { hasText: 'Geral' }).first();
  await conversation.click();
  const message = page.getByRole('textbox', { name: 'Escreve mensagem' });
  await message.pressSequentially('Levo bolas novas');
  await release(page);
  await page.locator('app-conversation-header button').first().click();
  await page.locator('#tab-button-profile').click();
  await expect(page.locator('app-profile [data-ready]')).toBeVisible();
  await page.locator('#tab-button-chats').click();
  await conversation.click();
  await expect(message).toHaveValue('Levo bolas novas');
});

test('after a release whoever fills in a form is asked first', async ({ visitAs }) => {
  const page = await visitAs('olga', { width: 1280 });
  await page.goto('/app/admin');
  await page
    .getByRole('button', { name: /Transmissões e Vídeos/ })
    .first()
    .click();
  const channel = page.getByLabel('URL, @handle ou ID do canal');
  await channel.fill('@clube-marlume');
  const { starts } = await release(page);
  await page.locator('#tab-button-profile').click();
  const question = page.getByRole('alertdialog', { name: 'Há uma versão nova do Tovalo' });
  await question.getByRole('button', { name: 'Guardar primeiro' }).click();
  await expect(channel).toHaveValue('@clube-marlume');
  expect(starts()).toBe(0);
});
