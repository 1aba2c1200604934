import type { Page } from '@playwright/test';

import { dateIn, expect, expectAccessible, signIn, test, type Club } from './club';
import {
  accept,
  channelOf,
  chatPath,
  choose,
  chooseInChat,
  matchPath,
  played,
  season,
  startChannel,
  submit,
  typeSets,
} from './match-page';
import { disconnect, fillStorage, reconnect, startOffline } from './offline-phone';

const division = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
const field = (page: Page) => page.getByRole('textbox', { name: 'Escreve mensagem' });
const status = async (club: Club) => (await club.document(`matches/${played}`))['status'];
const steps = async (club: Club) =>
  (await club.collection('messages'))
    .filter(({ data }) => data['channelId'] === channelOf(played))
    .map(({ data }) => String(data['text']).split('\n')[0]);

/** Ana submits 6-4 6-3 without a connection. */
async function submitOffline(page: Page): Promise<void> {
  await choose(page, 'Submeter resultado');
  await typeSets(page, '6-4', '6-3');
  await page.context().setOffline(true);
  await submit(page);
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(page.getByText('O teu resultado 6-4 · 6-3 é enviado assim que a ligação o permitir.')).toBeVisible();
}

test('sends a result once when the connection is back', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  await submitOffline(ana);
  await expectAccessible(ana);
  expect(await status(club)).toBe('scheduled');
  await ana.context().setOffline(false);
  await expect(ana.locator('app-match-court-lineup').getByText('Submetido')).toBeVisible();
  await expect(ana.locator('.unsent')).toBeHidden();
  expect(await steps(club)).toEqual(['💬 Chat do jogo criado', '✅ Resultado submetido']);
});

test('stores a result at once although only admins may write in the chat of the match', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  await startChannel(ana);
  const path = `chats/${channelOf(played)}`;
  await club.write(path, { ...(await club.document(path)), writeMode: 'admins' });
  await expect(field(ana)).toHaveCount(0);
  await ana.goto(matchPath(played));
  // A refused message would be retried for this long.
  await ana.evaluate(() => Object.assign(globalThis, { TOVALO_ROWS_TAKE: 120_000 }));
  await choose(ana, 'Submeter resultado');
  await typeSets(ana, '6-4', '6-3');
  await submit(ana);
  await expect.poll(() => status(club)).toBe('submitted');
  expect(await steps(club)).toEqual(['💬 Chat do jogo criado']);
});

test('shows an unsent result on home, also before the scheduled end of the match', async ({ club, visitAs }) => {
  const match = await club.document(`matches/${played}`);
  const tonight = { scheduledDate: dateIn(0), scheduledStartTime: '23:00', scheduledEndTime: '23:59' };
  await club.write(`matches/${played}`, { ...match, ...tonight });
  const ana = await visitAs('ana');
  await ana.getByRole('button', { name: 'Jornada 2' }).click();
  await ana.getByRole('link', { name: 'Ver jogo' }).click();
  await submitOffline(ana);
  await ana.locator('#tab-button-home').click();
  await expect(ana.locator('app-attention-card')).toContainText('O teu resultado 6-4 · 6-3 é enviado');
});

test('refuses an impossible score in the chat at once, also without a connection', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  await startChannel(ana);
  await chooseInChat(ana, 'Submeter resultado');
  await typeSets(ana, '6-4', '6-6');
  await ana.context().setOffline(true);
  await submit(ana);
  await expect(ana.getByRole('dialog')).toContainText('Set 2: um set não pode terminar empatado.');
});

