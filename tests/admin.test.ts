import type { Page } from '@playwright/test';

import { blankPath, dateIn, expect, expectAccessible, test } from './club';

const firstNames = ['Ana', 'Bruno', 'Carla', 'Duarte', 'Eva', 'Filipe', 'Gil', 'Helena', 'Inês', 'João'];
/** Forty players in five divisions, as copied from a spreadsheet. */
const fortyPlayers = ['Nome; Nickname; Email; Estado; Divisão']
  .concat(
    ['Reis', 'Sá', 'Pinto', 'Luz'].flatMap((surname, four) =>
      firstNames.map((name, ten) => {
        const place = four * 10 + ten;
        return `${name} ${surname};;p${place}@clube.test;;${Math.floor(place / 8) + 1}`;
      }),
    ),
  )
  .join('\r\n');

const openMenu = (page: Page) => page.getByRole('button', { name: 'Navegação' }).click();

test.describe('in a new club', () => {
  test.use({ seed: 'vazio' });

  test('shows a request to join, at home and by the link in the mail', async ({ club, visitAs }) => {
    await club.call('nuno', 'requestClubJoin', { clubId: 'clube-novo' });
    const olga = await visitAs('olga', { path: '/app/home' });
    await expect(olga.getByText('Uma pessoa quer entrar no clube.')).toBeVisible();
    await expect(olga.getByText('Tudo em dia')).toHaveCount(0);
    await expectAccessible(olga);
    await olga.goto(await club.mailedPath('olga@clube.test'));
    await expect(olga.locator('.wanted')).toContainText('Nuno Lima');
    await expectAccessible(olga);
    await olga.getByRole('button', { name: 'Aceitar' }).click();
    await olga.getByRole('button', { name: 'Criar e aceitar' }).click();
    await expect(olga.getByText('Sem pedidos pendentes')).toBeVisible();
    await olga.getByRole('tab', { name: 'Home' }).click();
    await expect(olga.getByText('Tudo em dia')).toBeVisible();
  });

  test('lets an owner create the first league on a phone, also after a refused write', async ({ club, visitAs }) => {
    const olga = await visitAs('olga', { path: '/app/admin' });
    await expect(olga.getByRole('heading', { name: 'Bem-vindo ao jogo!' })).toBeVisible();
    await olga.getByRole('button', { name: 'Criar Liga' }).first().click();
    const wizard = olga.locator('dialog.app-dialog:visible');
    const goOn = wizard.getByRole('button', { name: 'Continuar' });
    await goOn.click();
    await expect(wizard.getByLabel('Nome do clube')).not.toBeEditable();
    await goOn.click();
    await expect(wizard.getByRole('alert')).toHaveText('Indica o nome do clube e o nome da liga.');
    await wizard.getByLabel('Nome da liga').fill('Liga Verão');
    await goOn.click();
    await wizard.getByLabel('Número de divisões').fill('99999999');
    await goOn.click();
    await expect(wizard.getByRole('alert')).toHaveText('Confirma a estrutura da liga antes de continuar.');
    await wizard.getByLabel('Número de divisões').fill('5');
    await expectAccessible(olga);
    await goOn.click();
    await goOn.click();
    await wizard.getByRole('textbox', { name: 'Importar jogadores' }).fill(fortyPlayers);
    await expect(wizard.getByText('40 válidas')).toBeVisible();
    await goOn.click();

    const finish = wizard.getByRole('button', { name: 'Concluir setup' });
    const allow = await club.refuse('createLeague');
    await finish.click();
    await expect(wizard.getByRole('alert')).toContainText('A base de dados recusou esta alteração.');
    await allow();
    await finish.click();

    const expectLeague = async () => {
      const league = olga.locator('app-league-row', { hasText: 'Liga Verão' });
      await expect(league).toContainText('40 jogadores');
      await expect(league).toContainText('2 de 4 passos concluídos');
    };
    await expectLeague();
    await expectAccessible(olga);
    await olga.reload();
    await openMenu(olga);
    await olga.getByRole('button', { name: 'Configuração da Liga' }).click();
    await expectLeague();
    expect(await club.collection('divisionMembers')).toHaveLength(40);

    await olga.getByRole('button', { name: 'Criar Liga' }).last().click();
    await goOn.click();
    await wizard.getByLabel('Nome da liga').fill(' liga  verao');
    await goOn.click();
    await expect(wizard.getByRole('alert')).toHaveText('Já existe uma liga com o nome Liga Verão. Escolhe outro nome.');
  });

  test('refuses a league that another device has just created, and shows the existing one', async ({ visitAs }) => {
    const path = '/app/admin';
    const [first, second] = await Promise.all([visitAs('olga', { path }), visitAs('olga', { path })]);
    const finish = (page: Page) => page.getByRole('button', { name: 'Concluir setup' });
    const wizard = second.locator('dialog.app-dialog:visible');
    for (const page of [first, second]) {
      await page.getByRole('button', { name: 'Criar Liga' }).first().click();
      const goOn = page.getByRole('button', { name: 'Continuar' });
      await goOn.click();
      await page.getByLabel('Nome da liga').fill('Liga Verão');
      for (let step = 0; step < 4; step++) await goOn.click();
    }
    await finish(first).click();
    await expect(first.locator('app-league-row')).toContainText('Liga Verão');
    await finish(second).click();
    await expect(wizard.getByRole('alert')).toContainText('Já existe uma liga com o nome Liga Verão.');
    await wizard.getByRole('button', { name: 'Fechar assistente' }).click();
    await openMenu(second);
    await second.getByRole('button', { name: 'Configuração da Liga' }).click();
    await expect(second.locator('app-league-row')).toContainText('Liga Verão');
  });
});

