import type { Page } from '@playwright/test';

import { dateIn, expect, expectAccessible, test, typeInto } from './club';

const patient = { timeout: 40_000 };

async function openChannels(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Navegação' }).click(patient);
  await page.getByRole('button', { name: /^Chat & Canais/ }).click();
}

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

test('shows a channel to the right people while an admin creates, edits, archives and deletes it', async ({
  club,
  visitAs,
}) => {
  await club.delayRows();
  const olga = await visitAs('olga', { path: '/app/admin' });
  const [ana, eva] = [await visitAs('ana'), await visitAs('eva')];
  const channelOf = (page: Page, title: string) =>
    page.locator('app-channel-list').getByRole('button', { name: new RegExp(title) });
  for (const page of [ana, eva]) {
    await page.locator('ion-tab-button[tab=chats]').click();
    await expect(channelOf(page, 'Geral')).toBeVisible(patient);
  }

  await openChannels(olga);
  await press(olga, 'Criar canal');
  const form = olga.locator('app-admin-chat-channel-form');
  await form.getByLabel('Nome do canal').fill('Torneio de Natal');
  await form.getByRole('button', { name: /^Quem pode ver/ }).click();
  await press(olga, 'Divisões e jogadores específicos');
  await form.getByRole('button', { name: 'Divisão 2', exact: true }).click();
  await expectAccessible(olga);
  await form.getByRole('button', { name: 'Criar canal' }).click();
  await expect(olga.getByText('Canal criado com sucesso.')).toBeVisible(patient);
  await expect(channelOf(eva, 'Torneio de Natal')).toBeVisible();
  await expect(channelOf(ana, 'Torneio de Natal')).toBeHidden();

  // Add Ana, and let only admins write.
  await olga.getByRole('button', { name: /^Torneio de Natal/ }).click();
  const dialog = olga.getByRole('dialog');
  await expectAccessible(olga);
  await dialog.getByRole('button', { name: 'Editar' }).click();
  await typeInto(dialog.getByLabel('Pesquisar jogador'), 'reis');
  await dialog.getByRole('button', { name: /^Ana Reis/ }).click();
  await dialog.getByRole('button', { name: /^Quem pode escrever/ }).click();
  await press(olga, 'Só admins');
  await dialog.getByRole('button', { name: 'Guardar alterações' }).click();
  await expect(dialog.getByText('Canal editado com sucesso.')).toBeVisible();
  await channelOf(ana, 'Torneio de Natal').click();
  await expect(ana.getByRole('textbox', { name: 'Escreve mensagem' })).toBeHidden();
  await ana.getByRole('button', { name: 'Voltar às conversas' }).click();

  await dialog.getByRole('button', { name: 'Arquivar' }).click();
  await expect(channelOf(eva, 'Torneio de Natal')).toBeHidden();
  await dialog.getByRole('button', { name: 'Reativar' }).click();
  await expect(channelOf(eva, 'Torneio de Natal')).toBeVisible();
  await expect(channelOf(ana, 'Torneio de Natal')).toBeVisible();

  await dialog.getByRole('button', { name: 'Arquivar' }).click();
  await dialog.getByRole('button', { name: 'Apagar definitivamente' }).click();
  await olga.getByRole('alertdialog').getByRole('button', { name: 'Apagar definitivamente' }).click();
  await expect(olga.getByText('Canal "Torneio de Natal" apagado definitivamente.').first()).toBeVisible();
  await expect(olga.getByRole('button', { name: /^Torneio de Natal/ })).toBeHidden();
  expect((await club.collection('chats')).map(({ data }) => data['title'])).not.toContain('Torneio de Natal');
});

