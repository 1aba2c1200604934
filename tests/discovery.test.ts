import { expect, expectAccessible, test } from './club';

test('someone without a club asks to join one, is turned down once, and let in the next time', async ({
  club,
  visitAs,
}) => {
  const page = await visitAs('nuno');
  await page.waitForURL('**/select-league?discover=1');
  await expect(page.getByRole('heading', { name: 'Clube Selvane' })).toBeVisible();
  await expectAccessible(page);

  const ask = page.locator('.row', { hasText: 'Clube Marlume' }).getByRole('button', { name: 'Pedir entrada' });
  await ask.click();
  await page.getByRole('button', { name: 'Cancelar' }).click();
  await expect(page.getByRole('alertdialog')).toHaveCount(0);
  expect(await club.collection('clubJoinRequests')).toHaveLength(0);

  await club.fail('requestClubJoin', 'unavailable');
  await ask.click();
  await page.getByRole('button', { name: 'Enviar pedido' }).click();
  await expect(page.getByRole('alert')).toBeVisible();
  await ask.click();
  await page.getByRole('button', { name: 'Enviar pedido' }).click();
  await expect(page.getByText('Pedido enviado a Clube Marlume. O clube foi notificado.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Reenviar pedido' })).toBeVisible();
  expect(await club.collection('clubJoinRequests')).toHaveLength(1);

  // The mail leads her to it, on her phone.
  const olga = await visitAs('olga', { path: await club.mailedPath('olga@clube.test') });
  await expect(olga.locator('.wanted')).toContainText('Nuno Lima', { timeout: 40_000 });
  await olga.getByRole('button', { name: 'Recusar' }).click();
  await olga.getByRole('alertdialog').getByRole('button', { name: 'Recusar' }).click();
  await expect(olga.getByText('Sem pedidos pendentes')).toBeVisible();

  await page.getByRole('button', { name: 'Atualizar' }).click();
  await page.getByRole('button', { name: 'Pedir novamente' }).click();
  await page.getByRole('button', { name: 'Enviar pedido' }).click();
  await expect(page.getByText('Pedido enviado a Clube Marlume. O clube foi notificado.')).toBeVisible();

  await olga.getByRole('button', { name: 'Navegação' }).click();
  await olga.getByRole('button', { name: 'Resumo' }).click();
  await olga.getByRole('button', { name: '1 Entradas' }).click();
  await olga.getByRole('button', { name: 'Aceitar' }).click();
  await expectAccessible(olga);
  await olga.getByRole('button', { name: 'Criar e aceitar' }).click();
  await expect(olga.getByText('Sem pedidos pendentes')).toBeVisible();
  const cards = (await club.collection('clubPlayers')).filter(({ data }) => data['userId'] === 'nuno');
  expect(cards).toMatchObject([{ data: { displayName: 'Nuno Lima', accountStatus: 'active' } }]);
  await page.goto('/');
  await page.waitForURL('**/app/home');
});

test('a player with leagues goes straight on, and finds clubs from there', async ({ visitAs }) => {
  const page = await visitAs('ana', { path: '/select-league' });
  await page.waitForURL('**/app/home');
  await page.goto('/select-league?discover=1');
  await expect(page.getByRole('heading', { name: 'Clube Selvane' })).toBeVisible();
  await page.getByRole('button', { name: 'Voltar ao perfil' }).click();
  await page.waitForURL('**/app/profile');
});
