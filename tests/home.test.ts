import type { Locator, Page } from '@playwright/test';

import { blankPath, dateIn, expect, expectAccessible, withAnimations, test } from './club';
import { coming } from './match-page';

test.use({ contextOptions: withAnimations });

const card = (page: Page, name: string): Locator => page.getByRole('region', { name });
const upcoming = (page: Page): Locator => card(page, 'Próximos jogos');
const metric = (page: Page, label: string): Locator => page.locator('app-summary-strip').getByText(label).locator('..');

/** For steps during which several browsers start. */
const patient = { timeout: 40_000 };

test('shows all players at once when an open game is created, full or cancelled', async ({ club, visitAs }) => {
  const [ana, bruno] = (await Promise.all([visitAs('ana'), visitAs('bruno')])) as [Page, Page];
  await expect(upcoming(ana)).toContainText('Jornada 3', patient);
  await expectAccessible(ana);

  await bruno.getByRole('button', { name: 'Jogos Abertos' }).click();
  const openGames = bruno.locator('.open-games-modal');
  await expect(openGames).toContainText('Não existem jogos abertos para este período.');
  await openGames.getByRole('tab', { name: 'Amanhã' }).click();

  const create = ana.getByRole('button', { name: 'Criar jogo' });
  const form = ana.getByRole('dialog', { name: 'Criar jogo' });
  await create.click();
  await expect(form).toBeVisible();
  await expectAccessible(ana);
  // The device's back button closes only the form.
  const isFree = await ana.evaluate(() =>
    window.dispatchEvent(new CustomEvent('tovalo-app-back', { cancelable: true })),
  );
  expect(isFree).toBe(false);
  await expect(form).toBeHidden();

  await create.click();
  await club.fail('createFriendlyMatch', 'unavailable');
  await form.getByLabel('Dia').fill(dateIn(1));
  await form.getByLabel('Hora').fill('08:00');
  await form.getByRole('button', { name: 'Publicar jogo' }).click();
  await expect(form.getByRole('alert')).toBeVisible();
  await form.getByRole('button', { name: 'Publicar jogo' }).click();
  await ana.waitForURL('**/app/chats?channelId=*&messageId=*');
  // The whole card is visible, although its height changes after the chat has scrolled to it.
  await expect(ana.getByRole('button', { name: 'Apagar jogo' })).toBeInViewport({ ratio: 1 });
  const [match] = await club.collection('friendlyMatches');
  const friendlyMatchId = match?.id ?? '';

  const offer = openGames.getByRole('button', { name: 'Ana Reis' });
  await expect(offer).toContainText('1/4');
  await expect(offer).toContainText('Lugar 4');
  await expectAccessible(bruno);
  for (const uid of ['bruno', 'carla']) await club.call(uid, 'toggleFriendlyMatchParticipation', { friendlyMatchId });
  await expect(offer).toContainText('3/4');
  await club.call('duarte', 'toggleFriendlyMatchParticipation', { friendlyMatchId });
  await expect(offer).toBeHidden();
  await openGames.getByRole('button', { name: 'Fechar' }).click();
  await expect(openGames).toBeHidden();

  await ana.getByRole('tab', { name: 'Home' }).click();
  for (const page of [ana, bruno]) {
    // The position of Bruno's weekly class depends on the weekday.
    await expect(upcoming(page)).toContainText(/Jogo entre amigos.*4 jogadores.*Jornada 3/s);
  }
  await club.call('ana', 'cancelFriendlyMatch', { friendlyMatchId });
  for (const page of [ana, bruno]) await expect(upcoming(page)).not.toContainText('Jogo entre amigos');
});

test('shows a due result on the first screen of a phone, below two coming matches', async ({ club, visit }) => {
  // Copy the coming match to the next week.
  const match = await club.document(`matches/${coming}`);
  const id = coming.replace('round-3', 'round-4');
  await club.write(`matches/${id}`, { ...match, id, scheduledDate: dateIn(10) });
  const ana = await visit(blankPath, { uid: 'ana' });
  const browser = await ana.context().newCDPSession(ana);
  // The status bar and the home bar of an iPhone.
  await browser.send('Emulation.setSafeAreaInsetsOverride', { insets: { top: 47, bottom: 34 } });
  await ana.goto('/app/home');
  await expect(upcoming(ana).locator('app-upcoming-match')).toHaveCount(2, patient);
  const step = ana.locator('app-attention-card').getByText('Submeter resultado');
  await expect(step).toBeVisible();
  const tabs = await ana.locator('ion-tab-bar').boundingBox();
  await expect
    .poll(async () => {
      const { y = 0, height = 0 } = (await step.boundingBox()) ?? {};
      return y + height;
    })
    .toBeLessThan(tabs?.y ?? 0);
});

