import type { Locator, Page } from '@playwright/test';

import { chooseFrom, expect, expectAccessible, test, typeInto, type Club } from './club';

test.use({ actionTimeout: 20_000 });

const season = 'liga-noturna-season-1';
const name = 'Zé Gomes';
/** For steps during which several browsers start. */
const patient = { timeout: 40_000 };

const toast = (page: Page): Locator => page.locator('app-action-toast');
const dialog = (page: Page): Locator => page.locator('dialog.app-dialog:visible');
const alert = (page: Page): Locator => page.getByRole('alertdialog');

/** Runs in the page: sets `data-was-disabled` on the button when its disabled state changes. */
const recordDisabled = (button: Element): void =>
  new MutationObserver(() => button.toggleAttribute('data-was-disabled', true)).observe(button, {
    attributeFilter: ['disabled'],
  });

async function openPlayers(page: Page, league?: string): Promise<void> {
  await page.getByRole('button', { name: 'Jogadores & Divisões' }).click(patient);
  if (league) await page.getByRole('group', { name: 'Selecionar liga' }).getByText(league).click();
  await expect(page.locator('app-directory-pane').getByText('Helena Vaz')).toBeVisible(patient);
  await expect(page.locator('app-division-card').last()).toContainText('Helena Vaz', patient);
}

/** The stored state of the player: all cards and places, and the leagues that the player can open. */
async function stored(club: Club) {
  const named = async (path: string) =>
    (await club.collection(path)).map(({ data }) => data).filter(({ displayName }) => displayName === name);
  const [cards, places, leagues] = await Promise.all([
    named('clubPlayers'),
    named('divisionMembers'),
    club.collection('clubPlayerLeagueMemberships'),
  ]);
  return {
    cards: cards.map(({ accountStatus }) => accountStatus),
    places: places.map(
      ({ divisionId, leagueStatus }) => `${String(divisionId).split('-season-1-')[1]}: ${leagueStatus}`,
    ),
    leagues: leagues
      .filter(({ data }) => data['userId'] !== undefined && data['clubPlayerId'] === cards[0]?.['id'])
      .map(({ data }) => `${data['leagueId']}: ${data['status']}`),
  };
}

/** Adds matches of the player to the active season. */
async function addMatches(club: Club, count: number): Promise<void> {
  const division = `${season}-division-2`;
  const known = await club.document('matches/liga-de-verao-season-1-division-2-round-3-match-1');
  for (let number = 1; number <= count; number++) {
    const round = `${division}-round-${number}`;
    const id = `${round}-match-1`;
    await club.write(`rounds/${round}`, { id: round, divisionId: division, number, name: `Jornada ${number}` });
    await club.write(`matches/${id}`, {
      ...known,
      id,
      seasonId: season,
      divisionId: division,
      roundId: round,
      teamA: { player1Name: name, player2Name: 'Eva Couto' },
      teamB: { player1Name: 'Gil Nunes', player2Name: 'Helena Vaz' },
    });
  }
}

