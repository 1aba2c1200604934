// The players' screens for `scripts/screens.mjs`, and the steps that open them. `line` is the state of the connection:
// `silent` never responds, `broken` fails every request.
import { down, inTurn } from './screens-of-dashboard.mjs';

const divisionOf = (season) => `${season}-division-1`;
const matchPath = (id) => `/app/league/division/${id.replace(/-round-.*/, '')}/match/${id}`;
const small = (round) => matchPath(`${divisionOf('liga-de-verao-season-1')}-round-${round}-match-1`);

/** The path of the first match in the fourth season that fulfils the condition. */
const matchLike = (is) => async (world) => {
  const found = (await world.collection('matches')).find(
    ({ id, data }) => id.startsWith('liga-de-verao-season-4') && is(data),
  );
  return matchPath(found.id);
};

const large = { seed: 'grande', who: 'ana' };
const club = { seed: 'clube', who: 'ana' };
const empty = { seed: 'vazio', who: 'nuno' };

const tabs = [
  ['home', '/app/home'],
  ['league', '/app/league'],
  ['chats', '/app/chats'],
  ['training', '/app/aulas'],
  ['broadcasts', '/app/transmissoes'],
  ['profile', '/app/profile'],
];
const second = `${matchPath(`${divisionOf('liga-de-verao-season-1').replace(/1$/, '2')}-round-2-match-1`)}`;
/** Returns a step that clicks a button. Finds it by a selector, which works in every language. */
const press =
  (selector, place = 0) =>
  (page) =>
    page.locator(selector).nth(place).click({ timeout: 8000 });
const rowNamed = (name) => (page) =>
  page.locator('app-channel-list button.row', { hasText: name }).first().click({ timeout: 8000 });
const leagueColour = (colour) => (page) =>
  page.evaluate((value) => document.documentElement.style.setProperty('--app-league-primary', value), colour);
const openRow = (place) => (page) => page.locator('app-channel-list button.row').nth(place).click();
const typeSets =
  (...games) =>
  async (page) => {
    for (const [place, count] of games.entries())
      await page.getByRole('textbox', { name: /^Set/ }).nth(place).fill(String(count));
  };

const tomorrow = () => new Date(Date.now() + 86_400_000).toISOString().slice(0, 10);
/** Creates an open game, which opens its channel. */
const createGame = inTurn(
  press('.create'),
  (page) => page.locator('input[type=date]').fill(tomorrow()),
  (page) => page.locator('input[type=time]').fill('19:00'),
  press('dialog footer .button:not(.quiet)'),
  (page) => page.waitForURL('**/app/chats**'),
);
const forgetPassword = inTurn(
  (page) => page.locator('input[type=email]').first().fill('ana@clube.test'),
  press('form .link'),
);
const signUp = inTurn(
  press('.segments button', 1),
  (page) => page.locator('input[autocomplete=name]').fill('Inês Prata'),
  (page) => page.locator('input[type=email]').fill('ines@clube.test'),
  async (page) => {
    for (const field of await page.locator('input[type=password]').all()) await field.fill('Padel2026');
  },
  press('form button[type=submit]'),
  (page) => page.waitForURL('**/auth/verify-email**'),
);
/** Returns a step that stops all responses, or makes all requests fail. */
const line = (isBroken) => (page) =>
  page.route(/127\.0\.0\.1/, (route) => (isBroken ? route.abort('internetdisconnected') : undefined));
/** Opens the link in the latest mail. */
const followMail = async (page, world) => {
  const { pathname, search } = new URL((await world.mails()).at(-1).link);
  await page.goto(new URL(pathname + search, page.url()).href);
};

const longName = async (world) =>
  world.write('users/sofia', { ...(await world.document('users/sofia')), name: 'Maria Fernanda de Vasconcelos' });

/** Announces the live broadcast for tomorrow instead. */
const notYetLive = async (world) => {
  const { id, data } = (await world.collection('clubYouTubeVideos')).find((one) => one.data.broadcastState === 'live');
  const coming = { broadcastState: 'upcoming', scheduledStartAt: `${tomorrow()}T19:00:00.000Z`, featured: true };
  await world.write(`clubYouTubeVideos/${id}`, { ...data, ...coming });
};

