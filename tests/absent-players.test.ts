import type { Page } from '@playwright/test';

import { expect, expectAccessible, test, type Club } from './club';
import {
  chatPath,
  choose,
  chooseAndConfirm,
  chooseInChat,
  coming,
  division,
  matchPath,
  played,
  startChannel,
  submit,
  typeSets,
} from './match-page';

// Several browsers run at once, and each is slow on a busy machine.
test.use({ actionTimeout: 30_000 });

const question = (page: Page) => page.getByRole('alertdialog');

/** Presses the back button of an Android phone. Returns whether the chat leaves it to the topmost dialog. */
const isBackFree = (page: Page) =>
  page.evaluate(() => window.dispatchEvent(new CustomEvent('tovalo-app-back', { cancelable: true })));

const reviewOf = (page: Page, round: string) =>
  page
    .locator('app-review-panel app-match-row', { hasText: `Divisão 1 · ${round}` })
    .getByRole('button', { name: 'Validar' });

async function chooseSubstitute(page: Page, name: RegExp): Promise<void> {
  const picker = page.getByRole('dialog', { name: 'Adicionar substituto' });
  await picker.getByRole('button', { name }).click();
  await picker.getByRole('button', { name: 'Adicionar', exact: true }).click();
  // The substitute plays another match at the same time.
  await question(page).getByRole('button', { name: 'Escolher mesmo assim' }).click();
  await expect(picker).toBeHidden();
}

async function removeAccount(club: Club, uid: string): Promise<void> {
  const accounts = {
    [`clubPlayers/clube-marlume__player__${uid}`]: '',
    [`divisionMembers/${division}-${uid}`]: `local-player-${uid}`,
  };
  for (const [path, userId] of Object.entries(accounts)) {
    await club.write(path, { ...(await club.document(path)), userId });
  }
}

test('gives no points to an absent player without an account, for whom an admin has asked', async ({
  club,
  visitAs,
}) => {
  await removeAccount(club, 'bruno');
  const rita = await visitAs('rita', { path: matchPath(played) });
  await choose(rita, 'Escolher substituto');
  await chooseAndConfirm(rita, 'Pedir substituto: Bruno', 'Podes escolher a seguir quem joga por Bruno Sá.');
  await expect(rita.getByRole('log')).toContainText('É preciso um substituto para Bruno Sá neste jogo.');
  await rita.getByRole('button', { name: 'Retirar pedido' }).click();
  await expect(rita.getByText('Pedido encerrado')).toBeVisible();
  await chooseAndConfirm(rita, 'Pedir substituto: Bruno', 'Bruno Sá');
  await rita.getByRole('button', { name: 'Adicionar substituto' }).click();
  await chooseSubstitute(rita, /Gil Nunes/);
  await expect(rita.getByText('Substituto: Gil Nunes')).toBeVisible();

  await rita.goto(matchPath(played));
  await choose(rita, 'Submeter resultado');
  await typeSets(rita, '3-6', '4-6');
  await submit(rita);
  await choose(rita, 'Validar resultado');
  await rita.getByRole('dialog').getByRole('button', { name: 'Validar' }).click();
  await expect(rita.getByText('Final', { exact: true })).toBeVisible();
  await rita.getByRole('tab', { name: 'Liga' }).click();
  // The match counts for Duarte, but not for Bruno.
  await expect(rita.getByRole('row', { name: /Bruno Sá 1 1 0 3/ })).toBeVisible();
  await expect(rita.getByRole('row', { name: /Duarte Luz 2 1 1 4/ })).toBeVisible();
});

test('tells the partner who chooses a substitute apart from a namesake', async ({ club, visitAs }) => {
  for (const { id, data } of await club.collection('clubPlayers')) {
    const namesake = { displayName: 'Rui Sá', nickname: data['displayName'] };
    await club.write(`clubPlayers/${id}`, { ...data, ...namesake });
  }
  const bruno = await visitAs('bruno', { path: matchPath(played) });
  await startChannel(bruno);
  await chooseAndConfirm(bruno, 'Pedir substituto', 'Rui Sá (Duarte Luz) escolhe quem joga por ti');
  await expect(bruno.getByText('A aguardar escolha de Rui Sá (Duarte Luz)')).toBeVisible();
});

