/*
 * Follows training classes from both sides, the player's lesson page and the admin's training
 * section, often with both open at once. Data flows from a coach's hours to classes, then to join
 * requests and enrolments, and the tests check that a change on one side shows up on the other
 * without a reload. Steps that are not the subject of a test are taken through `club`, by writing
 * documents or calling server functions as a given user. `club.refuse` makes one kind of operation
 * fail until the function it returns is called.
 */
import { expect, expectAccessible, test } from './club';

const layer = 'dialog.app-dialog:visible';

test('says that the classes did not load, also to a player who is in one', async ({ club, visitAs }) => {
  // The refusal has to be in place before the visit, so that the first load already fails.
  const allow = await club.refuse('listen trainingCoaches');
  const bruno = await visitAs('bruno', { path: '/app/aulas' });
  const page = bruno.locator('app-training');
  await expect(page.getByRole('button', { name: 'Tentar novamente' })).toBeVisible();
  // A failed load must not look like an empty list. The check comes after the retry button has
  // appeared, because it would also pass on a page that is still loading.
  await expect(page).not.toContainText('Sem turmas abertas neste momento');
  await page.getByRole('button', { name: 'As minhas aulas' }).click();
  // The player's own classes must still be listed while the coaches cannot be read.
  await expect(page).toContainText('Turmas confirmadas');
  await allow();
  await page.getByRole('button', { name: 'Tentar novamente' }).click();
  await page.getByRole('button', { name: 'Disponíveis' }).click();
  await expect(page.getByRole('button', { name: /Ver horários/ })).toBeVisible();
});

