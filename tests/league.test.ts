import { expect, expectAccessible, withAnimations, test } from './club';

test.use({ contextOptions: withAnimations });

test('shows tables and matches, and updates the whole page when the player selects another league', async ({
  visitAs,
}) => {
  const page = await visitAs('ana');
  await page.getByRole('tab', { name: 'Liga' }).click();
  const table = page.locator('app-standings-card');
  await expect(table.getByRole('row', { name: /#1.*Ana Reis.*1 1 0 3 \+5/ })).toBeVisible();
  await expect(page.getByRole('heading', { level: 1, name: 'Liga de Verão' })).toBeVisible();
  await expectAccessible(page);

  await page.getByRole('button', { name: /^Div 2 Eva Couto/ }).click();
  await expect(table.getByText('Divisão 2')).toBeInViewport();
  await expect(table.getByRole('row')).toHaveCount(5);
  await page.getByRole('button', { name: /Jogos completos/ }).click();
  await page.getByRole('button', { name: /Eva.*6-4 · 6-3/ }).click();
  await expect(page).toHaveURL(/division-2\/match\//);
  await page.goBack();
  await expect(table.getByText('Divisão 2')).toBeVisible();
  await expect(page.getByRole('button', { name: /Eva.*6-4 · 6-3/ })).toBeVisible();

  await page.getByRole('button', { name: 'Liga de Verão' }).click();
  const other = page.getByRole('button', { name: 'Liga Noturna' });
  await expect(other).toBeVisible();
  await expectAccessible(page);
  await other.click();
  await expect(page.getByRole('heading', { level: 1, name: 'Liga Noturna' })).toBeVisible();
  await expect(table.getByText('Minha divisão')).toBeVisible();
  await expect(page.getByText('Sem jogos para mostrar.')).toBeVisible();
  await expect(page.getByText('Eva Couto')).toHaveCount(0);

  await page.reload();
  await expect(page.getByRole('heading', { level: 1, name: 'Liga Noturna' })).toBeVisible();
});

test('prints the whole page, not only what is in sight', async ({ visitAs }) => {
  const page = await visitAs('ana');
  await page.getByRole('tab', { name: 'Liga' }).click();
  const last = page.locator('app-division-leaders-card');
  await expect(last).toBeVisible();
  await page.emulateMedia({ media: 'print' });
  const { y, height } = (await last.boundingBox())!;
  expect(await page.evaluate(() => document.documentElement.scrollHeight)).toBeGreaterThanOrEqual(y + height);
});

test('shows a league admin which matches wait for a result', async ({ visitAs }) => {
  const page = await visitAs('rita');
  await page.getByRole('tab', { name: 'Liga' }).click();
  // Without a place in the league, the first division is shown, but it is not the user's own.
  await expect(page.locator('app-standings-card .pill').first()).toHaveText('Divisão 1');
  await page.getByRole('group', { name: 'Classificação' }).getByRole('button', { name: 'Div 2' }).click();
  const waiting = page.getByRole('button', { name: 'Por regularizar 1' });
  // The button may still move while other cards load.
  await expect(async () => {
    await waiting.click();
    await expect(waiting).toHaveAttribute('aria-pressed', 'true', { timeout: 1000 });
  }).toPass();
  await expect(page.locator('app-match-tile')).toHaveText(/^Ontem · 19:00 - 20:30.*admin/);
  await expectAccessible(page);
});

test('opens a remaining league when the selected one was deleted', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: '/app/league' });
  const rita = await visitAs('rita', { path: '/app/admin', width: 1280 });
  const selected = rita.getByText(/^Liga · /);
  await expect(selected).toContainText('Liga de Verão');
  await expect(ana.getByRole('heading', { name: 'Liga de Verão' })).toBeVisible();
  await club.call('olga', 'deleteLeagueCascade', { leagueId: 'liga-de-verao' });
  await ana.clock.setFixedTime(Date.now() + 4 * 60_000);
  await ana.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await ana.waitForURL('**/app/home');
  await expect(ana.locator('app-home').getByRole('button', { name: 'Liga Noturna' })).toBeVisible();
  await expect(ana.getByText('não tem acesso')).toHaveCount(0);
  await expect(selected).toContainText('Liga Noturna');
  expect(new URL(rita.url()).pathname).toBe('/app/admin');
});

test('updates an open table when a match in another division becomes final', async ({ club, visitAs }) => {
  await club.delayRows();
  const ana = await visitAs('ana', { path: '/auth/verify-email' });
  // On a slow connection, listeners report changes later than a read would.
  await ana.context().route(/\/Listen\/channel/, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1500));
    await route.continue();
  });
  await ana.goto('/app/league');
  const second = ana.locator('app-division-leaders-card').getByRole('button', { name: /^Div 2/ });
  await expect(second).toContainText('3 Pts');
  const path = 'matches/liga-de-verao-season-1-division-2-round-2-match-1';
  await club.write(path, { ...(await club.document(path)), status: 'final' });
  await expect(second).toContainText('6 Pts');
});

test('offers another league at once when an admin adds the player to it', async ({ club, visitAs }) => {
  const card = 'clube-marlume__player__nuno';
  const place = (divisionId: string) =>
    club.write(`divisionMembers/${divisionId}-nuno`, { divisionId, displayName: 'Nuno Lima', clubPlayerId: card });
  const fields = { clubId: 'clube-marlume', displayName: 'Nuno Lima', userId: 'nuno', accountStatus: 'active' };
  await club.write(`clubPlayers/${card}`, fields);
  await place('liga-de-verao-season-1-division-2');
  const nuno = await visitAs('nuno');
  const league = nuno.getByRole('button', { name: 'Liga de Verão' });
  await expect(league).toBeDisabled();
  await place('liga-noturna-season-1-division-2');
  await expect(league).toBeEnabled();
  await league.click();
  await nuno.getByRole('button', { name: 'Liga Noturna' }).click();
  await expect(nuno.getByText('Sem jogos futuros')).toBeVisible();
});
