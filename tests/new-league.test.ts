import { enterLeague, expect, finishLeague, test, type Club } from './club';
import { restartKilled } from './offline-phone';

test.use({ seed: 'vazio' });

const players = Array.from({ length: 60 }, (_, index) => `Jogador ${index + 1};;;;${1 + (index % 10)}`).join('\n');
const stored = async (club: Club) => ({
  leagues: (await club.collection('leagues')).map(({ data }) => data['name']),
  places: (await club.collection('divisionMembers')).length,
});

for (const pause of [50, 500, 3000]) {
  test(`stores a new league whole or not at all if the phone ends the app after ${pause} ms`, async ({
    club,
    visitAs,
  }) => {
    const page = await visitAs('olga', { path: '/app/admin' });
    // The request takes a second, and the answer longer than the app lives.
    await page.context().route('**/createLeague', async (route) => {
      await new Promise((resolve) => setTimeout(resolve, 1000));
      if (page.isClosed()) return route.abort();
      // The test can end before the answer.
      await route.fetch().catch(() => undefined);
    });
    await finishLeague(await enterLeague(page, 'Liga Verão', players));
    await page.waitForTimeout(pause);
    const later = await restartKilled(page);
    const whole = { leagues: ['Liga Verão'], places: 60 };
    // By now the server has the request, or never gets it.
    await later.waitForTimeout(1000);
    const found = await stored(club);
    expect([whole, { leagues: [], places: 0 }]).toContainEqual(found);
    const kept = () =>
      later.evaluate(() => Object.values(localStorage).find((text) => text.includes('playersImportText')) ?? '');
    expect(await kept()).toContain('Jogador 60');

    const isSent = (await kept()).includes('requestId');
    await later.context().unroute('**/createLeague');
    await later.goto('/app/admin');
    // If it was sent, the wizard opens by itself and sends it again.
    if (!isSent) {
      await later.getByRole('button', { name: 'Criar Liga' }).first().click();
      await later.getByRole('button', { name: 'Concluir setup' }).click();
    }
    if (found.places > 0) {
      await expect(later.locator('dialog.app-dialog:visible')).toContainText(/A liga foi preparada\..*Liga Verão/s);
    }
    await expect.poll(kept).toBe('');
    expect(await stored(club)).toEqual(whole);
  });
}

test('stores one league after two taps, and from two tabs', async ({ club, visitAs }) => {
  const page = await visitAs('olga', { path: '/app/admin' });
  const wizard = await enterLeague(page, 'Liga Verão', players);
  await wizard.getByRole('button', { name: 'Continuar' }).click();
  const other = await page.context().newPage();
  await other.goto('/app/admin');
  await other.getByRole('button', { name: 'Criar Liga' }).first().click();
  const finish = { name: 'Concluir setup' };
  const inOther = other.locator('dialog.app-dialog:visible').getByRole('button', finish);
  await expect(inOther).toBeVisible();
  await Promise.all([wizard.getByRole('button', finish).dblclick(), inOther.click()]);
  await expect.poll(() => stored(club)).toEqual({ leagues: ['Liga Verão'], places: 60 });
  await page.waitForTimeout(2000);
  expect(await stored(club)).toEqual({ leagues: ['Liga Verão'], places: 60 });
});

test.describe('with a league that an earlier release has only half stored', () => {
  test.use({ seed: 'clube' });

  test('lets an admin only delete it', async ({ club, visitAs }) => {
    const path = 'leagues/clube-marlume--liga-sol';
    const half = { name: 'Liga Sol', createdBy: 'olga', active: false, setupStatus: 'season_draft' };
    await club.write(path, { ...(await club.document('leagues/liga-noturna')), ...half });
    const page = await visitAs('olga', { path: '/app/admin' });
    await page.getByRole('button', { name: 'Navegação' }).click();
    await page.locator('app-admin-navigation').getByRole('button', { name: 'Configuração da Liga' }).click();
    await expect(page.locator('app-league-row')).toHaveCount(2);
    const row = page.locator('.half-stored', { hasText: 'Liga Sol' });
    await row.getByRole('button', { name: 'Apagar liga' }).click();
    await page.getByLabel('Escreve APAGAR para confirmar').fill('apagar');
    await page.locator('dialog:modal').getByRole('button', { name: 'Apagar Liga' }).click();
    await expect(row).toHaveCount(0);
    expect((await club.collection('leagues')).map(({ id }) => id)).not.toContain('clube-marlume--liga-sol');
  });
});
