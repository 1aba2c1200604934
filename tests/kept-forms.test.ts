import type { Locator, Page } from '@playwright/test';

import { dateIn, expect, expectAccessible, signIn, test } from './club';
import { keptFiles, restartKilled } from './offline-phone';

const dialog = (page: Page): Locator => page.locator('dialog:modal');
const notice = (page: Page): Locator => page.getByText('Existem alterações pendentes por guardar.');

async function openSection(page: Page, name: string): Promise<void> {
  await page.goto('/app/admin');
  await page.getByRole('button', { name: 'Navegação' }).click();
  await page.locator('app-admin-navigation').getByRole('button', { name }).click();
}

interface Form {
  readonly open: (page: Page) => Promise<unknown>;
  readonly type: (page: Page) => Promise<unknown>;
  readonly expectTyped: (page: Page) => Promise<unknown>;
  readonly expectNew: (page: Page) => Promise<unknown>;
  /** A form in the page itself has a button to discard its edits, but no notice. */
  readonly isInPage?: boolean;
}

const names = Array.from({ length: 60 }, (_, place) => `Jogador ${String.fromCharCode(65 + (place % 26))}${place}`);
const list = ['Ana', ...names].join('\n');
const whoIsAna = (page: Page): Locator => dialog(page).getByRole('combobox', { name: 'Quem é Ana?' });
const somebodyNew = 'Outra pessoa, nova no clube';

const choosePicture = (page: Page) =>
  dialog(page).locator('input[type=file]').setInputFiles('public/assets/brand/tovalo-login-logo.png');
const expectPicture = (page: Page) => expect(dialog(page).locator('img[src^=blob]')).toBeVisible();

const auditLog = (page: Page): Locator => page.getByRole('switch', { name: 'Log de Auditoria' });

