import type { Locator, Page, Route } from '@playwright/test';

import { expect, expectAccessible, test, type Club } from './club';
import {
  accept,
  choose,
  chooseInChat,
  chooseAndConfirm,
  coming,
  matchPath,
  played,
  season,
  submit,
  typeSets,
} from './match-page';

const status = (page: Page, label: string): Locator => page.locator('app-match-court-lineup').getByText(label);

const channelTexts = async (club: Club, matchId: string): Promise<string[]> =>
  (await club.collection('messages'))
    .filter(({ data }) => data['channelId'] === `liga-de-verao__match__${matchId}`)
    .sort((a, b) => Number(a.data['sequence']) - Number(b.data['sequence']))
    .map(({ data }) => String(data['text']).split('\n')[0] ?? '');

test('updates all open match pages while a result is submitted, accepted, rejected and validated', async ({
  club,
  visitAs,
}) => {
  const path = matchPath(played);
  const people = await Promise.all(['ana', 'bruno', 'carla', 'duarte', 'rita'].map((uid) => visitAs(uid, { path })));
  const [ana, bruno, carla, duarte, rita] = people as [Page, Page, Page, Page, Page];
  const expectStatusOnAllPages = async (label: string) => {
    await Promise.all(people.map((page) => expect(status(page, label)).toBeVisible()));
  };
  await expectStatusOnAllPages('Atrasado');
  await expect(ana.getByRole('rowheader', { name: 'Ana / Carla' })).toBeVisible();
  await expectAccessible(ana);

  await choose(ana, 'Submeter resultado');
  await typeSets(ana, '6-4', '10-5');
  await submit(ana);
  await expect(ana.getByText('Set 2: resultado inválido. Usa 6-0 a 6-4, 7-5 ou 7-6.')).toBeVisible();
  await expectAccessible(ana);
  expect((await club.document(`matches/${played}`))['status']).toBe('scheduled');
  await typeSets(ana, '6-4', '6-3');
  await submit(ana);
  await expectStatusOnAllPages('Submetido');
  await expect(ana.getByRole('dialog')).toBeHidden();
  await expect(accept(ana)).toBeHidden();
  await expect(accept(rita)).toBeHidden();

  for (const page of [bruno, carla, duarte]) {
    await expect(page.getByText('Ana Reis submeteu o resultado 6-4 · 6-3 Confirmas?')).toBeVisible();
    await accept(page).click();
    await expect(page.getByText('Resultado aceite. A administração')).toBeVisible();
    await expect(accept(page)).toBeHidden();
  }
  await expect(async () =>
    expect(await channelTexts(club, played)).toEqual([
      '💬 Chat do jogo criado',
      '✅ Resultado submetido',
      '✅ Bruno Sá concordou com o resultado submetido.',
      '✅ Carla Pinto concordou com o resultado submetido.',
      '✅ Duarte Luz concordou com o resultado submetido.',
      '✅ Todos os jogadores aceitaram o resultado. O resultado fica pronto para validação da administração.',
    ]),
  ).toPass();

  await choose(rita, 'Validar resultado');
  await rita.getByRole('button', { name: 'Recusar' }).click();
  await rita.getByRole('button', { name: 'Enviar recusa' }).click();
  await expect(rita.getByText('Escreve uma nota para recusares o resultado.')).toBeVisible();
  await rita.getByLabel('Nota para o chat').fill('O segundo set foi 6-2.');
  await expectAccessible(rita);
  await rita.getByRole('button', { name: 'Enviar recusa' }).click();
  await expectStatusOnAllPages('Conflito');
  for (const page of people) {
    await expect(
      page.getByText('Este jogo foi marcado em conflito por: O segundo set foi 6-2.', { exact: true }),
    ).toBeVisible();
  }

  await choose(bruno, 'Submeter resultado');
  await typeSets(bruno, '6-4', '6-2');
  await submit(bruno);
  await expectStatusOnAllPages('Submetido');
  await expect(accept(ana)).toBeVisible();
  await expect(accept(bruno)).toBeHidden();
  const textsBefore = await channelTexts(club, played);
  await expect(ana.getByText('Se não está certo, escreve no chat do jogo')).toBeVisible();
  await ana.getByRole('button', { name: 'Não está certo' }).click();
  await expect(ana.getByRole('textbox', { name: 'Escreve mensagem' })).toBeVisible();
  expect(await channelTexts(club, played)).toEqual(textsBefore);
  await ana.goto(matchPath(played));

  await choose(rita, 'Validar resultado');
  await expect(rita.getByText('12-6', { exact: true })).toBeVisible();
  await rita.getByRole('button', { name: 'Validar', exact: true }).click();
  await expectStatusOnAllPages('Final');
  await expect(ana.getByText('Pontuação aplicada a este jogo finalizado.')).toBeVisible();
  const stored = await club.document(`matches/${played}`);
  expect(stored['score']).toEqual([
    { teamA: 6, teamB: 4 },
    { teamA: 6, teamB: 2 },
  ]);
  expect(stored['workflowMeta']).toMatchObject({ submittedByUserId: 'bruno', finalizedByName: 'Rita Melo' });
  await expect
    .poll(async () => (await club.document(`chats/liga-de-verao__match__${played}`))['status'])
    .toBe('archived');
});

