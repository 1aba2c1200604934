import type { Page } from '@playwright/test';

import { dateIn, expect, test } from './club';

const patient = { timeout: 40_000 };

const tab = (page: Page, name: string) => page.locator(`ion-tab-button[tab=${name}]`);

/** Opens the conversation and writes in it. A spinner shows that a message is not stored yet. */
async function write(page: Page, channel: string, text: string): Promise<void> {
  await tab(page, 'chats').click();
  await page.locator('app-channel-list').getByRole('button', { name: channel }).click(patient);
  await page.getByRole('textbox', { name: 'Escreve mensagem' }).fill(text, patient);
  await page.getByRole('textbox', { name: 'Escreve mensagem' }).press('Enter');
  await expect(page.getByRole('log').getByText(text, { exact: true })).toBeVisible();
  await expect(page.getByRole('log').getByRole('img', { name: 'A enviar mensagem...' })).toHaveCount(0, patient);
  await expect(page.getByRole('textbox', { name: 'Escreve mensagem' })).toHaveValue('');
}

async function openSection(page: Page, name: RegExp): Promise<void> {
  await page.getByRole('button', { name: 'Navegação' }).click(patient);
  await page.locator('app-admin-navigation').getByRole('button', { name }).click();
}

// In these tests nobody else uses the club, and no page is loaded again: another change would hide a stale copy.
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
