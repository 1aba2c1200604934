import type { Locator, Page } from '@playwright/test';

import { expect, expectAccessible, test, typeInto, type Club } from './club';

const patient = { timeout: 40_000 };
const clubId = 'clube-marlume';

async function openSection(page: Page, name: RegExp): Promise<void> {
  await page.getByRole('button', { name: 'Navegação' }).click(patient);
  await page.locator('dialog app-admin-navigation').getByRole('button', { name }).click();
}

/** Returns a function that taps the current position of the button, even after the button has moved. */
async function tapsAt(page: Page, button: Locator): Promise<() => Promise<void>> {
  await button.waitFor(patient);
  await button.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  const { x, y, width, height } = (await button.boundingBox())!;
  return () => page.touchscreen.tap(x + width / 2, y + height / 2);
}

const closedMatches = async (club: Club) =>
  (await club.collection('matches')).filter(({ data }) => data['status'] === 'final').length;

const submitted = 'matches/liga-de-verao-season-1-division-2-round-2-match-1';
/** Adds copies of the match whose result waits for an admin. */
async function addMatches(club: Club, ids: readonly string[], changes: Record<string, unknown> = {}): Promise<void> {
  const match = await club.document(submitted);
  for (const id of ids) await club.write(`${submitted}${id}`, { ...match, ...changes });
}

for (const [place, label, open] of [
  ['overview', 'Validar', (page: Page) => openSection(page, /^Resumo/)],
  [
    'queue',
    'Confirmar já',
    async (page: Page) => {
      await openSection(page, /^Jogos/);
      await typeInto(page.getByLabel('Pesquisar'), 'Submetido');
    },
  ],
] as const) {
  test(`closes one match in the ${place}, however often an admin taps there`, async ({ club, visitAs }) => {
    const { workflowMeta } = await club.document(submitted);
    const agreed = { workflowMeta: { ...(workflowMeta as object), approvedByUserIds: ['helena'] } };
    await addMatches(club, ['', 'a', 'b', 'c'], agreed);
    const before = await closedMatches(club);
    const olga = await visitAs('olga', { path: '/app/admin' });
    await open(olga);
    const buttons = olga.getByRole('button', { name: label });
    const done = olga.locator('.task-done');
    await expect(buttons).toHaveCount(4, patient);
    const tap = await tapsAt(olga, buttons.first());
    for (const pause of [0, 80, 1200, 1600, 2000]) {
      await olga.waitForTimeout(pause);
      await tap();
    }
    await expect.poll(() => closedMatches(club)).toBe(before + 1);
    await expect(done).toHaveText(/Resolvido/);
    await expectAccessible(olga);

    // With the keyboard, the focus stays in the row.
    await buttons.first().press('Enter');
    await expect(done).toHaveCount(2);
    await expect(done.last()).toBeFocused();
    await olga.keyboard.press('Enter');
    expect(await closedMatches(club)).toBe(before + 2);
    await openSection(olga, /^Treinadores/);
    await open(olga);
    await expect(buttons.first()).toBeVisible(patient);
    await expect(done).toHaveCount(0);
  });
}

test('asks nothing about the next task when an admin taps again where a task was', async ({ club, visitAs }) => {
  const rescheduleMeta = { status: 'requested', requestedByName: 'Eva Couto', requestedByUserId: 'eva' };
  await addMatches(club, ['a', 'b'], { status: 'scheduled', result: null, rescheduleMeta });
  await addMatches(club, ['c', 'd'], { status: 'conflict' });
  const [training] = await club.collection('trainingGroups');
  for (const userId of ['nuno', 'outra']) {
    const request = { clubId, userId, displayName: `Pedido de ${userId}`, status: 'pending', requestCount: 1 };
    await club.write(`clubJoinRequests/${userId}`, { ...request, lastRequestedAt: '2027-05-11T09:00:00.000Z' });
    await club.write(`clubAccounts/${clubId}/trainingJoinRequests/${userId}`, {
      ...request,
      groupId: training!.id,
      coachId: training!.data['coachId'],
      requestedAt: '2027-05-11T09:00:00.000Z',
    });
  }
  const olga = await visitAs('olga', { path: '/app/admin' });
  for (const [section, tab, label] of [
    [/^Jogos/, /^Pendentes/, 'Rejeitar pedido'],
    [/^Jogos/, /^Conflitos/, 'Aceitar resultado'],
    [/^Jogadores/, /^Pedidos/, 'Recusar'],
    [/^Treinadores/, /^Pedidos/, 'Recusar'],
  ] as const) {
    await openSection(olga, section);
    await olga.getByRole('tab', { name: tab }).click(patient);
    const buttons = olga.getByRole('button', { name: label });
    await expect(buttons).toHaveCount(2, patient);
    const tap = await tapsAt(olga, buttons.first());
    await tap();
    const question = olga.getByRole('alertdialog');
    await question.getByRole('button').last().click();
    await expect(olga.locator('.task-done')).toHaveCount(1, patient);
    if (label === 'Recusar') await expect(olga.locator('.task-mark')).toHaveText('Recusado');
    await expect(question).toBeHidden();
    await tap();
    await olga.waitForTimeout(300);
    await expect(question).toBeHidden();
  }
});

test('does not undo an action when an admin taps again as its answer comes', async ({ club, visitAs }) => {
  await club.call('olga', 'saveClubYouTubeChannel', {
    clubId,
    sourceUrl: '@clube-marlume',
    enabled: true,
    autoPublishLive: false,
  });
  const channels = () => club.collection('clubYouTubeChannels');
  const isOn = async () => (await channels()).map(({ data }) => data['enabled']);
  const olga = await visitAs('olga', { path: '/app/admin' });
  await openSection(olga, /^Transmissões/);
  await olga.route('**/setClubYouTubeChannelEnabled', async (route) => {
    await olga.waitForTimeout(800);
    await route.continue();
  });
  const tap = async (name: string) =>
    (await tapsAt(olga, olga.getByRole('button', { name: `${name} transmissões`, exact: true })))();
  await tap('Desativar');
  await tap('Ativar');
  await olga.waitForTimeout(600);
  expect(await isOn()).toEqual([false]);
  await tap('Ativar');
  await expect.poll(isOn).toEqual([true]);
});
