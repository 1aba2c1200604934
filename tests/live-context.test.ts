import { expect, test } from './club';

test('an open app shows a renamed league', async ({ club, visitAs }) => {
  const league = await club.document('leagues/liga-de-verao');
  const ana = await visitAs('ana', { path: '/app/home' });
  await expect(ana.getByRole('button', { name: 'Liga de Verão' })).toBeVisible();
  await club.write('leagues/liga-de-verao', { ...league, name: 'Liga do Luar' });
  await expect(ana.getByRole('button', { name: 'Liga do Luar' })).toBeVisible();
});

test.describe('a club without a league', () => {
  test.use({ seed: 'vazio' });

  test('opens the first league of another admin', async ({ club, visitAs }) => {
    const olga = await visitAs('olga');
    await expect(olga.getByRole('button', { name: 'Criar Liga' }).first()).toBeVisible();
    const clubId = (await club.collection('clubAccounts'))[0]!.id;
    await club.write(`leagues/${clubId}--liga-sol`, {
      name: 'Liga Sol',
      slug: 'liga-sol',
      active: true,
      clubAccountId: clubId,
      setupStatus: 'active',
      createdBy: 'olga',
    });
    await expect(olga.getByRole('heading', { name: 'Liga Sol' })).toBeVisible();
    await club.write(`clubAccounts/${clubId}`, {
      ...(await club.document(`clubAccounts/${clubId}`)),
      name: 'Clube Luar',
    });
    await expect(olga.getByRole('button', { name: 'Clube Luar' }).first()).toBeVisible();
  });
});

test('opens a match of another league that was published in a shared channel', async ({ club, visitAs }) => {
  const general = (await club.collection('chats')).find(({ data }) => data['title'] === 'Geral')!;
  await club.write(`chats/${general.id}`, { ...general.data, matchPublicationsEnabled: true });
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await olga.getByRole('button', { name: 'Publicar' }).first().click();
  await olga.getByRole('dialog').getByRole('button', { name: 'Publicar' }).click();
  await expect(olga.getByRole('dialog')).toBeHidden();

  const ana = await visitAs('ana', { path: '/app/home' });
  await ana.locator('app-home').getByRole('button', { name: 'Liga de Verão' }).click();
  await ana.getByRole('button', { name: 'Liga Noturna' }).click();
  await ana.locator('#tab-button-chats').click();
  await ana.locator('app-channel-list').getByRole('button', { name: 'Geral' }).click();
  await ana.getByRole('button', { name: 'Ver jogo' }).click();
  await ana.getByRole('button', { name: 'Ações', exact: true }).click();
  await expect(ana.getByRole('menuitem', { name: 'Submeter resultado' })).toBeVisible();
});