test('creates the chat of a match only once, with all four players', async ({ club, visitAs }) => {
  // An open game that was never announced has no channel.
  await club.write('friendlyMatches/quiet', {
    leagueId: 'liga-de-verao',
    creatorUserId: 'ana',
    startsAt: `${dateIn(1)}T20:00:00.000Z`,
    capacity: 4,
    level: 'm1',
    status: 'closed',
    participantUserIds: ['ana'],
  });
  const [ana, bruno] = (await Promise.all([visitAs('ana'), visitAs('bruno')])) as [Page, Page];
  await upcoming(ana).getByRole('button', { name: 'Jogo entre amigos' }).click(patient);
  await expect(ana.locator('dialog:visible')).toContainText('NívelM1');
  await expect(ana.locator('dialog:visible').getByText('Criar chat')).toHaveCount(0);
  await expect(ana.locator('dialog:visible').getByText('Ver jogo')).toHaveCount(0);
  await ana.locator('dialog:visible').getByRole('button', { name: 'Fechar' }).click();

  const open = async (page: Page) => {
    await upcoming(page).getByRole('button', { name: 'Jornada 3' }).click(patient);
    return page.locator('dialog:visible', { hasText: 'Divisão 1 - Jornada 3' });
  };
  const sheet = await open(ana);
  await expect(sheet).toContainText('Campo 1');
  await expectAccessible(ana);
  await sheet.getByRole('button', { name: 'Criar chat' }).dblclick();
  await ana.waitForURL('**/app/chats?channelId=*');

  await (await open(bruno)).getByRole('button', { name: 'Abrir chat' }).click();
  await bruno.waitForURL('**/app/chats?channelId=*');
  const channelId = `liga-de-verao__match__${coming}`;
  const { participantUserIds } = await club.document(`chats/${channelId}`);
  expect([participantUserIds].flat().sort()).toEqual(['ana', 'bruno', 'carla', 'duarte']);
  const messages = (await club.collection('messages')).filter(({ data }) => data['channelId'] === channelId);
  expect(messages.map(({ data }) => String(data['text']))).toEqual([
    expect.stringMatching(
      /^💬 Chat do jogo criado\n\nJogo: .+ vs .+\nMarcação atual: [^\d]+, .+ · Campo 1\n\nUsa este espaço/,
    ),
  ]);
});

test('shows the selected league, or the club if it has no league', async ({ club, visitAs }) => {
  const ana = await visitAs('ana');
  await expect(upcoming(ana)).toContainText('Jornada 3', patient);
  await ana.getByRole('button', { name: 'Liga de Verão' }).click();
  await ana.getByRole('button', { name: 'Liga Noturna' }).click();
  await expect(upcoming(ana)).toContainText('Sem jogos futuros', patient);
  await expect(metric(ana, 'Jogos')).toContainText('0/—');

  const request = { clubId: 'clube-selvane', userId: 'nuno', displayName: 'Nuno Lima', status: 'pending' };
  await club.write('clubJoinRequests/clube-selvane__nuno', { ...request, requestCount: 1 });
  const sofia = await visitAs('sofia');
  await sofia.getByRole('tab', { name: 'Home' }).click();
  await expect(sofia.getByRole('heading', { name: 'Olá, Sofia Pires' })).toBeVisible();
  await expect(sofia.getByText('O teu espaço no Clube Selvane.')).toBeVisible();
  await expect(sofia.getByRole('button', { name: 'Criar jogo' }).first()).toBeDisabled();
  await expect(sofia.getByRole('link', { name: 'Ver pedidos (1)' })).toBeVisible();
  await expect(sofia.getByRole('link', { name: 'Abrir conversas' })).toBeVisible();
  await expectAccessible(sofia);

  const card = { clubId: 'clube-selvane', userId: 'nuno', displayName: 'Nuno Lima', accountStatus: 'active' };
  await club.write('clubPlayers/clube-selvane__player__nuno', card);
  const nuno = await visitAs('nuno');
  for (const page of [sofia, nuno]) await expect(page.locator('app-club-lobby')).not.toContainText('Cria um jogo');
  await expect(nuno.getByText('e ainda não estás em nenhuma')).toBeVisible();
});

test('shows a match in the channel of the whole club to players of all its leagues, whichever is open', async ({
  club,
  visitAs,
}) => {
  const [ana, bruno, helena] = await Promise.all([visitAs('ana'), visitAs('bruno'), visitAs('helena')]);
  await ana.getByRole('button', { name: 'Liga de Verão' }).click(patient);
  await ana.getByRole('button', { name: 'Liga Noturna' }).click();
  await expect(upcoming(ana)).toContainText('Sem jogos futuros', patient);
  await ana.getByRole('button', { name: 'Criar jogo' }).click();
  const form = ana.getByRole('dialog', { name: 'Criar jogo' });
  await form.getByLabel('Dia').fill(dateIn(1));
  await form.getByLabel('Hora').fill('08:00');
  await form.getByRole('button', { name: 'Publicar jogo' }).click();
  await ana.waitForURL('**/app/chats?channelId=*&messageId=*');
  const [match] = await club.collection('friendlyMatches');
  expect(match?.data['leagueId']).toBe('liga-noturna');

  for (const page of [bruno, helena]) {
    await page.getByRole('button', { name: 'Jogos Abertos' }).click(patient);
    const openGames = page.locator('.open-games-modal');
    await openGames.getByRole('tab', { name: 'Amanhã' }).click();
    await expect(openGames).toContainText('Ana Reis');
    await openGames.getByRole('button', { name: 'Fechar' }).click();
  }

  // Both leagues share the channel, so a tap on its notification doesn't open the other one.
  const due = bruno.locator('app-attention-card', { hasText: 'Resultado a submeter' });
  await expect(due).toBeVisible();
  await bruno.getByRole('button', { name: 'Abrir notificações' }).click();
  await bruno.getByText('Ana Reis criou um jogo amigável').click();
  await expect(bruno.locator('app-friendly-match-card')).toContainText('Ana Reis');
  await bruno.getByRole('tab', { name: 'Home' }).click();
  await expect(due).toBeVisible();

  const friendlyMatchId = match?.id ?? '';
  for (const uid of ['bruno', 'carla', 'helena'])
    await club.call(uid, 'toggleFriendlyMatchParticipation', { friendlyMatchId });
  await ana.getByRole('tab', { name: 'Home' }).click();
  // Until the chats are hidden, both pages have this button.
  await ana.getByRole('banner').getByRole('button', { name: 'Liga Noturna' }).click();
  await ana.getByRole('button', { name: 'Liga de Verão' }).click();
  for (const page of [ana, bruno, helena]) await expect(upcoming(page)).toContainText('Jogo entre amigos');
});

