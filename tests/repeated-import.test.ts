import type { Locator, Page } from '@playwright/test';

import { enterLeague, expect as expectSoon, finishLeague, test } from './club';

const expect = expectSoon.configure({ timeout: 30_000 });
const dialog = (page: Page): Locator => page.locator('dialog.app-dialog:visible');

const list = ['1. Tó Paz', '2. Rui Mar ✅', '3) Zé Silva', '- Zé Silva', 'Xico xico@amigos'].join('\n');

test('creates no duplicate cards when the same list is imported again after the cards have changed', async ({
  club,
  visitAs,
}) => {
  test.setTimeout(240_000);
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  const cards = async () =>
    (await club.collection('clubPlayers')).filter(({ data }) =>
      ['Tó Paz', 'Rui Mar', 'Zé Silva', 'Xico'].includes(String(data['displayName'])),
    );

  async function enterList(name: string): Promise<Locator> {
    await olga.getByRole('button', { name: 'Configuração da Liga' }).click();
    return enterLeague(olga, name, list);
  }

  const first = await enterList('Liga Um');
  await expect(first.getByText('2 com aviso')).toBeVisible();
  await first.getByRole('combobox', { name: 'Quem é Zé Silva?' }).selectOption('Outra pessoa, nova no clube');
  await finishLeague(first, true);
  await olga.getByRole('button', { name: 'Ir para Jogadores & Divisões' }).click();
  await expect.poll(async () => (await cards()).length).toBe(5);

  // Add an email address, an account, and a nickname for one of two players with the same name.
  const known = await cards();
  const change = async (name: string, fields: object) => {
    const card = known.find(({ data }) => data['displayName'] === name)!;
    await club.write(`clubPlayers/${card.id}`, { ...card.data, ...fields });
  };
  await change('Tó Paz', { email: 'to@amigos.test', normalizedEmail: 'to@amigos.test' });
  const nuno = {
    userId: 'nuno',
    accountStatus: 'active',
    email: 'nuno@clube.test',
    normalizedEmail: 'nuno@clube.test',
  };
  await change('Rui Mar', nuno);
  await change('Zé Silva', { nickname: 'Zezinho' });

  const second = await enterList('Liga Dois');
  await expect(second.getByRole('combobox')).toHaveCount(5);
  await second.getByRole('button', { name: 'Continuar' }).click();
  await expect(second.getByText('Diz, no passo dos jogadores, quem é cada uma')).toBeVisible();
  await second
    .getByRole('combobox', { name: 'Quem é Zé Silva?' })
    .first()
    .selectOption({ label: 'Do clube: Zé Silva · Zezinho' });
  await finishLeague(second, true);
  await olga.getByRole('button', { name: 'Ir para Jogadores & Divisões' }).click();
  const places = async () =>
    (await club.collection('divisionMembers')).filter(({ id }) => id.startsWith('clube-marlume--liga-dois'));
  await expect.poll(async () => (await places()).length).toBe(5);
  const ids = (await cards()).map(({ id }) => id);
  expect(ids).toHaveLength(5);
  expect((await places()).map(({ data }) => data['clubPlayerId']).sort()).toEqual(ids.sort());

  await olga.getByRole('tab', { name: 'Contas & Convites' }).click();
  await expect(olga.locator('app-accounts-tab').getByText('Tó Paz')).toBeVisible();
  await expect(olga.getByText('O convite por este email é para')).toHaveCount(0);
  await olga.getByRole('button', { name: 'Importar jogadores' }).click();
  const text = 'Tó Paz\nRui Mar\nZé Silva\nXico;xico@amigos.test\nNova Pessoa;;;fora da liga';
  await dialog(olga).getByLabel('Lista de jogadores').fill(text);
  await dialog(olga).getByRole('combobox', { name: 'Quem é Zé Silva?' }).selectOption({ label: 'Do clube: Zé Silva' });
  await dialog(olga).getByRole('button', { name: 'Importar jogadores' }).click();
  await olga.getByRole('button', { name: 'Importar na mesma' }).click();
  await expect(olga.getByText('1 jogador importado. 1 jogador com email novo.')).toBeVisible();
  expect((await cards()).map(({ id }) => id).sort()).toEqual(ids);
});