test('offers an admin the actions of a player in their own match if the owner forbids admins to manage matches', async ({
  club,
  visitAs,
}) => {
  const card = 'clubPlayers/clube-marlume__player__bruno';
  await club.write(card, { ...(await club.document(card)), userId: 'rita' });
  const players = await Promise.all(
    ['ana', 'rita', 'carla', 'duarte'].map((uid) => visitAs(uid, { path: matchPath(played), width: 390 })),
  );
  const [ana, rita, carla, duarte] = players as [Page, Page, Page, Page];
  await choose(ana, 'Submeter resultado');
  await typeSets(ana, '6-4', '6-3');
  await submit(ana);
  await expect(status(rita, 'Submetido')).toBeVisible();
  await expect(accept(rita)).toBeHidden();
  await rita.getByRole('button', { name: 'Ações', exact: true }).click();
  await expect(rita.getByRole('menuitem', { name: 'Validar resultado' })).toBeVisible();
  await rita.keyboard.press('Escape');

  await club.write('clubAccounts/clube-marlume/settings/adminDashboard', {
    sections: { matches: false, overview: false },
    actions: {},
  });
  for (const page of [rita, carla, duarte]) {
    await accept(page).click();
    await expect(page.getByText('Resultado aceite. A administração')).toBeVisible();
  }
  const { workflowMeta } = await club.document(`matches/${played}`);
  expect(workflowMeta).toMatchObject({ approvedByUserIds: ['rita', 'carla', 'duarte'] });

  // Without the permission, changing the date only sends a request.
  await rita.goto(matchPath(coming));
  await choose(rita, 'Criar chat');
  await chooseInChat(rita, 'Alterar data');
  await rita.getByLabel('Hora', { exact: true }).fill('20:00');
  await rita.getByRole('button', { name: 'Submeter alteração' }).click();
  await expect(rita.getByRole('log')).toContainText('20:00');
  const { rescheduleMeta } = await club.document(`matches/${coming}`);
  expect(rescheduleMeta).toMatchObject({ status: 'requested', requestedByUserId: 'rita' });
  // Without the permission, rita can't replace herself in the dashboard.
  await chooseAndConfirm(rita, 'Pedir substituto', 'Carla Pinto escolhe quem joga por ti');
  await expect(rita.getByRole('log')).toContainText('pediu um substituto para este jogo');
});

/** Waits for this text to appear and disappear. Returns how many seconds it was visible. */
const secondsInSight = (page: Page, sentence: string): Promise<number> =>
  page.evaluate(async (text) => {
    const isSeen = () =>
      [...document.querySelectorAll('p, [role=status]')].some(
        (line) => line.textContent?.includes(text) && line.checkVisibility({ opacityProperty: true }),
      );
    let [seen, last] = [0, performance.now()];
    for (const end = last + 60_000; last < end && (seen === 0 || isSeen());) {
      await new Promise(requestAnimationFrame);
      const now = performance.now();
      if (isSeen()) seen += now - last;
      last = now;
    }
    return seen / 1000;
  }, sentence);

