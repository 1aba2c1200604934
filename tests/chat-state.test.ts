import type { Locator, Page, Route } from '@playwright/test';

import { blankPath, dateIn, expect, expectAccessible, test, type Club } from './club';
import { coming as comingMatch, matchPath, startChannel } from './match-page';

const division = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
const patient = { timeout: 40_000 };

const list = (page: Page): Locator => page.locator('app-channel-list');
const channel = (page: Page, name: string): Locator => list(page).getByRole('button', { name: new RegExp(name) });
const field = (page: Page): Locator => page.getByRole('textbox', { name: 'Escreve mensagem' });
const messages = (page: Page): Locator => page.getByRole('log');

async function open(page: Page, name: string): Promise<void> {
  await page.locator('ion-tab-button[tab=chats]').click();
  await channel(page, name).click(patient);
  await expect(field(page)).toBeVisible(patient);
}

/** Holds the page's next write that contains `text`. The returned function lets it pass or refuses it. */
async function hold(page: Page, text: string) {
  let take: (route: Route) => void;
  const held = new Promise<Route>((resolve) => (take = resolve));
  await page.route('**/documents:commit*', (route) =>
    route.request().postData()?.includes(text) ? take(route) : route.continue(),
  );
  return async (refusal?: string): Promise<void> => {
    const route = await held;
    const error = { code: 403, status: 'PERMISSION_DENIED', message: refusal };
    const answer = (next: Route) => (refusal ? next.fulfill({ status: 403, json: { error } }) : next.continue());
    await answer(route);
    await page.unroute('**/documents:commit*');
    if (!refusal) return;
    // The app retries for a while, because the server may update the user's rights late. Refuse the retries too.
    await page.route('**/documents:commit*', (next) =>
      next.request().postData()?.includes(text) ? answer(next) : next.continue(),
    );
  };
}

/** Creates a channel for these members. Returns a function that changes it. */
async function addCircle(club: Club, title: string, members: readonly string[]) {
  const path = `chats/liga-de-verao__custom__${title.toLowerCase()}`;
  const { data: general } = await club.generalChannel();
  const circle = { type: 'custom', accessMode: 'players', writeMode: 'members', allowedUserIds: members, title };
  const own = { id: path.slice(6), sharedGroupId: '', sharedLeagueIds: ['liga-de-verao'], clubWideAccess: false };
  await club.write(path, { ...general, ...circle, ...own, subtitle: '' });
  return async (change: Record<string, unknown>) => club.write(path, { ...(await club.document(path)), ...change });
}

test('keeps text typed while a message is being sent, and restores a refused message with its mentions', async ({
  club,
  visitAs,
}) => {
  const [ana, bruno] = [await visitAs('ana'), await visitAs('bruno')];
  for (const page of [ana, bruno]) await open(page, 'Divisão 1');
  const people = ana.getByRole('listbox', { name: 'Mencionar alguém' });

  // Escape closes the list, so Enter sends the text as typed.
  await field(ana).pressSequentially('@Bru');
  await expect(people.getByRole('option', { name: /Bruno Sá/ })).toBeVisible(patient);
  await ana.keyboard.press('Escape');
  await expect(people).toBeHidden();
  await ana.keyboard.press('Enter');
  await expect(messages(bruno).getByText('@Bru', { exact: true })).toBeVisible();

  await field(ana).pressSequentially('@Bru');
  await expect(people.getByRole('option', { name: /Bruno Sá/ })).toBeVisible();
  await ana.keyboard.press('Enter');
  await field(ana).pressSequentially('vens?');
  const answerFirst = await hold(ana, 'vens?');
  await ana.keyboard.press('Enter');
  await expect(field(ana)).toHaveValue('');
  await field(ana).pressSequentially('Traz bolas');
  await answerFirst('Missing or insufficient permissions.');
  await expect(field(ana)).toHaveValue('@Bruno Sá vens?\nTraz bolas');

  const answerSecond = await hold(ana, 'vens?');
  await ana.keyboard.press('Enter');
  await field(ana).pressSequentially('E água');
  await answerSecond();
  await expect(messages(bruno)).toContainText('Traz bolas');
  await expect(field(ana)).toHaveValue('E água');
  const sent = (await club.collection('messages')).find(({ data }) => String(data['text']).endsWith('Traz bolas'));
  expect(sent?.data['mentions']).toMatchObject([{ userId: 'bruno' }]);
});

