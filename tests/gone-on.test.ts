import type { Locator, Page } from '@playwright/test';

import { dateIn, expect, holdRequests, signIn, test, type Club, type Visits } from './club';
import {
  channelOf,
  chatPath,
  choose,
  chooseAndConfirm,
  chooseInChat,
  coming,
  division,
  matchPath,
  played,
  startChannel,
} from './match-page';
import { actAsPhoneApp, tapPush } from './phone-app';

// An answer that comes late must not undo, empty, close or leave what its user has turned to since.
const backend = 'http://127.0.0.1:*/**';
const dialogOf = (page: Page): Locator => page.locator('dialog:modal');
const openTab = (page: Page, name: string): Promise<void> => page.locator('ion-tab-button', { hasText: name }).click();
const offer = (page: Page): Locator => page.locator('.toast-line').getByRole('button');

/** Taps a button, unless it waits for the answer. Returns whether it could be tapped. */
async function tapIfOffered(button: Locator): Promise<boolean> {
  if (!(await button.isEnabled())) return false;
  await button.click();
  return true;
}

/** Goes to the profile, and begins to type there. */
async function typeName(page: Page): Promise<Locator> {
  await openTab(page, 'Perfil');
  await page.getByRole('button', { name: 'Editar dados' }).click();
  const name = dialogOf(page).locator('input:not([type=file])').first();
  await name.fill('Ana Maria');
  return name;
}

/** Refuses the page's requests to this address as soon as the returned function is called. */
async function refuseLate(page: Page, address: string, message = 'O clube está suspenso.'): Promise<() => void> {
  let refuse!: () => void;
  const isRefused = new Promise<void>((resolve) => (refuse = resolve));
  await page.route(address, async (route) => {
    await isRefused;
    const error = { status: 'FAILED_PRECONDITION', message };
    await route.fulfill({ status: 400, json: { error } });
  });
  return refuse;
}

/** Opens the app on a phone. There, a tapped notification leaves a page even while a dialog is locked. */
async function openOnPhone(visit: Visits['visit'], uid: string, path: string, width?: number): Promise<Page> {
  const page = await visit('/auth/login', { uid, width });
  await actAsPhoneApp(page);
  await page.goto(path);
  return page;
}

async function tapChat(page: Page, userId: string, channelId: string): Promise<void> {
  const [leagueId = ''] = channelId.split('__');
  const about = { targetType: 'chat', kind: 'chat_mention', category: 'chat', messageId: 'other' };
  await tapPush(page, { userId, leagueId, channelId, ...about });
  await page.waitForURL(`**channelId=${channelId}&*`);
}

/** Opens the first section of the dashboard. */
async function tapOverview(page: Page): Promise<void> {
  const about = { targetType: 'admin', kind: 'result_submitted', category: 'admin' };
  await tapPush(page, { userId: 'olga', leagueId: 'liga-de-verao', ...about });
  await page.waitForURL('**/app/admin');
}

async function expectLeftAlone(page: Page, name: Locator): Promise<void> {
  await page.waitForTimeout(3000);
  await expect(name).toHaveValue('Ana Maria');
  expect(new URL(page.url()).pathname).toBe('/app/profile');
  await expect(offer(page)).toBeVisible();
}

test('a wrong password is not mentioned in the form for signing up', async ({ visit }) => {
  const page = await visit('/auth/login');
  const release = await holdRequests(page, '**/accounts:signInWithPassword*');
  await signIn(page, 'ana@clube.test', 'errada');
  await page.getByRole('button', { name: 'Criar conta' }).first().click();
  const isAnswered = page.waitForResponse('**/accounts:signInWithPassword*');
  release();
  await isAnswered;
  await page.waitForTimeout(500);
  await expect(page.getByText('Email ou password incorretos.')).toHaveCount(0);
});

