import { blankPath, expect, test } from './club';
import { choose, coming, matchPath } from './match-page';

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

test('shows messages, and the chat section to admins, in browsers of 2023', async ({ visitAs }) => {
  const rita = await visitAs('rita', { path: blankPath });
  await rita.addInitScript(() => {
    Reflect.deleteProperty(Element.prototype, 'checkVisibility');
    Reflect.deleteProperty(Intl, 'Segmenter');
  });
  // On a low screen, the message would be out of sight.
  await rita.setViewportSize({ width: 390, height: 480 });
  await rita.goto(matchPath(coming));
  await choose(rita, 'Alterar data');
  await rita.getByLabel('Hora de início').fill('21:00');
  await rita.getByRole('button', { name: 'Guardar alterações' }).click();
  await expect(rita.getByText('Jogo guardado com sucesso.')).toBeInViewport({ ratio: 1 });

  await rita.setViewportSize({ width: 1280, height: 844 });
  await rita.goto('/app/admin');
  await rita.getByRole('button', { name: /^Chat & Canais/ }).click();
  await expect(rita.getByRole('heading', { name: 'Gestão de canais' })).toBeVisible();
});
