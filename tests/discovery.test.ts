import { expect, expectAccessible, signIn, test } from './club';
import { backend, disconnect } from './offline-phone';

test('handles a request to join a club: refused the first time, accepted the second', async ({
  club,
  visit,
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

  // The mail leads the owner to the request, after a sign-in.
  const mailed = await club.mailedPath('olga@clube.test');
  const olga = await visit(mailed);
  await olga.getByLabel('Email').fill('olga@clube.test');
  await olga.locator('input[type=password]').fill('Padel2026');
  await olga.keyboard.press('Enter');
  await expect(olga.locator('.wanted')).toContainText('Nuno Lima', { timeout: 40_000 });
  await olga.getByRole('button', { name: 'Recusar' }).click();
  await olga.getByRole('alertdialog').getByRole('button', { name: 'Recusar' }).click();
  await expect(olga.getByText('Sem pedidos pendentes')).toBeVisible();
  await olga.goto(mailed);
  await expect(olga.getByText('O pedido de Nuno Lima foi recusado.')).toBeVisible({ timeout: 40_000 });

  // The applicant's open page shows each answer.
  await expect(page.getByText('Pedido enviado a Clube Marlume.')).toBeHidden();
  await page.getByRole('button', { name: 'Pedir novamente' }).click();
  await page.getByRole('button', { name: 'Enviar pedido' }).click();
  await expect(page.getByText('Pedido enviado a Clube Marlume. O clube foi notificado.')).toBeVisible();

  await olga.getByRole('button', { name: 'Navegação' }).click();
  await olga.getByRole('button', { name: 'Resumo' }).click();
  await olga.getByRole('button', { name: '1 Entrada' }).click();
  await olga.getByRole('button', { name: 'Aceitar' }).click();
  await expectAccessible(olga);
  await olga.getByRole('button', { name: 'Criar e aceitar' }).click();
  await expect(olga.getByText('Sem pedidos pendentes')).toBeVisible();
  await expect(olga.locator('.task-done')).toBeFocused();
  const cards = (await club.collection('clubPlayers')).filter(({ data }) => data['userId'] === 'nuno');
  expect(cards).toMatchObject([{ data: { displayName: 'Nuno Lima', accountStatus: 'active' } }]);
  await expect(page.getByText('Clube Marlume aceitou o teu pedido.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Reenviar pedido' })).toHaveCount(0);
  await page.getByRole('button', { name: 'Entrar em Clube Marlume' }).click();
  await page.waitForURL('**/app/home');
  await expect(page.getByText('O teu espaço no Clube Marlume.')).toBeVisible();
});

test('skips the league selection for a player with leagues, who can still open the club search', async ({
  visit,
  visitAs,
}) => {
  const page = await visitAs('ana', { path: '/select-league' });
  await page.waitForURL('**/app/home');
  await page.goto('/select-league?discover=1');
  await expect(page.getByRole('heading', { name: 'Clube Selvane' })).toBeVisible();
  await page.getByRole('button', { name: 'Voltar ao perfil' }).click();
  await page.waitForURL('**/app/profile');

  // The mail about a rejected request links here, too.
  const signedOut = await visit('/select-league?discover=1');
  await signIn(signedOut, 'ana@clube.test');
  await expect(signedOut.getByRole('heading', { name: 'Clube Selvane' })).toBeVisible();
});

test('lets a player with an older account verify the address, and then ask another club', async ({
  club,
  visit,
  visitAs,
}) => {
  await club.hook('PATCH', 'accounts/ana', { emailVerified: false });
  const page = await visitAs('ana', { path: '/select-league?discover=1' });
  const ask = async () => {
    await page.locator('.row', { hasText: 'Clube Selvane' }).getByRole('button', { name: 'Pedir entrada' }).click();
    await page.getByRole('button', { name: 'Enviar pedido' }).click();
  };
  await ask();
  await page.waitForURL('**/auth/verify-email');
  const mail = await visit(await club.mailedPath('ana@clube.test'));
  await expect(mail.getByRole('heading', { name: 'Email verificado' })).toBeVisible();
  await page.getByRole('button', { name: 'Já confirmei o email' }).click();
  await ask();
  await expect(page.getByText('Pedido enviado a Clube Selvane. O clube foi notificado.')).toBeVisible();
});

test('reads the leagues again, and says if that fails', async ({ visitAs }) => {
  const page = await visitAs('nuno', { path: '/select-league' });
  const refresh = page.getByRole('button', { name: 'Atualizar' });
  const failure = page.getByText('Falha ao carregar ligas: Sem ligação ao servidor.');
  await expect(refresh).toBeVisible();
  await page.route(backend, async (route) => {
    await page.waitForTimeout(1500);
    await route.continue();
  });
  await refresh.click();
  await expect(page.getByRole('button', { name: 'A carregar ligas...' })).toBeVisible();
  await expect(refresh).toBeVisible();
  await page.unrouteAll({ behavior: 'wait' });

  // The browser notices only the second outage.
  const outages = [
    [() => disconnect(page.context()), () => page.context().unroute(backend)],
    [() => page.context().setOffline(true), () => page.context().setOffline(false)],
  ] as const;
  for (const [begin, end] of outages) {
    await begin();
    await refresh.click();
    await expect(failure).toBeVisible({ timeout: 20_000 });
    await end();
    await expect(failure).toBeHidden({ timeout: 20_000 });
  }
});

test('notifies a disabled player at once, names a contact, and opens the player’s other club', async ({
  club,
  visitAs,
}) => {
  const page = await visitAs('ana');
  await page.waitForURL('**/app/home');
  const card = 'clubPlayers/clube-marlume__player__ana';
  await club.write(card, { ...(await club.document(card)), accountStatus: 'disabled' });
  await page.waitForURL('**/select-league?discover=1');
  await expect(page.getByRole('heading', { name: 'Clube Marlume desativou a tua conta' })).toBeVisible();
  await expect(page.getByText('fala com Olga Dias')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Terminar sessão' })).toBeVisible();
  await expect(page.locator('.row', { hasText: 'Clube Marlume' })).toHaveCount(0);
  await expectAccessible(page);

  await club.write(card, { ...(await club.document(card)), accountStatus: 'active' });
  await page.waitForURL('**/app/home');
  await club.write(card, { ...(await club.document(card)), accountStatus: 'disabled' });
  await page.waitForURL('**/select-league?discover=1');

  const other = { clubId: 'clube-selvane', displayName: 'Ana Reis', userId: 'ana', accountStatus: 'active' };
  await club.write('clubPlayers/clube-selvane__player__ana', other);
  const again = await visitAs('ana', { language: 'en-GB' });
  await again.waitForURL('**/app/home');
  const dialog = again.getByRole('alertdialog', { name: /Clube Marlume (desativou|has disabled)/ });
  await expect(dialog).toContainText('Olga Dias');
  await dialog.getByRole('button').click();
  await again.reload();
  await expect(again.getByRole('tab', { name: /Chats/ })).toBeVisible();
  await expect(dialog).toHaveCount(0);
});
