import { blankPath, expect, signIn, test, type Club } from './club';
import { coming, matchPath } from './match-page';

const clubId = 'clube-marlume';
const noPlace = `${clubId}__player__nuno`;

const addCard = (club: Club, fields: Record<string, unknown> = {}) =>
  club.write(`clubPlayers/${noPlace}`, { clubId, displayName: 'Nuno Lima', accountStatus: 'active', ...fields });
const addPlace = (club: Club, divisionId: string) =>
  club.write(`divisionMembers/${divisionId}-nuno`, { divisionId, displayName: 'Nuno Lima', clubPlayerId: noPlace });

test('opens the first league of a player who waits in the club', async ({ club, visitAs }) => {
  await addCard(club, { userId: 'nuno' });
  const nuno = await visitAs('nuno', { path: '/app/home' });
  await expect(nuno.getByText('Agenda livre')).toBeVisible();
  await addPlace(club, 'liga-de-verao-season-1-division-2');
  await expect(nuno.getByRole('tab', { name: 'Liga' })).toBeVisible();
  await expect(nuno.getByText('Liga de Verão').first()).toBeVisible();
  await expect(nuno.getByText('Agenda livre')).toHaveCount(0);
});

for (const isLate of [false, true]) {
  test(`shows the matches of a player whose account gets another card${isLate ? ' at once' : ''}`, async ({
    club,
    visitAs,
  }) => {
    const request = { requestId: `${clubId}__nuno`, decision: 'accepted', resolutionMode: 'associate' };
    const right = `${clubId}__player__duarte`;
    await addCard(club, { accountStatus: 'local' });
    await addPlace(club, 'liga-de-verao-season-1-division-2');
    await club.call('olga', 'separateClubPlayerAccount', { playerId: right, userId: 'duarte' });
    await club.call('nuno', 'requestClubJoin', { clubId });
    await club.call('olga', 'resolveClubJoinRequest', { ...request, playerId: noPlace });

    const nuno = await visitAs('nuno', { path: '/app/home' });
    await expect(nuno.getByText('Sem jogos futuros')).toBeVisible();
    // With late rows, the app hears of both changes at the same time.
    if (isLate) await club.delayRows();
    await club.call('olga', 'separateClubPlayerAccount', { playerId: noPlace, userId: 'nuno' });
    if (!isLate) await expect(nuno.getByText('Liga de Verão')).toHaveCount(0);
    await club.call('olga', 'resolveClubJoinRequest', { ...request, playerId: right });
    await expect(nuno.getByRole('button', { name: /Jornada 3/ })).toBeVisible();
  });
}

for (const list of ['userClubAccess/ana/clubs', 'clubPlayerLeagueMemberships', 'leagueMembers']) {
  test(`opens soon although the server refuses ${list}, and reads it again by itself`, async ({ club, visitAs }) => {
    const allow = await club.refuse(`listen ${list}`);
    const ana = await visitAs('ana', { path: blankPath });
    await ana.goto('/app/home');
    await expect(ana.getByRole('button', { name: /Jornada 3/ })).toBeVisible({ timeout: 10_000 });
    await allow();
    // The app caches each list that it has read.
    const isRead = (name: string) => Object.keys(localStorage).some((key) => key.includes(`{"collection":"${name}"`));
    await expect.poll(() => ana.evaluate(isRead, list), { timeout: 30_000 }).toBe(true);
  });
}

test('opens the club of an owner as soon as the server no longer refuses the list of clubs', async ({
  club,
  visitAs,
}) => {
  const allow = await club.refuse('listen userClubAccess/sofia/clubs');
  const sofia = await visitAs('sofia', { path: '/app/home' });
  await expect(sofia.getByText('Falha ao carregar ligas: ')).toBeVisible();
  await allow();
  await expect(sofia.getByText('O teu espaço no Clube Selvane.')).toBeVisible({ timeout: 30_000 });
});

test('says that a club is suspended, and opens it again with the last league', async ({ club, visitAs }) => {
  const account = await club.document(`clubAccounts/${clubId}`);
  const ana = await visitAs('ana', { path: '/app/home' });
  const league = (name: string) => ana.locator('app-home').getByRole('button', { name });
  await league('Liga de Verão').click();
  await ana.getByRole('button', { name: 'Liga Noturna' }).click();
  await expect(league('Liga Noturna')).toBeVisible();
  const cached = () => ana.evaluate(() => Object.values(localStorage).some((text) => text.includes('Bruno')));
  await expect.poll(cached).toBe(true);
  await club.write(`clubAccounts/${clubId}`, { ...account, status: 'suspended', active: false });
  await ana.waitForURL('**/select-league?discover=1');
  await expect(ana.getByText('Clube Marlume está suspenso')).toBeVisible();
  await expect(ana.getByRole('button', { name: 'Terminar sessão' })).toBeVisible();
  await expect.poll(cached).toBe(false);
  await ana.reload();
  await expect(ana.getByText('Clube Marlume está suspenso')).toBeVisible();
  await club.write(`clubAccounts/${clubId}`, account);
  await ana.waitForURL('**/app/home');
  await expect(league('Liga Noturna')).toBeVisible();
  await expect(ana.getByText('A carregar dados da liga')).toHaveCount(0);
});

