import type { Locator, Page } from '@playwright/test';

import { dateIn, expect, loseAnswer, test, type Club, type Visits } from './club';
import { choose, matchPath, played, submit, typeSets } from './match-page';

/** Something that people enter and send. */
interface Errand {
  readonly who?: string;
  /** What has to be there, and where it is found. */
  readonly prepare?: (club: Club) => Promise<unknown>;
  readonly path?: string;
  /** The call that carries it, by its name for the backend's hook and by its address. */
  readonly call: string;
  readonly address: string;
  readonly open: (page: Page) => Promise<void>;
  readonly send: (page: Page) => Promise<void>;
  readonly typed: (page: Page) => Promise<void>;
  readonly reason: (page: Page) => Locator;
  readonly done: (page: Page) => Promise<void>;
  readonly stored: (club: Club) => Promise<unknown>;
  readonly once: unknown;
}

const layer = (page: Page) => page.locator('dialog.app-dialog:visible');
const press = (place: Page | Locator, name: string) => place.getByRole('button', { name, exact: true }).first().click();
const openProfile = async (page: Page) => {
  await page.locator('#tab-button-profile').click();
  await expect(page.locator('app-profile [data-ready]')).toBeVisible();
};

const errands: Readonly<Record<string, Errand>> = {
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
    typed: (page) => expect(layer(page).getByLabel('Alcunha')).toHaveValue('Nita'),
    reason: (page) => layer(page).getByRole('alert'),
    done: (page) => expect(page.getByText('Perfil guardado com sucesso.')).toBeVisible(),
    stored: async (club) => (await club.document('users/ana'))['nickname'],
    once: 'Nita',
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
    typed: (page) => expect(layer(page).getByText(/^1 período/)).toBeVisible(),
    reason: (page) => layer(page).getByRole('alert'),
    done: (page) => expect(page.getByText('Disponibilidade guardada com sucesso.')).toBeVisible(),
    stored: async (club) => (await club.collection('playerAvailabilities')).map(({ data }) => data['userId']),
    once: ['eva'],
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
    typed: (page) => expect(page.getByRole('dialog').getByLabel('Hora')).toHaveValue('19:00'),
    reason: (page) => page.getByRole('dialog').getByRole('alert'),
    done: (page) => page.waitForURL('**/app/chats?channelId=*&messageId=*'),
    stored: async (club) => (await club.collection('friendlyMatches')).map(({ data }) => data['creatorUserId']),
    once: ['bruno'],
  },
  'a request to join a club': {
    who: 'nuno',
    call: 'requestClubJoin',
    address: '**/requestClubJoin',
    open: (page) => expect(page.getByRole('heading', { name: 'Clube Selvane' })).toBeVisible(),
    send: async (page) => {
      // The question itself may be out of reach: then the browser asks.
      let isAnswered = false;
      page.once('dialog', (question) => {
        isAnswered = true;
        void question.accept();
      });
      await press(page.locator('.row', { hasText: 'Clube Selvane' }), 'Pedir entrada');
      const agree = page.getByRole('button', { name: 'Enviar pedido' });
      await expect.poll(async () => isAnswered || agree.isVisible()).toBe(true);
      if (!isAnswered) await agree.click();
      await expect(page.getByRole('alertdialog')).toHaveCount(0);
    },
    typed: (page) => expect(page.getByRole('heading', { name: 'Clube Selvane', exact: true })).toBeVisible(),
    reason: (page) => page.getByRole('alert'),
    done: (page) => expect(page.getByText('O clube foi notificado.')).toBeVisible(),
    stored: async (club) => (await club.collection('clubJoinRequests')).map(({ data }) => data['userId']),
    once: ['nuno'],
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
    typed: (page) => expect(page.getByLabel('Alcunha')).toHaveValue('Nê'),
    reason: (page) => page.locator('.outcomes .bad'),
    done: (page) => page.waitForURL('**/auth/verify-email**'),
    stored: async (club) =>
      (await club.collection('users')).flatMap(({ data }) => (data['name'] === 'Inês Prata' ? data['nickname'] : [])),
    once: ['Nê'],
  },
};

