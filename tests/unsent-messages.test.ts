import type { Locator, Page } from '@playwright/test';

import { expect, expectAccessible, holdRequests, signIn, test, type, typeInto, type Club, type Visits } from './club';
import { channelOf, chatPath, matchPath, played, season, startChannel } from './match-page';
import { fillStorage, keptFiles, restartKilled } from './offline-phone';

const commits = '**/documents:commit*';
const division = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
const field = (page: Page): Locator => page.getByRole('textbox', { name: 'Escreve mensagem' });
const waiting = (page: Page): Locator => page.getByRole('log').getByRole('img', { name: 'A enviar mensagem...' });

async function open(page: Page): Promise<void> {
  await page.locator('ion-tab-button[tab=chats]').click();
  await page
    .locator('app-channel-list')
    .getByRole('button', { name: /Divisão 1/ })
    .click();
  await expect(field(page)).toBeVisible();
}

async function write(page: Page, ...texts: readonly string[]): Promise<void> {
  await field(page).click();
  for (const text of texts) {
    await type(page, text);
    // The button is disabled while the previous message is being sent.
    await expect(page.locator('app-composer .send')).toBeEnabled();
    await page.keyboard.press('Enter');
  }
}

async function choosePicture(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Adicionar anexo' }).click();
  await page.locator('input[type=file]').first().setInputFiles('public/assets/brand/tovalo-login-logo.png');
}

async function signOut(page: Page): Promise<void> {
  await page.locator('#tab-button-profile').click();
  await page.getByRole('button', { name: 'Terminar sessão' }).click();
}

const chosen = (page: Page): Locator => page.locator('.chat-composer img');
const picture = (page: Page): Locator => page.getByRole('log').getByRole('img', { name: 'tovalo-login-logo.png' });

const arrived = async (club: Club, sender = 'ana') =>
  (await club.collection('messages'))
    .filter(({ data }) => data['channelId'] === division && data['senderUserId'] === sender)
    .sort((a, b) => Number(a.data['sequence']) - Number(b.data['sequence']))
    .map(({ data }) => data['text']);

test('sends pending messages once and in order after the app was killed', async ({ club, visitAs }) => {
  const before = await arrived(club);
  const page = await visitAs('ana');
  await open(page);
  const phone = page.context();
  // The first message is stored, but its response is lost.
  await phone.route(commits, async (route) => {
    if (route.request().postData()?.includes('Primeira')) await route.fetch();
    await route.abort();
  });
  const written = ['Primeira', 'Segunda', 'Terceira'];
  await write(page, ...written);
  await expect(waiting(page)).toHaveCount(2);
  await expectAccessible(page);
  await typeInto(field(page), 'Ainda a escrever');
  await page.close();

  const again = await phone.newPage();
  await again.goto('/app/home');
  await open(again);
  await expect(again.getByRole('log')).toContainText('Terceira');
  await expect(waiting(again)).not.toHaveCount(0);
  await expect(field(again)).toHaveValue('Ainda a escrever');
  await write(again, 'Quarta');
  await expect(again.getByRole('log')).toContainText(/Segunda.*Terceira.*Quarta/s);
  await phone.unroute(commits);
  await expect.poll(() => arrived(club), { timeout: 40_000 }).toEqual([...before, ...written, 'Quarta']);
  await expect(waiting(again)).toHaveCount(0);
  await expect(again.getByRole('log').getByText('Segunda', { exact: true })).toHaveCount(1);
});

test('sends the next message as soon as the previous one is stored', async ({ visitAs }) => {
  const page = await visitAs('ana');
  await open(page);
  // After each write, the app asks whether its live queries are up to date. Delay these questions.
  await page.route('**/Listen/channel*', async (route) => {
    if (route.request().method() === 'POST') await new Promise((resolve) => setTimeout(resolve, 2500));
    await route.continue().catch(() => undefined);
  });
  for (const text of ['Primeira', 'Segunda']) {
    await typeInto(field(page), text);
    await field(page).press('Enter');
    await expect(page.getByRole('log').getByText(text, { exact: true })).toBeVisible();
    await expect(waiting(page)).toHaveCount(0);
  }
});

