import { expect, expectAccessible, test } from './club';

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