test('shows each success message on the match page for at least two seconds', async ({ club, visitAs }) => {
  const path = matchPath(played);
  const [ana, rita] = (await Promise.all([visitAs('ana', { path }), visitAs('rita', { path })])) as [Page, Page];
  const expectRead = async (page: Page, sentence: string, act: () => Promise<unknown>) => {
    const [seconds] = await Promise.all([secondsInSight(page, sentence), act()]);
    expect(seconds, sentence).toBeGreaterThan(2);
    await expect(page.locator('dialog:modal')).toHaveCount(0);
  };
  const send = async (...sets: string[]) => {
    await choose(ana, 'Submeter resultado');
    await typeSets(ana, ...sets);
    await submit(ana);
    await expect(ana.locator('dialog:modal')).toHaveCount(0);
    // The note at the top of the page says so, without a second message.
    const said = ana.getByRole('status').filter({ hasText: 'Resultado submetido' });
    await expect(said).toHaveText(['Resultado submetido. Aguarda confirmação do admin.']);
  };
  await send('6-4', '6-3');

  await choose(rita, 'Validar resultado');
  await rita.getByRole('button', { name: 'Recusar' }).click();
  await rita.getByLabel('Nota para o chat').fill('O segundo set foi 6-2.');
  const refuse = rita.getByRole('button', { name: 'Enviar recusa' });
  await expectRead(rita, 'Resultado recusado. Os jogadores podem corrigi-lo.', () => refuse.click());

  await send('6-4', '6-2');
  await choose(rita, 'Validar resultado');
  const validate = rita.getByRole('button', { name: 'Validar', exact: true });
  await expectRead(rita, 'Resultado validado e jogo fechado', () => validate.click());

  const general = await club.generalChannel();
  await club.write(`chats/${general.id}`, { ...general.data, matchPublicationsEnabled: true });
  await choose(rita, 'Publicar jogo');
  await rita.locator('dialog:modal').getByRole('checkbox').first().check();
  const publish = rita.locator('dialog:modal').getByRole('button', { name: 'Publicar' });
  await expectRead(rita, 'Jogo publicado nos canais', () => publish.click());
});

test('shows a message above the buttons of a dialog', async ({ visitAs }) => {
  const rita = await visitAs('rita', { path: matchPath(coming), width: 820 });
  await choose(rita, 'Alterar data');
  await rita.getByLabel('Hora de início').fill('21:00');
  const save = rita.getByRole('button', { name: 'Guardar alterações' });
  await save.click();
  const message = rita.locator('.afloat', { hasText: 'Jogo guardado com sucesso.' });
  await expect(message).toBeVisible();
  const [button, line] = await Promise.all([save.boundingBox(), message.boundingBox()]);
  expect((line?.y ?? 0) + (line?.height ?? 0)).toBeLessThan(button?.y ?? 0);
});

test('submits a result on the first tap if only the listener connection is down', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  await choose(ana, 'Submeter resultado');
  await typeSets(ana, '6-4', '6-3');
  await ana.context().route(/\/Listen\/channel/, (route) => route.abort('timedout'));
  await ana.context().setOffline(true);
  await ana.context().setOffline(false);
  // Wait long enough for Firestore's SDK to consider itself offline.
  await ana.waitForTimeout(12_000);
  await submit(ana);
  await expect.poll(async () => (await club.document(`matches/${played}`))['status']).toBe('submitted');
  await expect(ana.getByRole('dialog')).toBeHidden();
});

test('suggests a date when all players are free, and announces the new date in the match chat', async ({
  club,
  visitAs,
}) => {
  const free = { ana: '18:00-22:00', bruno: '20:00-22:00', carla: '18:00-23:00', duarte: '19:30-21:45' };
  for (const [userId, hours] of Object.entries(free)) {
    const [startTime, endTime] = hours.split('-');
    const slots = [2, 4].map((dayOfWeek) => ({ id: `s${dayOfWeek}`, dayOfWeek, startTime, endTime, active: true }));
    const path = `playerAvailabilities/${season}__${userId}`;
    await club.write(path, { leagueId: 'liga-de-verao', seasonId: season, userId, slots });
  }
  const before = await club.document(`matches/${coming}`);
  const nextDay = new Date(Date.parse(String(before['scheduledDate'])) + 86_400_000).toISOString().slice(0, 10);

  const path = matchPath(coming);
  const [rita, ana] = await Promise.all([visitAs('rita', { path }), visitAs('ana', { path })]);
  await choose(rita, 'Alterar data');
  await rita.getByLabel('Data do jogo').fill(nextDay);
  const suggestion = rita.getByRole('listitem').filter({ hasText: 'Recomendado' });
  await expect(suggestion).toContainText('20:00 - 21:30');
  await expectAccessible(rita);
  await suggestion.getByRole('button', { name: 'Aplicar' }).click();
  await expect(rita.getByLabel('Hora de início')).toHaveValue('20:00');
  const date = await rita.getByLabel('Data do jogo').inputValue();
  expect([2, 4]).toContain(new Date(date).getUTCDay());
  const [, month, day] = date.split('-');
  await expect(rita.getByText(`📅 Marcação atualizada`)).toContainText(`${day}/${month} · 20:00 - 21:30 · Campo 1`);
  await rita.getByRole('button', { name: 'Guardar alterações' }).click();
  await expect(rita.getByText('Mensagem publicada no chat do jogo.')).toBeVisible();
  await expect(ana.getByText('20:00 - 21:30')).toBeVisible();
  expect(await channelTexts(club, coming)).toEqual(['📅 Marcação atualizada']);
  await expect(rita.getByRole('dialog')).toBeHidden();

  await choose(rita, 'Alterar data');
  await rita.getByLabel('Hora de fim').fill('');
  await rita.getByRole('switch', { name: 'Publicar aviso no chat' }).uncheck();
  await rita.getByRole('button', { name: 'Guardar alterações' }).click();
  await expect(rita.getByText('Aviso do chat não publicado por opção do admin.')).toBeVisible();
  const after = await club.document(`matches/${coming}`);
  expect(after).toMatchObject({ scheduledDate: date, scheduledStartTime: '20:00', status: 'scheduled' });
  expect(after).not.toHaveProperty('scheduledEndTime');
});

