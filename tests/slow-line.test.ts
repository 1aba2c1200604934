import type { Page } from '@playwright/test';

import { expect, test } from './club';

const accounts = '**/accounts:lookup*';
const waits = 'A ligação está lenta.';

/** From now on the accounts service takes so long to say who is here. */
const slowAccounts = (page: Page, seconds: number) =>
  page.route(accounts, async (route) => {
    await new Promise((resolve) => setTimeout(resolve, seconds * 1000));
    await route.continue().catch(() => undefined);
  });

const splash = (page: Page) => page.getByRole('status', { name: 'Tovalo a carregar' });

/** Where each of these people was, and what must stand there after the wait. */
for (const [uid, address, shown, seconds] of [
  ['olga', '/app/admin', 'app-admin-dashboard', 3.5],
  ['olga', '/app/admin?section=training', 'app-admin-dashboard', 12],
  ['ana', '/app/chats?filter=active', 'app-chats', 5],
  ['ana', '/', 'app-home', 5],
] as const) {
  test(`${uid} arrives at ${address} though it takes ${seconds} s to know who is here`, async ({ visitAs }) => {
    const page = await visitAs(uid);
    await expect(page.locator('app-home [data-ready]')).toBeVisible();
    await slowAccounts(page, seconds);
    const seen: string[] = [];
    page.on('framenavigated', (frame) => seen.push(new URL(frame.url()).pathname));
    await page.goto(address);
    await expect(page.locator(shown)).toBeVisible({ timeout: 60_000 });
    await expect(splash(page)).toBeHidden();
    await expect(page).toHaveURL(address === '/' ? '/app/home' : address);
    if (address !== '/') expect(seen).not.toContain('/auth/login');
  });
}

test('without a line the app says that it waits, and opens where it was asked to', async ({ visitAs }) => {
  const page = await visitAs('olga');
  await expect(page.locator('app-home [data-ready]')).toBeVisible();
  const backend = /^http:\/\/127\.0\.0\.1:/;
  await page.route(backend, (route) => route.abort('internetdisconnected'));
  await page.goto('/app/admin');
  await expect(splash(page)).toContainText(waits);
  await page.unroute(backend);
  await expect(page.locator('app-admin-dashboard')).toBeVisible({ timeout: 60_000 });
  await expect(page).toHaveURL('/app/admin');
});