/** Their pages follow what is stored, so that it shows there whatever becomes of the answer. */
const followedErrands: Readonly<Record<string, Errand>> = {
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
    typed: (page) => expect(page.getByRole('spinbutton', { name: 'Set 2 · Equipa B' })).toHaveValue('3'),
    reason: (page) => page.locator('dialog:visible').getByRole('alert').first(),
    done: (page) => expect(page.locator('app-match-court-lineup').getByText('Submetido')).toBeVisible(),
    stored: async (club) =>
      (await club.collection('messages')).filter(({ data }) =>
        String(data['text']).startsWith('✅ Resultado submetido'),
      ).length,
    once: 1,
  },
  'a place in an open game': {
    who: 'bruno',
    prepare: (club) =>
      club.call('ana', 'createFriendlyMatch', {
        ...{ leagueId: 'liga-de-verao', channelIds: ['clube-marlume__global'], capacity: 4, level: 'm3' },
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
    typed: (page) => expect(page.locator('app-friendly-match-card')).toContainText('Ana'),
    reason: (page) => page.locator('app-friendly-match-card').getByRole('alert'),
    done: (page) => expect(page.getByRole('button', { name: 'Desisto' })).toBeVisible(),
    stored: async (club) => (await club.collection('friendlyMatches')).map(({ data }) => data['participantUserIds']),
    once: [['ana', 'bruno']],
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
    typed: (page) => expect(layer(page).getByRole('heading', { name: 'Segunda-feira · 18:00' })).toBeVisible(),
    reason: (page) => layer(page).getByRole('alert'),
    done: (page) => expect(page.getByText('Pedido enviado. A administração do clube será notificada.')).toBeVisible(),
    stored: async (club) =>
      (await club.collection('clubAccounts/clube-marlume/trainingJoinRequests')).map(({ data }) => data['userId']),
    once: ['ana'],
  },
};

/** What the SDKs say, which nobody understands. */
const jargon = /internal|firebase|insufficient|failed|error|offline|\[\d+\]|auth\//i;

async function begin(errand: Errand, club: Club, { visit, visitAs }: Visits): Promise<Page> {
  await errand.prepare?.(club);
  const page = await (errand.who ? visitAs(errand.who, { path: errand.path }) : visit('/auth/login'));
  await errand.open(page);
  return page;
}

for (const [what, errand] of Object.entries({ ...errands, ...followedErrands })) {
  test(`${what} is told and stored once when nothing but its answer gets lost`, async ({ club, visit, visitAs }) => {
    const page = await begin(errand, club, { visit, visitAs });
    await loseAnswer(page, errand.address);
    await errand.send(page);
    const isDone = await Promise.race([
      errand.done(page).then(() => true),
      errand
        .reason(page)
        .waitFor({ timeout: 30_000 })
        .then(() => false),
    ]);
    // What the app does not send again by itself is sent again by hand.
    if (!isDone) {
      await errand.send(page);
      await errand.done(page);
    }
    expect(await errand.stored(club)).toEqual(errand.once);
  });
}

for (const [what, errand] of Object.entries(errands)) {
  test(`${what} survives every outage, and is stored once`, async ({ club, visit, visitAs }) => {
    const page = await begin(errand, club, { visit, visitAs });
    const expectReason = async () => {
      await expect(errand.reason(page)).toBeInViewport({ timeout: 30_000 });
      await expect(errand.reason(page)).not.toHaveText(jargon);
      await errand.typed(page);
    };
    const fail = async () => {
      await errand.send(page);
      await expectReason();
    };

    await page.context().setOffline(true);
    await fail();
    await page.context().setOffline(false);

    for (const code of errand.call === 'signUp' ? [] : ['permission-denied', 'internal']) {
      await club.fail(errand.call, code, 100);
      await fail();
      await club.fail(errand.call, code, 0);
    }

    // The backend does its part, and nobody hears of it before the line is gone.
    await page.route(errand.address, async (route) => {
      if (route.request().method() === 'POST') await route.fetch();
      await page.context().setOffline(true);
      await route.abort();
    });
    await errand.send(page);
    await expectReason();
    await page.unroute(errand.address);
    await page.context().setOffline(false);

    await errand.send(page);
    await errand.done(page);
    expect(await errand.stored(club)).toEqual(errand.once);
  });
}
