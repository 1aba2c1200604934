import type { Locator, Page } from '@playwright/test';

import { dateIn, expect, holdRequests, test } from './club';
import { choose, coming, division, matchPath } from './match-page';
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

async function expectLeftAlone(page: Page, name: Locator): Promise<void> {
  await page.waitForTimeout(3000);
  await expect(name).toHaveValue('Ana Maria');
  expect(new URL(page.url()).pathname).toBe('/app/profile');
  await expect(offer(page)).toBeVisible();
}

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
  const ana = await visit('/auth/login', { uid: 'ana' });
  await actAsPhoneApp(ana);
  await ana.goto('/app/home');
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

test('a published match opens in its club although its user has switched to another one', async ({ visitAs, club }) => {
  const card = { clubId: 'clube-selvane', displayName: 'Ana Reis', userId: 'ana', accountStatus: 'active' };
  await club.write('clubPlayers/clube-selvane__player__ana', card);
  const ana = await visitAs('ana', { path: '/app/home' });
  await ana.getByRole('button', { name: 'Criar jogo' }).first().click();
  const form = ana.getByRole('dialog', { name: 'Criar jogo' });
  await form.getByLabel('Dia').fill(dateIn(1));
  const release = await holdRequests(ana, '**/createFriendlyMatch');
  await form.getByRole('button', { name: 'Publicar jogo' }).click();
  await form.getByRole('button', { name: 'Cancelar' }).and(ana.locator('.close')).click();
  await ana.locator('app-home').getByRole('button', { name: 'Liga de Verão' }).click();
  await ana.getByRole('button', { name: /^Clube Selvane/ }).click();
  await expect(ana.getByText('O teu espaço no Clube Selvane.')).toBeVisible();
  release();
  await expect(offer(ana)).toBeVisible();
  expect(new URL(ana.url()).pathname).toBe('/app/home');
  await offer(ana).click();
  await expect(ana.getByRole('button', { name: 'Apagar jogo' })).toBeVisible();
});

test('a published match does not leave the page that was opened since', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: '/app/home' });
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
  await ana.evaluate(() => history.back());
  await expect(form).toHaveCount(0);
  const name = await typeName(ana);
  release();
  await expectLeftAlone(ana, name);
});

test('a match that could not be published is mentioned on the next page', async ({ visitAs, club }) => {
  const ana = await visitAs('ana', { path: '/app/home' });
  await ana.getByRole('button', { name: 'Criar jogo' }).first().click();
  const form = ana.getByRole('dialog', { name: 'Criar jogo' });
  await form.getByLabel('Dia').fill(dateIn(1));
  await club.fail('createFriendlyMatch', 'resource-exhausted', 100);
  const release = await holdRequests(ana, backend);
  await form.getByRole('button', { name: 'Publicar jogo' }).click();
  await form.getByRole('button', { name: 'Cancelar' }).and(ana.locator('.close')).click();
  await openTab(ana, 'Perfil');
  await ana.waitForURL('**/app/profile');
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

test('a coach that is slow to save does not keep the admin in the section, and a failure is told elsewhere', async ({
  visitAs,
}) => {
  const olga = await visitAs('olga', { path: '/app/admin?section=training' });
  await olga.getByRole('button', { name: 'Editar' }).first().click({ timeout: 40_000 });
  await dialogOf(olga).getByLabel('Descrição').fill('Também dá aulas a crianças');
  let answer: () => void = () => undefined;
  const isRefused = new Promise<void>((resolve) => (answer = resolve));
  await olga.route('**/saveTrainingCoach', async (route) => {
    await isRefused;
    const error = { status: 'FAILED_PRECONDITION', message: 'O clube está suspenso.' };
    await route.fulfill({ status: 400, json: { error } });
  });
  await dialogOf(olga).getByRole('button', { name: 'Guardar treinador' }).click();
  await expect(dialogOf(olga)).toContainText('Se fechares');
  await dialogOf(olga).getByRole('button', { name: 'Fechar' }).first().click();
  await olga.getByRole('button', { name: 'Navegação' }).click();
  await dialogOf(olga)
    .getByRole('button', { name: /^Jogos/ })
    .click();
  await expect(olga.getByRole('heading', { name: 'Jogos', level: 1 })).toBeVisible();
  answer();
  await expect(olga.getByText('O clube está suspenso.')).toBeVisible();
  await expect(dialogOf(olga)).toHaveCount(0);
});