test('creates classes for a new coach, and accepts only one of two requests for the last spot', async ({
  club,
  visitAs,
}) => {
  const owner = await visitAs('olga', { path: '/app/admin?section=training', width: 1280 });
  const section = owner.locator('app-admin-training-section');
  await section.getByRole('button', { name: 'Adicionar treinador' }).click();
  await owner.locator(layer).getByLabel('Nome').fill('Marta Sol');
  await owner.locator(layer).getByLabel('Descrição').fill('Tática e jogo de rede.');
  await owner
    .locator(layer)
    .getByLabel('Escolher ou alterar fotografia do treinador')
    .setInputFiles('public/assets/brand/tovalo-login-logo.png');
  // Monday 18:00 to 21:00 is preselected. Dragging over the last hour clears it.
  const cell = (name: string) => owner.locator(layer).getByRole('button', { name, exact: true });
  // `mouse.down` presses wherever the pointer is, so the hover must come first. The drag covers
  // the half hours at 20:00 and 20:30, and the one at 19:30 must stay selected.
  await cell('Segunda-feira, 20:00').hover();
  await owner.mouse.down();
  await cell('Segunda-feira, 20:30').hover();
  await owner.mouse.up();
  await expect(cell('Segunda-feira, 19:30')).toHaveAttribute('aria-pressed', 'true');
  await expect(cell('Segunda-feira, 20:30')).toHaveAttribute('aria-pressed', 'false');
  await expectAccessible(owner);

  // After a failed upload, the second attempt must not create another coach.
  const allow = await club.refuse('upload');
  await owner.locator(layer).getByRole('button', { name: 'Guardar treinador' }).click();
  await expect(owner.locator(layer).locator('.notice.bad')).toBeVisible();
  await allow();
  await owner.locator(layer).getByRole('button', { name: 'Guardar treinador' }).click();
  await expect(section.getByText('Treinador guardado com sucesso.')).toBeVisible();
  const coaches = await club.collection('trainingCoaches');
  // Sorting makes the comparison independent of the order in which the coaches are read. A second
  // coach from the repeated save would appear here as an extra pair.
  expect(coaches.map(({ data }) => [data['name'], data['status']]).sort()).toEqual([
    ['Marta Sol', 'active'],
    ['Rui Lobo', 'active'],
  ]);

  // The pattern fixes just the start of the name, so a count after the word does not matter.
  await section.getByRole('tab', { name: /^Turmas/ }).click();
  await section.getByRole('button', { name: 'Criar turmas automaticamente' }).click();
  await owner.locator(layer).getByLabel('Treinador').selectOption('Marta Sol');
  // A single place per class is what makes the two players compete below.
  await owner.locator(layer).getByLabel('Lotação máxima').fill('1');
  // The hours left after the drag, 18:00 to 20:00, give two classes.
  await expect(owner.locator(layer).getByText('2 turmas prontas a criar')).toBeVisible();
  await owner.locator(layer).getByRole('button', { name: 'Criar turmas' }).click();
  await expect(section.getByText('2 turmas criadas automaticamente.')).toBeVisible();
  // Today is Wednesday, so the first lessons are next week.
  const inCalendar = section.locator('app-week-calendar').getByRole('button', { name: /Marta Sol/ });
  await expect(inCalendar).toHaveCount(2);
  await expectAccessible(owner);

  const path = '/app/aulas';
  const [ana, bruno] = [await visitAs('ana', { path }), await visitAs('bruno', { path })];
  for (const player of [ana, bruno]) {
    const coach = player.locator('app-coach-gallery li', { hasText: 'Marta Sol' });
    await coach.getByRole('button', { name: /Ver horários/ }).click();
    await player.getByRole('button', { name: /^Segunda-feira/ }).click();
    await player.getByRole('button', { name: /^18:00/ }).click();
    // Both players pass through the same steps, so the accessibility check runs for one of them.
    if (player === ana) await expectAccessible(player);
    await player.getByRole('button', { name: 'Pedir entrada' }).click();
    await expect(player.getByText('Pedido enviado. A administração do clube será notificada.')).toBeVisible();
  }
  // Withdrawing and asking again must leave one pending request for this player, so that the
  // admin's tab below counts two and not three.
  await ana.getByRole('button', { name: 'Retirar pedido' }).click();
  await expect(ana.getByText('Pedido retirado.')).toBeVisible();
  await expectAccessible(ana);
  await ana.getByRole('button', { name: /^Disponíveis/ }).click();
  await ana.getByRole('button', { name: /^18:00/ }).click();
  await ana.getByRole('button', { name: 'Pedir entrada novamente' }).click();
  await expect(ana.getByText('Pedidos pendentes')).toBeVisible();

  // Accept both requests at the same moment: one succeeds, and the other stays pending.
  await expect(section.getByRole('tab', { name: 'Pedidos 2' })).toBeVisible();
  const requests = await club.collection('clubAccounts/clube-marlume/trainingJoinRequests');
  // `allSettled` keeps both results. `Promise.all` would throw on the rejection that is expected
  // here.
  const outcomes = await Promise.allSettled(
    requests.map(({ id }) =>
      club.call('olga', 'resolveTrainingJoinRequest', {
        clubId: 'clube-marlume',
        requestId: id,
        decision: 'accepted',
      }),
    ),
  );
  // Either request may win, so the outcomes are sorted before they are compared.
  expect(outcomes.map(({ status }) => status).sort()).toEqual(['fulfilled', 'rejected']);
  // Bruno is already enrolled in another class, and that enrolment must not be taken for the new
  // one. It is dropped unless its class is the requested one. Both requests name the same class,
  // so the first is enough to compare with.
  const [joined] = (await club.collection('trainingEnrollments')).filter(
    ({ data }) => data['userId'] !== 'bruno' || data['groupId'] === requests[0]?.data['groupId'],
  );
  // Continues on the page of whichever player got the place.
  const inside = joined?.data['userId'] === 'ana' ? ana : bruno;
  await expect(inside.locator('app-my-classes article', { hasText: 'Marta Sol' }).getByText('Inscrito')).toBeVisible();
  // The count of 1 shows that the losing request was not removed or answered by the failed call.
  await section.getByRole('tab', { name: 'Pedidos 1' }).click();
  await section.getByRole('button', { name: 'Recusar' }).click();
  await owner.getByRole('button', { name: 'Confirmar' }).click();
  await expect(section.getByText('Sem pedidos pendentes')).toBeVisible();
});

