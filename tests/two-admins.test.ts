import type { Locator, Page, Route } from '@playwright/test';

import { chooseFrom, expect, holdRequests, test, type Club } from './club';

test.use({ actionTimeout: 20_000 });

const season = 'liga-noturna-season-1';
const match = `${season}-division-1-round-1-match-1`;
/** For steps during which several browsers start. */
const patient = { timeout: 40_000 };

const toast = (page: Page): Locator => page.locator('app-action-toast');
const dialog = (page: Page): Locator => page.locator('dialog.app-dialog:visible');
const alert = (page: Page): Locator => page.getByRole('alertdialog');
const place = (uid: string): string => `${season}-division-${'abcd'.includes(uid[0]!) ? 1 : 2}-${uid}`;

async function openRosters(page: Page): Promise<Page> {
  await page.getByRole('button', { name: 'Jogadores & Divisões' }).click(patient);
  await page.getByRole('group', { name: 'Selecionar liga' }).getByText('Liga Noturna').click();
  await expect(page.locator('app-division-card').last()).toContainText('Helena Vaz', patient);
  return page;
}

/** Adds a substitute and a scheduled match. */
async function addMatch(club: Club): Promise<void> {
  const free = {
    divisionId: `${season}-player-pool`,
    leagueStatus: 'substitute',
    displayName: 'Zita Vale',
    userId: 'zita',
  };
  await club.write('divisionMembers/zita', free);
  await club.write(`matches/${match}`, {
    seasonId: season,
    divisionId: `${season}-division-1`,
    roundId: match.replace('-match-1', ''),
    status: 'scheduled',
    scheduledDate: '2030-01-01',
    teamA: { player1Name: 'Ana Reis', player2Name: 'Bruno Sá' },
    teamB: { player1Name: 'Carla Pinto', player2Name: 'Duarte Luz' },
  });
}

const lockRosters = async (club: Club): Promise<void> =>
  void (await club.write(`seasons/${season}`, {
    ...(await club.document(`seasons/${season}`)),
    rosterLockedAt: '2026-01-05T09:00:00.000Z',
    rosterLockedByName: 'Olga Dias',
  }));

/** Lists the players' places that have changed since the start of the season. */
async function moved(club: Club) {
  const places = (await club.collection('divisionMembers')).filter(({ data }) =>
    String(data['divisionId']).startsWith(season),
  );
  return places
    .filter(({ id, data }) => data['leagueStatus'] !== 'active' || !id.startsWith(String(data['divisionId'])))
    .map(
      ({ data }) =>
        `${data['displayName']}: ${String(data['divisionId']).slice(season.length + 1)} ${data['leagueStatus']}`,
    )
    .sort();
}

async function leave(page: Page, name: string, to = 'Mover para suplente'): Promise<void> {
  await chooseFrom(page.getByLabel(`Mover: ${name}`), to);
  await expect(dialog(page)).toContainText(`Retirar ${name} do plantel`);
}
const confirm = (page: Page) => dialog(page).getByRole('button', { name: 'Confirmar saída' }).click();

/** Lets the next write reach the backend, but drops the response and goes offline. */
async function dropResponse(page: Page): Promise<void> {
  const address = '**/documents:commit*';
  const lose = async (route: Route) => {
    await route.fetch();
    await page.context().setOffline(true);
    await route.abort('connectionreset');
  };
  await page.route(address, lose, { times: 1 });
}

