import type { Locator, Page } from '@playwright/test';

import { dateIn, expect, dropResponse, test, type Club, type Visits } from './club';
import { choose, chooseAndConfirm, coming, matchPath, played, startChannel, submit, typeSets } from './match-page';

/** A form or action that stores something on the backend. */
interface Action {
  readonly who?: string;
  /** Creates the data that the action needs. */
  readonly prepare?: (club: Club) => Promise<unknown>;
  readonly path?: string;
  /** The name of the backend call for `Club.fail`. `address` is its URL. */
  readonly call: string;
  readonly address: string;
  readonly open: (page: Page) => Promise<void>;
  readonly send: (page: Page) => Promise<void>;
  readonly expectInputKept: (page: Page) => Promise<void>;
  readonly error: (page: Page) => Locator;
  readonly expectSuccess: (page: Page) => Promise<void>;
  readonly stored: (club: Club) => Promise<unknown>;
  /** What `stored` returns after the action was stored exactly once. */
  readonly expected: unknown;
}

const layer = (page: Page) => page.locator('dialog.app-dialog:visible');
const press = (place: Page | Locator, name: string) => place.getByRole('button', { name, exact: true }).first().click();
const openProfile = async (page: Page) => {
  await page.locator('#tab-button-profile').click();
  await expect(page.locator('app-profile [data-ready]')).toBeVisible();
};

const actions: Readonly<Record<string, Action>> = {
  'a new nickname': {
    who: 'ana',
    call: 'commit',
    address: '**/documents:commit*',
    open: async (page) => {
      await openProfile(page);
      await press(page, 'Editar dados');
      await layer(page).getByLabel('Alcunha').fill('Nita');
    },
    send: (page) => press(layer(page), 'Guardar'),
    expectInputKept: (page) => expect(layer(page).getByLabel('Alcunha')).toHaveValue('Nita'),
    error: (page) => layer(page).getByRole('alert'),
    expectSuccess: (page) => expect(page.getByText('Perfil guardado com sucesso.')).toBeVisible(),
    stored: async (club) => (await club.document('users/ana'))['nickname'],
    expected: 'Nita',
  },
  'hours to play': {
    who: 'eva',
    call: 'commit',
    address: '**/documents:commit*',
    open: async (page) => {
      await openProfile(page);
      await press(page, 'Definir horários');
      await page.locator('[data-availability-day="1"][data-availability-time="08:00"]').click();
    },
    send: (page) => press(layer(page), 'Guardar horários'),
    expectInputKept: (page) => expect(layer(page).getByText(/^1 período/)).toBeVisible(),
    error: (page) => layer(page).getByRole('alert'),
    expectSuccess: (page) => expect(page.getByText('Disponibilidade guardada com sucesso.')).toBeVisible(),
    stored: async (club) => (await club.collection('playerAvailabilities')).map(({ data }) => data['userId']),
    expected: ['eva'],
  },
  'an open game': {
    who: 'bruno',
    call: 'createFriendlyMatch',
    address: '**/createFriendlyMatch',
    open: async (page) => {
      await press(page, 'Criar jogo');
      await page.getByRole('dialog').getByLabel('Dia').fill(dateIn(1));
      await page.getByRole('dialog').getByLabel('Hora').fill('19:00');
    },
    send: (page) => press(page.getByRole('dialog'), 'Publicar jogo'),
    expectInputKept: (page) => expect(page.getByRole('dialog').getByLabel('Hora')).toHaveValue('19:00'),
    error: (page) => page.getByRole('dialog').getByRole('alert'),
    expectSuccess: (page) => page.waitForURL('**/app/chats?channelId=*&messageId=*'),
    stored: async (club) => (await club.collection('friendlyMatches')).map(({ data }) => data['creatorUserId']),
    expected: ['bruno'],
  },
  'an announcement of a match': {
    who: 'olga',
    path: matchPath(coming),
    call: 'commit',
    address: '**/documents:commit*',
    open: (page) => choose(page, 'Publicar'),
    send: async (page) => {
      // The last error must not count as the next one.
      await expect(page.locator('.toast-line')).toHaveCount(0);
      await press(layer(page), 'Publicar');
    },
    expectInputKept: (page) => expect(layer(page).getByRole('checkbox', { checked: true })).toHaveCount(1),
    error: (page) => page.locator('.toast-line', { hasNotText: 'Jogo publicado' }).last(),
    expectSuccess: (page) => expect(page.getByText('Jogo publicado nos canais selecionados.')).toBeVisible(),
    stored: async (club) =>
      (await club.collection('messages')).filter(({ data }) => data['matchPublicationKind'] === 'upcoming').length,
    expected: 1,
  },
  'a request to join a club': {
    who: 'nuno',
    call: 'requestClubJoin',
    address: '**/requestClubJoin',
    open: (page) => expect(page.getByRole('heading', { name: 'Clube Selvane' })).toBeVisible(),
    send: async (page) => {
      // If the code of the app's dialog can't be loaded, the app uses the browser's own.
      let isAnswered = false;
      page.once('dialog', (question) => {
        isAnswered = true;
        void question.accept();
      });
      // The page may already know that a request was stored although its response was lost.
      const ask = page.getByRole('button', { name: /^(Pedir entrada|Reenviar pedido)$/ });
      await page.locator('.row', { hasText: 'Clube Selvane' }).locator(ask).click();
      const agree = page.getByRole('button', { name: 'Enviar pedido', exact: true });
      await expect.poll(async () => isAnswered || agree.isVisible()).toBe(true);
      if (!isAnswered) await agree.click();
      await expect(page.getByRole('alertdialog')).toHaveCount(0);
    },
    expectInputKept: (page) => expect(page.getByRole('heading', { name: 'Clube Selvane', exact: true })).toBeVisible(),
    error: (page) => page.getByRole('alert'),
    expectSuccess: (page) => expect(page.getByText('O clube foi notificado.')).toBeVisible(),
    stored: async (club) => (await club.collection('clubJoinRequests')).map(({ data }) => data['userId']),
    expected: ['nuno'],
  },
  'a new account': {
    call: 'signUp',
    address: '**/accounts:signUp*',
    open: async (page) => {
      await press(page, 'Criar conta');
      await page.getByLabel('Nome', { exact: true }).fill('Inês Prata');
      await page.getByLabel('Alcunha').fill('Nê');
      await page.getByLabel('Email').fill('ines@clube.test');
      for (const field of await page.locator('input[type=password]').all()) await field.fill('Padel2026');
    },
    send: (page) => page.locator('form button[type=submit]').first().click(),
    expectInputKept: (page) => expect(page.getByLabel('Alcunha')).toHaveValue('Nê'),
    error: (page) => page.locator('.outcomes .bad'),
    expectSuccess: (page) => page.waitForURL('**/auth/verify-email**'),
    stored: async (club) =>
      (await club.collection('users')).flatMap(({ data }) => (data['name'] === 'Inês Prata' ? data['nickname'] : [])),
    expected: ['Nê'],
  },
};

