import type { Page } from '@playwright/test';

import { dateIn, enterLeague, expect, expectAccessible, finishLeague, oneDivisionOfFour, test, typeInto } from './club';

const patient = { timeout: 40_000 };

const tab = (page: Page, name: string) => page.locator(`ion-tab-button[tab=${name}]`);

/** Opens the conversation and writes in it. A spinner shows that a message is not stored yet. */
async function write(page: Page, channel: string, text: string): Promise<void> {
  await tab(page, 'chats').click();
  await page.locator('app-chats [data-ready]').waitFor(patient);
  const back = page.getByRole('button', { name: 'Voltar às conversas' });
  if (await back.isVisible()) await back.click();
  await page.locator('app-channel-list').getByRole('button', { name: channel }).click(patient);
  await typeInto(page.getByRole('textbox', { name: 'Escreve mensagem' }), text);
  await page.getByRole('textbox', { name: 'Escreve mensagem' }).press('Enter');
  await expect(page.getByRole('log').getByText(text, { exact: true })).toBeVisible();
  await expect(page.getByRole('log').getByRole('img', { name: 'A enviar mensagem...' })).toHaveCount(0, patient);
  await expect(page.getByRole('textbox', { name: 'Escreve mensagem' })).toHaveValue('');
}

async function openSection(page: Page, name: RegExp): Promise<void> {
  await page.getByRole('button', { name: 'Navegação' }).click(patient);
  await page.locator('app-admin-navigation').getByRole('button', { name }).click();
}

// These tests have no other writers and no reloads, because both would refresh a stale local copy.
for (const [title, areRowsLate] of [
  ['lets an admin write, plan a game and publish a match in a new channel at once', false],
  ['lets an admin use a new channel although the server is late with its rows', true],
] as const) {
  test(title, async ({ club, visitAs }) => {
    if (areRowsLate) await club.delayRows();
    const olga = await visitAs('olga', { path: '/app/admin' });
    await openSection(olga, /^Chat & Canais/);
    await olga.getByRole('button', { name: 'Criar canal', exact: true }).click();
    const form = olga.locator('app-admin-chat-channel-form');
    await form.getByLabel('Nome do canal').fill('Torneio de Natal');
    await form.getByRole('switch', { name: 'Permitir aos jogadores criar jogos amigáveis' }).click();
    await form.getByRole('switch', { name: 'Permitir publicar jogos e resultados' }).click();
    await form.getByRole('button', { name: 'Criar canal' }).click();
    await expect(olga.getByText('Canal criado com sucesso.')).toBeVisible(patient);

    await openSection(olga, /^Resumo/);
    const coming = olga.locator('app-next-matches-panel app-match-row', { hasText: 'Divisão 1' });
    await coming.getByRole('button', { name: 'Publicar' }).click(patient);
    const dialog = olga.locator('dialog.app-dialog:visible');
    await dialog.getByRole('checkbox', { name: 'Torneio de Natal' }).click(patient);
    await dialog.getByRole('button', { name: 'Publicar' }).click();
    await expect(coming).toContainText('Publicado', patient);

    await write(olga, 'Torneio de Natal', 'Quem se inscreve?');
    await expect(olga.getByRole('log')).toContainText('Jornada 3');
    await olga.getByRole('button', { name: 'Criar jogo' }).click();
    await olga.getByLabel('Dia').fill(dateIn(1));
    await olga.getByRole('button', { name: 'Publicar jogo' }).click();
    await expect(olga.getByRole('button', { name: 'Apagar jogo' })).toBeVisible(patient);
  });
}

test.describe('in a new club', () => {
  test.use({ seed: 'vazio' });

  test('lets the owner write in the channels of the first league as soon as they exist', async ({ club, visitAs }) => {
    await club.delayRows();
    const olga = await visitAs('olga', { path: '/app/admin' });
    const players = ['Ana Reis', 'Bruno Sá', 'Carla Pinto', 'Duarte Luz'].map((name) => `${name};;;;1`);
    const list = ['Nome; Nickname; Email; Estado; Divisão', ...players].join('\r\n');
    const wizard = await enterLeague(olga, 'Liga da Foz', list, oneDivisionOfFour);
    await finishLeague(wizard);
    await expect(olga.locator('app-league-row')).toContainText('2 de 4 passos concluídos', patient);
    await write(olga, 'Geral', 'Bem-vindos!');

    await tab(olga, 'admin').click();
    await openSection(olga, /^Jogadores & Divisões/);
    await olga.getByRole('button', { name: /^Divisões/ }).click();
    await olga.getByRole('button', { name: 'Confirmar plantéis e continuar' }).click(patient);
    await olga.getByRole('alertdialog').getByRole('button', { name: 'Confirmar e continuar' }).click();
    await wizard.getByRole('button', { name: 'Gerar calendário e iniciar época' }).click(patient);
    await expect(olga.locator('app-action-toast')).toContainText('canais das divisões criados', patient);
    await write(olga, 'Divisão 1', 'Bons jogos!');
  });
});

test('keeps the chat of a division readable after a new season has its own', async ({ club, visitAs }) => {
  const old = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
  const ofNextSeason = (value: unknown) =>
    JSON.parse(JSON.stringify(value).replaceAll('liga-de-verao-season-1', 'liga-de-verao-season-2')) as typeof place;
  const place = (await club.collection('divisionMembers')).find(({ data }) => data['userId'] === 'ana')!;
  const ana = await visitAs('ana');
  const next = ofNextSeason(place);
  await club.write(`divisionMembers/${next.id}`, next.data);
  const { lastMessageText: _, ...channel } = await club.document(`chats/${old}`);
  const made = ofNextSeason({ id: old, data: { ...channel, messageCount: 0, counterEpoch: 'new' } });
  await club.write(`chats/${made.id}`, made.data);
  const text = String((await club.collection('messages')).find(({ data }) => data['channelId'] === old)?.data['text']);

  await tab(ana, 'chats').click();
  const list = ana.locator('app-channel-list');
  await expect(list.getByRole('button', { name: 'Divisão 1' })).toHaveText([/Ainda sem mensagens/], patient);
  await list.getByRole('button', { name: 'Divisão 1' }).click();
  await expect(ana.getByRole('log')).not.toContainText(text);
  await ana.getByRole('button', { name: 'Informação da conversa' }).click();
  await expectAccessible(ana);
  await ana.getByRole('button', { name: 'Divisão 1', exact: true }).click();
  await expect(ana.getByRole('log')).toContainText(text, patient);
  await expect(ana.getByRole('textbox', { name: 'Escreve mensagem' })).toBeHidden();

  const linked = await visitAs('ana', { path: `/app/chats?channelId=${old}` });
  await expect(linked.getByRole('log')).toContainText(text, patient);
  const olga = await visitAs('olga', { path: '/app/admin' });
  await openSection(olga, /^Chat & Canais/);
  await olga.getByRole('tab', { name: /^Arquivados/ }).click(patient);
  await expect(olga.getByRole('button', { name: /^Divisão 1/ })).toHaveText([/Arquivado/], patient);
});