test('shows players their match after its channel is archived, and says that it was deleted with its match', async ({
  club,
  visitAs,
}) => {
  const { data: general } = await club.generalChannel();
  const id = 'liga-de-verao__custom__sexta';
  const sexta = { ...general, id, type: 'custom', title: 'Sexta à noite', leagueId: 'liga-de-verao' };
  await club.write(`chats/${id}`, { ...sexta, messageCount: 0, friendlyMatchesEnabled: true });
  const game = { leagueId: 'liga-de-verao', channelIds: [id], capacity: 4, level: 'm3' };
  await club.call('ana', 'createFriendlyMatch', { ...game, startsAt: `${dateIn(1)}T08:00:00.000Z` });
  const friendlyMatchId = (await club.collection('friendlyMatches'))[0]?.id;
  for (const uid of ['bruno', 'carla', 'duarte']) {
    await club.call(uid, 'toggleFriendlyMatchParticipation', { friendlyMatchId });
  }
  const ana = await visitAs('ana');
  const card = ana.locator('app-upcoming-match', { hasText: 'Jogo entre amigos' });
  await expect(card).toBeVisible(patient);

  const olga = await visitAs('olga', { path: '/app/admin' });
  await openChannels(olga);
  await olga.getByRole('button', { name: /^Sexta à noite/ }).click(patient);
  const dialog = olga.getByRole('dialog');
  await dialog.getByRole('button', { name: 'Arquivar' }).click();
  await expect(dialog.getByRole('button', { name: 'Apagar definitivamente' })).toBeVisible();
  await ana.reload();
  await expect(card).toContainText('4 jogadores', patient);
  await club.call('duarte', 'toggleFriendlyMatchParticipation', { friendlyMatchId });
  await expect(card).toContainText('3 jogadores');
  await card.getByRole('button').first().click();
  const details = ana.getByRole('dialog', { name: 'Amigável' });
  await expect(details).toContainText('Aberto');
  await details.getByRole('button', { name: 'Apagar jogo' }).click();
  await ana.getByRole('button', { name: 'Manter jogo' }).click();
  await details.getByRole('button', { name: 'Desisto' }).click();
  await expect(ana.getByRole('alertdialog')).toContainText('Bruno Sá fica a saber, e passa a organizar o jogo.');
  await ana.getByRole('alertdialog').getByRole('button', { name: 'Desisto' }).click();
  await expect(details.getByRole('button', { name: 'Apagar jogo' })).toBeHidden();
  await details.getByRole('button', { name: 'Jogo', exact: true }).click();
  await ana.getByRole('alertdialog').getByRole('button', { name: 'Jogo', exact: true }).click();
  await expect(details.getByRole('button', { name: 'Desisto' })).toBeVisible();
  await expectAccessible(ana);
  await details.getByRole('button', { name: 'Fechar' }).click();

  await dialog.getByRole('button', { name: 'Apagar definitivamente' }).click();
  await expect(olga.getByRole('alertdialog')).toContainText('O jogo amigável marcado neste canal será cancelado');
  await olga.getByRole('alertdialog').getByRole('button', { name: 'Apagar definitivamente' }).click();
  await expect(card).toBeHidden(patient);
  await ana.getByRole('button', { name: /notificações/i }).click();
  await ana.getByText('Jogo amigável cancelado').click();
  await expect(ana.getByText('Não foi possível abrir a conversa')).toBeVisible();
  await expect(ana.locator('app-channel-list')).toBeInViewport();
});

test('lets players write again in the chat of a finished match after an admin reactivates it', async ({
  club,
  visitAs,
}) => {
  const id = 'liga-de-verao__match__liga-de-verao-season-1-division-1-round-1-match-1';
  const [, place = ''] = id.split('__match__');
  const division = place.replace(/-round.*$/, '');
  const old = (await club.collection('messages')).find(({ data }) => data['divisionId'] === division)!;
  const closing = { kind: 'system', systemKind: 'match_finalized', text: '🏁 Jogo finalizado', sequence: 1 };
  const of = { channel: 'match', channelId: id, matchId: place };
  await club.write('messages/closing', { ...old.data, ...of, ...closing, id: 'closing' });
  await club.write(`chats/${id}`, {
    ...(await club.document(`chats/liga-de-verao__division__${division}`)),
    ...{
      id,
      matchId: place,
      type: 'match',
      accessMode: 'players',
      title: 'Ana Reis / Bruno Sá vs Carla Pinto / Duarte Luz',
    },
    ...{ status: 'archived', archivedAt: new Date().toISOString(), archivedByUserId: 'olga' },
    ...{ participantUserIds: ['ana', 'bruno', 'carla', 'duarte'], messageCount: 1, lastMessageId: 'closing' },
  });
  const finished = await club.document(`chats/${id}`);
  const earlier = Array.from({ length: 40 }, (_, index) => `${id}-earlier-${index}`);
  for (const [index, earlierId] of earlier.entries()) {
    const archivedAt = new Date(Date.UTC(2026, 0, 40 - index)).toISOString();
    await club.write(`chats/${earlierId}`, { ...finished, id: earlierId, title: 'Eva / Gil vs Rui / Zé', archivedAt });
  }
  const olga = await visitAs('olga', { path: '/app/admin' });
  await openChannels(olga);
  await olga.getByRole('tab', { name: /^Arquivados/ }).click(patient);
  await olga.getByRole('button', { name: /^Ana Reis \/ Bruno/ }).click(patient);
  await olga.getByRole('dialog').getByRole('button', { name: 'Reativar' }).click();
  await expect(olga.getByRole('dialog').getByText('Canal atualizado.')).toBeVisible(patient);

  // The picture applies to all match channels, including those archived long ago.
  const picture = 'public/assets/brand/tovalo-login-logo.png';
  await olga.getByRole('dialog').locator('input[type=file]').setInputFiles(picture);
  await expect(olga.getByRole('dialog').getByText('Imagem do canal atualizada.')).toBeVisible(patient);
  const { avatarUrl } = await club.document(`chats/${id}`);
  expect(avatarUrl).toBeTruthy();
  expect(await club.document(`chats/${earlier.at(-1)}`)).toMatchObject({ avatarUrl });

  const ana = await visitAs('ana', { path: `/app/chats?channelId=${id}` });
  await expect(ana.getByRole('log')).toContainText('reativou este canal', patient);
  await typeInto(ana.getByRole('textbox', { name: 'Escreve mensagem' }), 'Quem ficou com as bolas?');
  expect(await club.document(`chats/${id}`)).toMatchObject({ status: 'active' });
});