test('keeps one card for a player who is invited, moved, replaced, disabled and reactivated', async ({
  club,
  visit,
  visitAs,
}) => {
  test.setTimeout(360_000);
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await openPlayers(olga, 'Liga Noturna');
  await olga.getByRole('tab', { name: 'Contas & Convites' }).click();
  await olga.getByRole('button', { name: 'Adicionar jogador' }).click();
  await dialog(olga).getByLabel('Nome').fill(name);
  await dialog(olga).getByRole('button', { name: 'Para convidar' }).click();
  await dialog(olga).getByLabel('Email').fill('ZE@clube.test ');
  await dialog(olga).getByLabel('Divisão inicial').selectOption('Divisão 1');
  await expectAccessible(olga);
  await dialog(olga).getByRole('button', { name: 'Adicionar jogador' }).click();
  await alert(olga).getByRole('button', { name: 'Adicionar na mesma' }).click();
  await expect(toast(olga)).toContainText(`${name} adicionado a Divisão 1.`);

  // Players who can be invited come before players with an account.
  const people = olga.locator('app-accounts-tab li');
  await expect(people.first()).toContainText(name);
  await typeInto(olga.getByLabel('Pesquisar jogador'), 'bruno');
  await expect(people.first()).toContainText('Bruno Sá');
  await olga.getByRole('button', { name: 'Limpar pesquisa' }).click();
  await olga.getByLabel(`Selecionar ${name} para convite`).check();
  await olga.getByRole('button', { name: 'Gerar convites selecionados (1)' }).click();
  await expect(toast(olga)).toContainText(
    '1 convite processado · 1 criado · 0 reutilizados. Não foi enviado nenhum email',
  );
  await olga.getByRole('button', { name: 'Enviar email' }).click();
  await expect(toast(olga)).toContainText('Email de convite enviado para ze@clube.test.');
  const [invite] = await club.collection('clubInvites');
  await club.write(`clubInvites/${invite!.id}`, { ...invite!.data, createdAt: '2025-03-01T10:00:00.000Z' });
  await expect(people.first()).toContainText(/01\/03\/2025 · Email enviado (?!.*2025)/);
  await expectAccessible(olga);
  await expect.poll(() => stored(club)).toEqual({ cards: ['invited'], places: ['division-1: active'], leagues: [] });

  const ze = await visit(await club.mailedPath('ze@clube.test'), { width: 390 });
  await ze.getByRole('link', { name: 'Continuar no browser' }).click();
  await ze.getByLabel('Nome', { exact: true }).fill(name);
  await ze.locator('input[type=password]').first().fill('Padel2026');
  await ze.locator('input[type=password]').last().fill('Padel2026');
  await ze.getByRole('button', { name: 'Criar conta' }).last().click();
  await ze.waitForURL('**/auth/verify-email**');
  const mail = await ze.context().newPage();
  await mail.goto(await club.mailedPath('ze@clube.test'));
  await expect(mail.getByText('Email verificado')).toBeVisible();
  await mail.close();
  await ze.getByRole('button', { name: 'Já confirmei o email' }).click();
  await ze.waitForURL('**/app/home', patient);
  await expect(ze.getByText('Liga Noturna').first()).toBeVisible(patient);
  const active = { cards: ['active'], leagues: ['liga-noturna: active'] };
  await expect.poll(() => stored(club)).toEqual({ ...active, places: ['division-1: active'] });

  await olga.getByRole('tab', { name: 'Roster' }).click();
  await olga.getByRole('button', { name: 'Ver todos (5)' }).click();
  await chooseFrom(olga.getByLabel(`Mover: ${name}`), 'Divisão 2 · Cheia');
  await alert(olga).getByRole('button', { name: 'Mover na mesma' }).click();
  await expect(toast(olga)).toContainText(`${name} movido de Divisão 1 para Divisão 2.`);
  await expect.poll(() => stored(club)).toEqual({ ...active, places: ['division-2: active'] });

  await addMatches(club, 2);
  await club.write(`seasons/${season}`, {
    ...(await club.document(`seasons/${season}`)),
    rosterLockedAt: new Date().toISOString(),
  });
  await olga.reload();
  await openPlayers(olga);
  await typeInto(olga.getByLabel('Pesquisar jogador'), 'ze gomes');
  await chooseFrom(olga.getByLabel(`Mover: ${name}`), 'Mover para suplente');
  await expect(dialog(olga)).toContainText('0 jogos com atividade · 2 jogos por disputar');
  await expectAccessible(olga);
  await dialog(olga).getByRole('button', { name: 'Confirmar saída' }).click();
  await expect(toast(olga)).toContainText('Foram criados 2 pedidos de substituto.', patient);
  await expect.poll(() => stored(club)).toEqual({ ...active, places: ['division-2: substitute'] });

  const row = olga.locator('app-directory-pane li', { hasText: name });
  await row.getByRole('button', { name: 'Desativar' }).click();
  await alert(olga).getByRole('button', { name: 'Desativar' }).click();
  await expect(toast(olga)).toContainText(`${name} foi desativado.`);
  await expect
    .poll(() => stored(club))
    .toEqual({ cards: ['disabled'], places: ['division-2: substitute'], leagues: [] });
  await expect(ze.getByText('desativou a tua conta')).toBeVisible(patient);
  await expect(ze.getByText('Liga Noturna')).toHaveCount(0);

  await olga.getByRole('button', { name: 'Desativados 1' }).click();
  await expect(row).toHaveCount(1);
  await row.getByRole('button', { name: 'Gerir' }).click();
  await dialog(olga).getByRole('button', { name: 'Reativar' }).click();
  await expect(toast(olga)).toContainText(`${name} foi reativado`);
  await expect.poll(() => stored(club)).toEqual({ ...active, places: ['division-2: substitute'] });
  await olga.getByRole('button', { name: 'Todos 10' }).click();
  await expect(row).toHaveCount(1);
});