test('sends a queued reply without its quote if the quoted message was deleted, and says so', async ({
  club,
  visitAs,
}) => {
  const [ana, bruno] = [await visitAs('ana'), await visitAs('bruno')];
  for (const page of [ana, bruno]) await open(page, 'Divisão 1');
  await field(bruno).fill('Falta um par');
  await bruno.keyboard.press('Enter');
  const last = (page: Page) => page.getByRole('button', { name: 'Ações da mensagem' }).last();
  await expect(messages(ana)).toContainText('Falta um par');
  await last(ana).click();
  await ana.getByRole('menuitem', { name: 'Responder' }).click();
  await expect(field(ana)).toBeFocused();
  await ana.context().setOffline(true);
  await field(ana).fill('Vamos nós');
  await ana.keyboard.press('Enter');
  await expect(messages(ana)).toContainText('Vamos nós');

  await last(bruno).click();
  await bruno.getByRole('menuitem', { name: 'Apagar' }).click();
  await bruno.getByRole('dialog').getByRole('button', { name: 'Apagar' }).click();
  await expect(messages(bruno)).toContainText('Mensagem removida');
  const removed = async () => (await club.collection('messages')).filter(({ data }) => data['deletedAt']);
  await expect.poll(removed).toHaveLength(1);
  await ana.context().setOffline(false);
  await expect(messages(bruno)).toContainText('Vamos nós', patient);
  await expect(ana.getByText('A tua resposta seguiu sem a citação')).toBeVisible();
  const sent = (await club.collection('messages')).find(({ data }) => data['text'] === 'Vamos nós');
  expect(sent?.data).not.toHaveProperty('replyTo');
});

test('keeps the unsent text of a user who loses access to a conversation or whose channel is archived', async ({
  club,
  visitAs,
}) => {
  const changeCircle = await addCircle(club, 'Torneio', ['ana', 'bruno']);
  const [ana, bruno] = [await visitAs('ana'), await visitAs('bruno', { width: 1280 })];
  for (const page of [ana, bruno]) {
    await open(page, 'Torneio');
    await field(page).fill('Proponho sábado às 10h, no campo');
  }

  await changeCircle({ allowedUserIds: ['bruno'] });
  await expect(ana.getByRole('heading', { name: 'Já não tens acesso a esta conversa' })).toBeVisible();
  await expect(ana.getByText('Proponho sábado às 10h, no campo')).toBeVisible();
  await expectAccessible(ana);
  await ana.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await ana.getByRole('button', { name: 'Copiar' }).click();
  await expect(ana.getByRole('button', { name: 'Copiado' })).toBeVisible();
  expect(await ana.evaluate(() => navigator.clipboard.readText())).toBe('Proponho sábado às 10h, no campo');
  await ana.getByRole('button', { name: 'Voltar às conversas' }).click();
  await expect(channel(ana, 'Geral')).toBeInViewport();
  await expect(channel(ana, 'Torneio')).toBeHidden();

  // A message in another channel reorders the list, but keeps the open conversation.
  await channel(ana, 'Divisão 1').click();
  await field(ana).fill('Bom dia');
  await ana.keyboard.press('Enter');
  await expect(channel(bruno, 'Divisão 1')).toContainText('Bom dia');
  await expect(field(bruno)).toHaveValue('Proponho sábado às 10h, no campo');
  await changeCircle({ status: 'archived' });
  await expect(bruno.getByText('Este chat está arquivado.')).toBeVisible();
  await expect(bruno.locator('app-unsent')).toContainText('Proponho sábado às 10h, no campo');
  await expect(bruno.locator('app-conversation-header')).toContainText('Torneio');
  await expectAccessible(bruno);
});

