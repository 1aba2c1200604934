// More screens for `scripts/screens.mjs`: the dialogs, menus and tabs of the sections about people, training, chat and
// videos, and the platform's admin pages.
import { down, inTurn, large, otherLeague, small, tap, type } from './screens-of-dashboard.mjs';

const tab = (place) => tap('app-admin-section-tabs [role=tab]', place);
const inside = (place) => tap('app-admin-section-tabs .filter [role=tab]', place);

const leagueId = 'liga-de-verao';
const clubId = 'clube-marlume';
const at = (day, hour = 10) => new Date(Date.UTC(2026, 11, day, hour, 5)).toISOString();

/** Adds join requests, reported and deleted messages, and entries in the audit log. */
async function muchToAnswer(world) {
  const people = [
    ['nuno', 'Nuno Vidal', 'nuno@clube.test', 1],
    ['ana-2', 'Ana Reis', 'ana.reis.albuquerque@exemplo.pt', 3],
    ['maria', 'Maria Fernanda Albuquerque de Vasconcelos', 'mf.vasconcelos@exemplo.pt', 1],
  ];
  for (const [place, [userId, displayName, email, requestCount]] of people.entries()) {
    const id = `${clubId}__${userId}`;
    const asked = { requestedAt: at(20), lastRequestedAt: at(22 - place), requestCount };
    await world.write(`clubJoinRequests/${id}`, {
      id,
      clubId,
      userId,
      displayName,
      email,
      status: 'pending',
      ...asked,
    });
  }
  const said = [
    ['Isto não é resultado que se apresente, vergonha!', 'Bruno Sá', 'open'],
    ['Alguém vende uma raquete quase nova? Escrevam para o meu email ou liguem depois das 18h.', 'Carla Pinto', 'open'],
    ['Olha quem fala', 'Duarte Luz', 'reviewed'],
  ];
  const channelId = (await world.collection('chats')).find(({ data }) => data.leagueId === leagueId)?.id ?? 'geral';
  for (const [place, [messageTextPreview, messageSenderName, status]] of said.entries()) {
    const message = { leagueId, channelId, messageId: `said-${place}`, messageTextPreview, messageSenderName };
    await world.write(`chatMessageReports/said-${place}__eva`, {
      ...message,
      ...{ messageSenderUserId: 'bruno', reportedByUserId: 'eva', reportedByName: 'Eva Couto' },
      ...{ reason: 'reported_message', status, createdAt: at(21 - place), updatedAt: at(22) },
      ...(status !== 'open' && { reviewedByUserId: 'olga', reviewedByName: 'Olga Dias', reviewedAt: at(22) }),
    });
    await world.write(`chatModerationLogs/gone-${place}`, {
      ...message,
      ...{ deletedByUserId: 'olga', deletedByName: 'Olga Dias', deletedAt: at(20 - place), reason: 'admin_delete' },
      hadAttachment: place === 1,
      ...(place === 1 && { attachmentName: 'raquete.jpg' }),
    });
  }
  const deeds = [
    ['league_admin.promoted', 'leagueMember', 'Carla Pinto'],
    ['admin_permissions.updated', 'adminDashboardSettings', 'Liga de Verão'],
    ['club_invite.created', 'playerInvite', 'Maria Fernanda Albuquerque de Vasconcelos'],
    ['league_admin.demoted', 'leagueMember', 'Carla Pinto'],
  ];
  for (const [place, [action, entityType, entityLabel]] of deeds.entries()) {
    await world.write(`adminAuditLogs/deed-${place}`, {
      ...{ leagueId, actorUserId: 'olga', actorName: 'Olga Dias', action, entityType, entityId: `deed-${place}` },
      ...{ entityLabel, before: null, createdAt: at(22 - place, 18) },
      after: place === 1 ? { sections: { overview: true, players: true, chat: false } } : null,
    });
  }
}

/** Adds cards without an account. These people can be invited. */
async function withoutAccounts(world) {
  for (const [name, email] of [
    ['Amadeu Faria', 'amadeu@exemplo.pt'],
    ['Beatriz Antunes', 'beatriz@exemplo.pt'],
    ['Carlos Manuel de Albuquerque', 'carlos.manuel.albuquerque@exemplo.pt'],
  ]) {
    const id = `${clubId}-${name.split(' ')[0].toLowerCase()}`;
    const card = { id, clubId, displayName: name, email, normalizedEmail: email, accountStatus: 'invited' };
    await world.write(`clubPlayers/${id}`, { ...card, activeLeagueIds: [], createdAt: at(2), updatedAt: at(2) });
  }
}

