import type { Locator, Page } from '@playwright/test';

import { expect, signIn, test, typeInto } from './club';
import { chooseInChat, matchPath, played, startChannel, submit, typeSets } from './match-page';

const patient = { timeout: 30_000 };
const dialog = (page: Page): Locator => page.locator('dialog:modal');

async function openSection(page: Page, name: string): Promise<void> {
  await page.goto('/app/admin');
  await page.getByRole('button', { name: 'Navegação' }).click();
  await page.locator('app-admin-navigation').getByRole('button', { name }).click();
}

/** Types a word as a phone does: the keyboard writes the whole word again with each letter. */
async function compose(page: Page, word: string): Promise<void> {
  const keyboard = await page.context().newCDPSession(page);
  for (let end = 1; end <= word.length; end++) {
    await keyboard.send('Input.imeSetComposition', {
      text: word.slice(0, end),
      selectionStart: end,
      selectionEnd: end,
    });
  }
}

const moveCursor = (field: Locator, place: number): Promise<void> =>
  field.evaluate((box: HTMLInputElement, at) => box.setSelectionRange(at, at), place);

const emailFields: Readonly<Record<string, (pages: { visit: Visit; visitAs: Visit }) => Promise<Locator>>> = {
  'sign-in': async ({ visit }) => (await visit('/auth/login')).getByLabel('Email'),
  async 'sign-up'({ visit }) {
    const page = await visit('/auth/login');
    await page.getByRole('button', { name: 'Criar conta' }).first().click();
    return page.getByLabel('Email');
  },
  async 'a new player'({ visitAs }) {
    const page = await visitAs('olga');
    await openSection(page, 'Jogadores & Divisões');
    await page.getByRole('tab', { name: 'Contas & Convites' }).click();
    await page.getByRole('button', { name: 'Adicionar jogador' }).click();
    await dialog(page).getByRole('button', { name: 'Para convidar' }).click();
    return dialog(page).getByLabel('Email');
  },
  'the platform': async ({ visit }) => (await visit('/platform/login')).getByLabel('Email'),
  async 'a new club'({ visit }) {
    const page = await visit('/platform/login');
    await signIn(page, 'plataforma@clube.test');
    await page.getByRole('button', { name: '+ Criar clube' }).click();
    return dialog(page).getByLabel('Email');
  },
};
type Visit = (first: string) => Promise<Page>;

for (const [name, open] of Object.entries(emailFields)) {
  test(`reads an address with blanks around it: ${name}`, async ({ visit, visitAs }) => {
    const field = await open({ visit, visitAs });
    await field.pressSequentially(' nina@clube.test', patient);
    await expect(field).toHaveValue('nina@clube.test');
    await field.press('Space');
    await field.press('Backspace');
    await field.pressSequentially('s');
    await expect(field).toHaveValue('nina@clube.tests');
  });
}

test('takes an invitation code in small letters', async ({ visit }) => {
  const page = await visit('/auth/login');
  const code = page.getByPlaceholder('TVO-8K4M2');
  await code.focus();
  await compose(page, 'tvo');
  await page.keyboard.insertText('tvo');
  await code.pressSequentially('-8m2');
  await moveCursor(code, 5);
  await code.pressSequentially('k4');
  await expect(code).toHaveValue('tvo-8k4m2');
  await expect(code).toHaveCSS('text-transform', 'uppercase');
  const sent = page.waitForRequest((request) => request.postData()?.includes('TVO-8K4M2') ?? false);
  await page.getByRole('button', { name: 'Usar', exact: true }).click();
  await sent;
});

test('corrects the identifier of a new club once it is typed', async ({ visit }) => {
  const page = await visit('/platform/login');
  await signIn(page, 'plataforma@clube.test');
  await page.getByRole('button', { name: '+ Criar clube' }).click();
  const identifier = dialog(page).getByLabel('Identificador');
  await identifier.pressSequentially('Clube Norte');
  await moveCursor(identifier, 5);
  await identifier.pressSequentially(' do');
  await expect(identifier).toHaveValue('Clube do Norte');
  await identifier.blur();
  await expect(identifier).toHaveValue('clube-do-norte');
});

