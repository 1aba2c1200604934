import { expect, expectAccessible, withAnimations, test } from './club';

test.use({ contextOptions: withAnimations });

test('shows a visitor the splash and then the sign-in', async ({ visit }) => {
  const page = await visit('/app/league', { language: 'en-GB' });
  const splash = page.getByRole('status', { name: 'Tovalo is loading' });
  await expect(splash).toBeVisible();
  await expectAccessible(page);
  await expect(page).toHaveURL('/auth/login');
});

test('opens the platform pages on the platform host', async ({ visit, baseURL }) => {
  const address = new URL('/', baseURL);
  address.hostname = 'admin.localhost';
  const page = await visit(address.href);
  await expect(page).toHaveURL(/\/platform\/login$/);
  await expect(page.getByRole('status', { name: 'Tovalo' })).toBeHidden();
});

test('opens the demo leagues without a sign-in if there is no backend', async ({ page }) => {
  await page.addInitScript(() => Object.assign(globalThis, { TOVALO_PROJECT: '' }));
  await page.goto('/app/home');
  await expect(page.getByRole('status', { name: 'Tovalo' })).toBeHidden();
  await expect(page).toHaveURL('/app/home');
  await expect(page.getByText('Sem jogos futuros')).toBeVisible();
});

for (const [uid, screen, deepLink] of [
  ['ana', '/app/home', '/app/league'],
  ['olga', '/app/home', '/app/admin'],
  ['sofia', '/app/admin', '/app/home'],
  ['nuno', '/select-league?discover=1', '/select-league?discover=1'],
] as const) {
  test(`opens ${screen} for ${uid} after the sign-in, and then a deep link`, async ({ visitAs }) => {
    const page = await visitAs(uid);
    await expect(page).toHaveURL(screen);
    await page.goto(deepLink);
    await expect(page.getByRole('status', { name: 'Tovalo' })).toBeHidden();
    await expect(page).toHaveURL(deepLink);
  });
}
