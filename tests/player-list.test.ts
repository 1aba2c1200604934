import type { Page } from '@playwright/test';

import { expect, test, type Club } from './club';
import { restartKilled } from './offline-phone';

const players = Array.from({ length: 60 }, (_, index) => `Jogador ${index + 1};;;fora da liga`).join('\n');
const stored = async (club: Club) => {
  const counts = ['clubPlayers', 'divisionMembers'].map(async (name) => {
    const all = await club.collection(name);
    return all.filter(({ data }) => String(data['displayName']).startsWith('Jogador ')).length;
  });
  return Promise.all(counts);
};

async function openPlayers(page: Page): Promise<void> {
  await page.goto('/app/admin');
  await page.getByRole('button', { name: 'Navegação' }).click();
  await page.locator('app-admin-navigation').getByRole('button', { name: 'Jogadores & Divisões' }).click();
}
const importButton = (page: Page) => page.getByRole('button', { name: 'Importar jogadores' });
async function openImport(page: Page): Promise<void> {
  await page.getByRole('tab', { name: 'Contas & Convites' }).click();
  await importButton(page).click();
}

for (const pause of [50, 500, 3000]) {
  test(`stores a list of players whole or not at all if the phone ends the app after ${pause} ms`, async ({
    club,
    visitAs,
  }) => {
    const page = await visitAs('olga');
    await openPlayers(page);
    // The request takes a second, and the answer longer than the app lives.
    await page.context().route('**/importPlayers', async (route) => {
      await new Promise((resolve) => setTimeout(resolve, 1000));
      if (page.isClosed()) return route.abort();
      // The test can end before the answer.
      await route.fetch().catch(() => undefined);
    });
    await openImport(page);
    const dialog = page.locator('dialog.app-dialog:visible');
    await dialog.getByLabel('Lista de jogadores').fill(players);
    await importButton(page).last().click();
    await page.waitForTimeout(pause);
    const later = await restartKilled(page);
    // By now the server has the request, or never gets it.
    await later.waitForTimeout(1000);
    expect([
      [0, 0],
      [60, 60],
    ]).toContainEqual(await stored(club));
    const kept = () =>
      later.evaluate(() => Object.entries(localStorage).find(([key]) => key.includes('player-list'))?.[1] ?? '');
    const isSent = (await kept()).includes('enteredAt');
    await later.context().unroute('**/importPlayers');

    await openPlayers(later);
    // A list that was sent opens by itself, and waits for the admin.
    if (isSent) await expect(later.getByText('a resposta não chegou')).toBeVisible();
    else await openImport(later);
    // The dialog may open a moment later.
    await later.locator('dialog.app-dialog:visible').getByRole('button', { name: 'Importar jogadores' }).click();
    await expect(later.locator('app-action-toast')).toContainText('60 jogadores importados.');
    await expect.poll(kept).toBe('');
    expect(await stored(club)).toEqual([60, 60]);
  });
}