const lines = [
  'Marta Gil;marta.gil@exemplo.pt;912345678;Liga de Verão;Divisão 1;female',
  'Bernardo Albuquerque e Castro;bernardo.albuquerque@exemplo.pt;;Liga de Verão;Divisão 1;male',
  ';sem.nome@exemplo.pt;;Liga de Verão;Divisão 9;',
].join('\n');

/** Opens the divisions. Wide screens show them beside the players. */
const divisions = async (page) => {
  const view = page.locator('.views > button').nth(1);
  if (await view.isVisible()) await view.click();
};
const openPlayer = tap('app-directory-pane .actions .act');
const foot = (place) => tap('dialog[open] .app-dialog-foot .button', place);
const invited = inTurn(
  tab(1),
  tap('app-accounts-tab li input:enabled', 0),
  tap('app-accounts-tab li input:enabled', 1),
  tap('app-accounts-tab .bulk .button:not(.link)'),
);
const openCreation = inTurn(tab(1), tap('app-accounts-tab .head .ways .button'));
const newChannel = inTurn(
  tap('app-admin-chat-section .card-head .button'),
  type('app-admin-chat-channel-form .input', 'Comissão organizadora'),
  tap('app-admin-chat-channel-form .foot .button'),
);
const findPlayer = inTurn(
  tap('app-admin-chat-section .card-head .button'),
  tap('app-mode-menu button.input'),
  tap('app-mode-menu [role=group] button', 3),
  type('fieldset [type=search]', 'reis'),
);
const channelRow = (place) => tap('app-admin-chat-channel-list li button', place);
const busy = { after: muchToAnswer };

/** Suspends a club, and adds mails that could not be delivered. */
async function muchToMend(world) {
  const club = await world.document('clubAccounts/clube-selvane');
  await world.write('clubAccounts/clube-selvane', { ...club, status: 'suspended' });
  for (const [place, isGivenUp] of [true, false].entries()) {
    const mail = { to: `maria.fernanda.albuquerque.${place}@exemplo.pt`, cause: 'refused', failedAt: at(22) };
    const status = isGivenUp ? 'failed' : 'retrying';
    await world.write(`mails/lost-${place}`, { ...mail, status, reason: '550 5.1.1 no such mailbox' });
  }
}
const clubsUnread = (world) => world.fail('platformListClubs', 'unavailable', 99);
const platform = { seed: 'clube', who: 'plataforma', path: '/platform/clubs' };

/** Only wide screens have the button for support sessions. */
const askForSupport = inTurn(
  (page) => page.setViewportSize({ width: 1280, height: 844 }),
  tap('app-club-card .support'),
  type('dialog[open] textarea', 'Rever o calendário da Liga de Verão com o clube'),
);
/** The app opens a support session in a new window. Blocks that window and opens its address in this page. */
async function supportSession(page) {
  const entering = new Promise((resolve) =>
    page
      .context()
      .route(/\/support\/[^/]+\/[^/]+$/, (route) => route.abort().then(() => resolve(route.request().url())), {
        times: 1,
      }),
  );
  await tap('dialog[open] .app-dialog-foot .button:not(.quiet)')(page);
  const address = await entering;
  await page.goto(address);
  await page.locator('app-support-banner').waitFor({ timeout: 40_000 });
  await page.locator('app-section-host').waitFor({ timeout: 40_000 });
}

const screensOfPlatform = [
  { name: 'sign-in', seed: 'clube', who: '', path: '/platform/login' },
  { name: 'clubs', ...platform },
  { name: 'clubs-unread', ...platform, after: clubsUnread },
  { name: 'clubs-mending', ...platform, after: muchToMend },
  { name: 'clubs-mending-end', ...platform, after: muchToMend, show: down },
  { name: 'create', ...platform, show: tap('.head .button') },
  { name: 'suspend', ...platform, show: tap('app-club-card .act:not(.support)') },
  { name: 'delete', ...platform, after: muchToMend, show: tap('app-club-card .act.bad') },
  { name: 'support', ...platform, show: askForSupport },
  { name: 'support-banner', ...platform, show: inTurn(askForSupport, supportSession) },
  { name: 'support-over', ...platform, path: '/support/nada/nada' },
].map((screen) => ({ ...screen, name: `platform-${screen.name}` }));