test('closes a season, starts the next one, and deletes a league only after a typed confirmation', async ({
  club,
  visitAs,
}) => {
  for (const { id, data } of await club.collection('matches')) {
    await club.write(`matches/${id}`, {
      ...data,
      status: 'final',
      score: [6, 6].map((teamA) => ({ teamA, teamB: 2 })),
    });
  }
  await club.write('users/olga', { ...(await club.document('users/olga')), language: 'es-ES' });
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await olga.getByRole('button', { name: 'Configuración de la Liga' }).click();
  const summer = olga.locator('app-league-row', { hasText: 'Liga de Verão' });
  const dialog = olga.locator('dialog.app-dialog:visible');
  await summer.getByRole('button', { name: 'Cerrar Temporada' }).click();
  await expect(dialog.getByText('Campeones por división')).toBeVisible();
  await expectAccessible(olga);
  await dialog.getByRole('button', { name: 'Cerrar Temporada' }).click();
  await expect(
    olga.getByText('Temporada cerrada. Se han actualizado los ascensos, los descensos y el ranking general.'),
  ).toBeVisible();
  await summer.getByRole('button', { name: 'Iniciar nueva Temporada' }).click();
  await expect(olga.getByText('Nueva temporada iniciada.')).toBeVisible();
  await expect(summer).toContainText('Temporada 2');

  const night = olga.locator('app-league-row', { hasText: 'Liga Noturna' });
  await night.getByRole('button', { name: 'Eliminar liga' }).click();
  const remove = dialog.getByRole('button', { name: 'Eliminar Liga' });
  await expect(remove).toBeDisabled();
  await expect(dialog).not.toContainText('la única liga');
  await dialog.getByLabel('Escribe APAGAR para confirmar').fill(' apagar ');
  await remove.click();
  await expect(night).toBeHidden();
  expect((await club.collection('leagues')).map(({ id }) => id)).toEqual(['liga-de-verao']);
});