test('tells the players that a match has lost its date, also while they ask for another one', async ({
  club,
  visitAs,
}) => {
  const rescheduleMeta = {
    status: 'requested',
    requestedAt: new Date().toISOString(),
    requestedByUserId: 'ana',
    proposedScheduledDate: '2030-01-08',
    proposedScheduledStartTime: '20:00',
  };
  await club.write(`matches/${coming}`, { ...(await club.document(`matches/${coming}`)), rescheduleMeta });
  const [rita, bruno] = await Promise.all([
    visitAs('rita', { path: matchPath(coming) }),
    visitAs('bruno', { path: matchPath(coming) }),
  ]);
  await choose(rita, 'Alterar data');
  for (const name of ['Data do jogo', 'Hora de início', 'Hora de fim']) await rita.getByLabel(name).fill('');
  await rita.getByLabel('Nota manual').fill('Adiado por chuva');
  await rita.getByRole('button', { name: 'Guardar alterações' }).click();
  await expect(rita.getByText('Mensagem publicada no chat do jogo.')).toBeVisible();
  expect(await club.document(`matches/${coming}`)).toMatchObject({ rescheduleMeta: { status: 'requested' } });

  await expect(bruno.getByText('Data por definir')).toBeVisible();
  await bruno.getByRole('button', { name: 'Abrir chat' }).click();
  const news = bruno.getByRole('log');
  await expect(news).toContainText('Nova data por definir');
  await expect(news).toContainText('Nota: Adiado por chuva');
});

test('warns an admin who books a court that another league uses, and books it only if confirmed', async ({
  club,
  visitAs,
}) => {
  const stored = await club.document(`matches/${coming}`);
  const day = String(stored['scheduledDate']);
  const night = 'liga-noturna-season-1-division-1';
  await club.write(`matches/${night}-round-1-match-1`, {
    ...stored,
    divisionId: night,
    seasonId: 'liga-noturna-season-1',
    roundId: `${night}-round-1`,
    courtName: 'Campo 2',
    scheduledStartTime: '07:00',
    scheduledEndTime: '08:30',
    teamA: { player1Name: 'Eva Couto', player2Name: 'Gil Nunes' },
    teamB: { player1Name: 'Filipe Mota', player2Name: 'Helena Vaz' },
  });
  const rita = await visitAs('rita', { path: matchPath(coming) });
  await choose(rita, 'Alterar data');
  await rita.getByLabel('Hora de início').fill('08:00');
  await rita.getByLabel('Hora de fim').fill('09:30');
  await rita.getByRole('button', { name: 'Campo 2' }).click();
  const save = rita.getByRole('button', { name: 'Guardar alterações' });
  await save.click();
  const question = rita.getByRole('alertdialog', { name: 'Campo 2 já está ocupado' });
  await expect(question).toContainText('Eva / Gil vs Filipe / Helena');
  await expect(question).toContainText('07:00 - 08:30 · Liga Noturna');
  await expectAccessible(rita);
  await question.getByRole('button', { name: 'Cancelar' }).click();
  await expect(save).toBeEnabled();
  expect(await club.document(`matches/${coming}`)).toMatchObject({
    scheduledDate: day,
    courtName: stored['courtName'],
  });

  await save.click();
  await question.getByRole('button', { name: 'Marcar mesmo assim' }).click();
  await expect(rita.getByText('Mensagem publicada no chat do jogo.')).toBeVisible();
  expect(await club.document(`matches/${coming}`)).toMatchObject({ courtName: 'Campo 2', scheduledStartTime: '08:00' });
});