/** Actions on live pages, which show the stored result even if the response is lost. */
const liveActions: Readonly<Record<string, Action>> = {
  'a result': {
    who: 'ana',
    path: matchPath(played),
    call: 'commit',
    address: '**/documents:commit*',
    open: async (page) => {
      await choose(page, 'Submeter resultado');
      await typeSets(page, '6-4', '6-3');
    },
    send: submit,
    expectInputKept: (page) => expect(page.getByRole('textbox', { name: 'Set 2 · Equipa B' })).toHaveValue('3'),
    error: (page) => page.locator('dialog:visible').getByRole('alert').first(),
    expectSuccess: (page) => expect(page.locator('app-match-court-lineup').getByText('Submetido')).toBeVisible(),
    stored: async (club) =>
      (await club.collection('messages')).filter(({ data }) =>
        String(data['text']).startsWith('✅ Resultado submetido'),
      ).length,
    expected: 1,
  },
  'a place in an open game': {
    who: 'bruno',
    prepare: async (club) =>
      club.call('ana', 'createFriendlyMatch', {
        ...{ leagueId: 'liga-de-verao', channelIds: [(await club.generalChannel()).id], capacity: 4, level: 'm3' },
        startsAt: `${dateIn(1)}T19:00:00.000Z`,
      }),
    path: '/app/chats',
    call: 'toggleFriendlyMatchParticipation',
    address: '**/toggleFriendlyMatchParticipation',
    open: (page) => page.locator('app-channel-list').getByRole('button', { name: /Geral/ }).click(),
    send: async (page) => {
      await press(page.locator('app-friendly-match-card'), 'Jogo');
      await press(page.getByRole('alertdialog'), 'Jogo');
    },
    expectInputKept: (page) => expect(page.locator('app-friendly-match-card')).toContainText('Ana'),
    error: (page) => page.locator('app-friendly-match-card').getByRole('alert'),
    expectSuccess: (page) => expect(page.getByRole('button', { name: 'Desisto' })).toBeVisible(),
    stored: async (club) => (await club.collection('friendlyMatches')).map(({ data }) => data['participantUserIds']),
    expected: [['ana', 'bruno']],
  },
  'a place in a class': {
    who: 'ana',
    path: '/app/aulas',
    call: 'requestTrainingGroupJoin',
    address: '**/requestTrainingGroupJoin',
    open: async (page) => {
      await page.getByRole('button', { name: /Ver horários/ }).click();
      await page.getByRole('button', { name: /^Segunda-feira/ }).click();
      await page.getByRole('button', { name: /^18:00/ }).click();
    },
    send: (page) => press(page, 'Pedir entrada'),
    expectInputKept: (page) =>
      expect(layer(page).getByRole('heading', { name: 'Segunda-feira · 18:00' })).toBeVisible(),
    error: (page) => layer(page).getByRole('alert'),
    expectSuccess: (page) =>
      expect(page.getByText('Pedido enviado. A administração do clube será notificada.')).toBeVisible(),
    stored: async (club) =>
      (await club.collection('clubAccounts/clube-marlume/trainingJoinRequests')).map(({ data }) => data['userId']),
    expected: ['ana'],
  },
};

