import { expect, expectAccessible, moving, test } from './club';

test.use({ contextOptions: moving });

test('a visitor is greeted and led to the sign-in', async ({ visit }) => {
  const page = await visit('/app/league', { language: 'en-GB' });
  const splash = page.getByRole('status', { name: 'Tovalo is loading' });
  await expect(splash).toBeVisible();
  await expectAccessible(page);
  await expect(page).toHaveURL('/auth/login');
});

test('the platform host opens on the platform pages', async ({ visit, baseURL }) => {
  const address = new URL('/', baseURL);
  address.hostname = 'admin.localhost';
  const page = await visit(address.href);
  await expect(page).toHaveURL(/\/platform\/login$/);
  await expect(page.getByRole('status', { name: 'Tovalo' })).toBeHidden();
});

test('without a backend the demo leagues are open to anyone', async ({ page }) => {
  await page.addInitScript(() => Object.assign(globalThis, { TOVALO_PROJECT: '' }));
  await page.goto('/app/home');
  await expect(page.getByRole('status', { name: 'Tovalo' })).toBeHidden();
  await expect(page).toHaveURL('/app/home');
});

for (const [uid, screen, deepLink] of [
  ['ana', '/app/home', '/app/league'],
  ['olga', '/app/home', '/app/admin'],
  ['sofia', '/app/admin', '/app/home'],
  ['nuno', '/select-league?discover=1', '/select-league?discover=1'],
] as const) {
  test(`${uid} lands on ${screen} after the sign-in, and where a link leads after that`, async ({ visitAs }) => {
    const page = await visitAs(uid);
    await expect(page).toHaveURL(screen);
    await page.goto(deepLink);
    await expect(page.getByRole('status', { name: 'Tovalo' })).toBeHidden();
    await expect(page).toHaveURL(deepLink);
  });
}