export const screens = [
  ...tabs.flatMap(([name, path]) => [
    { name: `${name}-full`, ...large, path },
    { name: `${name}-full-end`, ...large, path, show: down },
    { name: `${name}-small`, ...club, path },
    { name: `${name}-small-end`, ...club, path, show: down },
    { name: `${name}-new-loading`, ...large, path, line: 'silent', isNew: true, settle: 4500 },
    { name: `${name}-new-failed`, ...large, path, line: 'broken', isNew: true, settle: 16_000 },
    { name: `${name}-empty`, seed: 'clube', who: 'sofia', path },
    { name: `${name}-nobody`, ...empty, path },
  ]),
  ...[
    ['match', small(1)],
    ['chat', '/app/chats?channelId=clube-marlume__global'],
  ].flatMap(([name, path]) => [
    { name: `${name}-new-loading`, ...club, path, line: 'silent', isNew: true, settle: 4500 },
    { name: `${name}-new-failed`, ...club, path, line: 'broken', isNew: true, settle: 16_000 },
  ]),
  { name: 'match-played', ...club, path: small(2) },
  { name: 'match-final', ...club, path: small(1) },
  { name: 'match-coming', ...club, path: small(3) },
  { name: 'match-substitute', ...large, path: matchLike(({ substitutions }) => substitutions?.length > 0) },
  { name: 'match-to-answer', seed: 'clube', who: 'filipe', path: second },
  { name: 'match-to-validate', seed: 'clube', who: 'rita', path: second },
  { name: 'match-sent', seed: 'clube', who: 'eva', path: second },
  {
    name: 'match-long-names',
    ...large,
    path: matchLike(
      ({ status, teamA }) =>
        status === 'final' && [teamA.player1Name, teamA.player2Name].every((name) => name.length > 13),
    ),
  },
  { name: 'match-result-sheet', ...club, path: small(2), show: press('app-match-actions .button') },
  {
    name: 'match-result-refused',
    ...club,
    path: small(2),
    show: inTurn(press('app-match-actions .button'), typeSets(6, 4, 6, 6), (page) =>
      page.locator('dialog:visible .button').last().click(),
    ),
  },
  {
    name: 'match-result-unsent',
    ...club,
    path: small(2),
    show: inTurn(
      press('app-match-actions .button'),
      typeSets(6, 4, 6, 3),
      (page) => page.context().setOffline(true),
      (page) => page.locator('dialog:visible .button').last().click(),
      (page) => page.waitForTimeout(12_000),
    ),
  },
  { name: 'match-validation', seed: 'clube', who: 'rita', path: second, show: press('app-match-actions .button') },
  { name: 'match-menu', seed: 'clube', who: 'rita', path: second, show: press('app-match-actions .toggle') },
  {
    name: 'home-match-sheet',
    ...club,
    path: '/app/home',
    show: (page) => page.locator('app-upcoming-match button').first().click(),
  },
  { name: 'home-open-games', ...club, path: '/app/home', show: (page) => page.locator('.open-games').first().click() },
  { name: 'home-create', ...club, path: '/app/home', show: (page) => page.locator('.create').first().click() },
  { name: 'chat-open-game', ...club, path: '/app/home', show: createGame },
  {
    name: 'home-open-games-one',
    ...club,
    path: '/app/home',
    show: inTurn(
      createGame,
      press('ion-tab-button[tab=home]'),
      press('.open-games'),
      press('dialog[open] .segments button', 1),
    ),
  },
  {
    name: 'inbox',
    ...large,
    path: '/app/home',
    show: (page) => page.locator('app-notification-widget button').first().click(),
  },
  { name: 'league-picker', ...large, path: '/app/home', show: (page) => page.locator('.switcher').first().click() },
  {
    name: 'league-other-division',
    ...large,
    path: '/app/league',
    show: inTurn(press('app-standings-card .chip', 2), (page) =>
      page.locator('app-division-leaders-card').evaluate((card) => card.scrollIntoView()),
    ),
  },
  {
    name: 'league-completed',
    ...large,
    path: '/app/league',
    show: inTurn(
      (page) => page.locator('app-games-card .segments button').last().click(),
      (page) => page.locator('app-games-card').evaluate((card) => card.scrollIntoView()),
    ),
  },
  { name: 'chat-general', ...large, path: '/app/chats', show: openRow(0) },
  {
    name: 'chat-older',
    ...large,
    path: '/app/chats',
    show: inTurn(openRow(0), async (page) => {
      await page.locator('app-message-viewport [data-row]').last().waitFor();
      await page.route(/127\.0\.0\.1/, () => undefined);
      await page.locator('app-message-viewport .viewport').evaluate((list) => list.scrollTo(0, 0));
    }),
  },
  { name: 'chat-match', ...large, path: '/app/chats', show: openRow(2) },
  { name: 'chat-result', ...large, path: '/app/chats', show: openRow(3) },
  {
    name: 'chat-search',
    ...large,
    path: '/app/chats',
    show: inTurn(openRow(0), press('app-conversation-header .icon-button', 2)),
  },
  {
    name: 'chat-info',
    ...large,
    path: '/app/chats',
    show: inTurn(openRow(0), press('app-conversation-header .icon-button', 3)),
  },
  {
    name: 'chats-no-hit',
    ...large,
    path: '/app/chats',
    show: (page) => page.locator('app-channel-list input').fill('xyz'),
  },
  {
    name: 'training-class',
    ...large,
    path: '/app/aulas',
    show: inTurn(
      (page) => page.locator('app-class-schedule .toggle').first().click(),
      (page) => page.locator('app-class-schedule button.row').first().click(),
    ),
  },
  {
    name: 'training-coach',
    ...large,
    path: '/app/aulas',
    show: (page) => page.locator('app-coach-gallery .link').first().click(),
  },
  {
    name: 'training-mine',
    ...large,
    path: '/app/aulas',
    show: (page) => page.locator('.segments button').last().click(),
  },
  { name: 'profile-edit', ...large, path: '/app/profile', show: (page) => page.locator('.me .button').click() },
  { name: 'sign-in', seed: 'clube', who: '', path: '/auth/login' },
  {
    name: 'sign-in-refused',
    seed: 'clube',
    who: '',
    path: '/auth/login',
    show: inTurn(
      (page) => page.locator('input[type=email]').first().fill('ana@clube.test'),
      (page) => page.locator('input[type=password]').first().fill('errada'),
      (page) => page.locator('button[type=submit]').first().click(),
      (page) => page.waitForTimeout(1500),
    ),
  },
  { name: 'invitation-over', seed: 'clube', who: '', path: '/invite/ABC123' },
  { name: 'invitation-unknown', seed: 'clube', who: '', path: '/auth/login?invite=nada&clubInviteId=nada' },
  {
    name: 'club-asked',
    seed: 'clube',
    who: 'nuno',
    path: '/select-league?discover=1',
    show: press('.group .button'),
  },
  {
    name: 'home-requests',
    seed: 'clube',
    after: longName,
    who: 'sofia',
    path: '/app/home',
    show: async (page, world) => {
      const asked = { clubId: 'clube-selvane', userId: 'nuno', displayName: 'Nuno Lima', status: 'pending' };
      await world.write('clubJoinRequests/clube-selvane__nuno', { ...asked, requestCount: 1 });
      await page.getByText('(1)').waitFor();
    },
  },
  {
    name: 'inbox-empty',
    seed: 'clube',
    who: 'sofia',
    path: '/app/home',
    show: press('app-notification-widget button'),
  },
  {
    name: 'conversation-loading',
    ...large,
    path: '/app/chats',
    show: inTurn(line(false), openRow(1), (page) => page.waitForTimeout(4000)),
  },
  {
    name: 'conversation-failed',
    ...large,
    path: '/app/chats',
    show: inTurn(line(true), openRow(1), (page) => page.waitForTimeout(20_000)),
  },
  {
    name: 'chat-report',
    ...large,
    path: '/app/chats',
    show: inTurn(openRow(0), press('.chat-message-more-button'), (page) =>
      page.locator('[role=menuitem]').last().click(),
    ),
  },
  {
    name: 'chat-file-refused',
    ...large,
    path: '/app/chats',
    show: inTurn(openRow(0), press('.chat-attachment-toggle'), async (page) => {
      const [chooser] = await Promise.all([page.waitForEvent('filechooser'), press('dialog[open] .menu button')(page)]);
      await chooser.setFiles({ name: 'jogo.mp3', mimeType: 'audio/mpeg', buffer: Buffer.from('?') });
    }),
  },
  {
    name: 'training-to-ask',
    ...large,
    path: '/app/aulas',
    show: inTurn(press('app-class-schedule .toggle', 1), press('app-class-schedule button.row')),
  },
  { name: 'club-search', seed: 'clube', who: 'nuno', path: '/select-league?discover=1' },
  {
    name: 'chat-bell',
    ...large,
    path: '/app/chats',
    show: inTurn(openRow(0), press('app-conversation-header .notifications')),
  },
  { name: 'chat-add', ...large, path: '/app/chats', show: inTurn(openRow(0), press('.chat-attachment-toggle')) },
  { name: 'chat-emoji', ...large, path: '/app/chats', show: inTurn(openRow(0), press('.chat-emoji-toggle')) },
  {
    name: 'chat-mention',
    ...large,
    path: '/app/chats',
    show: inTurn(openRow(0), (page) => page.locator('app-composer textarea').pressSequentially('Olá @')),
  },
  {
    name: 'chat-message-menu',
    ...large,
    path: '/app/chats',
    show: inTurn(openRow(0), press('.chat-message-more-button')),
  },
  {
    name: 'chat-delete',
    ...large,
    who: 'rita',
    path: '/app/chats',
    show: inTurn(
      openRow(0),
      (page) => page.locator('.chat-message-more-button').last().click(),
      (page) => page.locator('[role=menuitem]').last().click(),
    ),
  },
  {
    name: 'chat-reply',
    ...large,
    path: '/app/chats',
    show: inTurn(openRow(0), press('.chat-message-more-button'), press('[role=menuitem]')),
  },
  {
    name: 'chat-steps',
    ...large,
    path: '/app/chats',
    show: inTurn(rowNamed(' vs '), press('.chat-match-quick-toggle')),
  },
  ...['result', 'schedule', 'substitute', 'absence'].map((step, place) => ({
    name: `chat-step-${step}`,
    ...large,
    path: '/app/chats',
    show: inTurn(rowNamed(' vs '), press('.chat-match-quick-toggle'), press('[role=menuitem]', place)),
  })),
  { name: 'chats-unread', ...large, path: '/app/chats', show: press('app-channel-list .filters button', 1) },
  {
    name: 'match-date',
    ...large,
    who: 'rita',
    path: async (world) =>
      `${await matchLike(({ scheduledDate }) => scheduledDate > tomorrow())(world)}?focus=scheduling`,
  },
  {
    name: 'match-door-code',
    seed: 'clube',
    who: 'rita',
    path: small(3),
    show: inTurn(press('app-match-actions .toggle'), press('[role=menuitem]', 4)),
  },
  {
    name: 'match-publish',
    seed: 'clube',
    who: 'rita',
    path: small(3),
    show: inTurn(press('app-match-actions .toggle'), press('[role=menuitem]', 1)),
  },
  {
    name: 'profile-availability',
    ...club,
    path: '/app/profile',
    show: press('app-preferences-card .card-head .button'),
  },
  { name: 'profile-password', ...club, path: '/app/profile', show: press('.row .mark') },
  { name: 'profile-address', ...club, path: '/app/profile', show: press('.row .mark', 1) },
  {
    name: 'broadcasts-video',
    ...large,
    path: '/app/transmissoes',
    show: press('app-video-library app-video-tile button'),
  },
  { name: 'broadcasts-coming', ...large, after: notYetLive, path: '/app/transmissoes' },
  { name: 'home-dark-league', ...club, path: '/app/home', show: leagueColour('#111827') },
  { name: 'home-light-league', ...club, path: '/app/home', show: leagueColour('#ffd60a') },
  { name: 'league-light-league', ...club, path: '/app/league', show: leagueColour('#ffd60a') },
  { name: 'chat-dark-league', ...large, path: '/app/chats', show: inTurn(leagueColour('#111827'), openRow(0)) },
  { name: 'chat-light-league', ...large, path: '/app/chats', show: inTurn(leagueColour('#ffd60a'), openRow(0)) },
  { name: 'sign-up', seed: 'clube', who: '', path: '/auth/login', show: press('.segments button', 1) },
  {
    name: 'password-reset',
    seed: 'clube',
    who: '',
    path: '/auth/login',
    show: forgetPassword,
  },
  { name: 'link-unknown', seed: 'clube', who: '', path: '/auth/action?mode=resetPassword&oobCode=nada' },
  { name: 'link-password', seed: 'clube', who: '', path: '/auth/login', show: inTurn(forgetPassword, followMail) },
  { name: 'verify-address', seed: 'clube', who: '', path: '/auth/login', show: signUp },
  { name: 'invitation-code', seed: 'clube', who: '', path: '/invite' },
  {
    name: 'chat-reactions',
    ...club,
    path: async (world) => {
      const sent = (await world.collection('messages')).filter(({ data }) => data.channel === 'global').at(-1);
      const reactionsByUser = Object.fromEntries(
        [
          ['bruno', 'Bruno Sá', '👍'],
          ['carla', 'Carla Pinto', '👍'],
          ['duarte', 'Duarte Luz', '🎾'],
        ].map(([userId, senderName, emoji]) => [userId, { userId, senderName, emoji, createdAt: sent.data.createdAt }]),
      );
      await world.write(`messages/${sent.id}`, { ...sent.data, reactionsByUser });
      return '/app/chats';
    },
    show: inTurn(openRow(0), press('.reactions')),
  },
  {
    name: 'league-ranking',
    ...club,
    path: async (world) => {
      const league = await world.document('leagues/liga-de-verao');
      const ranking = league.structureSettings.tableRankingSettings;
      ranking.leagueRanking = { ...ranking.leagueRanking, enabled: true };
      await world.write('leagues/liga-de-verao', league);
      return '/app/league';
    },
    show: press('app-league-ranking-card .button'),
  },
];