test('counts a disabled player no more in the division once it says so', async ({ club, visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await openPlayers(olga, 'Liga Noturna');
  await club.delayRows();
  const row = olga.locator('app-directory-pane li', { hasText: 'Helena Vaz' });
  await row.getByRole('button', { name: 'Desativar' }).click();
  await alert(olga).getByRole('button', { name: 'Desativar' }).click();
  await expect(toast(olga)).toContainText('Helena Vaz foi desativado.');
  expect(await olga.locator('app-division-card').last().innerText()).toContain('3 / 4');
});

test('leaves the new players of a list with divisions outside the league during a season', async ({
  club,
  visitAs,
}) => {
  const page = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await page.getByRole('button', { name: 'Jogadores & Divisões' }).click({ timeout: 40_000 });
  await page.getByRole('tab', { name: 'Contas & Convites' }).click();
  await page.getByRole('button', { name: 'Importar jogadores' }).click();
  const dialog = page.locator('dialog.app-dialog:visible');
  await dialog.getByLabel('Lista de jogadores').click();
  const list = 'Div.\tJogador\tE-mail\tNick\n1\tMarta Gil\tmarta@foz.test\n9\tNuno Paz\nSuplente\tZita Sá\t\tZi; Zita';
  await page.keyboard.insertText(list);
  const send = dialog.getByRole('button', { name: 'Importar jogadores' });
  await expect(send).toBeDisabled();
  await dialog.getByRole('button', { name: 'Deixar todos fora da liga até à próxima época' }).click();
  await send.click();
  await expect(page.locator('app-action-toast')).toContainText('3 jogadores importados.');
  const added = async (path: string) =>
    (await club.collection(path))
      .map(({ data }) => data)
      .filter(({ displayName }) => list.includes(String(displayName)));
  expect((await added('divisionMembers')).map(({ leagueStatus }) => leagueStatus)).toEqual(Array(3).fill('inactive'));
  expect((await added('clubPlayers')).flatMap(({ email }) => email ?? [])).toEqual(['marta@foz.test']);
});

test('makes a substitute of the fifth player, so that divisions of four can start', async ({ club, visitAs }) => {
  const fifth = { displayName: 'Ema Paz', userId: 'local-ema', createdAt: '2099-01-01T09:00:00.000Z' };
  await club.write('divisionMembers/ema', { ...fifth, divisionId: `${season}-division-1`, leagueStatus: 'active' });
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await openPlayers(olga, 'Liga Noturna');
  const confirm = olga.getByRole('button', { name: 'Confirmar plantéis e continuar' });
  await expect(confirm).toBeDisabled();
  await olga.getByRole('button', { name: 'Passar 1 jogador a suplente' }).click();
  await expect(alert(olga)).toContainText('Ema Paz');
  await alert(olga).getByRole('button', { name: 'Passar a suplente' }).click();
  await expect(confirm).toBeEnabled();
  expect(await club.document('divisionMembers/ema')).toMatchObject({
    divisionId: `${season}-player-pool`,
    leagueStatus: 'substitute',
  });
});

test('keeps the buttons in a player’s details enabled while other cards are added', async ({ club, visitAs }) => {
  const clubId = 'clube-marlume';
  const gil = `clubPlayers/${clubId}__player__gil`;
  await club.write(gil, { ...(await club.document(gil)), accountStatus: 'disabled' });
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await openPlayers(olga, 'Liga Noturna');
  await olga.getByRole('button', { name: 'Desativados 1' }).click();
  await olga.locator('app-directory-pane').getByRole('button', { name: 'Gerir' }).click();
  await dialog(olga).getByRole('button', { name: 'Reativar' }).evaluate(recordDisabled);

  await club.write('clubPlayers/abel', { clubId, displayName: 'Abel Cruz', accountStatus: 'local' });
  await expect(olga.getByRole('button', { name: 'Todos 9', includeHidden: true })).toBeAttached();
  await expect(dialog(olga).getByRole('button', { name: 'Reativar' })).not.toHaveAttribute('data-was-disabled');
  await dialog(olga).getByRole('button', { name: 'Reativar' }).click();
  await expect(toast(olga)).toContainText('Gil Nunes foi reativado');
});

test('shows no edit buttons to an admin with read-only access to players', async ({ club, visitAs }) => {
  await club.write('clubAccounts/clube-marlume/settings/adminDashboard', {
    sections: {},
    actions: {
      createPlayers: false,
      importPlayers: false,
      editPlayers: false,
      movePlayers: false,
      disablePlayers: false,
      deletePlayersPermanently: false,
    },
  });
  const rita = await visitAs('rita', { path: '/app/admin', width: 1280 });
  await openPlayers(rita);
  await expect(rita.locator('app-division-card select')).toHaveCount(0);
  await expect(rita.getByRole('button', { name: 'Desativar' })).toHaveCount(0);
  await expect(rita.getByRole('button', { name: /^Desativados/ })).toHaveCount(0);
  await rita.getByRole('button', { name: 'Detalhes: Helena Vaz' }).click();
  await expect(dialog(rita)).toContainText('helena@clube.test');
  await expect(dialog(rita).getByRole('button', { name: 'Editar detalhes' })).toHaveCount(0);
  await dialog(rita).getByRole('button', { name: 'Fechar' }).last().click();
  await rita.getByRole('tab', { name: 'Contas & Convites' }).click();
  await expect(rita.locator('app-accounts-tab').getByText('Helena Vaz')).toBeVisible();
  await expect(rita.getByRole('button', { name: 'Adicionar jogador' })).toHaveCount(0);
  await expect(rita.getByRole('button', { name: 'Importar jogadores' })).toHaveCount(0);
});

test('keeps a substitute in the league over two new seasons, also after a change of nickname', async ({
  club,
  visitAs,
}) => {
  const league = 'liga-de-verao';
  const pool = (number: number) => `${league}-season-${number}-player-pool`;
  const [clubId, clubPlayerId] = ['clube-marlume', 'clube-marlume__player__nuno'];
  const nuno = { displayName: 'Nuno Lima', userId: 'nuno', clubPlayerId };
  const card = { ...nuno, clubId, accountStatus: 'active', activeLeagueIds: [league] };
  await club.write(`clubPlayers/${clubPlayerId}`, card);
  const place = { ...nuno, divisionId: pool(1), role: 'player', leagueStatus: 'substitute' };
  await club.write(`divisionMembers/${pool(1)}-nuno`, place);
  const matches = (await club.collection('matches')).filter(({ id }) => id.startsWith(league));
  const result = { status: 'final', score: [{ teamA: 6, teamB: 4 }] };
  for (const { id, data } of matches) await club.write(`matches/${id}`, { ...data, ...result });

  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  const row = olga.locator('app-league-row', { hasText: 'Liga de Verão' });
  for (const number of [2, 3]) {
    await olga.getByRole('button', { name: 'Configuração da Liga' }).click(patient);
    // After the reload, the page first shows the cached season. Wait for the current one.
    await expect(row).toContainText(`Época ${number - 1}`, patient);
    await row.getByRole('button', { name: 'Fechar Época' }).click(patient);
    await dialog(olga).getByRole('button', { name: 'Encerrar Época' }).click();
    await expect(olga.getByText('Época encerrada. As subidas')).toBeVisible(patient);
    const { id, data } = matches[0]!;
    const inSeason = (text: unknown) => String(text).replace('season-1', `season-${number}`);
    const [seasonId, divisionId, roundId] = [data['seasonId'], data['divisionId'], data['roundId']].map(inSeason);
    await club.write(`matches/${inSeason(id)}`, { ...data, ...result, seasonId, divisionId, roundId });
    await olga.reload();
  }

  const page = await visitAs('nuno');
  await expect(page.getByText('Liga de Verão').first()).toBeVisible(patient);
  await page.locator('#tab-button-profile').click();
  await page.getByRole('button', { name: 'Editar dados' }).click();
  await dialog(page).getByLabel('Alcunha').fill('Nuninho');
  await dialog(page).getByRole('button', { name: 'Guardar' }).click();
  await expect(page.getByText('Perfil guardado com sucesso.')).toBeVisible(patient);
  await page.goto('/app/home');
  await expect(page.getByText('Liga de Verão').first()).toBeVisible(patient);
  await olga.getByRole('button', { name: 'Jogadores & Divisões' }).click(patient);
  await olga.getByRole('button', { name: 'Suplentes 1' }).click(patient);
  await expect(olga.locator('app-directory-pane li').first()).toContainText('Nuno Lima');
  const places = async () =>
    (await club.collection('divisionMembers')).filter(({ data }) => data['divisionId'] === pool(3));
  await expect
    .poll(places)
    .toMatchObject([{ data: { userId: 'nuno', nickname: 'Nuninho', leagueStatus: 'substitute' } }]);
});

test('updates open lists of invites and requests within seconds, without moving their rows', async ({
  club,
  visitAs,
}) => {
  const clubId = 'clube-marlume';
  for (const uid of ['nuno', 'sofia', 'zita']) {
    const email = `${uid}@clube.test`;
    const card = { clubId, displayName: uid, email, normalizedEmail: email, activeLeagueIds: [] };
    await club.write(`clubPlayers/${uid}`, { ...card, accountStatus: uid === 'zita' ? 'local' : 'invited' });
    const invite = { clubId, playerId: uid, email, normalizedEmail: email, status: 'pending', shortCode: 'TVO-8K4M2' };
    const link = {
      invitationLink: 'https://app.tovalo.example/invite/TVO-8K4M2',
      createdAt: '2026-01-05T09:00:00.000Z',
    };
    if (uid !== 'zita') await club.write(`clubInvites/${uid}`, { ...invite, ...link, expiresAt: '2099-01-01' });
  }
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await openPlayers(olga);
  await olga.getByRole('tab', { name: 'Contas & Convites' }).click();
  const row = (person: string) => olga.locator('app-accounts-tab li', { hasText: `${person}@clube.test` });
  await expect(row('nuno')).toContainText('Convite pendente');
  await olga.getByLabel('Selecionar zita para convite').check();
  const remove = row('sofia').getByRole('button', { name: 'Apagar' });
  const before = await remove.boundingBox();

  await club.call('nuno', 'acceptDirectClubInvite', { inviteId: 'nuno' });
  await expect(row('nuno')).toContainText('Convite aceite', { timeout: 10_000 });
  await expect(row('nuno').getByRole('button', { name: 'Apagar' })).toBeHidden();
  expect(await remove.boundingBox()).toEqual(before);
  await expect(olga.getByLabel('Selecionar zita para convite')).toBeChecked();

  // An additional invite moves the rows, so their buttons are disabled for a moment.
  const copy = row('sofia').getByRole('button', { name: 'Copiar', exact: true });
  await copy.evaluate(recordDisabled);
  const invited = await club.document('clubInvites/sofia');
  await club.write('clubInvites/zita', { ...invited, playerId: 'zita', email: 'zita@clube.test' });
  await expect(copy).toHaveAttribute('data-was-disabled', { timeout: 10_000 });
  await expect(copy).toBeEnabled();

  const requests = olga.getByRole('tab', { name: /^Pedidos de Entrada/ });
  await requests.click();
  await expect(olga.getByText('Sem pedidos pendentes')).toBeVisible();
  await club.call('sofia', 'requestClubJoin', { clubId });
  await expect(olga.locator('app-requests-tab')).toContainText('sofia@clube.test', { timeout: 10_000 });
  await expect(requests).toContainText('1');
});