test('sends all messages once and in order on a slow phone, although others are faster for 25 seconds', async ({
  club,
  visitAs,
}) => {
  const before = await arrived(club);
  const [page, bruno] = [await visitAs('ana'), await visitAs('bruno')];
  await open(page);
  await open(bruno);
  const fasterUntil = Date.now() + 25_000;
  let others = 0;
  await page.route(/documents:(batchGet|commit)/, async (route) => {
    // Another message between the read and the commit takes the number that this one wanted.
    const isMessage = /:commit/.test(route.request().url()) && /Primeira/.test(route.request().postData() ?? '');
    if (isMessage && Date.now() < fasterUntil) {
      await write(bruno, `Outra ${++others}`);
      await expect(waiting(bruno)).toHaveCount(0);
    }
    await new Promise((resolve) => setTimeout(resolve, 500));
    await route.continue().catch(() => undefined);
  });
  const written = ['Primeira', 'Segunda', 'Terceira'];
  await write(page, ...written);
  await expect.poll(() => arrived(club), { timeout: 90_000 }).toEqual([...before, ...written]);
  await expect(waiting(page)).toHaveCount(0);
  await expect(field(page)).toHaveValue('');
  expect(others).toBeGreaterThan(1);
});

/** Opens the conversation in two tabs of one browser. */
async function openInTwoTabs(visitAs: Visits['visitAs']): Promise<readonly [Page, Page]> {
  const one = await visitAs('ana');
  await open(one);
  const two = await one.context().newPage();
  await two.goto('/app/home');
  await open(two);
  return [one, two];
}

test('keeps the order of messages that were written in two tabs without a connection', async ({ club, visitAs }) => {
  const before = await arrived(club);
  const [one, two] = await openInTwoTabs(visitAs);
  await one.context().setOffline(true);
  const written = ['Primeira', 'Segunda', 'Terceira', 'Quarta'];
  for (const [index, text] of written.entries()) {
    const [from, to] = index % 2 === 0 ? [one, two] : [two, one];
    await write(from, text);
    await expect(to.getByRole('log')).toContainText(text);
  }
  await one.context().setOffline(false);
  await expect.poll(() => arrived(club), { timeout: 30_000 }).toEqual([...before, ...written]);
  for (const page of [one, two]) await expect(waiting(page)).toHaveCount(0);
});

test('does not send a message from another tab after its text was offered again', async ({ club, visitAs }) => {
  const before = await arrived(club);
  const [one, two] = await openInTwoTabs(visitAs);
  await one.context().setOffline(true);
  await write(one, 'Primeira');
  await expect(two.getByRole('log')).toContainText('Primeira');
  await write(two, 'Segunda');
  // Only the first message is refused, at once, whichever tab sends it.
  for (const tab of [one, two]) await tab.evaluate(() => Object.assign(globalThis, { TOVALO_ROWS_TAKE: 0 }));
  await club.fail('commit', 'permission-denied');
  await one.context().setOffline(false);
  await expect(field(one)).toHaveValue('Primeira');
  await expect.poll(() => arrived(club)).toEqual([...before, 'Segunda']);
});

