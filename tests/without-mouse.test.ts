import type { Locator, Page } from '@playwright/test';

import { dateIn, expect, tabTo, test } from './club';
import { matchPath, played, submit, choose, typeSets } from './match-page';

const button = (page: Page, name: string | RegExp): Locator => page.getByRole('button', { name });
const heading = (page: Page, name: string): Locator => page.getByRole('heading', { level: 1, name });

async function press(page: Page, wanted: Locator): Promise<void> {
  await tabTo(page, wanted);
  await page.keyboard.press('Enter');
}

test('moves a player only when the admin confirms a division', async ({ club, visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await press(olga, button(olga, 'Jogadores & Divisões'));
  await expect(heading(olga, 'Jogadores')).toBeFocused();
  await olga.getByRole('group', { name: 'Selecionar liga' }).getByText('Liga Noturna').click();
  const places = async () =>
    (await club.collection('divisionMembers')).map(({ id, data }) => [id, data['divisionId'], data['leagueStatus']]);
  const before = await places();

  const move = button(olga, 'Mover: Ana Reis');
  await tabTo(olga, move);
  for (const key of ['ArrowDown', 'End']) await olga.keyboard.press(key);
  const openMenu = async () => {
    await olga.keyboard.press('Enter');
    await expect(olga.getByRole('menu').locator(':focus')).toBeVisible();
  };
  await openMenu();
  for (const key of ['ArrowDown', 'End', 'Escape']) await olga.keyboard.press(key);
  await expect(move).toBeFocused();
  expect(await places()).toEqual(before);

  await openMenu();
  for (const key of ['End', 'Enter']) await olga.keyboard.press(key);
  await expect(olga.getByRole('status')).toContainText(['Ana Reis foi movido para fora da liga.']);
  await expect(olga.getByRole('listitem').filter({ has: button(olga, 'Mover: Bruno Sá') })).toBeFocused();
});

test('keeps the focus where the pressed button was', async ({ club, visitAs }) => {
  const channelId = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
  await club.write(`chats/${channelId}`, {
    ...(await club.document(`chats/${channelId}`)),
    friendlyMatchesEnabled: true,
  });
  const game = { leagueId: 'liga-de-verao', channelIds: [channelId], capacity: 4, level: 'm3' };
  await club.call('ana', 'createFriendlyMatch', { ...game, startsAt: `${dateIn(1)}T08:00:00.000Z` });
  const path = matchPath(played);
  const [ana, bruno] = (await Promise.all(['ana', 'bruno'].map((uid) => visitAs(uid, { path })))) as [Page, Page];
  await choose(ana, 'Submeter resultado');
  await typeSets(ana, '6-4', '6-3');
  await submit(ana);
  await press(bruno, button(bruno, 'Aceitar resultado'));

  await expect(bruno.getByText('Resultado submetido. Aguarda confirmação do admin.')).toBeFocused();

  await press(bruno, bruno.getByRole('tab', { name: 'Home' }));
  await press(bruno, button(bruno, 'Jogos Abertos'));
  await press(bruno, bruno.getByRole('tab', { name: 'Amanhã' }));
  await press(bruno, button(bruno, /Ana Reis/));
  const join = bruno.getByRole('button', { name: 'Jogo', exact: true });
  await press(bruno, join);
  await press(bruno, bruno.getByRole('alertdialog').locator(join));
  await expect(button(bruno, 'Desisto')).toBeFocused();

  await press(bruno, bruno.getByRole('tab', { name: 'Home' }));
  await press(bruno, button(bruno, 'Abrir notificações'));
  const inbox = bruno.getByRole('dialog', { name: 'Notificações' });
  await press(bruno, inbox.getByRole('button', { name: 'Apagar notificação' }).first());
  await expect(inbox.getByRole('listitem').filter({ hasText: 'Ana Reis criou um jogo' })).toBeFocused();
});

test('names each page, begins at its heading, and returns to where the user was', async ({ visitAs }) => {
  const ana = await visitAs('ana');
  await expect(ana).toHaveTitle('Home · Tovalo');
  await press(ana, ana.getByRole('tab', { name: 'Liga' }));
  await expect(heading(ana, 'Liga de Verão')).toBeFocused();
  await expect(ana).toHaveTitle('Liga de Verão · Tovalo');
  const match = button(ana, /Submeter resultado/).first();
  await press(ana, match);
  await expect(ana.getByRole('dialog', { name: 'Submeter resultado' })).toBeFocused();
  await ana.keyboard.press('Escape');
  await expect(heading(ana, 'Jornada 2')).toBeFocused();
  await press(ana, button(ana, 'Voltar'));
  await expect(match).toBeFocused();
  for (const [tab, name] of [
    ['Chats', 'Conversas'],
    ['Perfil', 'Perfil'],
    ['Liga', 'Liga de Verão'],
    ['Home', 'Home'],
  ] as const) {
    await press(ana, ana.getByRole('tab', { name: tab }));
    await expect(heading(ana, name)).toBeFocused();
    await expect(ana).toHaveTitle(`${name} · Tovalo`);
  }
  await press(ana, ana.getByRole('tab', { name: 'Chats' }));
  await press(ana, button(ana, /Divisão 1/));
  await expect(ana).toHaveTitle('Divisão 1 · Conversas · Tovalo');
  await press(ana, button(ana, 'Voltar'));
  await expect(ana).toHaveTitle('Conversas · Tovalo');
});

test('says in the table who goes up or down', async ({ visitAs }) => {
  const ana = await visitAs('ana', { path: '/app/league' });
  const places = ana.getByRole('row').filter({ hasText: 'de divisão' });
  await expect(places).toHaveText([/#4.*Desce de divisão.*Duarte Luz/]);
  await expect(ana.getByText('Lidera a divisão')).toBeVisible();
  await press(ana, ana.getByRole('group', { name: 'Classificação' }).getByRole('button', { name: 'Div 2' }));
  await expect(places).toHaveText([/#1.*Sobe de divisão.*Eva Couto/]);
});

test('leaves the screen of a small laptop to the page when it is zoomed to 400 %', async ({ visitAs }) => {
  const ana = await visitAs('ana');
  await ana.setViewportSize({ width: 320, height: 200 });
  await press(ana, ana.getByRole('tab', { name: 'Chats' }));
  await expect(heading(ana, 'Conversas')).toBeFocused();
  await expect(button(ana, 'Abrir notificações')).toBeInViewport({ ratio: 1 });
  await press(ana, button(ana, /Divisão 1/));
  await expect.poll(async () => (await ana.getByRole('log').boundingBox())?.height).toBeGreaterThan(180);
  await tabTo(ana, ana.getByRole('textbox', { name: 'Escreve mensagem' }));
  await expect(ana.getByRole('textbox', { name: 'Escreve mensagem' })).toBeInViewport({ ratio: 1 });
  await expect(button(ana, 'Abrir notificações')).not.toBeInViewport();
});

test('announces each step of the wizard for a new league', async ({ visitAs }) => {
  const olga = await visitAs('olga', { path: '/app/admin', width: 1280 });
  await press(olga, button(olga, 'Configuração da Liga'));
  await press(olga, button(olga, 'Criar Liga').first());
  const next = olga.getByRole('button', { name: 'Continuar', exact: true });
  await press(olga, next);
  await expect(olga.getByRole('heading', { name: 'Clube e liga' })).toBeFocused();
  await press(olga, olga.getByLabel('Nome da liga'));
  await olga.keyboard.type('Liga Nova');
  await press(olga, next);
  await expect(olga.getByRole('heading', { name: 'Estrutura e regras essenciais' })).toBeFocused();
});

/** Collects what a screen reader says without being asked. */
async function listen(page: Page): Promise<() => Promise<string>> {
  const said = await page.evaluateHandle(() => {
    const texts: (string | null)[] = [];
    new MutationObserver((changes) => {
      for (const { target, addedNodes } of changes) {
        const place = target instanceof Element ? target : target.parentElement;
        const region = place?.closest('[aria-live], [role=log], [role=status], [role=alert]');
        if (region && region.ariaLive !== 'off') texts.push(...[...addedNodes].map(({ textContent }) => textContent));
      }
    }).observe(document, { subtree: true, childList: true });
    return texts;
  });
  return () => said.evaluate((texts) => texts.join('\n'));
}

test('announces new messages, and no older ones when they load', async ({ club, visitAs }) => {
  const id = 'liga-de-verao__division__liga-de-verao-season-1-division-1';
  const [stored, all] = [await club.document(`chats/${id}`), await club.collection('messages')];
  const said = all.find(({ data }) => data['channelId'] === id)!.data;
  const count = Number(stored['messageCount']);
  const write = (index: number, text: string) =>
    club.write(`messages/old-${index}`, { ...said, id: `old-${index}`, text, sequence: count + index });
  await Promise.all(Array.from({ length: 70 }, (_, index) => write(index + 1, `Ponto ${index}`)));
  await club.write(`chats/${id}`, { ...stored, messageCount: count + 70 });

  const ana = await visitAs('ana', { path: `/app/chats?channelId=${id}` });
  const messages = ana.getByRole('log');
  await expect(messages).toContainText('Ponto 69');
  const heard = await listen(ana);
  await tabTo(ana, messages);
  await expect(async () => {
    await ana.keyboard.press('Home');
    await expect(messages.getByText('Ponto 12', { exact: true })).toBeAttached({ timeout: 1000 });
  }).toPass();
  await write(71, 'Levo bolas novas');
  await expect.poll(heard).toContain('Levo bolas novas');
  expect(await heard()).not.toContain('Ponto');
});