const dashboardOfClub = [
  { name: 'players-divisions', ...large, section: 'players', show: divisions },
  { name: 'players-filter', ...large, section: 'players', show: tap('app-directory-pane .chip', 5) },
  { name: 'players-review', ...large, section: 'players', show: tap('app-directory-pane .chip', 4) },
  { name: 'players-search', ...large, section: 'players', show: type('#player-search', 'reis') },
  { name: 'players-nobody', ...large, section: 'players', show: type('#player-search', 'xyz') },
  { name: 'players-detail', ...large, section: 'players', show: openPlayer },
  { name: 'players-detail-end', ...large, section: 'players', show: inTurn(openPlayer, down) },
  { name: 'players-edit', ...large, section: 'players', show: inTurn(openPlayer, foot(1)) },
  { name: 'players-edit-end', ...large, section: 'players', show: inTurn(openPlayer, foot(1), down) },
  {
    name: 'players-disabled',
    ...large,
    section: 'players',
    show: inTurn(tap('app-directory-pane .chip', 5), openPlayer),
  },
  {
    name: 'players-twice',
    ...large,
    section: 'players',
    show: inTurn(tap('app-directory-pane .chip', 4), openPlayer),
  },
  { name: 'players-disable', ...large, section: 'players', show: tap('app-directory-pane .act.bare') },
  {
    name: 'players-ranking',
    ...large,
    section: 'players',
    show: inTurn(divisions, tap('app-divisions-pane .card-head .button')),
  },
  {
    name: 'players-exit',
    ...small,
    section: 'players',
    show: inTurn(divisions, tap('app-division-card app-move-menu button'), tap('[role=menuitem]', -1)),
  },
  {
    name: 'players-lock',
    ...small,
    section: 'players',
    show: inTurn(divisions, otherLeague, tap('.lock .button')),
  },
  { name: 'players-accounts', ...large, section: 'players', show: tab(1) },
  { name: 'players-accounts-small', ...small, section: 'players', show: tab(1) },
  { name: 'players-invited', ...small, after: withoutAccounts, section: 'players', show: invited },
  { name: 'players-create', ...small, section: 'players', show: openCreation },
  { name: 'players-create-end', ...small, section: 'players', show: inTurn(openCreation, down) },
  {
    name: 'players-import',
    ...small,
    section: 'players',
    show: inTurn(tab(1), tap('app-accounts-tab .head .ways .button', 1)),
  },
  {
    name: 'players-import-end',
    ...small,
    section: 'players',
    show: inTurn(tab(1), tap('app-accounts-tab .head .ways .button', 1), type('dialog[open] textarea', lines), down),
  },
  { name: 'players-requests', ...small, ...busy, section: 'players', show: tab(2) },
  { name: 'players-requests-none', ...small, section: 'players', show: tab(2) },
  {
    name: 'players-request-answer',
    ...small,
    ...busy,
    section: 'players',
    show: inTurn(tab(2), tap('app-requests-tab li .button:not(.quiet)')),
  },
  {
    name: 'players-request-refuse',
    ...small,
    ...busy,
    section: 'players',
    show: inTurn(tab(2), tap('app-requests-tab li .button.quiet')),
  },

  { name: 'training-classes', ...large, section: 'training', show: tab(1) },
  { name: 'training-classes-small', ...small, section: 'training', show: tab(1) },
  { name: 'training-classes-nobody', ...large, seed: 'vazio', section: 'training', show: tab(1) },
  { name: 'training-class', ...large, section: 'training', show: inTurn(tab(1), tap('button.event', 3)) },
  {
    name: 'training-class-player',
    ...large,
    section: 'training',
    show: inTurn(tab(1), tap('button.event.open', 3), tap('dialog[open] .head .icon-button')),
  },
  {
    name: 'training-class-edit',
    ...large,
    section: 'training',
    show: inTurn(tab(1), tap('button.event', 3), foot(2)),
  },
  { name: 'training-new-class', ...large, section: 'training', show: inTurn(tab(1), tap('.toolbar > .button', 0)) },
  {
    name: 'training-new-class-end',
    ...large,
    section: 'training',
    show: inTurn(tab(1), tap('.toolbar > .button', 0), down),
  },
  { name: 'training-automatic', ...large, section: 'training', show: inTurn(tab(1), tap('.toolbar > .button', 1)) },
  { name: 'training-first', ...large, seed: 'vazio', show: tap('app-first-league-card .link') },
  { name: 'training-requests', ...large, section: 'training', show: tab(2) },
  { name: 'training-requests-none', ...small, section: 'training', show: tab(2) },
  { name: 'training-accept', ...large, section: 'training', show: inTurn(tab(2), tap('app-request-list .button')) },
  { name: 'training-days-off', ...large, section: 'training', show: tap('app-coach-cards .act', 0) },
  { name: 'training-coach', ...large, section: 'training', show: tap('app-coach-cards .act', 1) },
  { name: 'training-coach-end', ...large, section: 'training', show: inTurn(tap('app-coach-cards .act', 1), down) },
  { name: 'training-archive', ...large, section: 'training', show: tap('app-coach-cards .act', 2) },

  { name: 'roles-promotion', ...large, section: 'roles', show: tap('.launch .button') },
  {
    name: 'roles-promotion-chosen',
    ...large,
    section: 'roles',
    show: inTurn(tap('.launch .button'), type('dialog[open] .input', 'reis'), tap('dialog[open] .people label')),
  },
  { name: 'roles-remove', ...small, section: 'roles', show: tap('app-admins-tab .act.bad') },
  { name: 'roles-matrix', ...large, section: 'roles', show: tab(1) },
  { name: 'roles-matrix-end', ...large, section: 'roles', show: inTurn(tab(1), down) },
  {
    name: 'roles-matrix-changed',
    ...large,
    section: 'roles',
    show: inTurn(tab(1), tap('app-permission-matrix input', 1)),
  },

  { name: 'chat-create', ...large, section: 'chat', show: tap('app-admin-chat-section .card-head .button') },
  { name: 'chat-create-players', ...large, section: 'chat', show: findPlayer },
  { name: 'chat-create-player', ...large, section: 'chat', show: inTurn(findPlayer, tap('.results button')) },
  { name: 'chat-custom', ...large, section: 'chat', show: inside(2) },
  { name: 'chat-archived', ...large, section: 'chat', show: inside(3) },
  { name: 'chat-detail', ...large, section: 'chat', show: channelRow(0) },
  { name: 'chat-detail-end', ...large, section: 'chat', show: inTurn(channelRow(0), down) },
  { name: 'chat-detail-custom', ...small, section: 'chat', show: inTurn(newChannel, inside(2), channelRow(0)) },
  {
    name: 'chat-detail-edit',
    ...large,
    section: 'chat',
    show: inTurn(channelRow(0), tap('dialog[open] .app-dialog-foot .button:not(.quiet)')),
  },
  { name: 'chat-settings', ...large, section: 'chat', show: tab(1) },
  { name: 'chat-settings-end', ...large, section: 'chat', show: inTurn(tab(1), down) },
  { name: 'chat-moderation', ...small, ...busy, section: 'chat', show: tab(2) },
  {
    name: 'chat-moderation-failed',
    ...small,
    section: 'chat',
    line: 'broken',
    isNew: true,
    settle: 16_000,
    show: inTurn(tab(2), (page) => page.locator('app-moderation-panel app-load-failed').waitFor()),
  },
  { name: 'chat-moderation-none', ...small, section: 'chat', show: tab(2) },
  {
    name: 'chat-moderation-deleted',
    ...small,
    ...busy,
    section: 'chat',
    show: inTurn(tab(2), inside(2)),
  },
  {
    name: 'chat-moderation-report',
    ...small,
    ...busy,
    section: 'chat',
    show: inTurn(tab(2), tap('app-moderation-panel li button')),
  },

  { name: 'broadcasts-live', ...large, section: 'broadcasts', show: tab(1) },
  { name: 'broadcasts-live-none', ...small, section: 'broadcasts', show: tab(1) },
  { name: 'broadcasts-library', ...large, section: 'broadcasts', show: tab(2) },
  { name: 'broadcasts-library-none', ...small, section: 'broadcasts', show: tab(2) },
  {
    name: 'broadcasts-chosen',
    ...large,
    section: 'broadcasts',
    show: inTurn(tab(2), tap('.tick input', 0), tap('.tick input', 1)),
  },
  {
    name: 'broadcasts-publish',
    ...large,
    section: 'broadcasts',
    show: inTurn(tab(2), tap('.toolbar .ways .button:enabled')),
  },
  { name: 'broadcasts-video', ...large, section: 'broadcasts', show: inTurn(tab(2), tap('app-video-tile button')) },

  { name: 'audit-deeds', ...small, ...busy, section: 'audit' },
].map((screen) => ({ ...screen, name: `dashboard-${screen.name}` }));

export const screensOfClub = [...dashboardOfClub, ...screensOfPlatform];