test('resets a season after a typed confirmation, and changes nothing if the reset fails', async ({
  club,
  visitAs,
}) => {
  const channelId = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
  await club.write(`chats/${channelId}`, {
    ...(await club.document(`chats/${channelId}`)),
    friendlyMatchesEnabled: true,
  });
  const game = { leagueId: 'liga-de-verao', capacity: 4, level: 'm3', startsAt: `${dateIn(1)}T08:00:00.000Z` };
  const general = await club.generalChannel();
  for (const channelIds of [[channelId], [channelId, general.id]]) {
    await club.call('ana', 'createFriendlyMatch', { ...game, channelIds });
  }
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await olga.getByRole('button', { name: 'Configuração da Liga' }).click();
  const summer = olga.locator('app-league-row', { hasText: 'Liga de Verão' });
  await expect(summer).toContainText('6 jogos');
  await summer.getByRole('button', { name: 'Repor Época' }).click();
  const dialog = olga.locator('dialog.app-dialog:visible');
  await expect(dialog.getByRole('heading')).toHaveText('Repor Época 1 · Liga de Verão');
  await expect(dialog).toContainText('O jogo amigável marcado no canal de uma divisão será cancelado');
  const reset = dialog.getByRole('button', { name: 'Repor Época' });
  await expect(reset).toBeDisabled();
  await dialog.getByLabel('Escreve REPOR para confirmar').fill('repor');
  await club.fail('resetLeagueSeason', 'unavailable');
  await reset.click();
  await expect(dialog.getByRole('alert')).toBeVisible();
  expect(await club.collection('matches')).toHaveLength(6);
  await reset.click();
  await expect(olga.getByText('A Época 1 foi reposta.')).toBeVisible();
  await expect(summer).toContainText('2 de 4 passos concluídos');
  await expect(summer).toContainText('Sem calendário');
  await expect(summer).toContainText('8 jogadores');
  const games = (await club.collection('friendlyMatches')).map(({ data }) => data['status']).sort();
  expect(games).toEqual(['cancelled', 'open']);
});

test('shows each user only the permitted dashboard sections, also when opened by URL', async ({ club, visitAs }) => {
  const sectionsOf = async (page: Page): Promise<string[]> => {
    await expect(page.locator('app-admin-navigation').getByRole('button').first()).toBeVisible();
    return page.locator('app-admin-navigation button:enabled strong').allTextContents();
  };
  const allow = (sections: Record<string, boolean>) =>
    club.write('clubAccounts/clube-marlume/settings/adminDashboard', { sections, actions: {} });
  // The Firebase emulator can lose a document that is created while a page starts its listeners.
  await allow({});
  const rita = await visitAs('rita', { path: '/app/admin?section=training', width: 1280 });
  await expect(rita.getByRole('heading', { name: 'Treinadores', level: 1 })).toBeVisible();
  const byDefault = [
    'Resumo',
    'Jogadores & Divisões',
    'Treinadores',
    'Jogos',
    'Chat & Canais',
    'Transmissões e Vídeos',
  ];
  await expect.poll(() => sectionsOf(rita)).toEqual(byDefault);

  await allow({ training: false, players: false, audit: true });
  await expect(rita.getByRole('heading', { name: 'Resumo', level: 1 })).toBeVisible();
  await expect
    .poll(() => sectionsOf(rita))
    .toEqual(['Resumo', 'Jogos', 'Chat & Canais', 'Transmissões e Vídeos', 'Auditoria']);

  // Forbidden sections must not appear while the page loads, and no button may lead to them.
  await allow({ matches: false, players: false, setup: true });
  const [matches, setup] = ['Jogos', 'Configuração da Liga'].map((name) =>
    rita.locator('app-admin-navigation').getByRole('button', { name }),
  );
  await expect(setup!).toBeVisible();
  await rita.locator('app-admin-navigation').getByRole('button', { name: 'Resumo' }).click();
  await expect(rita.getByRole('button', { name: 'Atrasos' }).first()).toBeDisabled();
  await rita.reload();
  await expect(setup!.or(matches!).first()).toHaveText(/Configuração/);
  await setup!.click();
  await expect(rita.getByText('Falta gerar o calendário')).toBeVisible();
  await expect(rita.getByRole('button', { name: 'Iniciar', exact: true })).toHaveCount(0);

  const ana = await visitAs('ana', { path: '/app/admin' });
  await expect(ana).toHaveURL(/\/app\/home$/);
});