test('removes a player from a locked roster atomically while two admins change it', async ({ club, visitAs }) => {
  await addMatch(club);
  await lockRosters(club);
  const [olga, rita] = (await Promise.all(
    ['olga', 'rita'].map(async (uid) => openRosters(await visitAs(uid, { path: '/app/admin', width: 1280 }))),
  )) as [Page, Page];
  const begin = await moved(club);
  expect(begin).toEqual(['Zita Vale: player-pool substitute']);

  await leave(olga, 'Ana Reis');
  await dialog(olga).getByLabel('Substituição direta opcional').selectOption('Zita Vale');
  const allow = await club.refuse('commit');
  await confirm(olga);
  await expect(toast(olga)).toContainText('não tem acesso');
  await allow();
  expect([await moved(club), (await club.document(`matches/${match}`))['teamA']]).toEqual([
    begin,
    { player1Name: 'Ana Reis', player2Name: 'Bruno Sá' },
  ]);
  await expect(olga.locator('app-division-card').first()).toContainText('Ana Reis');
  await expect(dialog(olga).getByLabel('Substituição direta opcional')).toHaveValue('zita');

  // Both admins choose the same replacement.
  await leave(rita, 'Eva Couto');
  await dialog(rita).getByLabel('Substituição direta opcional').selectOption('Zita Vale');
  await confirm(olga);
  await expect(toast(olga)).toContainText('Ana Reis foi substituído por Zita Vale');
  await confirm(rita);
  await expect(toast(rita)).toContainText('Entretanto, Olga Dias passou Zita Vale para Divisão 1.');
  await expect(dialog(rita).getByLabel('Substituição direta opcional')).not.toContainText('Zita Vale');
  expect(await moved(club)).toEqual(['Ana Reis: player-pool substitute', 'Zita Vale: division-1 active']);
  expect((await club.document(`matches/${match}`))['teamA']).toMatchObject({ player1Name: 'Zita Vale' });
  await dialog(rita).getByRole('button', { name: 'Cancelar' }).last().click();

  // Both admins remove the same player, to different places.
  await leave(olga, 'Bruno Sá');
  await leave(rita, 'Bruno Sá', 'Mover para fora da liga');
  await dropResponse(olga);
  await confirm(olga);
  await expect(toast(olga)).toContainText('ligação', patient);
  await olga.context().setOffline(false);
  await confirm(rita);
  await expect(toast(rita)).toContainText('Entretanto, Olga Dias retirou Bruno Sá do plantel.');
  await confirm(olga);
  await expect(toast(olga)).toContainText('Foi criado 1 pedido de substituto.', patient);
  expect(await moved(club)).toEqual([
    'Ana Reis: player-pool substitute',
    'Bruno Sá: division-1 substitute',
    'Zita Vale: division-1 active',
  ]);
  const subs = (await club.collection('divisionMembers')).filter(({ data }) => 'seasonPlaceholder' in data);
  expect(subs.map(({ id }) => id)).toEqual([`${place('bruno')}__season-sub`]);
  const asked = (await club.collection('messages')).filter(({ data }) => data['systemKind'] === 'substitute_requested');
  expect(asked).toHaveLength(1);
});

test('checks the stored rosters before confirming them, also on a slow connection', async ({ club, visitAs }) => {
  const [olga, rita] = (await Promise.all(
    ['olga', 'rita'].map(async (uid) => openRosters(await visitAs(uid, { path: '/app/admin', width: 1280 }))),
  )) as [Page, Page];

  await rita.route('**/documents:commit*', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 3000));
    await route.continue();
  });
  await rita.getByRole('button', { name: 'Confirmar plantéis e continuar' }).click();
  await alert(rita).getByRole('button', { name: 'Confirmar e continuar' }).click();
  await chooseFrom(olga.getByLabel('Mover: Ana Reis'), 'Divisão 2 · Cheia');
  await alert(olga).getByRole('button', { name: 'Mover na mesma' }).click();
  await expect(toast(olga)).toContainText('Ana Reis movido de Divisão 1 para Divisão 2.');
  await expect(toast(rita)).toContainText('1 vaga por preencher e 1 jogador acima do limite', patient);
  expect(await club.document(`seasons/${season}`)).not.toHaveProperty('rosterLockedAt');
  await rita.unroute('**/documents:commit*');

  await olga.getByRole('button', { name: 'Ver todos (5)' }).click();
  // After a lost response, the app must not report the admin's own move as a change by another admin.
  await dropResponse(olga);
  await chooseFrom(olga.getByLabel('Mover: Ana Reis'), 'Divisão 1 · 1 vaga');
  await expect(toast(olga)).toContainText('ligação', patient);
  await olga.context().setOffline(false);
  // The live list shows that the move was stored.
  await expect(olga.locator('app-division-card').first()).toContainText('Ana Reis', patient);
  expect(await club.document(`divisionMembers/${place('ana')}`)).toMatchObject({ divisionId: `${season}-division-1` });
});

