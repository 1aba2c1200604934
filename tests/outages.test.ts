import type { Locator, Page } from '@playwright/test';

import { expect, test, type Club } from './club';

/** Something that people enter and send. */
interface Errand {
  readonly who?: string;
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
const tomorrow = () => new Date(Date.now() + 86_400_000).toISOString().slice(0, 10);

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
      await page.getByRole('dialog').getByLabel('Dia').fill(tomorrow());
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

/** What the SDKs say, which nobody understands. */
const jargon = /internal|firebase|insufficient|failed|error|offline|\[\d+\]|auth\//i;

for (const [what, errand] of Object.entries(errands)) {
  test(`${what} survives every outage, and is stored once`, async ({ club, visit, visitAs }) => {
    const page = await (errand.who ? visitAs(errand.who) : visit('/auth/login'));
    await errand.open(page);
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
      await club.fail(errand.call, code, code === 'permission-denied' ? 1 : 100);
      await fail();
      await club.fail(errand.call, code, 0);
    }

    // The backend does its part, and nobody hears of it.
    let lostAnswers = 0;
    await page.route(errand.address, async (route) => {
      if (route.request().method() === 'POST') await route.fetch();
      await route.abort();
      lostAnswers++;
    });
    await errand.send(page);
    await expect.poll(() => lostAnswers).toBeGreaterThan(0);
    await expectReason();
    await page.unroute(errand.address);

    await errand.send(page);
    await errand.done(page);
    expect(await errand.stored(club)).toEqual(errand.once);
  });
}
