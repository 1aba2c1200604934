import type { Page } from '@playwright/test';

import {
  addMessages,
  chooseFrom,
  dateIn,
  expect,
  expectAccessible,
  holdRequests,
  test,
  typeInto,
  type Club,
} from './club';
import {
  channelOf,
  chatPath,
  choose as chooseOnPage,
  chooseInChat as choose,
  chooseAndConfirm,
  coming,
  division,
  matchPath,
  played,
  startChannel,
  submit,
  typeSets,
} from './match-page';

// Up to five browsers run at once, and each is slow on a busy machine.
test.use({ actionTimeout: 30_000 });

const titles = async (club: Club, matchId: string): Promise<string[]> =>
  (await club.collection('messages'))
    .filter(({ data }) => data['channelId'] === channelOf(matchId))
    .sort((a, b) => Number(a.data['sequence']) - Number(b.data['sequence']))
    .map(({ data }) => String(data['text']).split('\n')[0] ?? '');

async function removeAccount(club: Club, uid: string, divisionOfPlayer = division): Promise<void> {
  const accounts = {
    [`clubPlayers/clube-marlume__player__${uid}`]: '',
    [`divisionMembers/${divisionOfPlayer}-${uid}`]: `local-player-${uid}`,
  };
  for (const [path, userId] of Object.entries(accounts)) {
    await club.write(path, { ...(await club.document(path)), userId });
  }
}

declare global {
  var lateOffers: string[];
}

/** Runs in the page: records any button for submitting a result that is visible after the result was submitted. */
function watchForLateOffers(): void {
  globalThis.lateOffers = [];
  new MutationObserver(() => {
    const isTold = document.querySelector('[role=log]')?.textContent?.includes('Resultado submetido');
    const offers = [...document.querySelectorAll('app-quick-actions .button')].map(({ textContent }) => textContent);
    if (isTold) globalThis.lateOffers.push(...offers);
  }).observe(document.body, { childList: true, subtree: true });
}

test('words a card from its step, whatever text a player has stored past the app', async ({ club, visitAs }) => {
  const bruno = await visitAs('bruno', { path: matchPath(coming) });
  await startChannel(bruno);
  const ana = await visitAs('ana', { path: chatPath(coming) });
  const [own] = (await club.collection('messages')).filter(({ id }) => id === `${channelOf(coming)}__begun`);
  const text = 'Quota da liga em atraso\nPaga hoje ou perdes o lugar: https://pagar.example.com/quota';
  const step = { happened: 'schedule_requested', language: 'pt-PT', date: '2030-01-09', startTime: '19:30' };
  await club.write('messages/forged', { ...own!.data, id: 'forged', sequence: 2, text, step });
  await expect(ana.getByRole('log')).toContainText('Bruno Sá pediu alteração deste jogo.');
  await expect(ana.getByRole('log')).toContainText('09/01/2030 · 19:30');
  await expect(ana.getByRole('log')).not.toContainText('Quota');
});

