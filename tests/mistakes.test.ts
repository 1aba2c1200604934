import type { Locator, Page } from '@playwright/test';

import { chooseFrom, dateIn, expect as expectSoon, signIn, test, typeInto } from './club';
import {
  chatPath,
  chooseAndConfirm,
  chooseInChat,
  coming,
  matchPath,
  startChannel,
  submit,
  typeSets,
} from './match-page';

test.use({ actionTimeout: 45_000 });
const expect = expectSoon.configure({ timeout: 45_000 });

const dialog = (page: Page): Locator => page.locator('dialog.app-dialog:visible');
const alert = (page: Page): Locator => page.getByRole('alertdialog');
const toast = (page: Page): Locator => page.locator('app-action-toast');
const press = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true }).first().click();

const openSection = (page: Page, name: string | RegExp) =>
  page.locator('app-admin-navigation').getByRole('button', { name }).click();

test('lets a new player join despite a list with commas, a wrong email address and a wrong card', async ({
  club,
  visit,
  visitAs,
}) => {
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  const nuno = await visit('/auth/login');
  await openSection(olga, 'Jogadores & Divisões');
  await olga.getByRole('tab', { name: 'Contas & Convites' }).click();
  await press(olga, 'Importar jogadores');
  const pasted = ['Rui Vaz, rui@fora.test, fora da liga', 'Nuno Lima, nuno@trabalho.test, fora da liga'];
  await dialog(olga).getByLabel('Lista de jogadores').fill(pasted.join('\n'));
  await press(dialog(olga), 'Importar jogadores');
  await expect(toast(olga)).toContainText('2 jogadores importados.');
  await olga.getByLabel('Selecionar Nuno Lima para convite').check();
  await press(olga, 'Gerar convites selecionados (1)');
  const invited = olga.locator('app-accounts-tab li', { hasText: 'Nuno Lima' });
  await expect(invited).toContainText(/TVO-\w{5}/);
  const code = /TVO-\w{5}/.exec(await invited.innerText())?.[0] ?? '';

  // Delay the response to the code, so that the sign-in finishes first.
  await nuno.route('**/lookUpClubInviteCode', async (route) => {
    await nuno.waitForTimeout(3000);
    await route.continue();
  });
  await nuno.getByLabel('Tenho código de convite').fill(code);
  await press(nuno, 'Usar');
  await signIn(nuno, 'nuno@clube.test');
  await expect(nuno.getByText('Este convite é para outro email.')).toBeVisible();
  await press(nuno, 'Continuar sem o convite');
  await press(nuno.locator('.row', { hasText: 'Clube Marlume' }), 'Pedir entrada');
  await press(nuno, 'Enviar pedido');
  await expect(nuno.getByText('Pedido enviado a Clube Marlume.')).toBeVisible();

  const requests = olga.getByRole('tab', { name: /^Pedidos de Entrada/ });
  const acceptAs = async (card: string) => {
    await requests.click();
    await press(olga, 'Aceitar');
    await dialog(olga).getByRole('button', { name: card }).click();
    await expect(dialog(olga).getByText('Os nomes não são iguais')).toBeVisible({ visible: card !== 'Nuno Lima' });
    await press(dialog(olga), 'Associar e aceitar');
    await expect(olga.getByText('Sem pedidos pendentes')).toBeVisible();
  };
  await acceptAs('Rui Vaz');
  await olga.getByRole('tab', { name: 'Roster' }).click();
  await typeInto(olga.getByLabel('Pesquisar jogador'), 'rui vaz');
  await press(olga, 'Detalhes: Rui Vaz');
  await press(dialog(olga), 'Separar conta');
  await press(alert(olga), 'Separar conta');
  await expect(dialog(olga).getByRole('button', { name: 'Separar conta' })).toHaveCount(0);
  await press(dialog(olga), 'Fechar');
  await acceptAs('Nuno Lima');

  await press(nuno, 'Entrar em Clube Marlume');
  await nuno.waitForURL('**/app/home');
  const cards = (await club.collection('clubPlayers')).filter(({ data }) => data['userId'] === 'nuno');
  expect(cards).toMatchObject([{ data: { displayName: 'Nuno Lima', accountStatus: 'active' } }]);
});

