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
    await expect(tab.locator('app-league').getByText('Helena Vaz').first()).toBeVisible();
  }
});