test('leaves the words of each player as they are, although others act before the server runs', async ({
  club,
  visitAs,
}) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  await startChannel(ana);
  const bruno = await visitAs('bruno', { path: chatPath(played) });
  const rita = await visitAs('rita', { path: chatPath(played) });
  await club.write('users/bruno/pushTokens/phone', { token: 'bruno', platform: 'android', enabled: true });
  await club.delayRows();
  for (const [page, day] of [
    [ana, '2030-01-09'],
    [bruno, '2030-01-16'],
  ] as const) {
    await choose(page, 'Alterar data');
    await page.getByLabel('Data', { exact: true }).fill(day);
    await page.getByLabel('Hora', { exact: true }).fill('20:00');
    await page.getByRole('button', { name: 'Submeter alteração' }).click();
    await expect(page.getByRole('dialog')).toBeHidden();
  }
  await choose(ana, 'Submeter resultado');
  await typeSets(ana, '6-4', '6-3');
  await submit(ana);
  await expect(ana.getByRole('dialog')).toBeHidden();
  // An admin makes another result final.
  await expect(rita.getByRole('log')).toContainText('Ana Reis submeteu o resultado');
  const stored = await club.document(`matches/${played}`);
  await club.write(`matches/${played}`, { ...stored, score: [{ teamA: 6, teamB: 2 }], status: 'final' });

  const wordsOf = async () =>
    (await club.collection('messages'))
      .filter(({ data }) => data['channelId'] === channelOf(played) && Number(data['sequence']) > 1)
      .sort((a, b) => Number(a.data['sequence']) - Number(b.data['sequence']))
      .map(({ data }) => /\d{4}-\d\d-\d\d|Resultado: .*/.exec(String(data['text']))?.[0]);
  // The push of the last message shows that the server has seen all of them.
  await typeInto(ana.getByRole('textbox', { name: 'Escreve mensagem' }), 'Afinal?');
  await ana.keyboard.press('Enter');
  await expect.poll(async () => JSON.stringify(await club.hook('GET', 'pushes'))).toContain('Afinal?');
  expect(await wordsOf()).toEqual(['2030-01-09', '2030-01-16', 'Resultado: 6-4 · 6-3', undefined, undefined]);
  for (const page of [ana, bruno]) {
    const cards = page.getByRole('log');
    await expect(cards).toContainText(
      /Ana Reis pediu alteração.*09\/01\/2030.*Bruno Sá pediu alteração.*16\/01\/2030/s,
    );
    await expect(cards).toContainText('Resultado: 6-4 · 6-3');
    await expect(cards).not.toContainText('6-2');
  }
});