test('a new player has the entered name, or is not stored', async ({ visitAs, club }) => {
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await olga.getByRole('button', { name: 'Jogadores & Divisões' }).click({ timeout: 40_000 });
  await olga.getByRole('tab', { name: 'Contas & Convites' }).click();
  const known = (await club.collection('clubPlayers')).map(({ id }) => id);
  await olga.getByRole('button', { name: 'Adicionar jogador' }).first().click();
  const form = dialogOf(olga);
  await form.locator('input').first().fill('Nova Jogadora');
  const release = await holdRequests(olga, backend);
  await form.getByRole('button', { name: 'Adicionar jogador' }).click();
  await olga.waitForTimeout(500);
  const isCancelled = await tapIfOffered(form.getByRole('button', { name: 'Cancelar' }));
  release();
  await expect(form).toHaveCount(0);
  await olga.waitForTimeout(3000);
  const added = (await club.collection('clubPlayers')).filter(({ id }) => !known.includes(id));
  expect(added.map(({ data }) => data['displayName'])).toEqual(isCancelled ? [] : ['Nova Jogadora']);
});

test('a door code stays while the new time of the match is being stored', async ({ visitAs }) => {
  const olga = await visitAs('olga', { path: matchPath(coming) });
  await choose(olga, 'Alterar data');
  const form = dialogOf(olga);
  await form.locator('input[type=time]').first().fill('21:30');
  const release = await holdRequests(olga, '**/documents:commit*');
  await form.getByRole('button', { name: /Guardar/ }).click();
  await olga.waitForTimeout(1500);
  const close = form.getByRole('button', { name: 'Fechar' }).first();
  if (!(await close.isEnabled())) release();
  await close.click();
  await choose(olga, 'Inserir cód. porta');
  await form.locator('input[type=text]').fill('4711');
  release();
  await olga.waitForTimeout(5000);
  await expect(form.locator('input[type=text]')).toHaveValue('4711');
});

test('a tapped notification does not leave the page that was opened since', async ({ visit }) => {
  const ana = await openOnPhone(visit, 'ana', '/app/home');
  await openTab(ana, 'Perfil');
  await expect(ana.getByRole('button', { name: 'Editar dados' })).toBeVisible();
  await ana.waitForTimeout(2000);
  const release = await holdRequests(ana, backend);
  const ids = { userId: 'ana', leagueId: 'liga-de-verao', divisionId: division, matchId: coming };
  await tapPush(ana, { ...ids, targetType: 'match', kind: 'match', category: 'match' });
  await ana.waitForTimeout(300);
  const name = await typeName(ana);
  release();
  await expectLeftAlone(ana, name);
  await offer(ana).click();
  await ana.waitForURL(`**${matchPath(coming)}`);
  await expect(dialogOf(ana)).toHaveCount(0);
});

test('a new chat does not leave the page that was opened since', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(coming) });
  await expect(ana.getByRole('button', { name: 'Criar chat' }).first()).toBeVisible();
  const release = await holdRequests(ana, '**/documents:commit*');
  await ana.getByRole('button', { name: 'Criar chat' }).first().click();
  const name = await typeName(ana);
  release();
  await expectLeftAlone(ana, name);
  await offer(ana).click();
  await expect(ana.getByRole('log')).toContainText('Chat do jogo criado');
});

test('a new chat does not leave the page that was opened after the card of its match', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: '/app/home' });
  await ana
    .getByRole('button', { name: /Jogo oficial/ })
    .first()
    .click();
  const release = await holdRequests(ana, '**/documents:commit*');
  await dialogOf(ana).getByRole('button', { name: 'Criar chat' }).click();
  await ana.waitForTimeout(500);
  await dialogOf(ana).getByRole('button', { name: 'Fechar' }).first().click();
  const name = await typeName(ana);
  release();
  await expectLeftAlone(ana, name);
});

test('a new chat opens on request although its user has gone to the list of chats', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: '/app/home' });
  await ana
    .getByRole('button', { name: /Jogo oficial/ })
    .first()
    .click();
  const release = await holdRequests(ana, '**/documents:commit*');
  await dialogOf(ana).getByRole('button', { name: 'Criar chat' }).click();
  await dialogOf(ana).getByRole('button', { name: 'Fechar' }).first().click();
  await openTab(ana, 'Chats');
  await expect(ana.locator('app-channel-list').getByRole('button', { name: /Geral/ })).toBeVisible();
  release();
  await offer(ana).click();
  await expect(ana.getByRole('log')).toContainText('Chat do jogo criado');
});