test('shows an unsent result in the chat of its match, also after a restart', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  await startChannel(ana);
  await chooseInChat(ana, 'Submeter resultado');
  await typeSets(ana, '6-4', '6-3');
  // The app writes its cache shortly after reading.
  await ana.waitForTimeout(2000);
  const phone = ana.context();
  await phone.setOffline(true);
  await submit(ana);
  const unsent = (page: Page) => page.getByRole('log').getByText('O teu resultado 6-4 · 6-3 é enviado');
  const nextStep = (page: Page) => page.getByRole('button', { name: 'Submeter resultado' });
  await expect(unsent(ana)).toBeInViewport();
  await expect(nextStep(ana)).toHaveCount(0);
  await expectAccessible(ana);
  await ana.close();
  await phone.setOffline(false);
  await disconnect(phone);
  const later = await startOffline(phone, chatPath(played));
  await expect(unsent(later)).toBeInViewport();
  await expect(nextStep(later)).toHaveCount(0);
  await reconnect(later);
  await expect.poll(() => status(club)).toBe('submitted');
  await expect(unsent(later)).toHaveCount(0);
});

test('reports a failure instead of promising to send a result that the full device can not store', async ({
  club,
  visitAs,
}) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  await fillStorage(ana);
  await choose(ana, 'Submeter resultado');
  await typeSets(ana, '6-4', '6-3');
  await ana.context().setOffline(true);
  await submit(ana);
  const form = ana.getByRole('dialog');
  await expect(form).toContainText('Sem ligação ao servidor.', { timeout: 30_000 });
  await expect(ana.getByText('é enviado assim que a ligação o permitir.')).toBeHidden();
  await ana.context().setOffline(false);
  await submit(ana);
  await expect.poll(() => status(club)).toBe('submitted');
});

test('sends a result once after a restart, although two tabs are open', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  const phone = ana.context();
  await submitOffline(ana);
  await ana.close();
  await phone.setOffline(false);
  await disconnect(phone);
  const [home, other] = [await startOffline(phone, '/app/home'), await startOffline(phone, matchPath(played))];
  await expect(other.getByText('é enviado assim que a ligação o permitir.')).toBeVisible();
  await expect(home.locator('app-attention-card')).toContainText('O teu resultado 6-4 · 6-3 é enviado');
  await expect(home.getByText('Submeter resultado')).toHaveCount(0);
  await reconnect(home);
  await reconnect(other);
  await expect.poll(() => status(club)).toBe('submitted');
  await expect(other.locator('app-match-court-lineup').getByText('Submetido')).toBeVisible();
  await expect(other.locator('.unsent')).toBeHidden();
  await other.waitForTimeout(2000);
  expect(await steps(club)).toEqual(['💬 Chat do jogo criado', '✅ Resultado submetido']);
});

test('sends what a closed tab has not sent from another open tab', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  const phone = ana.context();
  const other = await phone.newPage();
  await other.goto(`/app/chats?channelId=${division}`);
  await expect(field(other)).toBeVisible();
  await submitOffline(ana);
  await ana.close();
  await phone.setOffline(false);
  await expect.poll(() => status(club), { timeout: 30_000 }).toBe('submitted');
  expect(await steps(club)).toEqual(['💬 Chat do jogo criado', '✅ Resultado submetido']);
});

for (const [change, corrected] of [
  ['discarded', undefined],
  ['corrected', '7-5'],
] as const) {
  test(`does not send a result that was ${change} in another tab`, async ({ club, visitAs }) => {
    const ana = await visitAs('ana', { path: matchPath(played) });
    const phone = ana.context();
    await submitOffline(ana);
    await ana.close();
    await phone.setOffline(false);
    await disconnect(phone);
    const [one, other] = [await startOffline(phone, matchPath(played)), await startOffline(phone, matchPath(played))];
    const promise = 'é enviado assim que a ligação o permitir.';
    await expect(one.getByText(promise)).toBeVisible();
    await expect(other.getByText(promise)).toBeVisible();
    if (corrected) {
      await choose(one, 'Submeter resultado');
      await typeSets(one, corrected);
      await submit(one);
      await expect(one.getByText(`O teu resultado ${corrected} · 6-3 ${promise}`)).toBeVisible();
    } else {
      await one.getByRole('button', { name: 'Descartar' }).click();
    }
    await expect(other.getByText(`O teu resultado 6-4 · 6-3 ${promise}`)).toBeHidden();
    await one.close();
    await reconnect(other);
    // Longer than the pause before the next try.
    await other.waitForTimeout(6000);
    const firstSet = async () => {
      const { score } = await club.document(`matches/${played}`);
      const [first] = (score ?? []) as readonly { readonly teamA: number; readonly teamB: number }[];
      return first && `${first.teamA}-${first.teamB}`;
    };
    await expect.poll(firstSet).toBe(corrected);
  });
}

