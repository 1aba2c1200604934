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