test('closes the previous conversation as soon as another one is requested', async ({ club, visitAs }) => {
  const ana = await visitAs('ana');
  await open(ana, 'Divisão 1');
  await field(ana).fill('Alguém tem bolas?');
  await club.delayRows();
  // The row of the new channel arrives later than the app waits for other rows.
  await ana.evaluate(() => Object.assign(globalThis, { TOVALO_ROWS_TAKE: 500 }));
  const ask = async () => {
    await ana.locator('ion-tab-button[tab=home]').click();
    await ana.getByRole('region', { name: 'Próximos jogos' }).getByRole('button', { name: 'Jornada 3' }).click();
    await ana.getByRole('dialog').getByRole('button', { name: 'Criar chat' }).click();
    await ana.waitForURL('**/app/chats?channelId=*');
  };

  await ask();
  const coming = ana.locator('app-conversation [aria-busy]');
  await expect(coming).toBeVisible();
  await expect(field(ana)).toHaveCount(0);
  await expectAccessible(ana);
  await expect(ana.getByRole('log')).toContainText('Chat do jogo criado', { timeout: 20_000 });
  await expect(field(ana)).toHaveValue('');

  // A conversation that does not exist can be left.
  await ana.goto('/app/chats?channelId=nenhum');
  await expect(coming).toBeVisible();
  await ana.getByRole('button', { name: 'Voltar às conversas' }).click();
  await channel(ana, 'Divisão 1').click();
  await expect(field(ana)).toHaveValue('Alguém tem bolas?');
  await ana.evaluate(() => Object.assign(globalThis, { TOVALO_ROWS_TAKE: 500 }));
  const detail = { channelId: 'outro', messageId: '' };
  await ana.evaluate(
    (asked) => dispatchEvent(new CustomEvent('tovalo-open-chat-notification', { detail: asked })),
    detail,
  );
  await expect(field(ana)).toHaveCount(0);
  await expect(ana.getByText('Não foi possível abrir a conversa')).toBeVisible();
  await expect(channel(ana, 'Geral')).toBeInViewport();
});

test('closes the question about a message when its chat is archived', async ({ club, visitAs }) => {
  const ana = await visitAs('ana');
  await open(ana, 'Divisão 1');
  await field(ana).fill('Engano');
  await field(ana).press('Enter');
  const sent = messages(ana).locator('app-user-message', { hasText: 'Engano' });
  await sent.getByRole('button', { name: 'Ações da mensagem' }).click();
  await ana.getByRole('menuitem', { name: 'Apagar' }).click();
  const question = ana.getByRole('dialog', { name: 'Apagar mensagem?' });
  await expect(question).toBeVisible();
  await club.write(`chats/${division}`, { ...(await club.document(`chats/${division}`)), status: 'archived' });
  await expect(question).toBeHidden();
});

test('offers the actions of a match after the user has read back in another conversation', async ({ visitAs }) => {
  await startChannel(await visitAs('carla', { path: matchPath(comingMatch) }));
  const ana = await visitAs('ana');
  await open(ana, 'Divisão 1');
  await field(ana).fill('Olá\n'.repeat(60));
  await ana.getByRole('button', { name: 'Enviar' }).click();
  await expect(messages(ana)).toContainText('Olá');
  await messages(ana).evaluate(async (log) => {
    log.scrollTop = 0;
    await new Promise(requestAnimationFrame);
  });
  await ana.getByRole('button', { name: 'Voltar às conversas' }).click();
  await channel(ana, 'Ana . Duarte vs').click();
  await expect(ana.getByRole('button', { name: 'Ações do jogo' })).toBeVisible();
});

