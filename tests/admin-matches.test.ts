import type { Page } from '@playwright/test';

import { dateIn, expect, expectAccessible, test } from './club';
import { accept, chatPath, choose, chooseInChat, matchPath, played, submit, typeSets } from './match-page';

const patient = { timeout: 40_000 };

async function openMatches(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Navegação' }).click(patient);
  await page.getByRole('button', { name: /^Jogos/ }).click();
}

test('lets an admin start a season on a phone, and shows players their matches', async ({ club, visitAs }) => {
  await club.delayRows();
  const [waiting, returning] = await Promise.all([visitAs('ana'), visitAs('ana')]);
  for (const ana of [waiting, returning]) {
    await ana.getByRole('button', { name: 'Liga de Verão' }).click(patient);
    await ana.getByRole('button', { name: 'Liga Noturna' }).click();
    await expect(ana.getByText('Sem jogos futuros')).toBeVisible(patient);
  }
  const olga = await visitAs('olga', { path: '/app/admin' });
  await openMatches(olga);
  const search = olga.getByRole('searchbox');
  await search.fill('Eva', patient);
  await olga.getByRole('button', { name: 'Liga Noturna' }).click();
  await expect(search).toHaveValue('');
  await olga.getByRole('button', { name: 'Rever e iniciar calendário' }).click(patient);
  const dialog = olga.locator('dialog.app-dialog:visible');
  await expect(dialog.getByLabel('Data de início')).toBeVisible();
  for (const day of await dialog.locator('.days button').all()) {
    if ((await day.getAttribute('aria-pressed')) === 'false') await day.click();
  }
  await dialog.getByLabel('Data de início').fill(dateIn(1));
  await expect(dialog.getByText('já hoje ou amanhã')).toBeVisible();
  // Hidden before the field loses the focus. Otherwise the first click on the button below would miss it.
  await dialog.getByLabel('Data de início').fill(dateIn(2));
  await expect(dialog.getByText('já hoje ou amanhã')).toBeHidden();
  // On some weekdays the other league uses the courts until 20:30.
  await dialog.getByLabel('Hora base').fill('21:00');
  await dialog.getByRole('button', { name: 'Alterar campos' }).click();
  await olga.getByRole('tab', { name: 'Campos' }).click();
  await olga.getByRole('button', { name: 'Adicionar campo' }).click();
  await olga.getByRole('button', { name: 'Guardar alterações' }).click();
  await olga.getByRole('button', { name: 'Aplicar já' }).click();
  await expect(olga.getByText('Regras aplicadas a esta época')).toBeVisible();
  await openMatches(olga);
  await olga.getByRole('button', { name: 'Rever e iniciar calendário' }).click(patient);
  await expect(dialog.getByLabel('Data de início')).toHaveValue(dateIn(2));
  await expect(dialog.locator('.days').getByRole('button', { pressed: true })).toHaveCount(7);
  await expectAccessible(olga);
  await dialog.getByRole('button', { name: 'Gerar calendário e iniciar época' }).click();
  await expect(olga.getByText('6 jornadas, 6 jogos e canais das divisões criados.')).toBeVisible(patient);
  await expect(olga.getByRole('button', { name: 'Rever e iniciar calendário' })).toBeHidden();

  // This device has cached the league without matches, and the rows for the new ones are late.
  await returning.reload();
  const id = 'liga-noturna-season-1-division-1';
  expect(await club.document(`matches/${id}-round-1-match-1`)).toMatchObject({ scheduledStartTime: '21:00' });
  for (const ana of [waiting, returning]) {
    await ana.getByRole('button', { name: 'Jornada 1' }).click(patient);
    await ana.getByRole('dialog').getByRole('link', { name: 'Ver jogo' }).click();
    await expect(ana.locator('app-match-detail').getByText('21:00').first()).toBeVisible();
  }
});

test('reports in the match chat when an admin rejects a result with a note and then accepts it', async ({
  club,
  visitAs,
}) => {
  const matchId = 'liga-de-verao-season-1-division-2-round-2-match-1';
  const toldInChannel = async () => {
    const messages = await club.collection('messages');
    return messages
      .filter(({ data }) => data['channelId'] === `liga-de-verao__match__${matchId}`)
      .map(({ data }) => data['text'])
      .join();
  };
  const rita = await visitAs('rita', { path: '/app/admin' });
  await openMatches(rita);
  const result = rita.locator('app-result-card', { hasText: 'Eva' });
  await result.getByRole('button', { name: 'Recusar' }).click(patient);
  const alert = rita.getByRole('alertdialog');
  await alert.locator('textarea').fill('  O segundo set está trocado. ');
  await alert.getByRole('button', { name: 'Recusar' }).click();
  await expect(rita.getByText('Resultado recusado e devolvido para correção', { exact: false })).toBeVisible(patient);
  await expect(result).toContainText('Nota: O segundo set está trocado.');
  await expectAccessible(rita);
  await expect.poll(toldInChannel).toContain('Nota: O segundo set está trocado.');

  await result.getByRole('button', { name: 'Aceitar resultado' }).click();
  await alert.getByRole('button', { name: 'Aceitar resultado' }).click();
  await expect(rita.locator('.task-done', { has: result })).toContainText('Resolvido', patient);
  expect(await club.document(`matches/${matchId}`)).toMatchObject({ status: 'final' });
  await expect.poll(toldInChannel).toContain('Jogo finalizado');

  // The match's chat is now archived, and not yet cached on this device.
  await rita.reload();
  await openMatches(rita);
  await rita.getByRole('tab', { name: /^Fechados/ }).click(patient);
  const closed = rita.locator('app-finalized-panel app-match-row', { hasText: 'Eva' });
  // Only the match was announced, not its result.
  await expect(closed.first()).not.toContainText('Publicado');
  await closed.getByRole('button', { name: 'Detalhes' }).first().click();
  await expect(rita.getByRole('dialog')).toContainText('Vencedores');
  await rita.getByRole('button', { name: 'Abrir chat do jogo' }).click();
  await expect(rita.getByRole('log')).toContainText('Jogo finalizado', patient);
});