test('a published match opens in its club although its user has switched to another one', async ({ visit, club }) => {
  const clubId = 'clube-selvane';
  const card = { clubId, displayName: 'Ana Reis', userId: 'ana', accountStatus: 'active' };
  await club.write(`clubPlayers/${clubId}__player__ana`, card);
  const ana = await openOnPhone(visit, 'ana', '/app/home');
  await ana.getByRole('button', { name: 'Criar jogo' }).first().click();
  const form = ana.getByRole('dialog', { name: 'Criar jogo' });
  await form.getByLabel('Dia').fill(dateIn(1));
  const release = await holdRequests(ana, '**/createFriendlyMatch');
  await form.getByRole('button', { name: 'Publicar jogo' }).click();
  const about = { targetType: 'training', kind: 'training_group', category: 'admin', groupId: 'turma' };
  await tapPush(ana, { userId: 'ana', clubId, ...about });
  await ana.waitForURL('**/app/aulas*');
  release();
  await offer(ana).click();
  await expect(ana.getByRole('button', { name: 'Apagar jogo' })).toBeVisible();
});

test('a published match does not leave the page that was opened since', async ({ visit }) => {
  const ana = await openOnPhone(visit, 'ana', '/app/home');
  await openTab(ana, 'Perfil');
  await expect(ana.getByRole('button', { name: 'Editar dados' })).toBeVisible();
  await openTab(ana, 'Home');
  await ana.getByRole('button', { name: 'Criar jogo' }).first().click();
  const form = ana.getByRole('dialog', { name: 'Criar jogo' });
  await form.getByLabel('Dia').fill(dateIn(1));
  await form.getByLabel('Hora').fill('08:00');
  const release = await holdRequests(ana, backend);
  await form.getByRole('button', { name: 'Publicar jogo' }).click();
  await ana.waitForTimeout(500);
  await tapChat(ana, 'ana', `liga-de-verao__division__${division}`);
  await expect(form).toHaveCount(0);
  const name = await typeName(ana);
  release();
  await expectLeftAlone(ana, name);
});

test('a match that could not be published is mentioned on the next page', async ({ visit, club }) => {
  const ana = await openOnPhone(visit, 'ana', '/app/home');
  await ana.getByRole('button', { name: 'Criar jogo' }).first().click();
  const form = ana.getByRole('dialog', { name: 'Criar jogo' });
  await form.getByLabel('Dia').fill(dateIn(1));
  await club.fail('createFriendlyMatch', 'resource-exhausted', 100);
  const release = await holdRequests(ana, backend);
  await form.getByRole('button', { name: 'Publicar jogo' }).click();
  await expect(form.getByRole('button', { name: 'Cancelar' }).first()).toBeDisabled();
  await tapChat(ana, 'ana', `liga-de-verao__division__${division}`);
  release();
  await expect(ana.locator('.toast-line')).toContainText('Na página de onde saíste: O servidor está ocupado.');
});

test('a result that is being validated can’t be cancelled', async ({ visitAs, club }) => {
  const other = 'liga-de-verao-season-1-division-2';
  const id = `${other}-round-2-match-1`;
  const olga = await visitAs('olga', { path: `/app/league/division/${other}/match/${id}` });
  await olga
    .getByRole('button', { name: /Validar/ })
    .first()
    .click();
  const form = dialogOf(olga);
  const release = await holdRequests(olga, '**/documents:commit*');
  await form.getByRole('button', { name: 'Validar' }).last().click();
  await olga.waitForTimeout(700);
  const isCancelled = await tapIfOffered(form.getByRole('button', { name: 'Cancelar' }).last());
  const { status } = await club.document(`matches/${id}`);
  release();
  await expect(form).toHaveCount(0);
  await olga.waitForTimeout(2000);
  expect((await club.document(`matches/${id}`))['status']).toBe(isCancelled ? status : 'final');
});

test('what is typed while a coach is being stored is stored, or can’t be typed', async ({ visitAs, club }) => {
  const olga = await visitAs('olga', { path: '/app/admin?section=training', width: 1280 });
  await olga
    .getByRole('button', { name: /Editar/ })
    .first()
    .click({ timeout: 40_000 });
  const form = dialogOf(olga);
  await form.getByLabel('Nome').first().fill('Rui Lobo Jr');
  const release = await holdRequests(olga, '**/saveTrainingCoach');
  await form.getByRole('button', { name: /Guardar/ }).click();
  await olga.waitForTimeout(500);
  const about = form.locator('textarea').first();
  const isTyped = await about.isEnabled();
  if (isTyped) await about.fill('Também dá aulas a crianças');
  release();
  await expect(form).toHaveCount(0);
  const [coach] = await club.collection('trainingCoaches');
  expect(coach!.data['name']).toBe('Rui Lobo Jr');
  if (isTyped) expect(coach!.data['description']).toBe('Também dá aulas a crianças');
});