test('keeps an open conversation unread while its page is hidden, on all devices', async ({ club, visitAs }) => {
  const [ana, bruno, phone] = [await visitAs('ana'), await visitAs('bruno', { width: 1280 }), await visitAs('bruno')];
  for (const page of [ana, bruno]) await open(page, 'Divisão 1');
  await phone.locator('ion-tab-button[tab=chats]').click();
  const news = channel(phone, 'Divisão 1').locator('.count');
  await expect(channel(phone, 'Divisão 1')).toBeVisible(patient);
  const hasRead = async () => {
    const { messageCount } = await club.document(`chats/${division}`);
    const state = (await club.collection('chatReadStates')).find(({ id }) => id === `${division}__bruno`);
    return (state?.data['readCount'] ?? 0) === messageCount;
  };
  // The existing messages are marked as read while the page is visible.
  await expect.poll(hasRead).toBe(true);
  await expect(news).toBeHidden();

  const turnAway = (page: Page, isAway: boolean) =>
    page.evaluate((hidden) => {
      Object.defineProperty(document, 'hidden', { configurable: true, get: () => hidden });
      document.dispatchEvent(new Event('visibilitychange'));
    }, isAway);
  await turnAway(bruno, true);
  await field(ana).fill('Alguém tem bolas?');
  await ana.keyboard.press('Enter');
  await expect(messages(bruno)).toContainText('Alguém tem bolas?');
  await expect(news).toHaveText('1');
  await bruno.waitForTimeout(1500);
  await expect(news).toHaveText('1');
  await turnAway(bruno, false);
  await expect(news).toBeHidden();
});

test('opens the list of reactions on a long press on them, and not the emoji picker', async ({ visitAs }) => {
  const ana = await visitAs('ana');
  await open(ana, 'Geral');
  const touch = await ana.context().newCDPSession(ana);
  const rest = async (place: Locator): Promise<void> => {
    const { x, y, width, height } = (await place.boundingBox())!;
    const touchPoints = [{ x: x + width / 2, y: y + height / 2 }];
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
    await ana.waitForTimeout(900);
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  };
  const emojis = ana.getByRole('dialog', { name: 'Emojis' });
  const message = ana.locator('app-user-message').last();
  await rest(message.locator('.bubble'));
  await emojis.getByRole('button', { name: '👍' }).click();
  const reactions = message.getByRole('button', { name: '👍' });
  await expect(reactions).toBeVisible();

  await rest(reactions);
  await expect(ana.getByRole('dialog', { name: 'Reações' })).toContainText('Ana Reis');
  await expect(emojis).toBeHidden();
});

test('shows the channel name of a report at once, also for an archived match', async ({ club, visitAs }) => {
  const id = 'liga-de-verao__match__liga-de-verao-season-1-division-1-round-1-match-1';
  const ended = { id, type: 'match', status: 'archived', title: 'Ana Reis / Bruno Sá vs Carla Pinto / Duarte Luz' };
  await club.write(`chats/${id}`, { ...(await club.document(`chats/${division}`)), ...ended });
  await club.write('chatMessageReports/first', {
    leagueId: 'liga-de-verao',
    channelId: id,
    messageId: 'any',
    messageTextPreview: 'Que vergonha',
    messageSenderName: 'Carla Pinto',
    reportedByUserId: 'bruno',
    reportedByName: 'Bruno Sá',
    reason: 'reported_message',
    status: 'open',
    createdAt: new Date().toISOString(),
  });
  const olga = await visitAs('olga', { path: '/app/admin' });
  await olga.getByRole('button', { name: 'Navegação' }).click(patient);
  await olga.getByRole('button', { name: /^Chat & Canais/ }).click();
  const firstSeen = olga.evaluate(
    () =>
      new Promise((resolve) => {
        const look = (): void => {
          const row = [...document.querySelectorAll('app-moderation-panel li button')][0];
          if (row) resolve(row.textContent);
          else requestAnimationFrame(look);
        };
        look();
      }),
  );
  await olga.getByRole('tab', { name: 'Moderação' }).click(patient);
  expect(await firstSeen).toContain('Ana Reis / Bruno Sá vs Carla Pinto / Duarte Luz');
});