/** Submits a result offline, closes the app and moves the match. Returns a new page on the same device, now online. */
async function returnAfterMove(club: Club, page: Page): Promise<Page> {
  await submitOffline(page);
  const phone = page.context();
  await page.close();
  await club.write(`matches/${played}`, { ...(await club.document(`matches/${played}`)), scheduledDate: dateIn(0) });
  await phone.setOffline(false);
  return phone.newPage();
}

test('asks the user about a result if the match has moved to another day meanwhile', async ({ club, visitAs }) => {
  const later = await returnAfterMove(club, await visitAs('ana', { path: matchPath(played) }));
  await later.goto('/app/home');
  const question = later.getByRole('alertdialog');
  await expect(question).toContainText('Este jogo mudou entretanto.');
  await expect(question).toContainText('O teu 6-4 · 6-3 não foi enviado.');
  expect(await status(club)).toBe('scheduled');

  await question.getByRole('button', { name: 'Ver jogo' }).click();
  await expect(later.locator('.unsent')).toContainText('Este jogo mudou entretanto.');
  // Until the page shows the new date, the result is refused again.
  const [, month, day] = dateIn(0).split('-');
  await expect(later.getByText(`${day}/${month} · `)).toBeVisible();
  await expectAccessible(later);
  await later.locator('.unsent').getByRole('button', { name: 'Submeter resultado' }).click();
  await expect.poll(() => status(club)).toBe('submitted');
  await expect(later.locator('.unsent')).toBeHidden();
});

test('asks only once about a refused result that the user wants to see later', async ({ visitAs, club }) => {
  const later = await returnAfterMove(club, await visitAs('ana', { path: matchPath(played) }));
  await later.goto('/app/home');
  await later.getByRole('alertdialog').getByRole('button', { name: 'Agora não' }).click();
  await later.reload();
  await expect(later.locator('app-home [data-ready]')).toBeVisible();
  await later.waitForTimeout(3000);
  await expect(later.getByRole('alertdialog')).toHaveCount(0);
  await later.goto(matchPath(played));
  await expect(later.locator('.unsent')).toContainText('Este jogo mudou entretanto.');
});

const clubPath = 'clubAccounts/clube-marlume';
for (const [what, path, closed] of [
  ['the club was suspended', clubPath, { status: 'suspended', active: false }],
  ['the player was disabled', 'clubPlayers/clube-marlume__player__ana', { accountStatus: 'disabled' }],
] as const) {
  test(`sends a result after ${what} by mistake`, async ({ club, visitAs }) => {
    const ana = await visitAs('ana', { path: matchPath(played) });
    await submitOffline(ana);
    const before = await club.document(path);
    await club.write(path, { ...before, ...closed });
    await ana.context().setOffline(false);
    // Longer than the app retries a refused write.
    await ana.waitForTimeout(16_000);
    expect(await status(club)).toBe('scheduled');
    await expect(ana.getByRole('alertdialog')).toHaveCount(0);
    await club.write(path, before);
    await ana.goto('/app/home');
    await expect.poll(() => status(club)).toBe('submitted');
  });
}

test('tells the user in the chat of a match that the result was refused', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  await startChannel(ana);
  const bruno = await visitAs('bruno', { path: matchPath(played) });
  await chooseInChat(ana, 'Submeter resultado');
  await typeSets(ana, '6-4', '6-3');
  await ana.context().setOffline(true);
  await submit(ana);
  await choose(bruno, 'Submeter resultado');
  await typeSets(bruno, '4-6', '6-4', '6-2');
  await submit(bruno);
  await expect(bruno.locator('app-match-court-lineup').getByText('Submetido')).toBeVisible();
  await ana.context().setOffline(false);
  const question = ana.getByRole('alertdialog');
  await expect(question).toContainText('Bruno Sá já submeteu um resultado para este jogo. O teu 6-4 · 6-3 não foi');
});