test('tells a member of two clubs that one is suspended, and opens it again at the next start', async ({
  club,
  visitAs,
}) => {
  const card = { clubId: 'clube-selvane', displayName: 'Ana Reis', userId: 'ana', accountStatus: 'active' };
  await club.write('clubPlayers/clube-selvane__player__ana', card);
  const ana = await visitAs('ana', { path: '/app/home' });
  const league = ana.locator('app-home').getByRole('button', { name: 'Liga de Verão' });
  await expect(league).toBeVisible();
  const account = await club.document(`clubAccounts/${clubId}`);
  await club.write(`clubAccounts/${clubId}`, { ...account, status: 'suspended', active: false });
  const dialog = ana.getByRole('alertdialog', { name: 'Clube Marlume está suspenso' });
  await dialog.getByRole('button', { name: 'Entendi' }).click();
  await expect(ana.getByText('O teu espaço no Clube Selvane.')).toBeVisible();
  await expect(ana.getByText('Sem mensagens por ler.')).toBeVisible();
  await club.write(`clubAccounts/${clubId}`, account);
  await ana.reload();
  await expect(league).toBeVisible();
});

test('opens the last league again if its club was suspended while the phone was offline', async ({ club, visitAs }) => {
  const card = { clubId: 'clube-selvane', displayName: 'Ana Reis', userId: 'ana', accountStatus: 'active' };
  await club.write('clubPlayers/clube-selvane__player__ana', card);
  const ana = await visitAs('ana', { path: '/app/home' });
  const league = ana.locator('app-home').getByRole('button', { name: 'Liga de Verão' });
  await expect(league).toBeVisible();
  await ana.context().setOffline(true);
  const account = await club.document(`clubAccounts/${clubId}`);
  await club.write(`clubAccounts/${clubId}`, { ...account, status: 'suspended', active: false });
  await ana.context().setOffline(false);
  await ana.getByRole('alertdialog').getByRole('button', { name: 'Entendi' }).click();
  await club.write(`clubAccounts/${clubId}`, account);
  await ana.reload();
  await expect(league).toBeVisible();
});

test('leaves an open conversation when its club closes for a member of two clubs', async ({ club, visitAs }) => {
  const card = { clubId: 'clube-selvane', displayName: 'Ana Reis', userId: 'ana', accountStatus: 'active' };
  await club.write('clubPlayers/clube-selvane__player__ana', card);
  const ana = await visitAs('ana', { path: '/app/chats' });
  await ana
    .locator('app-channel-list')
    .getByRole('button', { name: /Divisão 1/ })
    .click();
  await expect(ana.getByRole('textbox')).toBeVisible();
  const account = await club.document(`clubAccounts/${clubId}`);
  await club.write(`clubAccounts/${clubId}`, { ...account, status: 'suspended', active: false });
  await ana.waitForURL('**/app/home');
  await expect(ana.getByText('O teu espaço no Clube Selvane.')).toBeVisible();
});

test('leaves a match whose league was deleted while the app was closed', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: '/app/home' });
  await expect(ana.getByRole('button', { name: /Jornada 3/ })).toBeVisible();
  const cached = () => ana.evaluate(() => Object.keys(localStorage).some((key) => key.includes('"matches"')));
  await expect.poll(cached).toBe(true);
  await ana.goto(blankPath);
  await club.call('olga', 'deleteLeagueCascade', { leagueId: 'liga-de-verao' });
  await ana.goto(matchPath(coming));
  await ana.waitForURL('**/app/home');
  await expect(ana.locator('app-home').getByRole('button', { name: 'Liga Noturna' })).toBeVisible();
});

test('closes the details of a match on home when another league opens', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: '/app/home' });
  await ana.getByRole('button', { name: /Jornada 3/ }).click();
  await expect(ana.getByRole('dialog')).toContainText('Bruno Sá');
  await club.call('olga', 'deleteLeagueCascade', { leagueId: 'liga-de-verao' });
  await expect(ana.locator('app-home').getByText('Liga Noturna').first()).toBeVisible();
  await expect(ana.getByRole('dialog')).toHaveCount(0);
});