test('takes a nickname with an at sign', async ({ visitAs }) => {
  const page = await visitAs('ana');
  await page.locator('ion-tab-button[tab=profile]').click();
  await page.getByRole('button', { name: 'Editar dados' }).click();
  const nickname = dialog(page).getByLabel('Alcunha');
  await nickname.fill('');
  await page.keyboard.insertText('@');
  await compose(page, 'Nita');
  await expect(nickname).toHaveValue('@Nita');
  await nickname.blur();
  await expect(nickname).toHaveValue('Nita');
});

test('sends a message and picks a person with Enter while a word is composed', async ({ visitAs }) => {
  const page = await visitAs('ana');
  await page.locator('ion-tab-button[tab=chats]').click();
  await page
    .locator('app-channel-list')
    .getByRole('button', { name: /Divisão 1/ })
    .click();
  const message = page.getByRole('textbox', { name: 'Escreve mensagem' });
  await message.focus();
  await page.keyboard.insertText('@');
  await compose(page, 'bru');
  await expect(page.getByRole('listbox')).toBeVisible();
  await message.press('Enter');
  await expect(message).toHaveValue('@Bruno Sá ');
  await compose(page, 'hoje');
  await message.press('Enter');
  await expect(page.getByRole('log').getByText('@Bruno Sá hoje')).toBeVisible();
  await expect(message).toHaveValue('');
});

const playersFields: Readonly<Record<string, (pages: { visit: Visit; visitAs: Visit }) => Promise<Locator>>> = {
  async 'the name of a new account'({ visit }) {
    const page = await visit('/auth/login');
    await page.getByRole('button', { name: 'Criar conta' }).first().click();
    return page.getByLabel('Nome', { exact: true });
  },
  async 'the name in a profile'({ visitAs }) {
    const page = await visitAs('ana');
    await page.locator('ion-tab-button[tab=profile]').click();
    await page.getByRole('button', { name: 'Editar dados' }).click();
    return dialog(page).getByLabel('Nome', { exact: true });
  },
  async 'a search of chats'({ visitAs }) {
    const page = await visitAs('ana');
    await page.locator('ion-tab-button[tab=chats]').click();
    return page.locator('app-channel-list').getByRole('searchbox');
  },
  async 'a message'({ visitAs }) {
    const page = await visitAs('ana');
    await page.locator('ion-tab-button[tab=chats]').click();
    await page
      .locator('app-channel-list')
      .getByRole('button', { name: /Divisão 1/ })
      .click();
    return page.getByRole('textbox', { name: 'Escreve mensagem' });
  },
};

for (const [name, open] of Object.entries(playersFields)) {
  test(`takes the suggestions of a phone's keyboard: ${name}`, async ({ visit, visitAs }) => {
    const field = await open({ visit, visitAs });
    const page = field.page();
    await field.fill('');
    await compose(page, 'marai');
    await page.keyboard.insertText('Maria ');
    await compose(page, 'sol');
    // The keyboard replaces a word that the user has typed before.
    const keyboard = await page.context().newCDPSession(page);
    await page.keyboard.insertText('Sol');
    await keyboard.send('Input.imeSetComposition', {
      text: 'Marta',
      selectionStart: 5,
      selectionEnd: 5,
      replacementStart: 0,
      replacementEnd: 5,
    });
    await page.keyboard.insertText('Marta');
    await page.keyboard.type('!');
    await expect(field).toHaveValue('Marta! Sol');
  });
}

