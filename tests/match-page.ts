import type { Locator, Page } from '@playwright/test';

import { expect, type } from './club';

export const season = 'liga-de-verao-season-1';
export const division = `${season}-division-1`;
/** Yesterday's match: Ana and Carla against Bruno and Duarte. */
export const played = `${division}-round-2-match-1`;
/** The match in three days: Ana and Duarte against Bruno and Carla. */
export const coming = `${division}-round-3-match-1`;

export const matchPath = (matchId: string): string => `/app/league/division/${division}/match/${matchId}`;

export async function choose(page: Page, action: string): Promise<void> {
  await page.getByRole('button', { name: 'Ações', exact: true }).click();
  await page.getByRole('menuitem', { name: action }).click();
}

export const channelOf = (matchId: string): string => `liga-de-verao__match__${matchId}`;
export const chatPath = (matchId: string): string => `/app/chats?channelId=${channelOf(matchId)}`;

/** Creates the match's channel from the match page. */
export async function startChannel(page: Page): Promise<void> {
  await choose(page, 'Criar chat');
  await expect(page.getByRole('log')).toContainText('Chat do jogo criado');
}

export async function chooseInChat(page: Page, action: string): Promise<void> {
  await page.getByRole('button', { name: 'Ações do jogo' }).click();
  await page.getByRole('menuitem', { name: action, exact: true }).click();
}

/** Chooses an action that notifies others, expects a question with this text and confirms it. */
export async function chooseAndConfirm(page: Page, action: string, text: string): Promise<void> {
  await chooseInChat(page, action);
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText(text);
  // The app ignores an answer that could be the second tap on the menu.
  await page.waitForTimeout(700);
  await question.getByRole('button', { name: action }).click();
}

/** Taps the first field, and goes from one to the next as on a keyboard. */
export async function typeSets(page: Page, ...sets: readonly string[]): Promise<void> {
  await page.getByRole('textbox', { name: 'Set 1 · ' }).first().click();
  for (const games of sets.flatMap((set) => set.split('-'))) {
    await type(page, games);
    await page.keyboard.press('Tab');
  }
}

export const submit = (page: Page): Promise<void> =>
  page.locator('dialog:visible').getByRole('button', { name: 'Submeter resultado' }).click();
export const accept = (page: Page): Locator => page.getByRole('button', { name: 'Aceitar resultado' });
