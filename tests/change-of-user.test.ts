import { expect, signIn, test } from './club';

test('whoever signs in on the device of another player has an app of their own, in every tab', async ({ visitAs }) => {
  const otherTab = await visitAs('ana', { path: '/app/league' });
  await expect(otherTab.getByText('Ana Reis').first()).toBeVisible();
  const page = await otherTab.context().newPage();
  await page.goto('/app/profile');
  await page.getByRole('button', { name: 'Terminar sessão' }).click();
  await page.waitForURL('**/auth/login');
  // The other tab can't go on as somebody who has left.
  await otherTab.waitForURL('**/auth/login?session=ended');
  await expect(otherTab.getByText('A tua sessão terminou.')).toBeVisible();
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

test('the next admin finds the people of the club as they are now', async ({ club, visitAs }) => {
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
  await expect(people.filter({ hasText: 'Ana Reis Lopes' })).toBeVisible();
});
