import { expect, expectAccessible, test } from './club';

test('someone without a club asks to join one, and the club lets them in', async ({ club, visitAs }) => {
  const page = await visitAs('nuno');
  await page.waitForURL('**/select-league?discover=1');
  await expect(page.getByRole('heading', { name: 'Clube Selvane' })).toBeVisible();
  await expectAccessible(page);

  await page.locator('.row', { hasText: 'Clube Marlume' }).getByRole('button', { name: 'Pedir entrada' }).click();
  await page.getByRole('button', { name: 'Cancelar' }).click();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
  expect(await club.collection('clubJoinRequests')).toHaveLength(0);

  await page.locator('.row', { hasText: 'Clube Marlume' }).getByRole('button', { name: 'Pedir entrada' }).click();
  await page.getByRole('button', { name: 'Enviar pedido' }).click();
  await expect(page.getByText('Pedido enviado a Clube Marlume. O clube foi notificado.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Reenviar pedido' })).toBeVisible();
  expect(await club.collection('clubJoinRequests')).toHaveLength(1);
});

test('a refused request says why and can be sent again', async ({ club, visitAs }) => {
  const page = await visitAs('nuno');
  await club.fail('requestClubJoin', 'unavailable');
  const request = async () => {
    await page.getByRole('button', { name: 'Pedir entrada' }).first().click();
    await page.getByRole('button', { name: 'Enviar pedido' }).click();
  };
  await request();
  await expect(page.getByRole('alert')).toBeVisible();
  await request();
  await expect(page.getByText('O clube foi notificado.')).toBeVisible();
});

test('a player with leagues goes straight on, and finds clubs from there', async ({ visitAs }) => {
  const page = await visitAs('ana');
  await page.goto('/select-league');
  await page.waitForURL('**/app/home');
  await page.goto('/select-league?discover=1');
  await expect(page.getByRole('heading', { name: 'Clube Selvane' })).toBeVisible();
  await page.getByRole('button', { name: 'Voltar ao perfil' }).click();
  await page.waitForURL('**/app/profile');
});