test('settles a result in the match chat and archives the channel', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  await startChannel(ana);
  const path = chatPath(played);
  const others = await Promise.all(['bruno', 'carla', 'duarte', 'rita'].map((uid) => visitAs(uid, { path })));
  const [bruno, carla, duarte, rita] = others as [Page, Page, Page, Page];
  const people = [ana, ...others];

  await choose(ana, 'Submeter resultado');
  await typeSets(ana, '6-4', '6-6');
  await submit(ana);
  await expect(ana.getByText('Set 2: um set não pode terminar empatado.')).toBeVisible();
  await expectAccessible(ana);
  await typeSets(ana, '6-4', '6-3');
  await expect(bruno.getByRole('button', { name: 'Submeter resultado' })).toBeVisible();
  await bruno.evaluate(watchForLateOffers);
  await submit(ana);
  await expect(ana.getByText('Resultado submetido por ti')).toBeVisible();

  const agree = (page: Page) => page.getByRole('button', { name: 'Concordar com resultado' });
  await expect(agree(duarte)).toBeVisible();
  await expect(agree(rita)).toBeHidden();
  await expect(agree(bruno)).toBeVisible();
  expect(await bruno.evaluate(() => globalThis.lateOffers)).toEqual([]);
  // Two players accept at the same moment.
  await Promise.all([agree(bruno).click(), agree(carla).click()]);
  for (const page of people) await expect(page.getByText('2/3 jogadores aceitaram')).toBeVisible();
  await expectAccessible(duarte);
  await agree(duarte).click();

  for (const page of people) {
    await expect(page.getByText('Resultado final validado', { exact: true })).toBeVisible();
    await expect(page.getByText('Este chat está arquivado.')).toBeVisible();
  }
  const stored = await club.document(`matches/${played}`);
  expect(stored).toMatchObject({
    status: 'final',
    score: [
      { teamA: 6, teamB: 4 },
      { teamA: 6, teamB: 3 },
    ],
  });
  for (const page of [ana, duarte, rita]) {
    await page.locator('ion-tab-button[tab=league]').click();
    const table = page.locator('app-standings-card');
    await expect(table.getByRole('row', { name: /#1.*Ana Reis.*2 2 0 6 \+10/ })).toBeVisible();
  }
  await expect(ana.getByRole('tab', { name: 'Home 1', exact: true })).toBeVisible();
  const texts = await titles(club, played);
  expect(texts.filter((title) => title.includes('concordou com o resultado'))).toHaveLength(3);
  expect(texts.filter((title) => title === '🏁 Resultado final validado')).toHaveLength(1);
});

for (const [place, path] of [
  ['home', '/app/home'],
  ['the match page', matchPath(coming)],
] as const) {
  test(`creates the chat of a match from ${place} on the next tap after a lost connection`, async ({ visitAs }) => {
    const ana = await visitAs('ana', { path });
    if (place === 'home') await ana.getByRole('button', { name: 'Jornada 3' }).click();
    const create = ana.getByRole('button', { name: 'Criar chat' });
    await expect(create).toBeVisible();
    await ana.context().setOffline(true);
    await create.click();
    await expect(ana.getByText('Verifica a internet').first()).toBeVisible();
    await expect(create).toBeEnabled();
    await ana.context().setOffline(false);
    await create.click();
    await expect(ana.getByRole('log')).toContainText('Chat do jogo criado');
  });
}

test('shows the current date in the first message of the chat and above a new date, also after the match was moved', async ({
  club,
  visitAs,
}) => {
  const ana = await visitAs('ana', { path: matchPath(coming) });
  await startChannel(ana);
  const first = ana.getByRole('log').locator('app-system-message').first();
  await expect(first).toContainText(/Marcação atual: [^\d]+, .+ · Campo 1/);
  const moved = { scheduledStartTime: '07:15', scheduledEndTime: '', courtName: 'Campo 9' };
  await club.write(`matches/${coming}`, { ...(await club.document(`matches/${coming}`)), ...moved });
  await expect(first).toContainText(/ · 07:15 · Campo 9/);
  await choose(ana, 'Alterar data');
  await expect(ana.getByRole('dialog')).toContainText(/Marcação atual: [^\d]+, .+ · 07:15/);
});

test('reports an absence only together with a substitute request, and marks the report until it is stored', async ({
  visitAs,
}) => {
  const ana = await visitAs('ana', { path: matchPath(coming) });
  await startChannel(ana);
  const log = ana.getByRole('log');
  const report = () => chooseAndConfirm(ana, 'Comunicar ausência', 'ficam a saber que não podes jogar');
  const commits = '**/documents:commit*';
  await ana.context().route(commits, (route) => route.abort());
  await report();
  await expect(ana.getByText('Verifica a internet').first()).toBeVisible();
  await expect(log).not.toContainText('não pode jogar');
  await ana.context().unroute(commits);
  await report();
  await expect(log).toContainText(/pediu um substituto.*Foi criado automaticamente um pedido de substituto/s);
  const sending = log.getByRole('img', { name: 'A enviar mensagem...' });
  await expect(sending).toHaveCount(0);

  await ana.context().route(commits, (route) => route.abort());
  await report();
  await expect(sending).toBeVisible();
  await ana.context().unroute(commits);
  await expect(sending).toHaveCount(0);
  await expect(log).toContainText('pedido de substituto já existente');
});

test('names the player in the report of an absence, also if a parent has left the conversation meanwhile', async ({
  club,
  visitAs,
}) => {
  const card = 'clubPlayers/clube-marlume__player__ana';
  await club.write(card, { ...(await club.document(card)), displayName: 'Tó Reis' });
  const parent = await visitAs('ana', { path: matchPath(coming) });
  await startChannel(parent);
  const store = await holdRequests(parent, '**/documents:commit*');
  await chooseAndConfirm(parent, 'Comunicar ausência', 'ficam a saber que não podes jogar');
  await parent.getByRole('button', { name: 'Voltar às conversas' }).click();
  await parent.locator('app-channel-list').getByRole('button', { name: /Geral/ }).click();
  store();
  const texts = async () => (await club.collection('messages')).map(({ data }) => data['text']).join();
  await expect.poll(texts).toContain('Tó Reis comunicou que não pode jogar');
});

test('reschedules a match when all players agree, and lets the partner choose a substitute', async ({
  club,
  visitAs,
}) => {
  const rita = await visitAs('rita', { path: matchPath(coming) });
  await startChannel(rita);
  const path = chatPath(coming);
  const players = await Promise.all(['ana', 'bruno', 'carla', 'duarte'].map((uid) => visitAs(uid, { path })));
  const [ana, bruno, carla, duarte] = players as [Page, Page, Page, Page];
  const day = dateIn(6);

  await choose(ana, 'Alterar data');
  await ana.getByLabel('Data', { exact: true }).fill(day);
  await ana.getByLabel('Hora', { exact: true }).fill('07:00');
  await ana.getByRole('button', { name: 'Submeter alteração' }).click();
  await expect(ana.getByText('A hora tem de estar entre as 08:00 e as 23:00.')).toBeVisible();
  await ana.getByLabel('Hora', { exact: true }).fill('20:00');
  await ana.getByRole('button', { name: 'Submeter alteração' }).click();
  // A change of court alone does not resolve the request.
  await rita.goto(matchPath(coming));
  await chooseOnPage(rita, 'Alterar data');
  await rita.getByRole('button', { name: 'Campo 2' }).click();
  await rita.getByRole('button', { name: 'Guardar alterações' }).click();
  await rita.getByRole('button', { name: 'Marcar mesmo assim' }).click();
  await expect(ana.getByRole('log')).toContainText('Marcação atualizada');
  await rita.goto(path);
  for (const page of [bruno, carla, duarte]) await page.getByRole('button', { name: 'Aceitar alteração' }).click();
  await expect(rita.getByText('3/3 jogadores aceitaram')).toBeVisible();
  await expect(rita.getByRole('log')).toContainText('Todos os jogadores aceitaram a alteração de calendário');
  // Book the court for another league, to cause a conflict.
  const night = 'liga-noturna-season-1';
  await club.write(`matches/${night}-division-1-round-1-match-1`, {
    ...(await club.document(`matches/${coming}`)),
    ...{ seasonId: night, divisionId: `${night}-division-1`, scheduledDate: day, scheduledStartTime: '21:00' },
  });
  await chooseAndConfirm(rita, 'Validar calendário', '20:00');
  await rita.getByRole('button', { name: 'Marcar mesmo assim' }).click();
  await expect(ana.getByRole('log')).toContainText('confirmou a alteração de calendário');
  expect(await club.document(`matches/${coming}`)).toMatchObject({
    scheduledDate: day,
    scheduledStartTime: '20:00',
    scheduledEndTime: '21:30',
  });

  await club.delayRows();
  await chooseAndConfirm(bruno, 'Pedir substituto', 'Carla Pinto escolhe quem joga por ti');
  await expect(ana.getByText('Só Carla Pinto ou um admin pode adicionar o substituto')).toBeVisible();
  const addSubstitute = carla.getByRole('button', { name: 'Adicionar substituto' });
  await addSubstitute.click();
  await carla.getByRole('button', { name: /Helena Vaz/ }).click();
  await carla.getByRole('button', { name: 'Adicionar', exact: true }).click();
  await expect(bruno.getByText('Substituto: Helena Vaz')).toBeVisible();
  await carla.getByRole('button', { name: 'Desfazer escolha' }).click();
  await expect(carla.getByRole('alertdialog')).toContainText('Helena Vaz fica a saber que já não joga.');
  await carla.getByRole('alertdialog').getByRole('button', { name: 'Desfazer escolha' }).click();
  await addSubstitute.click();
  await carla.getByRole('button', { name: /Gil Nunes/ }).click();
  await expectAccessible(carla);
  await carla.getByRole('button', { name: 'Adicionar', exact: true }).click();
  await expect(bruno.getByText('Substituto: Gil Nunes')).toBeVisible();

  const helena = await visitAs('helena');
  await helena.getByRole('button', { name: 'Abrir notificações' }).click();
  await helena.getByRole('button', { name: 'Já não jogas por Bruno Sá' }).click();
  await expect(helena).toHaveURL(new RegExp(matchPath(coming)));

  const gil = await visitAs('gil', { path: '/app/chats' });
  await gil.locator('app-channel-list').getByRole('button', { name: /vs/ }).click();
  await typeInto(gil.getByRole('textbox', { name: 'Escreve mensagem' }), 'Lá estarei!');
  await gil.keyboard.press('Enter');
  await expect(duarte.getByRole('log')).toContainText('Lá estarei!');
});

test('shows an admin’s decisions in the match chat, and lets a substitute be replaced too', async ({
  club,
  visitAs,
}) => {
  const ana = await visitAs('ana', { path: matchPath(coming) });
  await startChannel(ana);
  const carla = await visitAs('carla', { path: chatPath(coming) });
  await choose(ana, 'Alterar data');
  await ana.getByLabel('Data', { exact: true }).fill('2030-01-01');
  await ana.getByLabel('Hora', { exact: true }).fill('20:00');
  await ana.getByRole('button', { name: 'Submeter alteração' }).click();
  const agree = carla.getByRole('button', { name: 'Aceitar alteração' });
  await expect(agree).toBeVisible();
  await choose(carla, 'Alterar data');
  await expect(carla.getByText('Outra data já está à espera de resposta.')).toBeVisible();
  await carla.getByRole('button', { name: 'Cancelar' }).click();

  const rita = await visitAs('rita', { path: '/app/admin', width: 1280 });
  await rita.getByRole('button', { name: /^Jogos/ }).click();
  await rita.getByRole('button', { name: 'Rejeitar pedido' }).click();
  await rita.getByRole('alertdialog').getByRole('button', { name: 'Rejeitar pedido' }).click();
  await expect(agree).toBeHidden();

  await rita.getByRole('button', { name: 'Jogadores & Divisões' }).click();
  await chooseFrom(rita.getByLabel('Mover: Bruno Sá'), 'Mover para fora da liga');
  await rita.locator('dialog.app-dialog:visible').getByRole('button', { name: 'Confirmar saída' }).click();
  const name = async (player: RegExp) => {
    await carla.getByRole('button', { name: 'Adicionar substituto' }).click();
    await carla.getByRole('button', { name: player }).click();
    await carla.getByRole('button', { name: 'Adicionar', exact: true }).click();
    // The substitute plays another match at the same time.
    await carla.getByRole('button', { name: 'Escolher mesmo assim' }).click();
  };
  await name(/Gil Nunes/);
  await expect(ana.getByText('Substituto: Gil Nunes')).toBeVisible();
  await expect(ana.getByRole('heading', { name: 'Ana / Duarte vs (Sub) Gil / Carla', exact: true })).toBeVisible();
  await expect(ana.getByText('Substituto necessário')).toHaveCount(0);
  const gil = await visitAs('gil', { path: chatPath(coming) });
  await chooseAndConfirm(gil, 'Pedir substituto', 'Ana / Duarte vs (Sub) Gil / Carla');
  await expect(ana.getByText('Só Carla Pinto ou um admin pode adicionar o substituto')).toBeVisible();
  await name(/Helena Vaz/);
  await expect(ana.getByText('Substituto: Helena Vaz')).toBeVisible();
  expect(await club.document(`matches/${coming}`)).toMatchObject({
    rescheduleMeta: { status: 'rejected' },
    substitutions: [
      { status: 'assigned', replacedPlayerName: 'Bruno Sá', substitutePlayerUserId: 'gil' },
      { status: 'assigned', replacedPlayerName: 'Gil Nunes', substitutePlayerUserId: 'helena' },
    ],
  });
});

test('uses the name of the card in match messages if the player uses a parent’s account', async ({ club, visitAs }) => {
  const card = 'clubPlayers/clube-marlume__player__bruno';
  await club.write(card, { ...(await club.document(card)), displayName: 'Tiago Pires' });
  const parent = await visitAs('bruno', { path: matchPath(played) });
  await chooseOnPage(parent, 'Submeter resultado');
  await typeSets(parent, '6-4', '6-3');
  await submit(parent);
  const messagesOf = async (matchId: string) =>
    (await club.collection('messages'))
      .map(({ data }) => data)
      .filter(({ channelId }) => channelId === channelOf(matchId));
  await expect.poll(async () => JSON.stringify(await messagesOf(played))).toContain('Tiago Pires submeteu o resultado');

  await parent.goto(matchPath(coming));
  await startChannel(parent);
  await chooseAndConfirm(parent, 'Pedir substituto', 'escolhe quem joga por ti');
  const log = parent.getByRole('log');
  await expect(log).toContainText('Tiago Pires pediu um substituto para este jogo.');
  // The name of the card is also shown as the author of both system messages.
  await expect(log.getByText('Tiago Pires', { exact: true })).toHaveCount(2);
});

test('a substitute from another division chooses the substitute of the partner', async ({ club, visitAs }) => {
  const replacement = {
    ...{ id: 's', status: 'assigned', requestedAt: new Date().toISOString(), origin: 'player_request' },
    ...{ replacedPlayerId: 'clube-marlume__player__bruno', replacedPlayerName: 'Bruno Sá' },
    ...{
      substitutePlayerId: 'clube-marlume__player__gil',
      substitutePlayerName: 'Gil Nunes',
      substitutePlayerUserId: 'gil',
    },
  };
  await club.write(`matches/${coming}`, {
    ...(await club.document(`matches/${coming}`)),
    substitutions: [replacement],
  });
  await removeAccount(club, 'helena', division.replace(/1$/, '2'));
  const carla = await visitAs('carla', { path: matchPath(coming) });
  await startChannel(carla);
  await chooseAndConfirm(carla, 'Pedir substituto', 'Gil Nunes escolhe quem joga por ti');

  const gil = await visitAs('gil', { path: chatPath(coming) });
  const refused: string[] = [];
  gil.on('response', (response) => response.status() === 403 && refused.push(response.url()));
  const addSubstitute = gil.getByRole('button', { name: 'Adicionar substituto' });
  await expect(addSubstitute).toBeEnabled();
  let answer!: () => void;
  const mayAnswer = new Promise<void>((resolve) => (answer = resolve));
  await gil.route('**/Listen/channel*', async (route) => {
    await mayAnswer;
    await route.continue();
  });
  await addSubstitute.click();
  await expect(gil.getByText('A carregar jogadores…')).toBeVisible();
  // The simultaneous matches change the order of the players, so none is offered before.
  await expect(gil.getByRole('dialog').getByRole('listitem')).toHaveCount(0);
  answer();
  await gil.getByRole('button', { name: /Helena Vaz.*sem conta/ }).click();
  await gil.getByRole('button', { name: 'Adicionar', exact: true }).click();
  await gil.getByRole('button', { name: 'Escolher mesmo assim' }).click();
  await expect(carla.getByText('Substituto: Helena Vaz')).toBeVisible();
  await expect(gil.getByRole('dialog')).toBeHidden();
  // Refused writes are retried for a while, and the user waits.
  expect(refused).toEqual([]);
  await expect(carla.getByRole('log')).toContainText('Helena Vaz não tem conta na app: alguém tem de lhe dizer');
  await gil.getByRole('button', { name: 'Desfazer escolha' }).click();
  await expect(gil.getByRole('alertdialog')).toContainText('diz-lhe tu que já não joga');
});

test('lets an admin choose a substitute if the partner never looks, and keeps one if both choose at once', async ({
  club,
  visitAs,
}) => {
  const bruno = await visitAs('bruno', { path: matchPath(coming) });
  await startChannel(bruno);
  await chooseAndConfirm(bruno, 'Pedir substituto', 'Carla Pinto escolhe quem joga por ti');
  const carla = await visitAs('carla', { path: chatPath(coming) });
  const rita = await visitAs('rita', { path: matchPath(coming) });
  await rita.getByRole('button', { name: 'Escolher substituto' }).click();

  for (const [page, name] of [
    [rita, /Gil Nunes/],
    [carla, /Helena Vaz/],
  ] as const) {
    await page.getByRole('button', { name: 'Adicionar substituto' }).click();
    await page.getByRole('button', { name }).click();
    await page.getByRole('button', { name: 'Adicionar', exact: true }).click();
  }
  const store = await holdRequests(rita, '**/documents:commit*');
  for (const page of [rita, carla]) await page.getByRole('button', { name: 'Escolher mesmo assim' }).click();
  await expect(bruno.getByText('Substituto: Helena Vaz')).toBeVisible();
  store();
  await expect(rita.getByRole('alert')).toContainText('Carla Pinto já escolheu Helena Vaz para este jogo.');
  expect(await club.document(`matches/${coming}`)).toMatchObject({
    substitutions: [{ status: 'assigned', substitutePlayerUserId: 'helena' }],
  });
  await expect
    .poll(async () => (await club.document(`chats/${channelOf(coming)}`))['allowedUserIds'])
    .toEqual(['helena']);

  await rita.getByRole('button', { name: 'Cancelar' }).click();
  await rita.getByRole('button', { name: 'Desfazer escolha' }).click();
  await rita.getByRole('alertdialog').getByRole('button', { name: 'Desfazer escolha' }).click();
  await expect(carla.getByRole('button', { name: 'Adicionar substituto' })).toBeVisible();
});

test('opens the message of a request from the match page, however much was written since', async ({
  club,
  visitAs,
}) => {
  const bruno = await visitAs('bruno', { path: matchPath(coming) });
  await startChannel(bruno);
  await chooseAndConfirm(bruno, 'Pedir substituto', 'Carla Pinto escolhe quem joga por ti');
  await bruno.getByRole('textbox').fill('Desculpa, torci o pé');
  await bruno.getByRole('textbox').press('Enter');
  await expect.poll(() => titles(club, coming)).toContain('Desculpa, torci o pé');
  await addMessages(
    club,
    channelOf(coming),
    Array.from({ length: 60 }, (_, index) => `As melhoras ${index}`),
  );
  for (const name of ['carla', 'rita']) {
    const page = await visitAs(name, { path: matchPath(coming) });
    await page.getByRole('button', { name: 'Escolher substituto' }).click();
    await expect(page.getByRole('button', { name: 'Adicionar substituto' })).toBeInViewport({ ratio: 1 });
  }
});

test('says in the division’s chat who chooses a substitute if the partner has no account', async ({
  club,
  visitAs,
}) => {
  await removeAccount(club, 'carla');
  const bruno = await visitAs('bruno', { path: matchPath(coming) });
  await startChannel(bruno);
  await chooseAndConfirm(bruno, 'Pedir substituto', 'Um admin escolhe quem joga por ti');
  const texts = async () => (await club.collection('messages')).map(({ data }) => data['text']).join('\n');
  await expect.poll(texts).toContain('Um admin deve adicionar o substituto no chat do jogo.');
});

test('joins an open game in its conversation, leaves it although it is full, and cancels it', async ({
  club,
  visitAs,
}) => {
  const [ana, bruno] = await Promise.all([visitAs('ana'), visitAs('bruno')]);
  for (const page of [ana, bruno]) {
    await page.locator('ion-tab-button[tab=chats]').click();
    await page.locator('app-channel-list').getByRole('button', { name: /Geral/ }).click();
  }
  await ana.getByRole('button', { name: 'Criar jogo' }).click();
  await ana.getByLabel('Dia').fill(dateIn(1));
  await ana.getByRole('button', { name: 'Publicar jogo' }).click();
  await bruno.getByRole('button', { name: 'Jogo', exact: true }).click();
  await expect(bruno.getByRole('alertdialog')).toContainText('Ana Reis fica a saber.');
  await bruno.getByRole('alertdialog').getByRole('button', { name: 'Jogo', exact: true }).click();
  await expect(ana.getByText('2/4')).toBeVisible();
  await expectAccessible(bruno);
  const friendlyMatchId = (await club.collection('friendlyMatches'))[0]?.id;
  for (const uid of ['carla', 'duarte']) await club.call(uid, 'toggleFriendlyMatchParticipation', { friendlyMatchId });
  await expect(bruno.getByText('Fechado', { exact: true })).toBeVisible();
  const leave = bruno.getByRole('button', { name: 'Desisto' });
  const full = await club.document(`friendlyMatches/${friendlyMatchId}`);
  await club.write(`friendlyMatches/${friendlyMatchId}`, { ...full, startsAt: `${dateIn(-1)}T18:00:00.000Z` });
  await expect(leave).toBeHidden();
  await club.write(`friendlyMatches/${friendlyMatchId}`, full);
  await leave.click();
  await bruno.getByRole('alertdialog').getByRole('button', { name: 'Desisto' }).click();
  await expect(ana.getByText('3/4')).toBeVisible();
  await expect(bruno.getByText('Aberto', { exact: true })).toBeVisible();
  await ana.getByRole('button', { name: 'Apagar jogo' }).click();
  await ana.getByRole('button', { name: 'Cancelar jogo' }).click();
  await expect(bruno.getByText('Cancelado')).toBeVisible();
  await expect(bruno.getByRole('button', { name: 'Jogo', exact: true })).toBeHidden();

  // The league page doesn't load friendly matches. The inbox does, to show when the match would have been.
  const carla = await visitAs('carla', { path: '/app/league' });
  await carla.getByRole('button', { name: 'Abrir notificações' }).click();
  await expect(carla.getByRole('dialog', { name: 'Notificações' })).toContainText(
    /Jogo amigável cancelado.*\d\d\/\d\d, \d\d:\d\d · 4 jogadores/s,
  );
});
