import type { Page } from '@playwright/test';

import { expect, test, type Club } from './club';
import { choose, chooseAndConfirm, division, matchPath, played, submit, typeSets } from './match-page';

// Several browsers run at once, and each is slow on a busy machine.
test.use({ actionTimeout: 30_000 });

const question = (page: Page) => page.getByRole('alertdialog');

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