test('an archived class does not close the next one', async ({ visitAs, club }) => {
  const [group] = await club.collection('trainingGroups');
  const [slot] = group!.data['weeklySlots'] as object[];
  const weeklySlots = [{ ...slot, id: 'terca-1900', weekday: 2, startTime: '19:00' }];
  await club.write('trainingGroups/outra', { ...group!.data, id: 'outra', name: 'Terça-feira · 19:00', weeklySlots });
  const olga = await visitAs('olga', { path: '/app/admin?section=training', width: 1280 });
  await olga
    .getByRole('tab', { name: /Turmas/ })
    .first()
    .click({ timeout: 40_000 });
  await olga
    .getByRole('button', { name: /Segunda-feira/ })
    .first()
    .click();
  const release = await holdRequests(olga, '**/archiveTrainingGroup');
  const shown = dialogOf(olga);
  await shown.getByRole('button', { name: 'Arquivar' }).click();
  await olga.waitForTimeout(700);
  await olga.getByRole('alertdialog').getByRole('button').last().click();
  await olga.waitForTimeout(700);
  await shown.getByRole('button', { name: 'Fechar' }).first().click();
  await olga
    .getByRole('button', { name: /Terça-feira/ })
    .first()
    .click();
  await expect(shown).toContainText('Terça-feira');
  release();
  await olga.waitForTimeout(3000);
  await expect(shown).toContainText('Terça-feira');
});

test('a saved player does not open again', async ({ visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await olga.getByRole('button', { name: 'Jogadores & Divisões' }).click({ timeout: 40_000 });
  await olga.getByRole('button', { name: 'Detalhes' }).nth(1).click();
  const shown = dialogOf(olga);
  await shown.getByRole('button', { name: 'Editar' }).click();
  await shown.locator('input').first().fill('Bruno Saa');
  const release = await holdRequests(olga, backend);
  await shown.getByRole('button', { name: 'Guardar' }).click();
  await olga.waitForTimeout(500);
  const close = shown.getByRole('button', { name: 'Fechar' }).first();
  if (!(await close.isEnabled())) release();
  await close.click();
  await expect(shown).toHaveCount(0);
  release();
  await olga.waitForTimeout(4000);
  await expect(shown).toHaveCount(0);
});

test('a menu that was opened while the next page loads closes with its page', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(coming) });
  await expect(ana.getByRole('button', { name: 'Criar chat' }).first()).toBeVisible();
  const release = await holdRequests(ana, '**/*.js');
  await openTab(ana, 'Chats');
  await ana.waitForTimeout(500);
  await ana.getByRole('button', { name: 'Ações', exact: true }).click();
  await expect(dialogOf(ana)).toHaveCount(1);
  release();
  await ana.waitForURL('**/app/chats');
  await expect(dialogOf(ana)).toHaveCount(0, { timeout: 5000 });
  await openTab(ana, 'Perfil');
  await ana.waitForURL('**/app/profile');
});

test('a failure in a chat is told in the next one, and after a return to its own', async ({ visit, visitAs }) => {
  await startChannel(await visitAs('ana', { path: matchPath(coming) }));
  const duarte = await openOnPhone(visit, 'duarte', '/app/home');
  for (const returns of [false, true]) {
    await duarte.goto(chatPath(coming));
    await chooseInChat(duarte, 'Alterar data');
    const refuse = await refuseLate(duarte, '**/documents:commit*');
    await dialogOf(duarte).getByRole('button', { name: 'Submeter alteração' }).click();
    await tapChat(duarte, 'duarte', `liga-de-verao__division__${division}`);
    if (returns) await tapChat(duarte, 'duarte', channelOf(coming));
    if (returns) await chooseInChat(duarte, 'Alterar data');
    if (returns) await expect(dialogOf(duarte).getByLabel('Data', { exact: true })).toBeEnabled();
    refuse();
    await expect(duarte.locator('.toast-line')).toContainText('Na página de onde saíste');
    await expect(dialogOf(duarte)).toHaveCount(returns ? 1 : 0);
    await duarte.unrouteAll();
  }
});