test('shows players their open match among the next ones while its chat is not in the selected league', async ({
  club,
  visitAs,
}) => {
  const channelId = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
  await club.write(`chats/${channelId}`, {
    ...(await club.document(`chats/${channelId}`)),
    friendlyMatchesEnabled: true,
  });
  const game = { leagueId: 'liga-de-verao', channelIds: [channelId], capacity: 4, level: 'm3' };
  await club.call('ana', 'createFriendlyMatch', { ...game, startsAt: `${dateIn(1)}T08:00:00.000Z` });
  const ana = await visitAs('ana');
  await ana.getByRole('button', { name: 'Jogos Abertos' }).click(patient);
  const openGames = ana.locator('.open-games-modal');
  await openGames.getByRole('tab', { name: 'Amanhã' }).click();
  await expect(openGames).toContainText('Ana Reis');
  await openGames.getByRole('button', { name: 'Fechar' }).click();
  await expect(upcoming(ana)).not.toContainText('Jogo entre amigos');

  await ana.getByRole('button', { name: 'Liga de Verão' }).click();
  await ana.getByRole('button', { name: 'Liga Noturna' }).click();
  await upcoming(ana).getByRole('button', { name: 'Jogo entre amigos' }).click();
  await expect(
    ana.getByRole('dialog', { name: 'Amigável' }).getByRole('button', { name: 'Apagar jogo' }),
  ).toBeVisible();
});

test('opens the target of a button each time, also if its page is already open', async ({ visitAs }) => {
  const bruno = await visitAs('bruno');
  const home = bruno.getByRole('tab', { name: 'Home' });
  const result = bruno.getByRole('dialog', { name: 'Submeter resultado' });
  for (let time = 0; time < 2; time++) {
    await bruno.getByRole('link', { name: 'Submeter resultado' }).click(patient);
    await expect(result).toBeVisible();
    await bruno.keyboard.press('Escape');
    await expect(result).toBeHidden();
    await home.click();
  }

  await bruno.getByRole('button', { name: 'Treinos' }).click();
  const own = bruno.getByRole('button', { name: 'As minhas aulas' });
  await expect(own).toHaveAttribute('aria-pressed', 'false');
  await home.click();
  await upcoming(bruno).getByRole('button', { name: 'Rui Lobo' }).first().click();
  await expect(own).toHaveAttribute('aria-pressed', 'true');
});

test('notifies a player who was removed from the selected league, above the upcoming classes', async ({
  club,
  visitAs,
}) => {
  const season = 'liga-de-verao-season-1';
  const bruno = await visitAs('bruno', { path: '/app/home' });
  await expect(upcoming(bruno)).toContainText('Treino');
  const place = `divisionMembers/${season}-division-1-bruno`;
  const out = { divisionId: `${season}-player-pool`, leagueStatus: 'inactive' };
  await club.write(place, { ...(await club.document(place)), ...out });
  await expect(upcoming(bruno)).toContainText('Já não jogas nesta liga');
  await upcoming(bruno).getByRole('button', { name: 'Liga Noturna' }).click();
  await expect(upcoming(bruno)).not.toContainText('Já não jogas nesta liga');
});

test('has room for common first names and a substitute on the cards of matches', async ({ visitAs }) => {
  const ana = await visitAs('ana');
  const names = upcoming(ana).locator('.names strong');
  await expect(names.first()).toBeVisible(patient);
  for (const players of [['Guilherme'], ['Ana', 'Duarte', '(Sub) Helena', 'Carla']]) {
    const cut = await names.evaluateAll(async (all, shown) => {
      await document.fonts.ready;
      for (const [index, name] of all.entries()) name.textContent = shown[index % shown.length] ?? '';
      return all.filter((name) => name.scrollWidth > name.clientWidth).length;
    }, players);
    expect(cut).toBe(0);
  }
});
