import { dateIn, expect, holdRequests, signIn, test } from './club';
import { coming, division, matchPath } from './match-page';
import { actAsPhoneApp, tapPush } from './phone-app';

test('shows only the new user’s data in all tabs after another user signs in on the device', async ({ visitAs }) => {
  const otherTab = await visitAs('ana', { path: '/app/league' });
  await expect(otherTab.getByText('Ana Reis').first()).toBeVisible();
  const page = await otherTab.context().newPage();
  await page.goto('/app/profile');
  await page.getByRole('button', { name: 'Terminar sessão' }).click();
  await page.waitForURL('**/auth/login');
  // The sign-out also ends the session in the other tab.
  await otherTab.waitForURL('**/auth/login?session=ended');
  await expect(otherTab.getByText('A tua sessão terminou.')).toBeVisible();
  await expect(page.getByText('A tua sessão terminou.')).toHaveCount(0);
  await signIn(page, 'eva@clube.test');
  await page.waitForURL('**/app/home');

  await otherTab.goto('/');
  for (const tab of [page, otherTab]) {
    await tab.locator('#tab-button-profile').click();
    await expect(tab.getByText('Eva Couto').first()).toBeVisible();
    await expect(tab.getByText('Ana Reis')).toHaveCount(0);
    await tab.locator('#tab-button-league').click();
    await expect(tab.locator('app-league').getByText('Helena').first()).toBeVisible();
  }
});

test('offers the next user on the device no match that the last one has published', async ({ visitAs }) => {
  const page = await visitAs('ana', { path: '/auth/login' });
  await actAsPhoneApp(page);
  await page.goto('/app/home');
  await page.getByRole('button', { name: 'Criar jogo' }).first().click();
  const form = page.getByRole('dialog', { name: 'Criar jogo' });
  await form.getByLabel('Dia').fill(dateIn(1));
  const release = await holdRequests(page, '**/createFriendlyMatch');
  await form.getByRole('button', { name: 'Publicar jogo' }).click();
  // A tapped notification leaves the page even while a dialog is locked.
  const ids = { userId: 'ana', leagueId: 'liga-de-verao', divisionId: division, matchId: coming };
  await tapPush(page, { ...ids, targetType: 'match', kind: 'match', category: 'match' });
  await page.waitForURL(`**${matchPath(coming)}`);
  await page.locator('#tab-button-profile').click();
  await page.getByRole('button', { name: 'Terminar sessão' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Terminar sessão' }).click();
  await page.waitForURL('**/auth/login');
  await signIn(page, 'eva@clube.test');
  await page.waitForURL('**/app/home');
  const answer = page.waitForResponse('**/createFriendlyMatch');
  release();
  await answer;
  await page.waitForTimeout(1000);
  await expect(page.locator('.toast-line')).toHaveCount(0, { timeout: 1 });
});

test('shows the next admin on the device the current names of the club’s players', async ({ club, visitAs }) => {
  const page = await visitAs('olga', { path: '/app/admin', width: 1280 });
  const people = page.locator('app-directory-pane li');
  await page.getByRole('button', { name: 'Jogadores & Divisões' }).first().click();
  await expect(people.filter({ hasText: 'Ana Reis' })).toBeVisible();
  const [card] = (await club.collection('clubPlayers')).filter(({ data }) => data['userId'] === 'ana');
  await club.write(`clubPlayers/${card?.id}`, { ...card?.data, displayName: 'Ana Reis Lopes' });
  await page.locator('#tab-button-profile').click();
  await page.getByRole('button', { name: 'Terminar sessão' }).click();
  await signIn(page, 'rita@clube.test');
  await page.locator('#tab-button-admin').click();
  await page.getByRole('button', { name: 'Jogadores & Divisões' }).first().click();
  await expect(people.filter({ hasText: 'Ana Reis Lopes' })).toBeVisible();
});