test('closes the details of a player when their club is suspended for an admin of two clubs', async ({
  club,
  visitAs,
}) => {
  const other = 'clube-selvane';
  for (const clubId of ['clube-marlume', other]) {
    const member = { clubId, userId: 'rita', role: 'club_admin', status: 'active' };
    await club.write(`clubAccounts/${clubId}/members/rita`, member);
  }
  const sea = { name: 'Liga do Mar', slug: 'mar', active: true, clubAccountId: other, setupStatus: 'active' };
  await club.write(`leagues/${other}--mar`, { ...sea, createdBy: 'sofia' });
  const rita = await visitAs('rita', { path: '/app/admin', width: 1280 });
  await rita.getByRole('button', { name: 'Jogadores & Divisões' }).click();
  await rita.getByRole('button', { name: 'Detalhes' }).first().click();
  await expect(rita.getByRole('dialog')).toContainText('Ana Reis');
  await club.call('plataforma', 'platformSetClubStatus', { clubId, status: 'suspended' });
  await rita.getByRole('alertdialog').getByRole('button', { name: 'Entendi' }).click();
  await expect(rita.getByText('Liga · Liga do Mar')).toBeVisible();
  await expect(rita.getByText('Ana Reis')).toHaveCount(0);
});

test('removes the text field of a linked conversation when only admins may write', async ({ club, visitAs }) => {
  const channel = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
  const ana = await visitAs('ana', { path: `/app/chats?channelId=${channel}` });
  await expect(ana.getByRole('textbox')).toBeVisible();
  await club.write(`chats/${channel}`, { ...(await club.document(`chats/${channel}`)), writeMode: 'admins' });
  await expect(ana.getByRole('textbox')).toHaveCount(0);
});

test('tells a disabled player who was writing a message why the chat has closed', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: '/app/chats' });
  await ana
    .locator('app-channel-list')
    .getByRole('button', { name: /Divisão 1/ })
    .click();
  await ana.getByRole('textbox').fill('Chego mais tarde');
  const card = `clubPlayers/${clubId}__player__ana`;
  await club.write(card, { ...(await club.document(card)), accountStatus: 'disabled' });
  await expect(ana.getByText('Clube Marlume desativou a tua conta')).toBeVisible();
  await expect(ana.getByText('Assim que criares uma liga')).toHaveCount(0);
});

test('opens the classes for a player without a league', async ({ club, visitAs }) => {
  await addCard(club, { userId: 'nuno' });
  const nuno = await visitAs('nuno', { path: '/app/home' });
  await nuno.locator('app-home').getByRole('button', { name: 'Treinos' }).click();
  await expect(nuno.locator('app-training')).toContainText('Rui Lobo');
  await expect(nuno).toHaveURL(/aulas/);
});

test('closes a suspended club to its owner and admins, but not to support', async ({ club, visit, visitAs }) => {
  const pages = [await visitAs('olga', { path: '/app/home' }), await visitAs('rita', { path: '/app/admin' })];
  for (const page of pages) await expect(page.getByRole('tab', { name: 'Admin' })).toBeVisible();
  await club.call('plataforma', 'platformSetClubStatus', { clubId, status: 'suspended' });
  for (const page of pages) {
    await expect(page.locator('app-select-league').getByText('Clube Marlume está suspenso')).toBeVisible();
    await page.reload();
    await expect(page.locator('app-select-league').getByText('Clube Marlume está suspenso')).toBeVisible({
      timeout: 8000,
    });
  }

  const platform = await visit('/platform/login', { width: 1280 });
  await signIn(platform, 'plataforma@clube.test');
  const card = platform.locator('app-club-card', { hasText: clubId });
  await card.getByRole('button', { name: 'Abrir em suporte' }).click();
  await platform.getByLabel('Motivo do acesso').fill('Rever o calendário');
  const opening = platform.context().waitForEvent('page');
  await platform.locator('dialog[open]').getByRole('button', { name: 'Abrir em suporte' }).click();
  const inside = await opening;
  await expect(inside.getByRole('heading', { name: 'Liga de Verão' })).toBeVisible();
  await expect(inside).toHaveURL(/\/app\/admin/);
});

test.describe('a club without a league', () => {
  test.use({ seed: 'vazio' });

  test('closes to an admin who left the open wizard by the back button', async ({ club, visitAs }) => {
    const olga = await visitAs('olga');
    await olga.locator('#tab-button-home').click();
    await expect(olga.locator('app-home')).toBeVisible();
    await olga.locator('#tab-button-admin').click();
    await olga.getByRole('button', { name: 'Criar Liga' }).last().click();
    await expect(olga.getByRole('button', { name: 'Continuar' })).toBeVisible();
    await olga.evaluate(() => history.back());
    await olga.waitForURL('**/app/home');
    const [stored] = await club.collection('clubAccounts');
    await club.write(`clubAccounts/${stored!.id}`, { ...stored!.data, status: 'suspended', active: false });
    await expect(olga.getByText('está suspenso').first()).toBeVisible();
  });
});