test('removes the classes on a coach’s days off from the players’ pages at once', async ({ visitAs }) => {
  const player = await visitAs('bruno', { path: '/app/aulas?groupId=any' });
  // Kept as a locator, so the same field can be read again after the admin has changed the
  // calendar.
  const next = player.locator('app-my-classes dd').nth(1);
  const before = await next.textContent();

  const owner = await visitAs('olga', { path: '/app/admin?section=training', width: 820 });
  await owner.getByRole('button', { name: 'Indisponibilidade' }).click();
  // Takes day and month from the first pair of numbers joined by a slash: "05/01" gives "05" and
  // "01".
  const day = /(\d+)\/(\d+)/.exec(before ?? '');
  // `getMonth` counts from 0, hence the 1. Adding 12 before the remainder handles the turn of the
  // year: from December to a lesson in January it is (1 + 12 - 12) % 12 = 1 click.
  const months = (Number(day?.[2]) + 12 - (new Date().getMonth() + 1)) % 12;
  for (let month = 0; month < months; month++) await owner.getByRole('button', { name: 'Mês seguinte' }).click();
  // The grid also holds days of the neighbouring months, whose numbers could match the same text
  // twice.
  const date = owner.locator(`${layer} .days > button:not(.outside)`);
  // Converting to a number drops a leading zero, so "05" finds "5". The exact match keeps "1" from
  // also finding "11".
  await date.getByText(String(Number(day?.[1])), { exact: true }).click();
  await owner.getByLabel('Motivo a aplicar aos dias selecionados').selectOption('Férias');
  await expectAccessible(owner);
  await owner.getByRole('button', { name: 'Guardar dias' }).click();
  // The player's page was opened before the change and is not reloaded, so the new text has to
  // arrive by itself.
  await expect(next).not.toHaveText(before ?? '');
});

test('marks the time field if a class is outside the coach’s hours', async ({ club, visitAs }) => {
  // The language is set in the user's document as well as for the visit, because the labels below
  // are looked up in English.
  await club.write('users/olga', { ...(await club.document('users/olga')), language: 'en-GB' });
  const owner = await visitAs('olga', { path: '/app/admin?section=training', width: 1280, language: 'en-GB' });
  const section = owner.locator('app-admin-training-section');
  await section.getByRole('tab', { name: /^Classes/ }).click();
  await section.getByRole('button', { name: 'Create manually' }).click();
  await owner.locator(layer).locator('input[type=time]').fill('05:00');
  await owner.locator(layer).getByRole('button', { name: 'Save class' }).click();
  await expect(owner.locator(layer).locator('#training-group-slots-error')).toContainText('The coach is not available');
  // The locator must match a single element, so this also fails if a second field is marked as
  // invalid.
  await expect(owner.locator(layer).locator('[aria-invalid=true]')).toHaveAttribute('type', 'time');
});

test('keeps a class open until the request for it is sent, because only one can be sent at a time', async ({
  visitAs,
}) => {
  const ana = await visitAs('ana', { path: '/app/aulas' });
  // Holds the request back for two seconds, which leaves time to see the dialog while sending is
  // under way. The route must be set before the click that sends the request.
  await ana.route('**/requestTrainingGroupJoin', async (route) => {
    await ana.waitForTimeout(2000);
    await route.continue();
  });
  await ana.getByRole('button', { name: /^Segunda-feira/ }).click();
  await ana.getByRole('button', { name: /^18:00/ }).click();
  await ana.getByRole('button', { name: 'Pedir entrada' }).click();
  await expect(ana.locator(layer).getByRole('button', { name: 'Fechar' })).toBeDisabled();
  // The dialog closes by itself once the request has gone through; nothing here clicks a close
  // button.
  await expect(ana.locator(layer)).toBeHidden();
});

test('shows in an open class that it has moved and its last spot is gone', async ({ club, visitAs }) => {
  const ana = await visitAs('ana', { path: '/app/aulas' });
  await ana.getByRole('button', { name: /^Segunda-feira/ }).click();
  await ana.getByRole('button', { name: /^18:00/ }).click();
  // Waits until the class is open with a free place, so the write below reaches a dialog that is
  // already showing the old state.
  await expect(ana.locator(layer).getByRole('button', { name: 'Pedir entrada' })).toBeVisible();
  const [group] = await club.collection('trainingGroups');
  const [slot] = group!.data['weeklySlots'] as object[];
  // Weekday 2 is Tuesday. Setting the capacity to the number of accepted players leaves no place,
  // whatever that number is.
  const moved = { weeklySlots: [{ ...slot, weekday: 2 }], capacity: group!.data['acceptedCount'], status: 'full' };
  await club.write(`trainingGroups/${group!.id}`, { ...group!.data, ...moved });
  await expect(ana.locator(layer)).toContainText('Terça-feira');
  await expect(ana.locator(layer).getByRole('button', { name: 'Pedir entrada' })).toHaveCount(0);
});