test('warns an admin after saving if another admin booked the same court at the same moment', async ({
  club,
  visitAs,
}) => {
  const others = coming.replaceAll('division-1', 'division-2');
  const stored = await club.document(`matches/${coming}`);
  await club.write(`matches/${others}`, {
    ...stored,
    divisionId: `${season}-division-2`,
    roundId: others.replace('-match-1', ''),
    scheduledStartTime: '11:00',
    scheduledEndTime: '12:30',
    teamA: { player1Name: 'Eva Couto', player2Name: 'Gil Nunes' },
    teamB: { player1Name: 'Filipe Mota', player2Name: 'Helena Vaz' },
  });
  const [rita, olga] = await Promise.all([
    visitAs('rita', { path: matchPath(coming) }),
    visitAs('olga', { path: matchPath(others).replace('division-1/', 'division-2/') }),
  ]);
  for (const [page, start, end] of [
    [rita, '08:00', '09:30'],
    [olga, '09:00', '10:30'],
  ] as const) {
    await choose(page, 'Alterar data');
    await page.getByLabel('Hora de início').fill(start);
    await page.getByLabel('Hora de fim').fill(end);
    await page.getByRole('button', { name: 'Campo 2' }).click();
    await page.getByRole('switch', { name: 'Publicar aviso no chat' }).uncheck();
  }
  const save = (page: Page) => page.getByRole('button', { name: 'Guardar alterações' }).click();
  const success = (page: Page) => page.getByText('Jogo guardado com sucesso.');

  // Hold rita's write after the check has found the court free.
  const onItsWay = new Promise<Route>((take) => {
    void rita.route('**/documents:commit*', (route) =>
      route.request().postData()?.includes(coming) ? take(route) : route.continue(),
    );
  });
  await save(rita);
  const held = await onItsWay;
  await save(olga);
  await expect(success(olga)).toBeVisible();
  await held.continue();
  await rita.unroute('**/documents:commit*');

  const news = rita.getByRole('alertdialog', { name: 'Jogo guardado, mas entretanto Campo 2 ficou ocupado' });
  await expect(news).toContainText('Eva / Gil vs Filipe / Helena');
  await expect(news).toContainText('09:00 - 10:30');
  await expectAccessible(rita);
  await news.getByRole('button', { name: 'Entendi' }).click();
  await expect(success(rita)).toBeHidden();
  for (const id of [coming, others])
    expect(await club.document(`matches/${id}`)).toMatchObject({ courtName: 'Campo 2' });

  // The form is still open, so rita can change the court at once.
  await rita.getByRole('button', { name: 'Campo 1' }).click();
  await save(rita);
  await expect(success(rita)).toBeVisible();
});

test('refuses a new time if another admin has just changed the date, and accepts it on the second try', async ({
  club,
  visitAs,
}) => {
  const rita = await visitAs('rita', { path: matchPath(coming) });
  await choose(rita, 'Alterar data');
  const begins = rita.getByLabel('Hora de início');
  await begins.fill('10:00');
  await expect(rita.getByLabel('Hora de fim')).toHaveValue('11:30');
  const before = await club.document(`matches/${coming}`);
  const elsewhere = { scheduledDate: '2030-01-08', scheduledStartTime: '21:00', scheduledEndTime: '22:30' };
  await club.write(`matches/${coming}`, { ...before, ...elsewhere });
  const save = rita.getByRole('button', { name: 'Guardar alterações' });
  await save.click();
  await expect(rita.getByText('Este jogo mudou entretanto.')).toBeVisible();
  expect(await club.document(`matches/${coming}`)).toMatchObject(elsewhere);

  // The second attempt overwrites the other change knowingly.
  await save.click();
  await expect(rita.getByText('Jogo guardado com sucesso.')).toBeVisible();
  const { scheduledDate } = before;
  const decided = { scheduledDate, scheduledStartTime: '10:00', scheduledEndTime: '11:30' };
  expect(await club.document(`matches/${coming}`)).toMatchObject(decided);
});

