import type { Locator } from '@playwright/test';

import { enterLeague, expect, finishLeague, test } from './club';

test.use({ seed: 'vazio' });

test('finds the line that needs attention in a long list, and stores what the preview shows', async ({
  club,
  visitAs,
}) => {
  const rows = Array.from({ length: 40 }, (_, index) => `Ana ${index + 1}\tRui ${index + 1}`);
  rows[30] = 'Ana 31\tEva luz';
  const page = await visitAs('olga', { path: '/app/admin', width: 390 });
  const list = ['Grupo A\tGrupo B', ...rows, '40 jogadores\t40 jogadores'].join('\r\n');
  const wizard = await enterLeague(page, 'Liga Verão', list);
  const preview = wizard.locator('ol.players li');
  await expect(preview).toHaveCount(80);

  await wizard.getByRole('button', { name: '1 com aviso' }).click();
  await expect(preview).toHaveText([/^\s*Eva luz.*Na liga · Divisão 2.*confirma o nome/]);
  await preview.getByRole('button', { name: 'Corrigir na lista' }).click();
  const field = wizard.getByRole('textbox', { name: 'Importar jogadores' });
  await expect(field).toBeInViewport({ ratio: 0.9 });
  const selected = await field.evaluate((text: HTMLTextAreaElement) =>
    text.value.slice(text.selectionStart, text.selectionEnd),
  );
  expect(selected).toBe(rows[30]);
  await page.keyboard.insertText('Ana 31\tEva / Gil');
  await expect(preview).toHaveCount(81);

  await finishLeague(wizard);
  await expect
    .poll(async () => {
      const places = (await club.collection('divisionMembers')).map(({ data }) => String(data['divisionId']));
      return [1, 2].map((number) => places.filter((id) => id.endsWith(`-division-${number}`)).length);
    })
    .toEqual([40, 41]);
});

test('reads teams and several names in a line as players', async ({ club, visitAs }) => {
  const page = await visitAs('olga', { path: '/app/admin', width: 390 });
  const names = Array.from('ABCDEFGHIJKLMNOPQRSTUVWX', (letter) => `Rui ${letter}reis`);
  const teams = Array.from(
    { length: 9 },
    (_, index) => `Equipa ${index + 1} - ${names.slice(2 * index, 2 * index + 2).join(' & ')}`,
  );
  const threes = [names.slice(18, 21), names.slice(21)].map((three) => three.join(', '));
  const wizard = await enterLeague(
    page,
    'Liga Verão',
    ['Liga da Ponte - quem joga onde', ...teams, ...threes].join('\n'),
  );
  await wizard.getByRole('button', { name: 'Continuar' }).click();
  await wizard.getByRole('button', { name: /^Usar/ }).first().click();
  await wizard.getByRole('button', { name: 'Concluir setup' }).click();
  const placed = async () => (await club.collection('divisionMembers')).map(({ data }) => data['displayName']).sort();
  await expect.poll(placed).toEqual(names);
});

async function paste(field: Locator, names: readonly string[]): Promise<void> {
  await field.page().evaluate((list) => navigator.clipboard.writeText(list), names.join('\n'));
  await field.press('ControlOrMeta+V');
}

test('replaces the line with the admin by the first pasted list', async ({ club, visitAs }) => {
  const page = await visitAs('olga', { path: '/app/admin', width: 390 });
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  const wizard = await enterLeague(page, 'Liga Verão');
  const field = wizard.getByRole('textbox', { name: 'Importar jogadores' });
  await expect(field).toHaveValue(/\nOlga Dias; ; olga@clube.test; fora da liga;\n$/);
  await field.click({ position: { x: 90, y: 46 } });
  const names = ['Ana Reis', 'Olga Dias', 'Rui Sá'];
  await paste(field, names);
  await finishLeague(wizard, true);
  const stored = async () => (await club.collection('clubPlayers')).map(({ data }) => data['displayName']).sort();
  await expect.poll(stored).toEqual(names);
});