test('opens the match of a refused result while another league is selected', async ({ club, visitAs }) => {
  const later = await returnAfterMove(club, await visitAs('ana', { path: matchPath(played) }));
  await later.addInitScript(() => localStorage.setItem('tovalo-selected-league-id', 'liga-noturna'));
  await later.goto('/app/home');
  await later.getByRole('alertdialog').getByRole('button', { name: 'Ver jogo' }).click();
  // The page of a match leaves at once if another league is selected.
  await later.getByRole('button', { name: 'Ações', exact: true }).click();
  await expect(later.getByRole('menuitem').first()).toBeVisible();
});

for (const [what, call, data, reason] of [
  ['match', 'resetLeagueSeason', { leagueId: 'liga-de-verao', seasonId: season }, 'Jogo não encontrado.'],
  ['league', 'deleteLeagueCascade', { leagueId: 'liga-de-verao' }, 'Esta liga já não existe.'],
] as const) {
  test(`reports once that the ${what} of an unsent result was deleted`, async ({ club, visitAs }) => {
    const ana = await visitAs('ana', { path: matchPath(played) });
    await submitOffline(ana);
    const phone = ana.context();
    await ana.close();
    await club.call('olga', call, data);
    await phone.setOffline(false);
    const later = await phone.newPage();
    await later.addInitScript(() => Object.assign(globalThis, { TOVALO_ROWS_TAKE: 0 }));
    await later.goto('/app/home');
    const question = later.getByRole('alertdialog');
    await expect(question).toContainText(`${reason} O teu 6-4 · 6-3 não foi enviado.`);
    await expect(question.getByRole('button', { name: 'Ver jogo' })).toHaveCount(0);
    await question.getByRole('button', { name: 'Fechar' }).click();
    const stored = () => later.evaluate(() => Object.keys(localStorage).filter((key) => /-result/.test(key)));
    await expect.poll(stored).toEqual([]);
  });
}

test('asks before a sign-out that ends a typed result', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: matchPath(played) });
  await choose(ana, 'Submeter resultado');
  await typeSets(ana, '6-4', '6-3');
  const signOut = async () => {
    await ana.goto('/app/profile');
    await ana.getByRole('button', { name: 'Terminar sessão' }).click();
  };
  await signOut();
  const question = ana.getByRole('alertdialog');
  await expect(question).toContainText('O que escreveste e ainda não guardaste nem enviaste perde-se.');
  await question.getByRole('button', { name: 'Cancelar' }).click();
  await ana.goto(matchPath(played));
  await expect(ana.locator('.unsent')).toContainText('6-4 · 6-3');

  await signOut();
  await question.getByRole('button', { name: 'Terminar sessão' }).click();
  await ana.waitForURL('**/auth/login');
});

test('forgets an unsent result when its author accepts the one of another player', async ({ visitAs }) => {
  const [ana, bruno] = [
    await visitAs('ana', { path: matchPath(played) }),
    await visitAs('bruno', { path: matchPath(played) }),
  ];
  await submitOffline(ana);
  await choose(bruno, 'Submeter resultado');
  await typeSets(bruno, '4-6', '6-4', '6-2');
  await submit(bruno);
  await expect(bruno.locator('app-match-court-lineup').getByText('Submetido')).toBeVisible();

  await ana.context().setOffline(false);
  await expect(ana.locator('.unsent')).toContainText('Bruno Sá já submeteu um resultado para este jogo.');
  await accept(ana).click();
  await expect(ana.getByText('Resultado aceite.')).toBeVisible();
  await expect(ana.locator('.unsent')).toBeHidden();
});