/** Blocks the page's listeners to a collection. The returned function reconnects them. */
async function keepUnasked(page: Page, collection: string) {
  const address = '**/Listen/channel*';
  await page.route(address, (route) => {
    const asked = new URLSearchParams(route.request().postData() ?? '');
    for (const [name, value] of asked) {
      if (value.includes(`"collectionId":"${collection}"`) || value.includes(`/documents/${collection}/`))
        asked.set(name, '{"removeTarget":999}');
    }
    return route.continue(route.request().method() === 'POST' ? { postData: asked.toString() } : {});
  });
  return async (): Promise<void> => {
    await page.unroute(address);
    await page.context().setOffline(true);
    await page.context().setOffline(false);
  };
}

test('shows a loading state in "Publicar" until the channels are known', async ({ visitAs }) => {
  const olga = await visitAs('olga', { path: blankPath, width: 1280 });
  const askAtLast = await keepUnasked(olga, 'chats');
  await olga.goto('/app/admin');
  const coming = olga.locator('app-next-matches-panel').getByRole('group').filter({ hasText: 'Divisão 1' });
  await coming.getByRole('button', { name: 'Publicar' }).click(patient);
  const dialog = olga.getByRole('dialog', { name: 'Publicar jogo' });
  await expect(dialog.locator('ul[aria-busy]')).toBeVisible();
  await expect(dialog.locator('.notice')).toBeHidden();
  await expectAccessible(olga);
  await askAtLast();
  await expect(dialog.getByRole('checkbox', { checked: true })).toHaveCount(2, patient);
});

test('updates "today" and "tomorrow" at midnight on an open page', async ({ club, visitAs }) => {
  const message = (await club.collection('messages')).find(({ data }) => data['channelId'] === division)!;
  const announced = { kind: 'system', matchPublicationKind: 'upcoming', matchId: comingMatch };
  await club.write(`messages/${message.id}`, { ...message.data, ...announced });
  await club.write(`matches/${comingMatch}`, {
    ...(await club.document(`matches/${comingMatch}`)),
    scheduledDate: dateIn(1),
  });
  const ana = await visitAs('ana', { path: blankPath, width: 1280 });
  await ana.clock.install({ time: `${dateIn(0)}T22:30Z` });
  await ana.goto('/app/chats');
  await open(ana, 'Divisão 1');
  await field(ana).fill('Boa noite');
  await ana.keyboard.press('Enter');
  const lastDay = messages(ana).locator('.day').last();
  await expect(lastDay).toHaveText('Hoje');
  await expect(channel(ana, 'Divisão 1')).toContainText('Hoje');
  const when = messages(ana).locator('app-published-match-card .when');
  await expect(when).toContainText('Amanhã');

  await ana.clock.fastForward(125 * 60_000);
  await expect(lastDay).toHaveText('Ontem');
  await expect(when).toContainText('Hoje');
  await expect(channel(ana, 'Divisão 1')).toContainText('Ontem');
});

test('keeps the conversation open when its reader gets their first league', async ({ club, visitAs }) => {
  const card = await club.document('clubPlayers/clube-marlume__player__ana');
  const email = 'nuno@clube.test';
  const nuno = { userId: 'nuno', displayName: 'Nuno Lima', email, normalizedEmail: email };
  await club.write('clubPlayers/clube-marlume__player__nuno', { ...card, ...nuno, activeLeagueIds: [] });
  const page = await visitAs('nuno');
  await open(page, 'Geral');
  await field(page).fill('Já estou na liga?');
  const place = 'divisionMembers/liga-de-verao-season-1-division-1';
  const id = 'clube-marlume__player__nuno';
  await club.write(`${place}-nuno`, {
    ...(await club.document(`${place}-ana`)),
    ...nuno,
    clubPlayerId: id,
    playerId: id,
  });
  await expect(list(page).getByText('Divisão 1')).not.toHaveCount(0, patient);
  await expect(field(page)).toHaveValue('Já estou na liga?');
});