test('gives each section an address, for "back", a reload and a shared link', async ({ visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/home' });
  const openSection = async (name: string): Promise<void> => {
    await openMenu(olga);
    const menu = olga.locator('dialog app-admin-navigation');
    await menu.getByRole('button', { name }).click();
    // "Back" would only close the menu.
    await expect(menu).toBeHidden();
  };
  const expectOpen = (name: string) => expect(olga.getByRole('heading', { name, level: 1 })).toBeVisible();
  const tab = (name: string) => olga.getByRole('tab', { name }).click();
  await tab('Admin');
  await openSection('Jogadores & Divisões');
  await expectOpen('Jogadores & Divisões');
  await openSection('Jogos');
  await expectOpen('Jogos');
  // The section is open already, so this is no new step.
  await openSection('Jogos');
  await olga.goBack();
  await expectOpen('Jogadores & Divisões');
  await olga.reload();
  await expectOpen('Jogadores & Divisões');
  await tab('Home');
  await tab('Admin');
  await expectOpen('Jogadores & Divisões');
  for (let step = 0; step < 2; step += 1) await olga.goBack();
  await expectOpen('Jogadores & Divisões');
  await olga.goBack();
  await expectOpen('Resumo');
  await olga.goBack();
  await expect(olga).toHaveURL('/app/home');

  const link = '/app/admin?section=matches';
  const rita = await visitAs('rita', { path: link, width: 1280 });
  await expect(rita.getByRole('heading', { name: 'Jogos', level: 1 })).toBeVisible();
  await expect(rita).toHaveURL(link);
});

test('opens the requests to join the club from the link of an older email', async ({ visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/admin?section=players&clubId=clube-marlume' });
  await expect(olga.getByRole('tab', { name: 'Pedidos de Entrada', selected: true })).toBeVisible();
});

test('leads from the overview and the league setup to the rosters that need confirmation, on a phone', async ({
  visitAs,
}) => {
  const olga = await visitAs('olga', { path: '/app/admin' });
  await olga.getByRole('button', { name: 'Liga Noturna' }).click();
  await olga.getByRole('button', { name: 'Continuar preparação' }).click();
  await expect(olga.getByRole('heading', { name: 'Plantéis ainda editáveis' })).toBeInViewport();
  await openMenu(olga);
  await olga.locator('app-admin-navigation').getByRole('button', { name: 'Configuração da Liga' }).click();
  await olga.getByRole('button', { name: 'Confirmar', exact: true }).click();
  await expect(olga.getByRole('heading', { name: 'Plantéis ainda editáveis' })).toBeInViewport();
});

test('creates the first league of a club in this club, although another one opens meanwhile', async ({
  club,
  visitAs,
}) => {
  const [marlume, selvane] = ['clube-marlume', 'clube-selvane'];
  const member = { clubId: selvane, userId: 'olga', role: 'club_admin', status: 'active' };
  await club.write(`clubAccounts/${selvane}/members/olga`, member);
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await expect(olga.locator('app-admin-overview-section')).toContainText('Liga de Verão');
  await club.call('plataforma', 'platformSetClubStatus', { clubId: marlume, status: 'suspended' });
  await olga.getByRole('button', { name: 'Entendi' }).click();
  await olga.getByRole('tab', { name: 'Admin' }).click();
  await olga.getByRole('button', { name: 'Criar Liga' }).last().click();
  const wizard = olga.locator('dialog.app-dialog:visible');
  const goOn = wizard.getByRole('button', { name: 'Continuar' });
  await goOn.click();
  await wizard.getByLabel('Nome da liga').fill('Liga do Mar');
  for (let step = 0; step < 3; step += 1) await goOn.click();
  await wizard.getByRole('textbox', { name: 'Importar jogadores' }).fill('Zé Mar;;;;1\nZita Mar;;;;1');
  await club.call('plataforma', 'platformSetClubStatus', { clubId: marlume, status: 'active' });
  await olga.waitForTimeout(3000);
  await goOn.click();
  await wizard.getByRole('button', { name: 'Concluir setup' }).click();
  const created = async () => (await club.collection('leagues')).find(({ data }) => data['name'] === 'Liga do Mar');
  await expect.poll(async () => (await created())?.data['clubAccountId']).toBe(selvane);
});

test('offers to load the requests to join a club without leagues again', async ({ club, visitAs }) => {
  const request = { clubId: 'clube-selvane', userId: 'nuno', displayName: 'Nuno Lima', status: 'pending' };
  await club.write('clubJoinRequests/clube-selvane__nuno', { ...request, requestCount: 1 });
  const sofia = await visitAs('sofia', { path: blankPath });
  await sofia.route(/admin-players-section/, (route) => route.abort());
  await sofia.goto('/app/admin');
  await expect(sofia.getByRole('heading', { name: 'A secção não abriu' })).toBeVisible();
  await sofia.unroute(/admin-players-section/);
  await sofia.getByRole('button', { name: 'Tentar novamente' }).click();
  await expect(sofia.getByText('Nuno Lima')).toBeVisible();
});