test('keeps an unsent message for its author only, and shows its text if the channel now refuses it', async ({
  club,
  visitAs,
}) => {
  const before = await arrived(club);
  const page = await visitAs('ana');
  await open(page);
  await page.route(commits, (route) => route.abort());
  await write(page, 'Só da Ana');
  await page.locator('#tab-button-profile').click();
  await page.getByRole('button', { name: 'Terminar sessão' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Terminar sessão' }).click();
  await page.waitForURL('**/auth/login');
  await page.unroute(commits);
  await signIn(page, 'bruno@clube.test');
  await page.waitForURL('**/app/home');
  await open(page);
  await expect(page.getByRole('log')).toContainText('Levo eu as bolas');
  await expect(page.getByText('Só da Ana')).toHaveCount(0);
  expect(await arrived(club)).toEqual(before);

  await page.locator('#tab-button-profile').click();
  await page.getByRole('button', { name: 'Terminar sessão' }).click();
  await page.waitForURL('**/auth/login');
  await club.write(`chats/${division}`, { ...(await club.document(`chats/${division}`)), writeMode: 'admins' });
  await signIn(page, 'ana@clube.test');
  await page.waitForURL('**/app/home');
  await page.locator('ion-tab-button[tab=chats]').click();
  await page
    .locator('app-channel-list')
    .getByRole('button', { name: /Divisão 1/ })
    .click();
  await expect(page.locator('app-unsent')).toContainText('Só da Ana');
  expect(await arrived(club)).toEqual(before);
});

test('tells a player on home that a message to a match chat, archived meanwhile, was not sent', async ({
  club,
  visitAs,
}) => {
  const page = await visitAs('ana', { path: matchPath(played) });
  await startChannel(page);
  const phone = page.context();
  await phone.setOffline(true);
  await write(page, 'Levo as bolas', 'E a água');
  await expect(waiting(page)).toHaveCount(2);
  await page.close();
  const path = `chats/${channelOf(played)}`;
  await club.write(path, { ...(await club.document(path)), status: 'archived' });
  await phone.setOffline(false);

  const home = await phone.newPage();
  await home.goto('/app/home');
  const question = home.getByRole('alertdialog');
  await expect(question).toContainText('Este canal está arquivado. A tua mensagem “Levo as bolas” não foi enviada.');
  await expectAccessible(home);
  await question.getByRole('button', { name: 'Agora não' }).click();
  await home.reload();
  await expect(home.locator('app-home [data-ready]')).toBeVisible();
  await home.waitForTimeout(3000);
  await expect(question).toHaveCount(0);
  await home.goto(`${chatPath(played)}&history=archived`);
  await expect(home.locator('app-unsent blockquote')).toHaveText('Levo as bolas\nE a água');
});

test('lets a player save the photos that a match chat, archived meanwhile, has refused', async ({ club, visitAs }) => {
  const page = await visitAs('ana', { path: matchPath(played) });
  await startChannel(page);
  const phone = page.context();
  await phone.setOffline(true);
  await choosePicture(page);
  await field(page).press('Enter');
  await choosePicture(page);
  await write(page, 'O nosso campo');
  await expect(waiting(page)).toHaveCount(2);
  await expect.poll(() => keptFiles(page)).toBe(2);
  await page.close();
  const path = `chats/${channelOf(played)}`;
  await club.write(path, { ...(await club.document(path)), status: 'archived' });
  await phone.setOffline(false);

  const later = await phone.newPage();
  await later.goto('/app/home');
  const question = later.getByRole('alertdialog');
  await expect(question).toContainText('Este canal está arquivado. A tua mensagem “tovalo-login-logo.png” não foi');
  await question.getByRole('button', { name: 'Abrir chat' }).click();
  const unsent = later.locator('app-unsent');
  await expect(unsent.locator('blockquote')).toHaveText('O nosso campo');
  await expect(unsent.getByRole('img', { name: 'tovalo-login-logo.png' })).toHaveCount(2);
  await expectAccessible(later);
  const saving = later.waitForEvent('download');
  await unsent.getByRole('button', { name: 'Guardar no dispositivo' }).last().click();
  expect((await saving).suggestedFilename()).toBe('tovalo-login-logo.png');
});

test('says that the chat of a photo was deleted with its season', async ({ club, visitAs }) => {
  const page = await visitAs('ana', { path: matchPath(played) });
  await startChannel(page);
  await page.context().setOffline(true);
  await choosePicture(page);
  await field(page).press('Enter');
  await expect(waiting(page)).toHaveCount(1);
  await club.call('olga', 'resetLeagueSeason', { leagueId: 'liga-de-verao', seasonId: season });
  await page.context().setOffline(false);
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('Esta conversa já não existe. A tua mensagem “tovalo-login-logo.png” não foi');
});

test('tells a player who has left the conversation that a message was refused, and opens it again', async ({
  club,
  visitAs,
}) => {
  const page = await visitAs('ana', { path: matchPath(played) });
  await startChannel(page);
  await page.context().setOffline(true);
  await write(page, 'Levo as bolas', 'E a água');
  await page.getByRole('button', { name: 'Voltar às conversas' }).click();
  const path = `chats/${channelOf(played)}`;
  await club.write(path, { ...(await club.document(path)), status: 'archived' });
  await page.context().setOffline(false);
  const question = (on: Page) => on.getByRole('alertdialog');
  await expect(question(page)).toContainText('A tua mensagem “Levo as bolas” não foi enviada.');
  await expect(question(page)).toHaveCount(1);
  // The user closes the app before answering.
  const later = await page.context().newPage();
  await page.close();
  await later.goto('/app/home');
  await expect(question(later)).toContainText('A tua mensagem “Levo as bolas” não foi enviada.');
  await question(later).getByRole('button', { name: 'Abrir chat' }).click();
  await expect(later.locator('app-unsent blockquote')).toHaveText('Levo as bolas\nE a água');
});

for (const [where, isTwice] of [
  ['an open conversation', false],
  ['two tabs', true],
] as const) {
  test(`puts refused messages back in their order in ${where}, before what was typed since`, async ({
    club,
    visitAs,
  }) => {
    const page = await visitAs('ana');
    await open(page);
    const tabs = [page];
    if (isTwice) {
      const other = await page.context().newPage();
      await other.goto('/app/home');
      await open(other);
      tabs.push(other);
    }
    await page.context().setOffline(true);
    await write(page, 'Primeira', 'Segunda', 'Terceira');
    await typeInto(field(page), 'Ainda a escrever');
    const path = `chats/${division}`;
    await club.write(path, { ...(await club.document(path)), writeMode: 'admins' });
    await page.context().setOffline(false);
    for (const tab of tabs) {
      const text = tab.locator('app-unsent blockquote');
      await expect(text).toHaveText(/^Primeira\nSegunda\nTerceira\nAinda a escrever$/, { timeout: 30_000 });
      await expect(waiting(tab)).toHaveCount(0);
    }
  });
}

test('keeps a sent message that the full device can not store in the field after a restart', async ({ visitAs }) => {
  const page = await visitAs('ana');
  await open(page);
  await typeInto(field(page), 'Levo as bolas');
  await fillStorage(page);
  const phone = page.context();
  await phone.setOffline(true);
  await field(page).press('Enter');
  await expect(page.getByRole('log')).toContainText('Levo as bolas');
  await page.close();
  await phone.setOffline(false);
  const later = await phone.newPage();
  await later.goto('/app/home');
  await open(later);
  await expect(field(later)).toHaveValue('Levo as bolas');
});

test('says before a sign-out that a message is lost which the full device can not store', async ({ visitAs }) => {
  const page = await visitAs('ana');
  await open(page);
  await page.route(commits, (route) => route.abort());
  await write(page, 'Levo as bolas');
  await fillStorage(page);
  await write(page, 'E a água');
  await signOut(page);
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText(/1 mensagem tua\s+Fica guardado.*1 mensagem tua\s+Este dispositivo está cheio/s);
});

test('shows the whole text of each refused message to a conversation that the user has left', async ({
  club,
  visitAs,
}) => {
  const page = await visitAs('ana');
  await open(page);
  const phone = page.context();
  await phone.setOffline(true);
  const long = `Proponho trocar o jogo de quinta para sexta às 20h no campo 3, ${'porque a Carla tem consulta, '.repeat(3)}certo?`;
  await write(page, long, 'E a água');
  await page.close();
  for (const { id, data } of await club.collection('divisionMembers')) {
    const isPlace = data['userId'] === 'ana' && String(data['divisionId']).endsWith('verao-season-1-division-1');
    if (isPlace)
      await club.write(`divisionMembers/${id}`, { ...data, divisionId: 'liga-de-verao-season-1-division-2' });
  }
  await phone.setOffline(false);

  const home = await phone.newPage();
  await home.goto('/app/home');
  const question = home.getByRole('alertdialog');
  for (const text of [long, 'E a água']) {
    await expect(question).toContainText(`“${text}”`, { timeout: 40_000 });
    await question.getByRole('button', { name: 'Fechar' }).click();
  }
});

test('sends messages in order after the club was suspended by mistake', async ({ club, visitAs }) => {
  const before = await arrived(club);
  const page = await visitAs('ana');
  await open(page);
  await page.context().setOffline(true);
  const written = ['Primeira', 'Segunda'];
  await write(page, ...written);
  const path = 'clubAccounts/clube-marlume';
  const account = await club.document(path);
  await club.write(path, { ...account, status: 'suspended', active: false });
  await page.context().setOffline(false);
  // Longer than the app retries a refused write.
  await page.waitForTimeout(16_000);
  expect(await arrived(club)).toEqual(before);
  await club.write(path, account);
  await expect.poll(() => arrived(club), { timeout: 30_000 }).toEqual([...before, ...written]);
});

test('sends a message of a club member without a league after a restart', async ({ club, visitAs }) => {
  const card = await club.document('clubPlayers/clube-marlume__player__ana');
  const id = 'clube-marlume__player__nuno';
  const email = 'nuno@clube.test';
  const nuno = { userId: 'nuno', displayName: 'Nuno Lima', email, normalizedEmail: email, activeLeagueIds: [] };
  await club.write(`clubPlayers/${id}`, { ...card, id, ...nuno });
  const page = await visitAs('nuno', { path: '/app/chats' });
  const general = (on: Page) => on.locator('app-channel-list').getByRole('button', { name: /Geral/ });
  await general(page).click();
  const phone = page.context();
  await expect(field(page)).toBeVisible();
  await phone.setOffline(true);
  await write(page, 'Olá, sou novo');
  await expect(waiting(page)).toHaveCount(1);
  await page.close();
  await phone.setOffline(false);
  const later = await phone.newPage();
  await later.goto('/app/chats');
  const texts = async () => (await club.collection('messages')).map(({ data }) => data['text']);
  await expect.poll(texts, { timeout: 30_000 }).toContain('Olá, sou novo');
});

test('syncs drafts between two tabs', async ({ visitAs }) => {
  const one = await visitAs('ana');
  await open(one);
  const phone = one.context();
  const two = await phone.newPage();
  await two.goto('/app/home');
  await open(two);
  await typeInto(field(one), 'Para a divisão');
  await expect(field(two)).toHaveValue('Para a divisão');
  await two.getByRole('button', { name: 'Voltar às conversas' }).click();
  await two.locator('app-channel-list').getByRole('button', { name: /Geral/ }).click();
  await typeInto(field(two), 'Para todos');
  await typeInto(field(one), 'Para a divisão toda');
  await one.close();
  await two.close();

  const later = await phone.newPage();
  await later.goto('/app/home');
  await open(later);
  await expect(field(later)).toHaveValue('Para a divisão toda');
  await later.getByRole('button', { name: 'Voltar às conversas' }).click();
  await later.locator('app-channel-list').getByRole('button', { name: /Geral/ }).click();
  await expect(field(later)).toHaveValue('Para todos');
});

test('keeps a draft in another tab while a picture is being sent', async ({ club, visitAs }) => {
  const before = await arrived(club);
  const one = await visitAs('ana');
  await open(one);
  const two = await one.context().newPage();
  await two.goto('/app/home');
  await open(two);
  const upload = await holdRequests(one, '**/v0/b/**');
  await choosePicture(one);
  await typeInto(field(one), 'Legenda');
  await field(one).press('Enter');
  await expect(field(one)).toHaveValue('');
  await typeInto(field(two), 'Outra coisa');
  await expect(field(one)).toHaveValue('Outra coisa');
  upload();
  await expect.poll(() => arrived(club)).toEqual([...before, 'Legenda']);
  await expect(field(two)).toHaveValue('Outra coisa');
});

test('never sends a picture in the name of the next user, but when its author is back, without their draft', async ({
  club,
  visitAs,
}) => {
  const [before, ofBruno] = [await arrived(club), await arrived(club, 'bruno')];
  const page = await visitAs('ana');
  await open(page);
  const upload = await holdRequests(page, '**/v0/b/**');
  await choosePicture(page);
  await typeInto(field(page), 'Foto da Ana');
  await field(page).press('Enter');
  await expect(field(page)).toHaveValue('');
  await choosePicture(page);
  await expect.poll(() => keptFiles(page)).toBe(2);
  await signOut(page);
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('1 mensagem tua');
  await expect(question).toContainText('O que escreveste e ainda não guardaste nem enviaste perde-se.');
  await question.getByRole('button', { name: 'Terminar sessão' }).click();
  await page.waitForURL('**/auth/login');
  await expect.poll(() => keptFiles(page)).toBe(1);
  await signIn(page, 'bruno@clube.test');
  await open(page);
  await expect(page.getByRole('log')).toContainText('Levo eu as bolas');
  await expect(page.getByText('Foto da Ana')).toHaveCount(0);
  await expect(chosen(page)).toHaveCount(0);
  upload();
  await typeInto(field(page), 'Olá do Bruno');
  await field(page).press('Enter');
  await expect.poll(() => arrived(club, 'bruno')).toEqual([...ofBruno, 'Olá do Bruno']);
  expect(await arrived(club)).toEqual(before);
  // Until the app knows that the message has arrived, the sign-out asks.
  await expect(waiting(page)).toHaveCount(0);

  await signOut(page);
  await page.waitForURL('**/auth/login');
  await signIn(page, 'ana@clube.test');
  await open(page);
  await expect.poll(() => arrived(club), { timeout: 40_000 }).toEqual([...before, 'Foto da Ana']);
  await expect(chosen(page)).toHaveCount(0);
  await expect.poll(() => keptFiles(page)).toBe(0);
});

test('sends a picture once although the app was killed during its upload', async ({ club, visitAs }) => {
  const before = await arrived(club);
  const page = await visitAs('ana');
  await open(page);
  const files = '**/v0/b/**';
  const phone = page.context();
  await phone.route(files, () => undefined);
  const uploading = page.waitForRequest(files);
  await choosePicture(page);
  await typeInto(field(page), 'O campo novo');
  await field(page).press('Enter');
  await expect(field(page)).toHaveValue('');
  await expect(chosen(page)).toHaveCount(0);
  await expect(picture(page)).toBeVisible();
  await expect(page.locator('app-composer')).toContainText('A carregar anexo...');
  await expectAccessible(page);
  await uploading;

  const later = await restartKilled(page);
  await open(later);
  await expect(picture(later)).toBeVisible();
  await expect(waiting(later)).toHaveCount(1);
  await phone.unroute(files);
  await expect.poll(() => arrived(club), { timeout: 60_000 }).toEqual([...before, 'O campo novo']);
  await expect(waiting(later)).toHaveCount(0);
  await expect(picture(later)).toBeVisible();
  await expect.poll(() => keptFiles(later)).toBe(0);
  const [sent] = (await club.collection('messages')).filter(({ data }) => data['text'] === 'O campo novo');
  const { url, thumbnailUrl } = sent?.data['attachment'] as Record<string, string>;
  for (const address of [url, thumbnailUrl]) expect((await later.request.get(address ?? '')).ok()).toBe(true);
});

test('uploads a picture again if the server has deleted it before the phone could send its message', async ({
  club,
  visitAs,
}) => {
  const page = await visitAs('ana');
  await open(page);
  await page.route(commits, (route) => route.abort());
  const nextUpload = () =>
    page.waitForRequest((request) => request.url().includes('thumbnail') && request.method() === 'POST');
  const uploading = nextUpload();
  await choosePicture(page);
  await write(page, 'O campo novo');
  const upload = await uploading;
  await upload.response();
  await page.waitForRequest(commits);
  // The next run of the app finds the file of the first.
  const start = Date.now();
  await page.clock.setFixedTime(start + 13 * 3_600_000);
  const finding = nextUpload();
  await page.reload();
  await (await finding).response();
  await page.waitForRequest(commits);
  const [files = '', thumbnail = ''] = decodeURIComponent(upload.url()).split('?name=');
  const path = thumbnail.replace('.thumbnail.webp', '');
  const headers = { Authorization: (await upload.allHeaders())['authorization'] ?? '' };
  const removal = await page.request.delete(`${files}/${encodeURIComponent(path)}`, { headers });
  expect(removal.status()).toBe(204);
  await page.clock.setFixedTime(start + 24.5 * 3_600_000);
  await nextUpload();
  await page.unroute(commits);
  const sent = async () => (await club.collection('messages')).find(({ data }) => data['text'] === 'O campo novo');
  await expect.poll(sent, { timeout: 60_000 }).toBeDefined();
  const { url } = (await sent())?.data['attachment'] as Record<string, string>;
  expect((await page.request.get(url ?? '')).ok()).toBe(true);
});

test('ends the upload of a picture whose message the user deletes', async ({ club, visitAs }) => {
  const before = await arrived(club);
  const page = await visitAs('ana');
  await open(page);
  const upload = await holdRequests(page, '**/v0/b/**');
  await choosePicture(page);
  await write(page, 'Foto errada');
  const message = page.locator('app-user-message', { hasText: 'Foto errada' });
  await message.getByRole('button', { name: 'Ações da mensagem' }).click();
  await page.getByRole('menuitem', { name: 'Apagar' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Apagar' }).click();
  await expect(message).toHaveCount(0);
  await expect.poll(() => keptFiles(page)).toBe(0);
  upload();
  await write(page, 'Era outra');
  await expect.poll(() => arrived(club)).toEqual([...before, 'Era outra']);
  await page.waitForTimeout(2000);
  expect(await arrived(club)).toEqual([...before, 'Era outra']);
});

test('keeps a chosen picture on a killed phone until it is sent or removed', async ({ club, visitAs }) => {
  const before = await arrived(club);
  const page = await visitAs('ana');
  await open(page);
  await typeInto(field(page), 'O campo novo');
  await choosePicture(page);
  await expect(chosen(page)).toBeVisible();
  await expect.poll(() => keptFiles(page)).toBe(1);

  const later = await restartKilled(page);
  await open(later);
  await expect(chosen(later)).toBeVisible();
  await expect(field(later)).toHaveValue('O campo novo');
  await field(later).press('Enter');
  await expect.poll(() => arrived(club)).toEqual([...before, 'O campo novo']);
  await expect(picture(later)).toBeVisible();
  await expect.poll(() => keptFiles(later)).toBe(0);

  await choosePicture(later);
  await expect.poll(() => keptFiles(later)).toBe(1);
  await later.locator('.chat-composer').getByRole('button', { name: 'Fechar' }).click();
  await expect.poll(() => keptFiles(later)).toBe(0);
  await later.reload();
  await open(later);
  await expect(chosen(later)).toHaveCount(0);
});

test('keeps the order of pictures and texts, but texts pass a slow upload, which continues after an outage', async ({
  club,
  visitAs,
}) => {
  const before = await arrived(club);
  const page = await visitAs('ana');
  await open(page);
  await choosePicture(page);
  await write(page, 'Primeira', 'Segunda');
  await expect.poll(() => arrived(club)).toEqual([...before, 'Primeira', 'Segunda']);

  const phone = page.context();
  const line = { offline: false, latency: 50, downloadThroughput: -1 };
  const tools = await phone.newCDPSession(page);
  await tools.send('Network.emulateNetworkConditions', { ...line, uploadThroughput: 60_000 });
  const commands: string[] = [];
  phone.on('request', (request) => commands.push(request.headers()['x-goog-upload-command'] ?? ''));
  await page.getByRole('button', { name: 'Adicionar anexo' }).click();
  const regulation = { name: 'regulamento.pdf', mimeType: 'application/pdf', buffer: Buffer.alloc(1_500_000, 'x') };
  await page.locator('input[type=file]').last().setInputFiles(regulation);
  await write(page, 'O regulamento', 'Vejam a página 3');
  await expect.poll(() => arrived(club)).toEqual([...before, 'Primeira', 'Segunda', 'Vejam a página 3']);
  await write(page, 'E a 5');
  await expect.poll(() => arrived(club)).toEqual([...before, 'Primeira', 'Segunda', 'Vejam a página 3', 'E a 5']);
  await expect(waiting(page)).toHaveCount(1);
  await tools.send('Network.emulateNetworkConditions', { ...line, offline: true, uploadThroughput: 0 });
  await page.waitForTimeout(3000);
  await tools.send('Network.emulateNetworkConditions', { ...line, uploadThroughput: 200_000 });
  const all = [...before, 'Primeira', 'Segunda', 'Vejam a página 3', 'E a 5', 'O regulamento'];
  await expect.poll(() => arrived(club), { timeout: 90_000 }).toEqual(all);
  expect(commands.filter((command) => command === 'start')).toHaveLength(1);
});

test('puts refused pictures back into the field, one after the other', async ({ club, visitAs }) => {
  const page = await visitAs('ana');
  await open(page);
  await page.context().setOffline(true);
  for (const text of ['Primeira', 'Segunda']) {
    await choosePicture(page);
    await write(page, text);
  }
  await expect(waiting(page)).toHaveCount(2);
  await club.fail('commit', 'permission-denied', 100);
  await page.evaluate(() => Object.assign(globalThis, { TOVALO_ROWS_TAKE: 0 }));
  await page.context().setOffline(false);
  const explained = page.getByText('Não foi possível enviar o anexo');
  await expect(explained).toBeVisible();
  await page.getByRole('button', { name: 'Entendi' }).click();
  await expect(field(page)).toHaveValue('Primeira');
  await expect(chosen(page)).toBeVisible();
  await expect(explained).toBeHidden();
  await club.fail('commit', 'permission-denied', 0);
  await field(page).press('Enter');
  await expect(field(page)).toHaveValue('Segunda');
  await expect(chosen(page)).toBeVisible();
  await page.getByRole('button', { name: 'Entendi' }).click();
  await expect(explained).toBeHidden();
  await field(page).press('Enter');
  await expect.poll(async () => (await arrived(club)).slice(-2)).toEqual(['Primeira', 'Segunda']);
});

for (const state of ['missing', 'silent']) {
  test(`sends a picture while IndexedDB is ${state}`, async ({ club, visitAs }) => {
    const before = await arrived(club);
    const page = await visitAs('ana');
    await page.addInitScript((isMissing) => {
      if (isMissing) Object.defineProperty(globalThis, 'indexedDB', { value: undefined, configurable: true });
      else IDBFactory.prototype.open = () => new EventTarget() as IDBOpenDBRequest;
    }, state === 'missing');
    await page.goto('/app/home');
    await open(page);
    await choosePicture(page);
    await write(page, 'O campo novo');
    await expect.poll(() => arrived(club), { timeout: 40_000 }).toEqual([...before, 'O campo novo']);
  });
}

test('tells after a restart that a picture was neither sent nor kept on a full phone', async ({ visitAs }) => {
  const page = await visitAs('ana');
  await open(page);
  await typeInto(field(page), 'O campo novo');
  await page.evaluate(() => {
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('No room.', 'QuotaExceededError');
    };
  });
  await choosePicture(page);
  await expect(page.getByText('Mantém a app aberta até o ficheiro ser enviado.')).toBeVisible();
  await expect(chosen(page)).toBeVisible();
  const lost = page.getByText('tovalo-login-logo.png não foi enviado nem ficou guardado.');
  await page.goto('/app/home');
  await open(page);
  await expect(lost).toBeVisible();
  await expect(field(page)).toHaveValue('O campo novo');
  await page.goto('/app/home');
  await open(page);
  await expect(field(page)).toHaveValue('O campo novo');
  await expect(lost).toBeHidden();
});