test('keeps another admin’s hours of a coach, and says that they have changed', async ({ club, visitAs }) => {
  const [coach] = await club.collection('trainingCoaches');
  const olga = await visitAs('olga', { path: '/app/admin?section=training', width: 1280 });
  const editor = dialog(olga);
  const save = () => editor.getByRole('button', { name: /Guardar/ }).click();
  await olga
    .getByRole('button', { name: /Editar/ })
    .first()
    .click(patient);
  await editor.locator('[data-availability-day="1"][data-availability-time="21:00"]').click();
  const friday = { id: 'friday', weekday: 5, startTime: '10:00', endTime: '11:00' };
  const availability = [...(coach!.data['availability'] as object[]), friday];
  await club.write(`trainingCoaches/${coach!.id}`, { ...coach!.data, availability });
  await expect(editor.locator('[data-availability-day="5"][data-availability-time="10:00"]')).toHaveAttribute(
    'aria-pressed',
    'true',
  );
  await editor.getByLabel('Descrição').fill('Aulas para todos');
  await save();
  await expect(editor.getByRole('alert')).toContainText('Alguém mudou isto entretanto');
  await save();
  await expect(editor).toHaveCount(0);
  const stored = await club.document(`trainingCoaches/${coach!.id}`);
  expect(stored).toMatchObject({ description: 'Aulas para todos' });
  const hours = stored['availability'] as { weekday: number; startTime: string; endTime: string }[];
  expect(hours.map(({ weekday, startTime, endTime }) => `${weekday} ${startTime}-${endTime}`)).toEqual([
    '1 18:00-21:30',
    '5 10:00-11:00',
  ]);
});

test('keeps another admin’s hours of a coach that this device has not loaded yet', async ({ club, visitAs }) => {
  const [coach] = await club.collection('trainingCoaches');
  const path = `trainingCoaches/${coach!.id}`;
  const olga = await visitAs('olga', { path: '/app/admin?section=training', width: 1280 });
  const edit = olga.locator('app-coach-cards').getByRole('button', { name: 'Editar' });
  await expect(edit).toBeVisible(patient);
  // The device stores the coach.
  await olga.waitForTimeout(3000);
  await olga.goto('about:blank');
  const friday = { id: 'friday', weekday: 5, startTime: '10:00', endTime: '11:00' };
  const availability = [...(coach!.data['availability'] as object[]), friday];
  await club.write(path, { ...coach!.data, availability });
  const release = await holdRequests(olga, '**/Listen/channel*');
  await olga.goto('/app/admin?section=training');
  await edit.click(patient);
  await dialog(olga).locator('[data-availability-day="1"][data-availability-time="21:00"]').click();
  await dialog(olga).getByRole('button', { name: 'Guardar treinador' }).click();
  await olga.waitForTimeout(1000);
  release();
  await expect(dialog(olga).getByRole('alert')).toContainText('Alguém mudou isto entretanto');
  expect(await club.document(path)).toMatchObject({ availability });
});

test('keeps the lesson that another admin has added to a class meanwhile', async ({ club, visitAs }) => {
  const [lesson] = await club.collection('trainingGroups');
  const path = `trainingGroups/${lesson!.id}`;
  const [first] = lesson!.data['weeklySlots'] as [{ id: string; weekday: number; startTime: string }];
  const olga = await visitAs('olga', { path: '/app/admin?section=training', width: 1280 });
  await olga.getByRole('tab', { name: /^Turmas/ }).click(patient);
  await olga.locator('app-week-calendar').getByRole('button', { name: /18:00/ }).first().click();
  await olga.getByRole('button', { name: 'Editar turma' }).click();
  const editor = dialog(olga);
  const save = () => editor.getByRole('button', { name: 'Guardar' }).click();
  await editor.locator('input[type=time]').fill('18:30');
  const added = { id: 'added', weekday: first.weekday, startTime: '20:00' };
  await club.write(path, { ...lesson!.data, weeklySlots: [first, added] });
  await expect(editor.locator('input[type=time]')).toHaveCount(2);
  await save();
  await expect(editor.getByRole('alert')).toContainText('Alguém mudou isto entretanto');
  await save();
  await expect(editor).toHaveCount(0);
  expect(await club.document(path)).toMatchObject({ weeklySlots: [{ ...first, startTime: '18:30' }, added] });
});
