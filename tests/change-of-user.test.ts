import { expect, signIn, test } from './club';

test('whoever signs in on the device of another player has an app of their own, in every tab', async ({ visitAs }) => {
  const page = await visitAs('ana');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  const otherTab = await page.context().newPage();
  await otherTab.goto('/app/league');
  await expect(otherTab.getByText('Ana Reis').first()).toBeVisible();

  await page.goto('/app/profile');
  await page.getByRole('button', { name: 'Terminar sessão' }).click();
  await page.waitForURL('**/auth/login');
  // The other tab can't go on as somebody who has left.
  await otherTab.waitForURL('**/auth/login?session=ended');
  await expect(otherTab.getByText('A tua sessão terminou.')).toBeVisible();
  await signIn(page, 'eva@clube.test');
  await page.waitForURL('**/app/home');

  for (const tab of [page, otherTab]) {
    await tab.goto('/app/profile');
    await expect(tab.getByText('Eva Couto').first()).toBeVisible();
    await expect(tab.getByText('Ana Reis')).toHaveCount(0);
    await tab.goto('/app/league');
    await expect(tab.getByText('Helena Vaz').first()).toBeVisible();
  }
});
