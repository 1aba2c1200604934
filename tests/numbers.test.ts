import type { Locator, Page } from '@playwright/test';

import { expect, test } from './club';
import { choose, coming, matchPath } from './match-page';
import { typedPoints } from './typed-points';

/** Taps a field and presses these keys. "<" is Backspace. Returns what the field shows after each key. */
async function type(field: Locator, keys: string): Promise<string[]> {
  const shown: string[] = [];
  await field.click();
  for (const key of keys) {
    await field.press(key === '<' ? 'Backspace' : key);
    shown.push(await field.inputValue());
  }
  return shown;
}

async function openRules(page: Page): Promise<void> {
  await page.getByRole('button', { name: /Estrutura & Regras|Structure & Rules/ }).click({ timeout: 40_000 });
}
const ruleField = (page: Page, place: number): Locator => page.locator('app-rule-field').nth(place).locator('input');

for (const language of ['pt-PT', 'en-GB'] as const) {
  test(`stores points with a decimal comma or point in ${language}`, async ({ club, visitAs }) => {
    await club.write('users/olga', { ...(await club.document('users/olga')), language });
    const olga = await visitAs('olga', { path: '/app/admin', language, width: 1280 });
    await openRules(olga);
    const points = ruleField(olga, 4);
    const save = olga.locator('.card-foot .button:not(.quiet)');
    const found: unknown[] = [];
    let last: number | undefined;
    for (const [keys, wanted] of typedPoints) {
      await expect(points).toBeEnabled();
      await type(points, keys);
      await points.blur();
      await expect(save).toBeEnabled({ enabled: wanted !== last });
      if (wanted !== last) {
        await save.click();
        await olga.locator('dialog[open] .app-dialog-foot .button:not(.quiet)').click();
        await expect(olga.locator('app-admin-structure-section app-feedback-lines .good')).toBeVisible();
      }
      const { nextSeasonStructureSettings: rules } = await club.document('leagues/liga-de-verao');
      const { pointsPerSet } = (rules ?? {}) as { readonly pointsPerSet?: number };
      found.push([keys, pointsPerSet]);
      last = pointsPerSet;
    }
    expect(found).toEqual(typedPoints);
  });
}

test('changes nothing when the same number of divisions is typed again', async ({ visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await openRules(olga);
  const divisions = ruleField(olga, 0);
  await expect(divisions).toHaveValue('2');
  for (const keys of ['3<2', '1<2', '12<<2']) {
    await type(divisions, keys);
    await divisions.blur();
    await expect.soft(divisions, keys).toHaveValue('2');
    await expect.soft(olga.getByRole('button', { name: 'Descartar' }), keys).toBeHidden({ timeout: 1000 });
  }
  // A sign-out asks if there is unsaved input.
  await olga.locator('#tab-button-profile').click();
  await olga.getByRole('button', { name: 'Terminar sessão' }).click();
  await olga.waitForURL('**/auth/login');
});

test('never changes a number in the wizard while it is typed', async ({ visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/admin?section=setup', width: 1280 });
  const wizard = olga.locator('dialog.app-dialog:visible');
  const goOn = wizard.getByRole('button', { name: 'Continuar' });
  await olga.getByRole('button', { name: 'Criar Liga' }).first().click();
  await goOn.click();
  await wizard.getByLabel('Nome da liga').fill('Liga da Foz');
  await goOn.click();
  const points = wizard.locator('#setup-pointsPerSet');
  expect(await type(points, '1.4<5')).toEqual(['1', '1.', '1.4', '1.', '1.5']);
  await points.blur();
  await expect(points).toHaveValue('1,5');
});

test('says below a number why it is not possible, but not while a button is pressed that this would move', async ({
  visitAs,
}) => {
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await olga.getByRole('button', { name: 'Treinadores' }).click({ timeout: 40_000 });
  await olga.getByRole('tab', { name: /^Turmas/ }).click();
  await olga.getByRole('button', { name: 'Criar manualmente' }).click();
  const dialog = olga.locator('dialog.app-dialog:visible');
  const capacity = dialog.getByLabel('Lotação');
  await type(capacity, '0');
  await olga.keyboard.press('Tab');
  await expect(capacity).toHaveAccessibleDescription('De 1 a 30.');
  await expect(capacity).toHaveAccessibleName('Lotação');
  await type(capacity, '8');
  await olga.keyboard.press('Tab');
  await expect(capacity).toHaveAccessibleDescription('');

  await type(capacity, '0');
  const { x = 0, y = 0 } = (await dialog.getByRole('button', { name: 'Guardar turma' }).boundingBox()) ?? {};
  await olga.mouse.move(x + 20, y + 3);
  await olga.mouse.down();
  await olga.waitForTimeout(150);
  await olga.mouse.up();
  await expect(capacity).toHaveAccessibleDescription('A lotação deve estar entre 1 e 30 jogadores.');
});

test('stores no year of five digits', async ({ club, visitAs }) => {
  const rita = await visitAs('rita', { path: matchPath(coming) });
  await choose(rita, 'Alterar data');
  const dialog = rita.locator('dialog.app-dialog:visible');
  await dialog.locator('input[type=date]').focus();
  for (const key of '021620277') await rita.keyboard.press(key);
  await dialog.getByRole('button', { name: /^Guardar/ }).click();
  await expect.poll(async () => (await club.document(`matches/${coming}`))['scheduledDate']).toBe('2027-02-16');
});