test('a result that is being typed in a chat is still there after a tap beside the sheet', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  await startChannel(ana);
  await chooseInChat(ana, 'Submeter resultado');
  const games = dialogOf(ana).locator('input');
  await games.first().pressSequentially('6');
  await games.nth(1).pressSequentially('4');
  await ana.mouse.click(5, 5);
  await expect(dialogOf(ana)).toHaveCount(0);
  await chooseInChat(ana, 'Submeter resultado');
  await expect(games.first()).toHaveValue('6');
  await expect(games.nth(1)).toHaveValue('4');
});

test('painted playing times are still there after a tapped notification', async ({ visit }) => {
  const eva = await openOnPhone(visit, 'eva', '/app/profile');
  await eva.getByRole('button', { name: 'Definir horários' }).click();
  const cell = (time: string) => dialogOf(eva).getByRole('button', { name: `Seg, ${time}` });
  await cell('18:00').hover();
  await eva.mouse.down();
  await cell('19:00').hover();
  await eva.mouse.up();
  await tapChat(eva, 'eva', `liga-de-verao__division__${division}`);
  await expect(dialogOf(eva)).toHaveCount(0);
  await openTab(eva, 'Perfil');
  for (const time of ['18:00', '18:30', '19:00']) await expect(cell(time)).toHaveAttribute('aria-pressed', 'true');
});

test('an absence is reported once, although its user has left the chat and returned meanwhile', async ({
  visit,
  visitAs,
  club,
}) => {
  await startChannel(await visitAs('ana', { path: matchPath(coming) }));
  const duarte = await openOnPhone(visit, 'duarte', chatPath(coming));
  const report = () => chooseAndConfirm(duarte, 'Comunicar ausência', 'ficam a saber que não podes jogar');
  const release = await holdRequests(duarte, '**/documents:commit*');
  await report();
  await expect(duarte.getByRole('status').filter({ hasText: 'A enviar' })).toBeVisible();
  await tapChat(duarte, 'duarte', `liga-de-verao__division__${division}`);
  await tapChat(duarte, 'duarte', channelOf(coming));
  await report();
  release();
  const texts = async () => (await club.collection('messages')).map(({ data }) => data['text']).join();
  await expect.poll(texts).toContain('não pode jogar');
  await duarte.waitForTimeout(2000);
  expect((await texts()).split('não pode jogar')).toHaveLength(2);
});

test('a substitute is stored although another chat was opened before the checks ended', async ({
  visit,
  visitAs,
  club,
}) => {
  const ana = await visitAs('ana', { path: matchPath(coming) });
  await startChannel(ana);
  await chooseInChat(ana, 'Pedir substituto');
  await ana.waitForTimeout(700);
  await ana.getByRole('alertdialog').getByRole('button').last().click();
  const stored = async () => JSON.stringify((await club.document(`matches/${coming}`))['substitutions'] ?? '');
  await expect.poll(stored).toContain('requested');
  const duarte = await openOnPhone(visit, 'duarte', chatPath(coming));
  await duarte.getByRole('button', { name: /^(Escolher|Adicionar) substituto/ }).click();
  await dialogOf(duarte).locator('li button').first().click();
  const release = await holdRequests(duarte, '**/Listen/**');
  await dialogOf(duarte).getByRole('button', { name: 'Adicionar' }).click();
  await tapChat(duarte, 'duarte', `liga-de-verao__division__${division}`);
  release();
  await duarte.getByRole('button', { name: 'Escolher mesmo assim' }).click();
  await expect.poll(stored).toContain('assigned');
});

/** Lets players create matches in the chat of their division. Returns its id. */
async function allowMatches(club: Club): Promise<string> {
  const channelId = `liga-de-verao__division__${division}`;
  const chat = await club.document(`chats/${channelId}`);
  await club.write(`chats/${channelId}`, { ...chat, friendlyMatchesEnabled: true });
  return channelId;
}

