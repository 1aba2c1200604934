import { blankPath, expect, test } from './club';

test('tells the users of a browser that can’t read the app to update it', async ({ page }) => {
  await page.addInitScript(() => Reflect.deleteProperty(String.prototype, 'isWellFormed'));
  await page.route(/\/main-[\w-]+\.js$/, (route) =>
    route.fulfill({ contentType: 'text/javascript', body: 'syntax of tomorrow' }),
  );
  await page.goto('/');
  for (const text of ['um browser mais recente', 'a newer browser', 'un navegador más reciente']) {
    await expect(page.getByText(text)).toBeVisible();
  }
});

test('opens the chat section of the dashboard in browsers without Intl.Segmenter', async ({ visitAs }) => {
  const rita = await visitAs('rita', { path: blankPath, width: 1280 });
  await rita.addInitScript(() => Reflect.deleteProperty(Intl, 'Segmenter'));
  await rita.goto('/app/admin');
  await rita.getByRole('button', { name: /^Chat & Canais/ }).click();
  await expect(rita.getByRole('heading', { name: 'Gestão de canais' })).toBeVisible();
});