test('asks before a sign-out that leaves a result unsent, and sends it when its author returns', async ({
  club,
  visitAs,
}) => {
  const page = await visitAs('ana', { path: matchPath(played) });
  await choose(page, 'Submeter resultado');
  await typeSets(page, '6-4', '6-3');
  const writes = /documents:(batchGet|commit)/;
  await page.context().route(writes, (route) => route.abort());
  await submit(page);
  await expect(page.getByText('é enviado assim que a ligação o permitir.')).toBeVisible();
  await page.locator('#tab-button-profile').click();
  const signOut = page.getByRole('button', { name: 'Terminar sessão' });
  await signOut.click();
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('O teu resultado 6-4 · 6-3');
  await expectAccessible(page);
  await question.getByRole('button', { name: 'Cancelar' }).click();
  await expect(signOut).toBeEnabled();
  const change = async (uid: string, isAsked: boolean) => {
    await page.locator('#tab-button-profile').click();
    await signOut.click();
    if (isAsked) await question.getByRole('button', { name: 'Terminar sessão' }).click();
    await page.waitForURL('**/auth/login');
    await page.context().unroute(writes);
    await signIn(page, `${uid}@clube.test`);
    await page.waitForURL('**/app/home');
  };
  await change('bruno', true);
  // Longer than the pause before the next try.
  await page.waitForTimeout(6000);
  expect(await status(club)).toBe('scheduled');
  await change('ana', false);
  await expect.poll(() => status(club)).toBe('submitted');
  expect((await club.document(`matches/${played}`))['workflowMeta']).toMatchObject({ submittedByUserId: 'ana' });
});

test('counts what others wrote while an own message waited as unread', async ({ club, visitAs }) => {
  const path = `/app/chats?channelId=${division}`;
  const ana = await visitAs('ana', { path });
  await expect(ana.getByRole('log')).toContainText('Levo eu as bolas');
  const read = async () =>
    (await club.collection('chatReadStates')).find(({ id }) => id === `${division}__ana`)?.data['readCount'] ?? 0;
  const { messageCount } = await club.document(`chats/${division}`);
  await expect.poll(read).toBe(messageCount);
  const channel = ana.locator('app-channel-list').getByRole('button', { name: /Divisão 1/ });
  await ana.context().setOffline(true);
  await field(ana).fill('Quem leva água?');
  await field(ana).press('Enter');
  await ana.getByRole('button', { name: 'Voltar às conversas' }).click();
  await expect(channel.locator('.count')).toBeHidden();

  const bruno = await visitAs('bruno', { path });
  for (const text of ['Um', 'Dois', 'Três']) {
    await field(bruno).fill(text);
    await field(bruno).press('Enter');
    await expect(bruno.getByRole('log').getByText(text, { exact: true })).toBeVisible();
    await expect(bruno.getByRole('log').getByRole('img', { name: 'A enviar mensagem...' })).toHaveCount(0);
  }
  await ana.context().setOffline(false);
  await expect(bruno.getByRole('log')).toContainText('Quem leva água?');
  await expect(channel.locator('.count')).toHaveText('3');
  await channel.click();
  await expect(ana.getByRole('log')).toContainText('Três');
  await ana.getByRole('button', { name: 'Voltar às conversas' }).click();
  await expect(channel).toBeVisible();
  await expect(channel.locator('.count')).toBeHidden();
});

test('answers "Criar jogo" without a connection, and opens the form when it is back', async ({ visitAs }) => {
  const first = await visitAs('ana');
  await expect(first.locator('app-home [data-ready]')).toBeVisible();
  // The app writes its cache shortly after reading.
  await first.waitForTimeout(2000);
  const phone = first.context();
  await first.close();
  await disconnect(phone);
  const page = await startOffline(phone, '/app/home');
  const form = page.getByRole('dialog', { name: 'Criar jogo' });
  const reason = page.getByText('Sem ligação ao servidor.');
  await page.getByRole('button', { name: 'Criar jogo' }).click();
  // The form opens at once if the device knows the channels.
  await expect(form.or(reason).first()).toBeVisible();
  await reconnect(page);
  await expect(form).toBeVisible();
});