test('a court or door code that an admin gave up does not replace a newer one', async ({ club, visitAs }) => {
  const path = `matches/${coming}`;
  const change = async (fields: object) => club.write(path, { ...(await club.document(path)), ...fields });
  const rita = await visitAs('rita', { path: matchPath(coming) });
  await choose(rita, 'Inserir cód. porta');
  await rita.getByRole('textbox', { name: 'Cód. porta' }).pressSequentially('1111');
  await rita.getByRole('button', { name: 'Cancelar' }).click();
  await choose(rita, 'Alterar data');
  await rita.getByRole('button', { name: 'Campo 2' }).click();
  await rita.getByRole('button', { name: 'Fechar' }).click();
  await change({ entryCode: '2222', courtName: 'Campo 3' });
  await expect(rita.getByText('Porta · 2222')).toBeVisible();

  await choose(rita, 'Alterar data');
  await rita.getByLabel('Hora de início').fill('21:00');
  await rita.getByRole('button', { name: 'Guardar alterações' }).click();
  await expect(rita.getByText('Jogo guardado com sucesso.')).toBeVisible();
  const kept = { scheduledStartTime: '21:00', entryCode: '2222', courtName: 'Campo 3' };
  expect(await club.document(path)).toMatchObject(kept);

  // While the dialog is open, its user is told first.
  await expect(rita.getByRole('dialog')).toBeHidden();
  await choose(rita, 'Alterar data');
  await rita.getByRole('button', { name: 'Campo 2' }).click();
  await change({ courtName: 'Campo 4' });
  await rita.getByRole('button', { name: 'Guardar alterações' }).click();
  await expect(rita.getByText('Este jogo mudou entretanto.')).toBeVisible();
  expect(await club.document(path)).toMatchObject({ courtName: 'Campo 4' });
});

test('shows the door code only to admins and to the players of the match', async ({ club, visitAs }) => {
  const substitution = {
    id: 's',
    status: 'assigned',
    replacedPlayerName: 'Duarte Luz',
    substitutePlayerName: 'Gil Nunes',
    substitutePlayerUserId: 'gil',
    requestedAt: new Date().toISOString(),
  };
  const stored = await club.document(`matches/${coming}`);
  await club.write(`matches/${coming}`, { ...stored, substitutions: [substitution] });

  const path = matchPath(coming);
  const people = await Promise.all(['olga', 'ana', 'gil'].map((uid) => visitAs(uid, { path })));
  const [olga, ana, gil] = people as [Page, Page, Page];
  await choose(olga, 'Inserir cód. porta');
  await olga.getByRole('textbox', { name: 'Cód. porta' }).fill(' #4711 ');
  await expectAccessible(olga);
  await olga.getByRole('button', { name: 'Guardar alterações' }).click();
  for (const page of [olga, ana, gil]) await expect(page.getByText('Porta · #4711')).toBeVisible();

  const eva = await visitAs('eva', { path });
  await expect(eva.getByText('(Sub) Gil Nunes').first()).toBeVisible();
  await expect(eva.getByText('#4711')).toBeHidden();
  await expect(eva.getByRole('button', { name: 'Ações', exact: true })).toBeHidden();
});

test('leads from a link to a deleted match to the league', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath('deleted') });
  await expect(ana.getByText('Este jogo não existe ou foi apagado.')).toBeVisible();
  await ana.getByRole('link', { name: 'Ver liga' }).click();
  await expect(ana).toHaveURL(/\/app\/league$/);
});

test('keeps the date of a match if an admin leaves a new one incomplete', async ({ club, visitAs }) => {
  const olga = await visitAs('olga', { path: `${matchPath(coming)}?focus=scheduling`, width: 1280 });
  const date = olga.getByLabel('Data do jogo');
  await date.fill('2027-10-10');
  await date.press('Backspace');
  await olga.keyboard.type('12');
  // The first part is the day or the month, as the language of the browser wants.
  await expect(date).toHaveValue(/^2027-(10-12|12-10)$/);
  const complete = await date.inputValue();
  await date.press('Backspace');
  await olga.getByRole('button', { name: 'Guardar alterações' }).click();
  await expect(olga.getByText('Jogo guardado com sucesso.')).toBeVisible();
  await expect(date).toHaveValue(complete);
  expect(await club.document(`matches/${coming}`)).toMatchObject({ scheduledDate: complete });
});