test('asks before a result ends a request for a substitute', async ({ club, visitAs }) => {
  const bruno = await visitAs('bruno', { path: matchPath(played) });
  await startChannel(bruno);
  await chooseAndConfirm(bruno, 'Comunicar ausência', 'Duarte Luz escolhe quem joga por ti');
  const duarte = await visitAs('duarte', { path: chatPath(played) });
  const chooseFirst = question(duarte).getByRole('button', { name: 'Escolher substituto' });
  const picker = duarte.getByRole('dialog', { name: 'Adicionar substituto' });
  await chooseInChat(duarte, 'Submeter resultado');
  await typeSets(duarte, '3-6', '4-6');
  await submit(duarte);
  await chooseFirst.click();
  await expect(picker).toBeVisible();
  expect(await isBackFree(duarte)).toBe(false);
  await expect(picker).toBeHidden();

  await duarte.goto(matchPath(played));
  await choose(duarte, 'Submeter resultado');
  await typeSets(duarte, '3-6', '4-6');
  await submit(duarte);
  await expect(question(duarte)).toContainText('Se jogou outra pessoa da liga, escolhe-a primeiro.');
  await chooseFirst.click();
  await duarte.getByRole('button', { name: 'Adicionar substituto' }).click();
  await chooseSubstitute(duarte, /Gil Nunes/);
  await duarte.getByRole('button', { name: 'Submeter resultado' }).click();
  await expect(duarte.getByRole('textbox', { name: 'Set 1' }).last()).toHaveValue('6');
  await submit(duarte);
  await expect.poll(async () => (await club.document(`matches/${played}`))['status']).toBe('submitted');

  const rita = await visitAs('rita', { path: '/app/admin', width: 1280 });
  await reviewOf(rita, 'Jornada 2').click();
  await expect(question(rita)).not.toContainText('Foi pedido um substituto');
  await question(rita).getByRole('button', { name: 'Validar' }).click();
  await rita.getByRole('tab', { name: 'Liga' }).click();
  await expect(rita.getByRole('row', { name: /Bruno Sá 1 1 0 3/ })).toBeVisible();
  await expect(rita.getByRole('row', { name: /Duarte Luz 2 1 1 4/ })).toBeVisible();
});

test('warns opponents and admins of a player who gets the points without a substitute', async ({ club, visitAs }) => {
  const bruno = await visitAs('bruno', { path: matchPath(played) });
  await startChannel(bruno);
  await chooseAndConfirm(bruno, 'Pedir substituto', 'Duarte Luz escolhe quem joga por ti');
  await expect(bruno.getByText('A aguardar escolha de Duarte Luz')).toBeVisible();
  // Ana can choose a substitute for her partner, but not for Bruno.
  const asked = await club.document(`matches/${played}`);
  const [request] = asked['substitutions'] as [object];
  const withdrawal = { id: 's', origin: 'season_withdrawal', replacedPlayerId: 'clube-marlume__player__carla' };
  await club.write(`matches/${played}`, { ...asked, substitutions: [request, { ...request, ...withdrawal }] });
  const ana = await visitAs('ana', { path: matchPath(played) });
  await choose(ana, 'Submeter resultado');
  await typeSets(ana, '3-6', '4-6');
  await submit(ana);
  await expect(question(ana)).toContainText('pede antes ao parceiro ou a um admin');
  await question(ana).getByRole('button', { name: 'Cancelar' }).click();
  await ana.goto(chatPath(played));
  await ana.getByRole('button', { name: 'Submeter resultado' }).click();
  await submit(ana);
  await expect(question(ana)).toContainText('Continuar sem substituto?');
  await expectAccessible(ana);
  expect(await isBackFree(ana)).toBe(true);
  await question(ana).getByRole('button', { name: 'Continuar' }).click();
  const duarte = await visitAs('duarte', { path: chatPath(played) });
  await duarte.getByRole('button', { name: 'Concordar com resultado' }).click();
  await expect(duarte.getByText('Resultado confirmado', { exact: true })).toBeVisible();
  const { status, score, workflowMeta, substitutions } = await club.document(`matches/${played}`);
  const agreed = { status, score, workflowMeta, substitutions };
  await club.write(`matches/${coming}`, { ...(await club.document(`matches/${coming}`)), ...agreed });

  // Without the open request, a result that a player has accepted takes a single tap.
  const rita = await visitAs('rita', { path: '/app/admin', width: 1280 });
  for (const round of ['Jornada 2', 'Jornada 3']) {
    await reviewOf(rita, round).click();
    await expect(question(rita)).toContainText('por isso Bruno Sá pontua neste jogo');
    await question(rita).getByRole('button', { name: 'Está certo, validar' }).click();
    await expect(reviewOf(rita, round)).toBeHidden();
  }
});
