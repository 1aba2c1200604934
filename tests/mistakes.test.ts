import type { Locator, Page } from '@playwright/test';

import { expect as expectSoon, test } from './club';

test.use({ actionTimeout: 45_000 });
const expect = expectSoon.configure({ timeout: 45_000 });

const dialog = (page: Page): Locator => page.locator('dialog.app-dialog:visible');
const alert = (page: Page): Locator => page.getByRole('alertdialog');

async function openPlayers(page: Page): Promise<void> {
  await page.locator('app-admin-navigation').getByRole('button', { name: 'Jogadores & Divisões' }).click();
}

test('a request is accepted onto the wrong card, and the account is parted from it', async ({ club, visitAs }) => {
  test.setTimeout(240_000);
  const clubId = 'clube-marlume';
  await club.write('clubPlayers/rui', {
    clubId,
    displayName: 'Rui Vaz',
    email: 'rui@fora.test',
    accountStatus: 'local',
  });
  const request = { clubId, userId: 'nuno', displayName: 'Nuno Lima', email: 'nuno@clube.test', requestCount: 1 };
  await club.write(`clubJoinRequests/${clubId}__nuno`, { ...request, status: 'pending' });
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await openPlayers(olga);
  const requests = olga.getByRole('tab', { name: /^Pedidos de Entrada/ });
  await requests.click();
  await olga.getByRole('button', { name: 'Aceitar', exact: true }).click();
  await dialog(olga)
    .getByRole('button', { name: /Rui Vaz/ })
    .click();
  await expect(dialog(olga)).toContainText('Os nomes não são iguais');
  await dialog(olga).getByRole('button', { name: 'Associar e aceitar' }).click();
  await expect(olga.getByText('Sem pedidos pendentes')).toBeVisible();

  await olga.getByRole('tab', { name: 'Roster' }).click();
  await olga.getByLabel('Pesquisar jogador').fill('rui vaz');
  await olga.getByRole('button', { name: 'Detalhes: Rui Vaz' }).click();
  await dialog(olga).getByRole('button', { name: 'Separar conta' }).click();
  await alert(olga).getByRole('button', { name: 'Separar conta' }).click();
  await expect(dialog(olga).getByRole('button', { name: 'Separar conta' })).toHaveCount(0);
  await dialog(olga).getByRole('button', { name: 'Fechar' }).first().click();
  await requests.click();
  await expect(olga.locator('app-requests-tab')).toContainText('Nuno Lima');
});
