import type { Locator, Page } from '@playwright/test';

import { expect, expectAccessible, test } from './club';
import { accept, choose, matchPath, played, submit, typeSets } from './match-page';

const openInbox = (page: Page): Promise<void> => page.getByRole('button', { name: 'Abrir notificações' }).click();
const inbox = (page: Page): Locator => page.getByRole('dialog', { name: 'Notificações' });
/** For steps during which several browsers work. */
const soon = { timeout: 30_000 };
const expectTab = (page: Page, name: string) => expect(page.getByRole('tab', { name, exact: true })).toBeVisible(soon);

test('updates the badges, inbox and home of other players when a player submits a result', async ({ visitAs }) => {
  const path = matchPath(played);
  const [ana, bruno, rita] = await Promise.all([visitAs('ana'), visitAs('bruno', { path }), visitAs('rita', { path })]);
  const attention = ana.locator('app-attention-card');
  const matches = ana.locator('app-summary-strip').getByText('Jogos').locator('..');
  await expectTab(ana, 'Home 2');
  await expectTab(ana, 'Chats 5');
  // One match is overdue, and one result waits.
  await expectTab(rita, 'Admin 2');
  await expect(attention).toContainText('Resultado a submeter');
  await expect(matches).toContainText('1/3');
  await openInbox(ana);
  await expect(inbox(ana)).toContainText('Resultado por submeter');
  await expectAccessible(ana);

  await choose(bruno, 'Submeter resultado');
  await typeSets(bruno, '6-4', '6-3');
  await submit(bruno);
  await expect(inbox(ana)).toContainText('Bruno Sá submeteu o resultado para o jogo da Jornada 2.', soon);
  await expect(inbox(ana)).toContainText('1 notificação não lida');
  await expect(attention).toContainText('Bruno Sá submeteu o resultado para o jogo da Jornada 2.');
  await expectTab(rita, 'Admin 2');

  await inbox(ana).getByRole('button', { name: 'Resultado por confirmar' }).click();
  await expect(inbox(ana)).toBeHidden();
  await accept(ana).click();
  await expect(accept(ana)).toBeHidden();
  await ana.getByRole('tab', { name: 'Home 2' }).click();
  await openInbox(ana);
  await expect(inbox(ana)).toContainText('À espera do admin');
  await inbox(ana).getByRole('button', { name: 'Apagar notificação' }).click();
  await expect(inbox(ana)).toContainText('Sem notificações por ler');
  await ana.keyboard.press('Escape');
  await expect(ana.getByRole('button', { name: 'Abrir notificações' })).toBeFocused();

  await choose(rita, 'Validar resultado');
  await rita.getByRole('button', { name: 'Validar', exact: true }).click();
  await expectTab(ana, 'Home 1');
  await expectTab(rita, 'Admin 1');
  await expect(matches).toContainText('2/3');
  await expect(ana.getByRole('region', { name: 'Últimos resultados' })).toContainText('Resultado: 6-4 · 6-3');
  await expect(attention).not.toContainText('Resultado');
});