const forms: Readonly<Record<string, Form>> = {
  'a new league': {
    async open(page) {
      await openSection(page, 'Configuração da Liga');
      await page.getByRole('button', { name: 'Criar Liga' }).first().click();
    },
    async type(page) {
      const goOn = dialog(page).getByRole('button', { name: 'Continuar' });
      await goOn.click();
      await dialog(page).getByLabel('Nome da liga').fill('Liga Sol');
      await goOn.click();
      await dialog(page).getByLabel('Número de divisões').fill('7');
      await goOn.click();
      await goOn.click();
      await dialog(page).getByRole('textbox', { name: 'Importar jogadores' }).fill(list);
      await whoIsAna(page).selectOption(somebodyNew);
    },
    async expectTyped(page) {
      await expect(dialog(page).getByRole('textbox', { name: 'Importar jogadores' })).toHaveValue(list);
      await expect(whoIsAna(page).locator('option:checked')).toHaveText(somebodyNew);
      const back = dialog(page).getByRole('button', { name: 'Voltar' });
      await back.click();
      await back.click();
      await expect(dialog(page).getByLabel('Número de divisões')).toHaveValue('7');
    },
    async expectNew(page) {
      await dialog(page).getByRole('button', { name: 'Continuar' }).click();
      await expect(dialog(page).getByLabel('Nome da liga')).toHaveValue('');
    },
  },
  'a list of players': {
    async open(page) {
      await openSection(page, 'Jogadores & Divisões');
      await page.getByRole('tab', { name: 'Contas & Convites' }).click();
      await page.getByRole('button', { name: 'Importar jogadores' }).click();
    },
    async type(page) {
      await dialog(page).getByLabel('Lista de jogadores').fill(list);
      await whoIsAna(page).selectOption(somebodyNew);
    },
    async expectTyped(page) {
      await expect(dialog(page).getByLabel('Lista de jogadores')).toHaveValue(list);
      await expect(whoIsAna(page).locator('option:checked')).toHaveText(somebodyNew);
    },
    expectNew: (page) => expect(dialog(page).getByLabel('Lista de jogadores')).toHaveValue(''),
  },
  'a new player': {
    async open(page) {
      await openSection(page, 'Jogadores & Divisões');
      await page.getByRole('tab', { name: 'Contas & Convites' }).click();
      await page.getByRole('button', { name: 'Adicionar jogador' }).first().click();
    },
    type: (page) => dialog(page).getByLabel('Nome').pressSequentially('Nova Jogadora'),
    expectTyped: (page) => expect(dialog(page).getByLabel('Nome')).toHaveValue('Nova Jogadora'),
    expectNew: (page) => expect(dialog(page).getByLabel('Nome')).toHaveValue(''),
  },
  'the rules of a league': {
    open: (page) => openSection(page, 'Estrutura & Regras'),
    async type(page) {
      await page.getByLabel('Sets por jogo').selectOption('5');
      await page.getByLabel('Número de divisões').fill('3');
    },
    async expectTyped(page) {
      await expect(page.getByLabel('Sets por jogo')).toHaveValue('5');
      await expect(page.getByLabel('Número de divisões')).toHaveValue('3');
    },
    expectNew: (page) => expect(page.getByLabel('Sets por jogo')).toHaveValue('3'),
    isInPage: true,
  },
  'a calendar': {
    async open(page) {
      await openSection(page, 'Jogos');
      await page.getByRole('group', { name: 'Selecionar liga' }).getByText('Liga Noturna').click();
      await page.getByRole('button', { name: 'Rever e iniciar calendário' }).click();
    },
    type: (page) => dialog(page).getByLabel('Hora base').fill('21:15'),
    expectTyped: (page) => expect(dialog(page).getByLabel('Hora base')).toHaveValue('21:15'),
    expectNew: (page) => expect(dialog(page).getByLabel('Hora base')).toHaveValue('19:00'),
  },
  permissions: {
    async open(page) {
      await openSection(page, 'Roles & Permissões');
      await page.getByRole('tab', { name: 'Permissões' }).click();
    },
    type: (page) => auditLog(page).click(),
    expectTyped: (page) => expect(auditLog(page)).toBeChecked(),
    expectNew: (page) => expect(auditLog(page)).not.toBeChecked(),
    isInPage: true,
  },
  'a new coach': {
    async open(page) {
      await openSection(page, 'Treinadores');
      await page.getByRole('button', { name: 'Adicionar treinador' }).click();
    },
    async type(page) {
      await dialog(page).getByLabel('Nome').fill('Marta Sol');
      await dialog(page).getByRole('button', { name: 'Segunda-feira, 10:00' }).click();
      await choosePicture(page);
    },
    async expectTyped(page) {
      await expect(dialog(page).getByLabel('Nome')).toHaveValue('Marta Sol');
      await expectPicture(page);
      for (const time of ['10:00', '18:00'])
        await expect(dialog(page).getByRole('button', { name: `Segunda-feira, ${time}` })).toHaveAttribute(
          'aria-pressed',
          'true',
        );
    },
    expectNew: (page) => expect(dialog(page).getByLabel('Nome')).toHaveValue(''),
  },
  'a class': {
    async open(page) {
      await openSection(page, 'Treinadores');
      await page.getByRole('tab', { name: /^Turmas/ }).click();
      await page
        .locator('app-week-calendar')
        .getByRole('button', { name: /Rui Lobo/ })
        .first()
        .click();
      await page.getByRole('button', { name: 'Editar turma' }).click();
    },
    type: (page) => dialog(page).getByLabel('Lotação').fill('7'),
    expectTyped: (page) => expect(dialog(page).getByLabel('Lotação')).toHaveValue('7'),
    expectNew: (page) => expect(dialog(page).getByLabel('Lotação')).toHaveValue('4'),
  },
  'a new class': {
    async open(page) {
      await openSection(page, 'Treinadores');
      await page.getByRole('tab', { name: /^Turmas/ }).click();
      await page.getByRole('button', { name: 'Criar manualmente' }).click();
    },
    type: (page) => dialog(page).getByLabel('Dia').selectOption('Terça-feira'),
    expectTyped: (page) => expect(dialog(page).getByLabel('Dia').locator('option:checked')).toHaveText(['Terça-feira']),
    expectNew: (page) => expect(dialog(page).getByLabel('Dia').locator('option:checked')).toHaveText(['Segunda-feira']),
  },
  'an event': {
    async open(page) {
      await page.goto('/app/home');
      await page.getByRole('button', { name: 'Criar jogo' }).click();
    },
    async type(page) {
      await dialog(page).getByRole('button', { name: 'Evento' }).click();
      await dialog(page).getByLabel('Dia').fill(dateIn(5));
      await dialog(page).getByLabel('Descrição').fill('Torneio de Natal, com jantar no fim.');
      await choosePicture(page);
    },
    async expectTyped(page) {
      await expect(dialog(page).getByLabel('Dia')).toHaveValue(dateIn(5));
      await expect(dialog(page).getByLabel('Descrição')).toHaveValue('Torneio de Natal, com jantar no fim.');
      await expectPicture(page);
    },
    expectNew: (page) => expect(dialog(page).getByLabel('Dia')).not.toHaveValue(dateIn(5)),
  },
};

