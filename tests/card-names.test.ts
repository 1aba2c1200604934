import type { Locator, Page } from '@playwright/test';

import { enterLeague, expect as expectSoon, finishLeague, oneDivisionOfFour, signIn, test } from './club';

test.use({ actionTimeout: 30_000 });
const expect = expectSoon.configure({ timeout: 30_000 });

const dialog = (page: Page): Locator => page.locator('dialog.app-dialog:visible');
const openSection = (page: Page, name: string | RegExp) =>
  page.locator('app-admin-navigation').getByRole('button', { name }).click();

test.describe('in a new club', () => {
  test.use({ seed: 'vazio' });

  test('makes the owner a player if the imported list contains the owner’s email address', async ({ visitAs }) => {
    test.setTimeout(240_000);
    const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
    const line = (name: string, email = '-') => [name, '-', email, 'na liga', '1'].join('\t');
    const list = [line('Olga Dias', 'olga@clube.test'), line('Rui Lobo'), line('Eva Sá'), line('Gil Paz')];
    const wizard = await enterLeague(olga, 'Liga Nova', list.join('\n'), oneDivisionOfFour);
    await finishLeague(wizard);
    await expect(wizard).toBeHidden();

    await openSection(olga, 'Jogadores & Divisões');
    await olga.getByRole('button', { name: 'Confirmar plantéis e continuar' }).click();
    await olga.getByRole('alertdialog').getByRole('button', { name: 'Confirmar e continuar' }).click();
    await dialog(olga).getByRole('button', { name: 'Gerar calendário e iniciar época' }).click();
    await expect(olga.locator('app-action-toast')).toContainText('3 jogos');

    await olga.getByRole('tab', { name: /^Home/ }).click();
    const home = olga.locator('app-home');
    await expect(home).toContainText(/Jogos\s*0\/3/);
    await expect(home.getByText('Olga').first()).toBeVisible();
  });
});

test('shows the name of the card if a parent’s account uses it, and the nickname of a new player', async ({
  club,
  visit,
  visitAs,
}) => {
  test.setTimeout(180_000);
  const [clubId, divisionId] = ['clube-marlume', 'liga-de-verao-season-1-division-2'];
  const place = async (id: string, displayName: string) =>
    club.write(`divisionMembers/${divisionId}-${id}`, { divisionId, displayName, clubPlayerId: `${clubId}__${id}` });
  const card = async (id: string, fields: object) => club.write(`clubPlayers/${clubId}__${id}`, { clubId, ...fields });
  const email = 'nuno@clube.test';
  await card('player__tomas', { displayName: 'Tomás Lima', email, normalizedEmail: email, activeLeagueIds: [] });
  await place('player__tomas', 'Tomás Lima');
  await card('player__sofia', { displayName: 'Sofia Paz', userId: 'sofia', accountStatus: 'active' });

  const parent = await visit('/auth/login');
  await signIn(parent, email);
  await parent.waitForURL('**/app/home');
  const newcomer = await visitAs('sofia');
  for (const [page, nickname] of [
    [parent, 'Nunão'],
    [newcomer, 'Sofi'],
  ] as const) {
    await page.locator('#tab-button-profile').click();
    await page.getByRole('button', { name: 'Editar dados' }).click();
    await dialog(page).getByLabel('Alcunha').fill(nickname);
    await dialog(page).getByRole('button', { name: 'Guardar' }).click();
    await expect(page.getByText('Perfil guardado com sucesso.')).toBeVisible();
  }
  await place('player__sofia', 'Sofia Paz');

  const eva = await visitAs('eva');
  for (const page of [eva, parent]) {
    await page.getByRole('tab', { name: /^Liga/ }).click();
    await expect(page.locator('table').first()).toContainText('Tomás Lima');
    await expect(page.locator('table').first()).not.toContainText('Nunão');
  }
  await expect(eva.locator('table').first()).toContainText('Sofi');
});