test('keeps the names of two pasted lists apart', async ({ visitAs }) => {
  const page = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  const wizard = await enterLeague(page, 'Liga Verão');
  const pasteTwo = async (field: Locator) => {
    await paste(field, ['Ana Reis', 'Rui Sá']);
    await paste(field, ['Eva Luz', 'Gil Paz']);
    await expect(field).toHaveValue('Ana Reis\nRui Sá\nEva Luz\nGil Paz');
    // A triple click also selects the line break.
    await field.click({ clickCount: 3, position: { x: 30, y: 20 } });
    await paste(field, ['Lia Mar', 'Tó Rio']);
    await expect(field).toHaveValue('Lia Mar\nTó Rio\nRui Sá\nEva Luz\nGil Paz');
    // Like a long press on a phone, a double click selects a word.
    await field.dblclick({ position: { x: 30, y: 20 } });
    await paste(field, ['Zé Sol', 'Ivo Cruz']);
    await expect(field).toHaveValue('Lia Mar\nZé Sol\nIvo Cruz\nTó Rio\nRui Sá\nEva Luz\nGil Paz');
  };
  await pasteTwo(wizard.getByRole('textbox', { name: 'Importar jogadores' }));
  await finishLeague(wizard, true);
  await page.getByRole('button', { name: 'Jogadores & Divisões' }).click();
  await page.getByRole('tab', { name: 'Contas & Convites' }).click();
  await page.getByRole('button', { name: 'Importar jogadores' }).click();
  await pasteTwo(page.getByLabel('Lista de jogadores'));
});

test('puts new players without a division into one, all together', async ({ club, visitAs }) => {
  const page = await visitAs('olga');
  const dialog = await enterLeague(page, 'Liga Verão', 'Ana Reis;;;;1');
  await finishLeague(dialog);
  await page.getByRole('button', { name: 'Navegação' }).click();
  await page.locator('app-admin-navigation').getByRole('button', { name: 'Jogadores & Divisões' }).click();
  await page.getByRole('tab', { name: 'Contas & Convites' }).click();
  await page.getByRole('button', { name: 'Importar jogadores' }).click();
  await dialog.getByLabel('Lista de jogadores').fill('Eva Luz\nGil Nunes;;;suplente\nRui Sá\nLia Sol;;;;Prata');
  await dialog.getByRole('button', { name: 'Escolher onde ficam' }).click();
  await page.getByRole('menuitem', { name: 'Divisão 2' }).click();
  await expect(dialog.getByText('Prata: 1 jogador sem divisão.')).toBeVisible();
  await dialog.getByRole('button', { name: 'Escolher onde ficam' }).click();
  await page.getByRole('menuitem', { name: 'Divisão 1 ·' }).click();
  await dialog.getByRole('button', { name: 'Importar jogadores' }).click();
  const places = async () =>
    (await club.collection('divisionMembers'))
      .map(({ data }) => `${data['displayName']} ${data['divisionId']}`.replace(/clube.*season-1-/, ''))
      .sort();
  await expect
    .poll(places)
    .toEqual([
      'Ana Reis division-1',
      'Eva Luz division-2',
      'Gil Nunes player-pool',
      'Lia Sol division-1',
      'Rui Sá division-2',
    ]);
});

test('gives each recipient of an email a line, so that one without a name can be corrected', async ({ visitAs }) => {
  const page = await visitAs('olga', { path: '/app/admin', width: 390 });
  const wizard = await enterLeague(page, 'Liga Verão');
  const field = wizard.getByRole('textbox', { name: 'Importar jogadores' });
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.evaluate(() => navigator.clipboard.writeText('Ana <ana@x.test>, rui@x.test, Eva <eva@x.test>'));
  await field.focus();
  await page.keyboard.press('ControlOrMeta+V');
  await expect(field).toHaveValue('Ana <ana@x.test>\nrui@x.test\nEva <eva@x.test>');
  await wizard.getByRole('button', { name: 'Continuar' }).click();
  await expect(wizard).toContainText('Falta um nome: rui@x.test.');
  await wizard.getByRole('button', { name: 'Corrigir na lista' }).click();
  await page.keyboard.insertText('Rui Sá');
  await expect(wizard.locator('ol.players li')).toContainText(['Ana', /Rui Sá.*rui@x.test/, 'Eva']);
  await field.fill('Ana\n;;kim@x.test;;2');
  await wizard.getByRole('button', { name: 'Corrigir na lista' }).click();
  await page.keyboard.insertText('Kim Luz');
  await expect(wizard.locator('ol.players li')).toContainText(['Ana', /Kim Luz.*kim@x.test/]);
});