test('a form that loads late does not open over the emojis', async ({ visit, club }) => {
  const ana = await visit('/auth/login', { uid: 'ana' });
  const release = await holdRequests(ana, '**/friendly-match-dialogs*.js');
  await ana.goto(`/app/chats?channelId=${await allowMatches(club)}`);
  const create = ana.getByRole('button', { name: /Criar jogo/ });
  const emojis = ana.getByRole('dialog', { name: 'Emojis' });
  const form = ana.getByRole('dialog', { name: 'Criar jogo' });
  await create.click();
  await ana.getByRole('button', { name: 'Emojis' }).click();
  release();
  await ana.waitForTimeout(2000);
  await expect(form).toHaveCount(0);
  await emojis.getByRole('button', { name: 'Fechar' }).first().click();
  await create.click();
  await expect(form).toBeVisible();
});

test('a match is published in the chat and league in which its form was opened', async ({ visit, club }) => {
  const channelId = await allowMatches(club);
  const ana = await openOnPhone(visit, 'ana', `/app/chats?channelId=${channelId}`);
  await ana.getByRole('button', { name: /Criar jogo/ }).click();
  const form = ana.getByRole('dialog', { name: 'Criar jogo' });
  await form.getByLabel('Dia').fill(dateIn(1));
  await form.getByLabel('Hora').fill('08:00');
  await tapChat(ana, 'ana', 'liga-noturna__division__liga-noturna-season-1-division-1');
  await expect(form.getByLabel('Hora')).toHaveValue('08:00');
  const known = (await club.collection('friendlyMatches')).map(({ id }) => id);
  await form.getByRole('button', { name: 'Publicar jogo' }).click();
  const added = async () => (await club.collection('friendlyMatches')).filter(({ id }) => !known.includes(id));
  await expect
    .poll(async () => (await added()).map(({ data }) => data['publications']))
    .toMatchObject([[{ channelId }]]);
});

test('what fails in a section of the dashboard is told in the next one', async ({ visit }) => {
  const olga = await openOnPhone(visit, 'olga', '/app/admin', 1280);
  const actions = {
    'Configuração da Liga': async () => {
      const row = olga.locator('app-league-row', { hasText: 'Liga Noturna' });
      await row.getByRole('button', { name: 'Apagar liga' }).click();
      await dialogOf(olga).getByRole('textbox').fill('apagar');
      await dialogOf(olga).getByRole('button', { name: 'Apagar Liga' }).click();
    },
    Treinadores: async () => {
      await olga.getByRole('button', { name: 'Editar' }).first().click();
      await dialogOf(olga).getByLabel('Descrição').fill('Também dá aulas a crianças');
      await dialogOf(olga).getByRole('button', { name: 'Guardar treinador' }).click();
    },
  };
  for (const [section, act] of Object.entries(actions)) {
    await olga.getByRole('button', { name: section }).click({ timeout: 40_000 });
    const refuse = await refuseLate(olga, '**/europe-west1/*', `${section}: clube suspenso.`);
    await act();
    await tapOverview(olga);
    refuse();
    await expect(olga.getByText(`Na página de onde saíste: ${section}: clube suspenso.`)).toBeVisible();
    await expect(dialogOf(olga)).toHaveCount(0);
    await olga.unrouteAll();
  }
});

test('a question about a disabled player is asked, but not on another page', async ({ visit }) => {
  const olga = await openOnPhone(visit, 'olga', '/app/admin', 1280);
  await olga.getByRole('button', { name: 'Jogadores & Divisões' }).first().click({ timeout: 40_000 });
  const question = olga.getByRole('alertdialog');
  async function disable(player: string, goOn: () => Promise<void>): Promise<void> {
    const row = olga.locator('li', { hasText: player });
    await row.getByRole('button', { name: 'Desativar' }).first().click({ timeout: 40_000 });
    const release = await holdRequests(olga, '**/documents:commit*');
    await olga.waitForTimeout(700);
    await question.getByRole('button', { name: 'Desativar' }).click();
    await goOn();
    release();
  }
  await disable('Gil Nunes', () => olga.locator('app-division-card button', { hasText: 'Eva Couto' }).first().click());
  await olga.waitForTimeout(700);
  await question.getByRole('button', { name: 'Cancelar' }).click();
  await dialogOf(olga).getByRole('button', { name: 'Fechar' }).first().click();
  await disable('Helena Vaz', () => tapChat(olga, 'olga', `liga-de-verao__division__${division}`));
  await olga.waitForTimeout(4000);
  await expect(question).toHaveCount(0);
});