test('counts a match after a player was removed by mistake and two substitute requests had no effect', async ({
  club,
  visitAs,
}) => {
  const carla = await visitAs('carla', { path: matchPath(coming) });
  await startChannel(carla);
  const others = await Promise.all(['ana', 'bruno', 'duarte'].map((uid) => visitAs(uid, { path: chatPath(coming) })));
  const [ana, bruno, duarte] = others as [Page, Page, Page];
  const rita = await visitAs('rita', { path: '/app/admin', width: 1280 });

  await openSection(rita, 'Jogadores & Divisões');
  await chooseFrom(rita.getByLabel('Mover: Duarte Luz'), 'Mover para fora da liga');
  await press(dialog(rita), 'Confirmar saída');
  await press(duarte, 'Voltar às conversas');
  await press(rita, 'Volta: Duarte Luz');
  await press(alert(rita), 'Volta: Duarte Luz');
  await press(duarte.locator('app-channel-list'), /Ana . Duarte vs/);
  await expect(duarte.getByText('Pedido encerrado')).toBeVisible();

  await chooseAndConfirm(bruno, 'Pedir substituto', 'Carla Pinto escolhe quem joga por ti');
  await press(bruno, 'Retirar pedido');
  await expect(carla.getByText('Pedido encerrado')).toHaveCount(2);

  const day = dateIn(6);
  await chooseInChat(bruno, 'Alterar data');
  await bruno.getByLabel('Data', { exact: true }).fill(day);
  await bruno.getByLabel('Hora', { exact: true }).fill('20:00');
  await press(bruno, 'Submeter alteração');
  await press(ana, 'Aceitar alteração');
  await expect(bruno.getByText('1/3 jogadores aceitaram')).toBeVisible();
  await press(bruno, 'Retirar pedido');
  await expect(alert(bruno)).toContainText('Quem já aceitou a nova data teria de voltar a aceitá-la.');
  await press(alert(bruno), 'Cancelar');
  for (const page of [carla, duarte]) await press(page, 'Aceitar alteração');
  await openSection(rita, /^Jogos/);
  const request = rita.locator('app-reschedule-request');
  await expect(request).toContainText('3/3 jogadores aceitaram');
  await request.getByRole('link', { name: 'Reagendar' }).click();
  await expect(rita.getByLabel('Data do jogo')).toHaveValue(day);
  await press(rita, 'Guardar alterações');
  await expect(ana.getByRole('log')).toContainText('Jogo reagendado');
  const set = { scheduledDate: day, scheduledStartTime: '20:00', rescheduleMeta: { status: 'scheduled' } };
  expect(await club.document(`matches/${coming}`)).toMatchObject(set);

  // The request stays unanswered, so carla plays.
  await chooseAndConfirm(carla, 'Pedir substituto', 'Bruno Sá escolhe quem joga por ti');
  await expect(bruno.getByText('Seleciona um substituto elegível')).toBeVisible();
  await chooseInChat(bruno, 'Submeter resultado');
  await typeSets(bruno, '3-6', '4-6');
  await submit(bruno);
  await press(alert(bruno), 'Continuar');
  // The app asks, because the scheduled day is in the future.
  await press(alert(bruno), 'Sim, é deste jogo');
  for (const page of [ana, carla, duarte]) await press(page, 'Concordar com resultado');
  await expect(carla.getByText('Resultado final validado', { exact: true })).toBeVisible();
  await carla.getByRole('tab', { name: 'Liga' }).click();
  await expect(carla.getByRole('row', { name: /Carla Pinto 2 1 1 4 0/ })).toBeVisible();
});