for (const [what, { open, type, expectTyped, expectNew, isInPage }] of Object.entries(forms)) {
  test(`keeps what was typed for ${what} when the phone ends the app, until it is discarded`, async ({ visitAs }) => {
    const page = await visitAs('olga');
    await open(page);
    await type(page);
    if (!isInPage) {
      // These gestures are easily made by accident.
      await page.keyboard.press('Escape');
      await expect(dialog(page)).toHaveCount(0);
      await open(page);
      await expect(notice(page)).toBeVisible();
    }
    const again = await restartKilled(page);
    await open(again);
    await expectTyped(again);

    await again.getByRole('button', { name: 'Descartar' }).click();
    await expect(again.getByRole('button', { name: 'Descartar' })).toHaveCount(0);
    const last = await restartKilled(again);
    await open(last);
    await expectNew(last);
  });
}

test('keeps a new player when their admin goes back', async ({ visitAs }) => {
  const { open, type, expectTyped } = forms['a new player']!;
  const page = await visitAs('olga');
  await open(page);
  await type(page);
  // Chromium only closes the dialog if its user goes back. Like in other browsers, a script leaves the section.
  await page.goBack({ timeout: 1000 }).catch(() => undefined);
  await expect(dialog(page)).toHaveCount(0);
  await page.getByRole('button', { name: 'Adicionar jogador' }).first().click();
  await expectTyped(page);
  await page.evaluate(() => history.back());
  await expect(dialog(page)).toHaveCount(0);
  await open(page);
  await expectTyped(page);
});

test('keeps a large picture that was chosen just before the phone ended the app', async ({ visitAs }) => {
  const { open } = forms['an event']!;
  const page = await visitAs('olga');
  await open(page);
  await dialog(page).getByRole('button', { name: 'Evento' }).click();
  const photo = { name: 'campo.png', mimeType: 'image/png', buffer: Buffer.alloc(4_900_000, 'x') };
  await dialog(page).locator('input[type=file]').setInputFiles(photo);
  const again = await restartKilled(page);
  await open(again);
  await expect(dialog(again).locator('img[src^=blob]')).toBeAttached();
});

