import type { Page } from '@playwright/test';

import { expect, test } from './club';

test.use({ seed: 'grande' });

const tab = (name: string) => (page: Page) => page.locator(`ion-tab-button[tab=${name}]`).click();
const openRow = (name: RegExp) => async (page: Page) => {
  await page.goto('/app/chats');
  await page.locator('app-channel-list button.row').filter({ hasText: name }).first().click();
};
const typeMention = (typed: string) => (page: Page) =>
  page.getByRole('textbox', { name: 'Escreve mensagem' }).pressSequentially(typed);
const back = (page: Page) => page.keyboard.press('Escape');

/** The places where a player sees other people's names, with a name that each one shows. */
const places: readonly (readonly [string, RegExp, ...((page: Page) => Promise<unknown>)[]])[] = [
  ['the next match', /João/],
  ['the inbox', /Notificações/, (page) => page.getByRole('button', { name: 'Abrir notificações' }).click()],
  ['the tables', /Inês Marques/, back, tab('league')],
  ['the club’s conversation', /Miguel Correia/, openRow(/Geral/)],
  ['the list of people to mention', /Álvaro Araújo/, typeMention('Olá @')],
  ['the search among three hundred people', /Vera Soares/, typeMention('Vera')],
  [
    'the people of a match',
    /Inês Marques/,
    openRow(/ vs /),
    (page) => page.getByRole('button', { name: 'Informação da conversa' }).click(),
  ],
  ['the classes', /Rui Lobo/, (page) => page.goto('/app/aulas')],
];

test('shows players of a large club the names of others, but no email addresses', async ({ visitAs }) => {
  const page = await visitAs('ana');
  for (const [place, name, ...way] of places) {
    await test.step(place, async () => {
      for (const step of way) await step(page);
      const shown = page.locator('body');
      await expect(shown).toContainText(name);
      await expect(shown).not.toContainText('@clube.test');
    });
  }
});