/** Words from the SDKs' error messages, which users must not see. */
const jargon = /internal|firebase|insufficient|failed|error|offline|\[\d+\]|auth\//i;

async function begin(action: Action, club: Club, { visit, visitAs }: Visits): Promise<Page> {
  await action.prepare?.(club);
  const page = await (action.who ? visitAs(action.who, { path: action.path }) : visit('/auth/login'));
  await action.open(page);
  return page;
}

for (const [what, action] of Object.entries({ ...actions, ...liveActions })) {
  test(`stores ${what} once and confirms it when only the response is lost`, async ({ club, visit, visitAs }) => {
    const page = await begin(action, club, { visit, visitAs });
    await dropResponse(page, action.address);
    await action.send(page);
    const isDone = await Promise.race([
      action.expectSuccess(page).then(() => true),
      action
        .error(page)
        .waitFor({ timeout: 30_000 })
        .then(() => false),
    ]);
    // If the app does not retry by itself, the user does.
    if (!isDone) {
      await action.send(page);
      await action.expectSuccess(page);
    }
    expect(await action.stored(club)).toEqual(action.expected);
  });
}

for (const [what, action] of Object.entries(actions)) {
  test(`stores ${what} once after outages, refusals and a lost response`, async ({ club, visit, visitAs }) => {
    const page = await begin(action, club, { visit, visitAs });
    const expectError = async () => {
      await expect(action.error(page)).toBeInViewport({ timeout: 30_000 });
      await expect(action.error(page)).not.toHaveText(jargon);
      await action.expectInputKept(page);
    };
    const fail = async () => {
      await action.send(page);
      await expectError();
    };

    await page.context().setOffline(true);
    await fail();
    await page.context().setOffline(false);

    for (const code of action.call === 'signUp' ? [] : ['permission-denied', 'internal']) {
      await club.fail(action.call, code, 100);
      await fail();
      await club.fail(action.call, code, 0);
    }

    // The backend stores the action, but the connection is lost before the response.
    await page.route(action.address, async (route) => {
      if (route.request().method() === 'POST') await route.fetch();
      await page.context().setOffline(true);
      await route.abort();
    });
    await action.send(page);
    await expectError();
    await page.unroute(action.address);
    await page.context().setOffline(false);

    await action.send(page);
    await action.expectSuccess(page);
    expect(await action.stored(club)).toEqual(action.expected);
  });
}

test('reports an absence once if the connection is lost before the response', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(coming) });
  await startChannel(ana);
  const report = () => chooseAndConfirm(ana, 'Comunicar ausência', 'ficam a saber que não podes jogar');
  const commits = '**/documents:commit*';
  await ana.route(commits, async (route) => {
    if (!route.request().postData()?.includes('absence_reported')) return route.fallback();
    await route.fetch();
    await ana.context().setOffline(true);
    await route.abort();
  });
  await report();
  await expect(ana.getByRole('alert').first()).toBeVisible();
  await ana.unroute(commits);
  await ana.context().setOffline(false);
  await report();
  await expect(ana.getByRole('alert')).toHaveCount(0);
  await ana.waitForTimeout(2000);
  const reports = (await club.collection('messages')).filter(({ data }) => data['systemKind'] === 'absence_reported');
  expect(reports).toHaveLength(1);
});