test('asks for a place for each child who uses the account, and names them in the class', async ({ club, visitAs }) => {
  const card = await club.document('clubPlayers/clube-marlume__player__ana');
  for (const displayName of ['Tomás Reis', 'Inês Reis']) {
    // The first letter keeps the ids apart: they end in "T" and "I".
    const id = `clube-marlume__player__${displayName[0]}`;
    // The copy keeps the other fields of Ana's card, so both children count as players on her
    // account, but without any active league.
    await club.write(`clubPlayers/${id}`, { ...card, id, displayName, activeLeagueIds: [] });
  }
  const ana = await visitAs('ana', { path: '/app/aulas' });
  const openClass = async () => {
    await ana.getByRole('button', { name: /^Disponíveis/ }).click();
    const day = ana.getByRole('button', { name: /^Segunda-feira/ });
    // The helper runs twice, and the day may still be unfolded the second time. Clicking it then
    // would fold it and hide the class.
    if ((await day.getAttribute('aria-expanded')) !== 'true') await day.click();
    await ana.getByRole('button', { name: /^18:00/ }).click();
  };
  await openClass();
  await expectAccessible(ana);
  await ana.locator(layer).getByRole('button', { name: 'Pedir entrada · Tomás Reis' }).click();
  await expect(ana.getByText('Treino solicitado · Tomás Reis')).toBeVisible();
  await openClass();
  // A pending request blocks that child alone, so the next step can still ask for the other one.
  await expect(ana.locator(layer).getByRole('button', { name: 'Pedido pendente · Tomás Reis' })).toBeDisabled();
  await ana.locator(layer).getByRole('button', { name: 'Pedir entrada · Inês Reis' }).click();
  await expect(ana.getByText('Treino solicitado · Inês Reis')).toBeVisible();

  const owner = await visitAs('olga', { path: '/app/admin?section=training', width: 1280 });
  await owner.getByRole('tab', { name: /^Pedidos/ }).click();
  await owner
    .locator('app-request-list article', { hasText: 'Inês Reis' })
    .getByRole('button', { name: 'Aceitar' })
    .click();
  await owner.getByRole('button', { name: 'Confirmar' }).click();
  await expect(owner.getByText('Pedido aceite. O jogador será notificado.')).toBeVisible();
  await owner.getByRole('tab', { name: /^Turmas/ }).click();
  await owner.locator('app-week-calendar').getByRole('button', { name: /18:00/ }).first().click();
  await expect(owner.locator(layer).getByRole('listitem').filter({ hasText: 'Inês Reis' })).toBeVisible();
  await owner.locator(layer).getByRole('button', { name: 'Adicionar jogador à turma' }).click();
  const offered = owner.getByRole('dialog', { name: 'Adicionar jogador' }).getByRole('button');
  // Checked before the absence of the other child, because an empty list that is still loading
  // would pass that check too.
  await expect(offered.filter({ hasText: 'Tomás Reis' })).toBeVisible();
  await expect(offered.filter({ hasText: 'Inês Reis' })).toHaveCount(0);
});

test('names a requested class in the player’s language', async ({ club, visitAs }) => {
  const [group] = await club.collection('trainingGroups');
  // The stored name is Portuguese, so the English heading expected below has to be produced when
  // the page displays it.
  expect(group?.data['name']).toBe('Segunda-feira · 18:00');
  await club.call('carla', 'requestTrainingGroupJoin', { clubId: 'clube-marlume', groupId: group?.id });
  await club.write('users/carla', { ...(await club.document('users/carla')), language: 'en-GB' });
  const carla = await visitAs('carla', { path: '/app/aulas', language: 'en-GB' });
  await carla.getByRole('button', { name: /^My classes/ }).click();
  await expect(carla.getByRole('heading', { name: 'Monday · 18:00' })).toBeVisible();
});

test('opens a class request from the inbox, also if the dashboard shows another section', async ({ club, visitAs }) => {
  const [group] = await club.collection('trainingGroups');
  await club.call('carla', 'requestTrainingGroupJoin', { clubId: 'clube-marlume', groupId: group?.id });
  const olga = await visitAs('olga', { path: '/app/home', width: 1280 });
  const bell = olga.getByRole('button', { name: 'Abrir notificações' });
  const inbox = olga.getByRole('dialog', { name: 'Notificações' });
  // Locators are resolved when used, so this one finds the notification both in the first list and
  // later among those already read.
  const request = inbox.getByRole('button', { name: 'Carla Pinto' });
  const requests = olga.locator('app-admin-training-section').getByRole('tab', { name: 'Pedidos 1' });
  await bell.click();
  await request.click();
  await expect(requests).toHaveAttribute('aria-selected', 'true');
  // Moves the dashboard to another section, so the second opening has to switch it back instead of
  // finding the right section already there.
  await olga
    .locator('app-admin-navigation')
    .getByRole('button', { name: /^Jogos/ })
    .click();
  await expect(olga.getByRole('heading', { name: 'Jogos', level: 1 })).toBeVisible();

  await olga.getByRole('tab', { name: 'Home' }).click();
  await bell.click();
  // The first click marked the notification as read, which moved it to this tab.
  await inbox.getByRole('tab', { name: /^Lidas/ }).click();
  await request.click();
  await expect(requests).toHaveAttribute('aria-selected', 'true');
});