test('continues behind an emoji in the middle of a message', async ({ visitAs }) => {
  const page = await visitAs('ana', { path: '/app/chats' });
  await page
    .locator('app-channel-list')
    .getByRole('button', { name: /Divisão 1/ })
    .click();
  const message = page.getByRole('textbox', { name: 'Escreve mensagem' });
  await typeInto(message, 'Boa Ana');
  await moveCursor(message, 3);
  await message.pressSequentially(' :) hoje');
  await expect(message).toHaveValue('Boa 🙂 hoje Ana');
  await message.press('End');
  await message.pressSequentially(' :Pedro :P ');
  await expect(message).toHaveValue('Boa 🙂 hoje Ana :Pedro 😛 ');
  await message.fill('Boa 🙂 hoje Ana');
  await moveCursor(message, 3);
  await page.getByRole('button', { name: 'Emojis' }).click();
  await page.getByRole('dialog', { name: 'Emojis' }).locator('.grid button').first().click();
  await page.keyboard.type('e');
  await expect(message).toHaveValue(/^Boa \S+ e🙂 hoje Ana$/);
});

const undone: Readonly<Record<string, (page: Page) => Promise<unknown>>> = {
  async 'a letter of a new league’s name'(page) {
    await openSection(page, 'Configuração da Liga');
    await page.getByRole('button', { name: 'Criar Liga' }).first().click();
    await dialog(page).getByRole('button', { name: 'Continuar' }).click();
    await dialog(page).getByLabel('Nome da liga').pressSequentially('L');
    await dialog(page).getByLabel('Nome da liga').press('Backspace');
    await page.keyboard.press('Escape');
    await expect(dialog(page)).toHaveCount(0);
  },
  async 'another number of divisions'(page) {
    await openSection(page, 'Estrutura & Regras');
    const divisions = page.getByLabel('Número de divisões');
    for (const number of ['1', '2']) {
      await divisions.fill(number);
      await divisions.blur();
    }
    await expect(page.getByText('Existem alterações pendentes por guardar.')).toHaveCount(0);
  },
  async 'another league of a new channel'(page) {
    await openSection(page, 'Chat & Canais');
    await page.getByRole('button', { name: 'Criar canal', exact: true }).click();
    const league = page.locator('app-admin-chat-channel-form .chip:enabled').last();
    await league.click();
    await league.click();
  },
};

for (const [name, act] of Object.entries(undone)) {
  test(`signs out without a question after an undone edit: ${name}`, async ({ visitAs }) => {
    const page = await visitAs('olga');
    await act(page);
    await page.locator('#tab-button-profile').click();
    await page.getByRole('button', { name: 'Terminar sessão' }).click();
    await page.waitForURL('**/auth/login');
  });
}

test('takes a result in a chat with a third set of 0-0, which was not played', async ({ visitAs }) => {
  const page = await visitAs('ana', { path: matchPath(played) });
  await startChannel(page);
  await chooseInChat(page, 'Submeter resultado');
  await typeSets(page, '6-4', '6-3', '0-0');
  await submit(page);
  await expect(dialog(page)).toHaveCount(0);
  await expect(page.getByRole('log')).toContainText('6-4 · 6-3');
});

test('empties a date that its user has left half typed, and stores a complete one', async ({ visitAs, club }) => {
  const page = await visitAs('olga', { path: '/app/admin?section=training', width: 1280 });
  const [group] = await club.collection('trainingGroups');
  const end = dialog(page).getByLabel('Data de fim');
  await page.getByRole('tab', { name: /^Turmas/ }).click(patient);
  await page
    .getByRole('button', { name: /^Segunda-feira/ })
    .first()
    .click();
  await dialog(page).getByRole('button', { name: 'Editar' }).click();
  await end.focus();
  // 5 May in every order of day and month.
  await page.keyboard.type('0505');
  await dialog(page).getByLabel('Descrição').focus();
  expect(await end.evaluate((field: HTMLInputElement) => field.validity.badInput)).toBe(false);
  await end.focus();
  await page.keyboard.type('050528');
  await dialog(page).getByRole('button', { name: 'Guardar turma' }).click();
  await expect(dialog(page)).toHaveCount(0);
  expect(await club.document(`trainingGroups/${group!.id}`)).toMatchObject({ endDate: '2028-05-05' });
});