test('saves what was typed before the phone ended the app, and keeps what others have changed since', async ({
  club,
  visitAs,
}) => {
  const { open, type, expectTyped } = forms['a class']!;
  const page = await visitAs('olga');
  await open(page);
  await type(page);
  const again = await restartKilled(page);
  const [{ id, data }] = (await club.collection('trainingGroups')) as [{ id: string; data: Record<string, never> }];
  const changed = { ...data, description: 'Traz duas bolas', durationMinutes: 60 };
  await club.write(`trainingGroups/${id}`, changed);
  await open(again);
  await expectTyped(again);
  await expect(dialog(again).getByRole('textbox', { name: 'Descrição' })).toHaveValue('Traz duas bolas');
  await dialog(again).getByRole('button', { name: 'Guardar turma' }).click();
  await expect(again.getByText('Turma guardada')).toBeVisible();
  const saved = { ...changed, capacity: 7, updatedAt: expect.any(String) };
  expect(await club.document(`trainingGroups/${id}`)).toEqual(saved);

  const last = await restartKilled(again);
  await open(last);
  await expectTyped(last);
  await expect(notice(last)).toHaveCount(0);
});

test('asks before a sign-out that ends unsaved input, and shows nothing of it to the next user', async ({
  visitAs,
}) => {
  const page = await visitAs('olga');
  for (const what of ['a list of players', 'a new coach']) {
    await forms[what]!.open(page);
    await forms[what]!.type(page);
  }
  const again = await restartKilled(page);
  const signOut = () => again.getByRole('button', { name: 'Terminar sessão' });
  const question = again.getByRole('alertdialog', { name: 'Ainda há algo por guardar' });
  await again.goto('/app/profile');
  await signOut().click();
  await question.getByRole('button', { name: 'Cancelar' }).click();
  await forms['a new coach']!.open(again);
  await forms['a new coach']!.expectTyped(again);
  await expectAccessible(again);

  await again.goto('/app/profile');
  await signOut().click();
  await expect(question).toContainText('O que escreveste e ainda não guardaste nem enviaste perde-se.');
  await question.getByRole('button', { name: 'Terminar sessão' }).click();
  await again.waitForURL('**/auth/login');
  await signIn(again, 'rita@clube.test');
  await again.waitForURL('**/app/**');
  await forms['a new coach']!.open(again);
  await forms['a new coach']!.expectNew(again);
  const stored = await again.evaluate(() => JSON.stringify(localStorage));
  for (const typed of ['Jogador A0', 'Marta Sol']) expect(stored).not.toContain(typed);
  expect(await keptFiles(again)).toBe(0);
});

test('opens the same section again after a reload, and a linked one with its link', async ({ visitAs }) => {
  const page = await visitAs('olga');
  await openSection(page, 'Estrutura & Regras');
  await expect(page.getByLabel('Sets por jogo')).toBeVisible();
  await page.reload();
  await expect(page.getByLabel('Sets por jogo')).toBeVisible();
  await page.goto('/app/admin?section=training');
  await expect(page.getByRole('button', { name: 'Adicionar treinador' })).toBeVisible();
});

test('shows the button that saves a coach on a phone in landscape', async ({ visitAs }) => {
  const page = await visitAs('olga', { path: '/app/admin?section=training' });
  await page.setViewportSize({ width: 844, height: 390 });
  await page.getByRole('button', { name: 'Adicionar treinador' }).click();
  const save = dialog(page).getByRole('button', { name: 'Guardar treinador' });
  await dialog(page).getByRole('button', { name: 'Limpar seleção' }).scrollIntoViewIfNeeded();
  const sheet = dialog(page).locator('.app-dialog-sheet');
  // At each position of the sheet, the button is on top.
  const coveredAt = () =>
    sheet.evaluate((element) => {
      const button = [...element.querySelectorAll('button')].find((one) => one.textContent?.includes('Guardar'))!;
      const covered: number[] = [];
      for (let top = 0; top < element.scrollHeight; top += 10) {
        element.scrollTop = top;
        const { x, y, width, height } = button.getBoundingClientRect();
        for (const part of [0.1, 0.5, 0.9]) {
          if (!button.contains(document.elementFromPoint(x + width * part, y + height * part))) covered.push(top);
        }
      }
      return covered;
    });
  await expect(save).toBeVisible();
  expect(await coveredAt()).toEqual([]);
});
