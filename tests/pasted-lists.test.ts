import { enterLeague, expect, finishLeague, test } from './club';

test.use({ seed: 'vazio' });

test('finds the line that needs attention in a long list, and stores what the preview shows', async ({
  club,
  visitAs,
}) => {
  const rows = Array.from({ length: 40 }, (_, index) => `Ana ${index + 1}\tRui ${index + 1}`);
  rows[30] = 'Ana 31\tEva e Gil';
  const page = await visitAs('olga', { path: '/app/admin', width: 390 });
  const list = ['Grupo A\tGrupo B', ...rows, '40 jogadores\t40 jogadores'].join('\r\n');
  const wizard = await enterLeague(page, 'Liga Verão', list);
  const preview = wizard.locator('ol.players li');
  await expect(preview).toHaveCount(80);

  await wizard.getByRole('button', { name: '1 com aviso' }).click();
  await expect(preview).toHaveText([/^\s*Eva e Gil.*Na liga · Divisão 2.*confirma o nome/]);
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