test('refuses an admin’s decision if the result changed while the question was open', async ({ club, visitAs }) => {
  const bruno = await visitAs('bruno', { path: matchPath(played) });
  await choose(bruno, 'Submeter resultado');
  await typeSets(bruno, '6-4', '6-3');
  await submit(bruno);
  await expect(bruno.getByRole('dialog')).toBeHidden(patient);
  const [rita, olga] = await Promise.all([
    visitAs('rita', { path: '/app/admin' }),
    visitAs('olga', { path: chatPath(played) }),
  ]);
  await openMatches(rita);
  const result = rita.locator('app-result-card', { hasText: 'Ana' });
  await result.getByRole('button', { name: 'Recusar' }).click(patient);
  await rita.getByRole('alertdialog').locator('textarea').fill('O segundo set foi 6-2.');
  await chooseInChat(olga, 'Validar resultado');
  for (const page of [rita, olga]) await expect(page.getByRole('alertdialog')).toContainText('6-4');

  const match = await club.document(`matches/${played}`);
  const workflowMeta = { ...(match['workflowMeta'] as object), submittedAt: new Date().toISOString() };
  const score = [6, 6].map((teamB) => ({ teamA: 0, teamB }));
  await club.write(`matches/${played}`, { ...match, score, workflowMeta });
  await expect(result).toContainText('0-6', patient);
  await rita.getByRole('alertdialog').getByRole('button', { name: 'Recusar' }).click();
  await expect(rita.getByText('Bruno Sá já submeteu um resultado para este jogo.')).toBeVisible(patient);
  await olga.getByRole('alertdialog').getByRole('button', { name: 'Validar resultado' }).click();
  await expect(olga.getByText('Bruno Sá já submeteu um resultado para este jogo.')).toBeVisible(patient);
  expect(await club.document(`matches/${played}`)).toMatchObject({ status: 'submitted', score });
});

test('asks a player for the same step on home, in the inbox, in the chat and on the match page', async ({
  visitAs,
}) => {
  const bruno = await visitAs('bruno', { path: matchPath(played) });
  await choose(bruno, 'Submeter resultado');
  await typeSets(bruno, '6-4', '6-3');
  await submit(bruno);
  await expect(bruno.getByRole('dialog')).toBeHidden(patient);
  const [home, chat, match, rita] = await Promise.all([
    visitAs('ana'),
    visitAs('ana', { path: `/app/chats?channelId=liga-de-verao__match__${played}` }),
    visitAs('ana', { path: matchPath(played) }),
    visitAs('rita', { path: '/app/admin' }),
  ]);
  await openMatches(rita);

  const agree = chat.getByRole('button', { name: 'Concordar com resultado' });
  const attention = home.locator('app-attention-card');
  await home.getByRole('button', { name: 'Abrir notificações' }).click();
  const bell = home.getByRole('dialog', { name: 'Notificações' });
  await expect(attention).toContainText('Resultado por confirmar', patient);
  await expect(bell).toContainText('Resultado por confirmar', patient);
  await expect(agree).toBeVisible(patient);
  await expect(chat.locator('app-request-actions')).toContainText('Vencedores: Ana / Carla');
  await expect(accept(match)).toBeVisible(patient);

  const result = rita.locator('app-result-card', { hasText: 'Ana' });
  await expect(result).toContainText('0/3 jogadores aceitaram', patient);
  await expect(result.locator('.team', { hasText: 'Vencedores' })).toContainText('Carla');
  await accept(match).click();
  await expect(result).toContainText('1/3 jogadores aceitaram', patient);
  await result.getByRole('button', { name: 'Recusar' }).click(patient);
  const alert = rita.getByRole('alertdialog');
  await alert.locator('textarea').fill('O segundo set foi 6-2.');
  await alert.getByRole('button', { name: 'Recusar' }).click();
  await expect(result).toContainText('Conflito', patient);

  await expect(attention).toContainText('Resultado a submeter', patient);
  await expect(bell).toContainText('Resultado por submeter', patient);
  await expect(chat.getByRole('log')).toContainText('Rita Melo recusou o resultado submetido.', patient);
  await expect(agree).toBeHidden();
  await expect(accept(match)).toBeHidden();
  for (const place of [attention, bell]) await expect(place).not.toContainText(/por (confirmar|aceitar)/);
  await chat.getByRole('button', { name: 'Ações do jogo' }).click();
  await expect(chat.getByRole('menuitem', { name: 'Submeter resultado' })).toBeVisible();
  await choose(match, 'Submeter resultado');
});