test('applies chat settings to an open conversation, and shows reported messages to admins', async ({ visitAs }) => {
  const [olga, bruno] = [await visitAs('olga', { path: '/app/admin' }), await visitAs('bruno')];
  await bruno.locator('ion-tab-button[tab=chats]').click();
  await bruno
    .locator('app-channel-list')
    .getByRole('button', { name: /Divisão 1/ })
    .click(patient);
  await expect(bruno.getByRole('button', { name: 'Adicionar anexo' })).toBeEnabled(patient);

  await openChannels(olga);
  await olga.getByRole('tab', { name: 'Configurações' }).click();
  await olga.getByRole('switch', { name: 'Permitir anexos' }).click();
  await olga.getByRole('textbox', { name: 'Adicionar emoji(s)' }).fill('🦭 🏖️');
  await expectAccessible(olga);
  await press(olga, 'Adicionar');
  await expect(olga.getByText('Definições do chat guardadas.')).toBeVisible(patient);
  await expect(bruno.getByRole('button', { name: 'Adicionar anexo' })).toBeDisabled();
  await press(bruno, 'Emojis');
  await bruno.getByRole('button', { name: '🦭' }).click();
  await expect(bruno.getByRole('textbox', { name: 'Escreve mensagem' })).toHaveValue(/🦭/);
  await bruno.keyboard.press('Escape');

  await bruno
    .locator('app-user-message', { hasText: 'Ana' })
    .getByRole('button', { name: 'Ações da mensagem' })
    .first()
    .click();
  await bruno.getByRole('menuitem', { name: 'Denunciar' }).click();
  await bruno.getByRole('dialog').getByRole('button', { name: 'Denunciar' }).click();
  await expect(bruno.getByText('Mensagem reportada. A administração irá rever.')).toBeVisible();

  await olga.getByRole('tab', { name: 'Moderação' }).click();
  await olga.getByRole('button', { name: /Reportada por Bruno Sá · Divisão 1/ }).click();
  await expectAccessible(olga);
  await press(olga, 'Ação tomada');
  await expect(olga.getByText('Denúncia marcada com ação tomada.')).toBeVisible();

  await olga.getByRole('tab', { name: 'Tratadas' }).click();
  await olga.getByRole('button', { name: /Reportada por Bruno Sá · Ação tomada/ }).click();
  await expect(olga.getByText(/^Olga Dias · /)).toBeVisible();
  await olga.getByRole('link', { name: 'Ver mensagem no chat' }).click();
  await expect(olga.getByRole('log').locator('app-user-message', { hasText: 'Ana' }).first()).toBeVisible();
});

test('shares a channel between two leagues, and hides it from players once it is for admins only', async ({
  visitAs,
}) => {
  const [olga, ana] = [await visitAs('olga', { path: '/app/admin' }), await visitAs('ana')];
  await ana.locator('ion-tab-button[tab=chats]').click();
  await openChannels(olga);
  await press(olga, 'Criar canal');
  const form = olga.locator('app-admin-chat-channel-form');
  await form.getByLabel('Nome do canal').fill('Avisos');
  await form.getByRole('button', { name: 'Liga Noturna' }).click();
  await form.getByRole('button', { name: 'Criar canal' }).click();
  await expect(olga.getByText('Canal partilhado criado com sucesso.')).toBeVisible(patient);
  const shared = ana.locator('app-channel-list').getByRole('button', { name: /Avisos/ });
  await expect(shared).toBeVisible();

  await olga.getByRole('button', { name: /^Avisos/ }).click();
  const dialog = olga.getByRole('dialog');
  await dialog.locator('input[type=file]').setInputFiles('public/assets/brand/tovalo-login-logo.png');
  await expect(dialog.getByText('Imagem do canal atualizada.')).toBeVisible(patient);
  await expect(shared.locator('img')).toBeVisible();

  await press(olga, 'Editar');
  await dialog.getByRole('button', { name: /^Quem pode ver/ }).click();
  await press(olga, 'Jogadores específicos');
  await typeInto(dialog.getByLabel('Pesquisar jogador'), 'ana');
  await dialog.getByRole('button', { name: /^Ana Reis/ }).click();
  await press(olga, 'Guardar alterações');
  await expect(dialog.getByText('Canais partilhados entre ligas só suportam acesso geral ou admins.')).toBeVisible();
  await dialog.getByRole('button', { name: /^Quem pode ver/ }).click();
  await press(olga, 'Só admins');
  await press(olga, 'Guardar alterações');
  await expect(dialog.getByText('Canal editado com sucesso.')).toBeVisible();
  await expect(shared).toBeHidden();
});