test('names the players of a class before it is archived, and notifies them afterwards', async ({ club, visitAs }) => {
  const [group] = await club.collection('trainingGroups');
  const [clubId, groupId] = ['clube-marlume', group!.id];
  await club.call('carla', 'requestTrainingGroupJoin', { clubId, groupId });
  // A request's id joins the class id and the user id with two underscores.
  const answer = { clubId, requestId: `${groupId}__carla`, decision: 'accepted' };
  await club.call('olga', 'resolveTrainingJoinRequest', answer);
  const carla = await visitAs('carla', { path: '/app/home' });
  await carla.getByRole('button', { name: 'Abrir notificações' }).click();
  const inbox = carla.getByRole('dialog', { name: 'Notificações' });
  await expect(inbox).toContainText('Foste aceite na turma');

  const olga = await visitAs('olga', { path: '/app/admin?section=training', width: 1280 });
  const question = olga.getByRole('alertdialog');
  await olga.getByRole('button', { name: 'Arquivar' }).click();
  // This question lists the class together with its players. It is cancelled, because the class is
  // still needed for the second way of archiving.
  await expect(question).toContainText('Segunda-feira · 18:00: Bruno Sá, Carla Pinto');
  await question.getByRole('button', { name: 'Cancelar' }).click();
  await olga.getByRole('tab', { name: /^Turmas/ }).click();
  await olga
    .locator('app-week-calendar')
    .getByRole('button', { name: /Rui Lobo/ })
    .click();
  await olga.locator(layer).getByRole('button', { name: 'Arquivar' }).click();
  await expect(question).toContainText('Perdem o lugar: Bruno Sá, Carla Pinto.');
  await question.getByRole('button', { name: 'Confirmar' }).click();
  // Carla's inbox has been open since before the archiving, so the notice must reach it live.
  // Waiting for it first gives the following check its meaning: the acceptance must then be gone.
  await expect(inbox).toContainText('Turma terminada');
  await expect(inbox).not.toContainText('Foste aceite');
});

test.describe('on a phone in Mexico', () => {
  const timeZone = 'America/Mexico_City';
  // Sets the time zone of the browser pages. The test process keeps its own, which is why the zone
  // is passed to each date call below.
  test.use({ timezoneId: timeZone });

  test('shows a class until it starts', async ({ club, visitAs }) => {
    // Gives the current time and a start 30 minutes later.
    const [now, start] = [0, 30].map((minutes) => new Date(Date.now() + minutes * 60_000)) as [Date, Date];
    // The Swedish format writes dates as year-month-day, so two days can be compared as plain
    // strings.
    const [today, day] = [now, start].map((time) => time.toLocaleDateString('sv-SE', { timeZone }));
    const startTime = start.toLocaleTimeString('sv-SE', { timeZone, hour: '2-digit', minute: '2-digit' });
    // A slot on each of the seven weekdays means that a class starts at this time whatever day it
    // is, with no weekday to work out.
    const weeklySlots = [1, 2, 3, 4, 5, 6, 7].map((weekday) => ({ id: `${weekday}`, weekday, startTime }));
    const [lesson] = await club.collection('trainingGroups');
    await club.write(`trainingGroups/${lesson?.id}`, { ...lesson?.data, weeklySlots });
    const bruno = await visitAs('bruno', { path: '/app/home' });
    const card = bruno.locator('app-upcoming-match', { hasText: 'Rui Lobo' }).first();
    // Near midnight the start falls on the next day: at 23:45 it is 00:15 and "Amanhã" is
    // expected, while at 18:00 it is 18:30 and "Hoje".
    const shown = new RegExp(`${day === today ? 'Hoje' : 'Amanhã'}.*${startTime}`);
    await expect(card).toContainText(shown, { timeout: 40_000 });
  });
});
