import { beforeEach, expect, it, vi } from 'vitest';

import { storeAsEarlier } from '../../seeds/antigo';
import { Draft } from '../../documents/documents';
import { Having, type Wanted } from '../../documents/search';
import { texts, withoutFields, type Fields } from '../../documents/values';
import { seeds } from '../../seeds/seeds';
import { World } from '../../world';
import { rebuildRows } from '../rebuild-rows.fixture';

const league = 'liga-de-verao';
const division = `${league}-season-1-division-2`;
const pending = `${division}-round-2-match-1`;
const chat = `${league}__match__${pending}`;

let world: World;
const read = (path: string): Fields | undefined => world.documents.get(path)?.fields;
const all = (collection: string): readonly Fields[] => world.documents.list(collection).map(({ fields }) => fields);
function store(path: string, fields: Fields): void {
  const draft = new Draft(world.documents);
  draft.set(path, fields);
  world.documents.apply(draft);
}

const rowsOf = (seeded: World) =>
  new Map(
    ['rights', 'userClubAccess', 'clubPeople', 'leagueMembers', 'clubPlayerLeagueMemberships'].flatMap((collection) =>
      seeded.documents
        .all()
        .filter(({ path }) => path.startsWith(`${collection}/`))
        .map(({ path, fields }) => [
          path,
          Object.entries(fields)
            .filter(([name]) => !/At$/.test(name))
            .sort(),
        ]),
    ),
  );

beforeEach(() => {
  world = new World('older');
  seeds.clube(world, new Date('2026-09-16T10:00:00.000Z'));
});

it('gives everybody of an earlier release the rights and leagues that they have today', async () => {
  const today = rowsOf(world);
  storeAsEarlier(world);
  await rebuildRows(world);
  const people = `clubPeople/clube-marlume`;
  const now = rowsOf(world);
  for (const [path, row] of today) if (path !== people) expect([path, now.get(path)]).toEqual([path, row]);
});

it.each<[string, string, Wanted]>([
  ['cards with the status "local", "invited" or none', 'clubPlayers', { accountStatus: 'active' }],
  ['a card that has its account only in `legacyUserIds`', 'clubPlayers', { userId: 'duarte' }],
  ['places without a card', 'divisionMembers', { clubPlayerId: 'clube-marlume__player__carla' }],
  ['places without a status', 'divisionMembers', { leagueStatus: 'active' }],
  ['memberships without a status', 'leagueMembers', { status: 'active' }],
  ['matches that name a player by nickname', 'matches', { playerUserIds: new Having(['helena']) }],
  ['channels without a status', 'chats', { type: 'division', status: 'active' }],
  ['channels without `sharedLeagueIds`', 'chats', { status: 'active', sharedLeagueIds: new Having([league]) }],
  ['the general channel of a league', 'chats', { sharedGroupId: 'club:clube-marlume' }],
  ['messages without a number', 'messages', { countsTowardUnread: true }],
])('lets the app find %s', async (_, collection, wanted) => {
  const found = () => world.documents.find(collection, wanted).length;
  const today = found();
  storeAsEarlier(world);
  expect(found()).toBeLessThan(today);
  await rebuildRows(world);
  expect(found()).toBe(today);
});

it('changes nothing on the second run, and nothing in a club of today', async () => {
  const contents = () => new Map(world.documents.all().map(({ path, fields }) => [path, fields]));
  const before = contents();
  await rebuildRows(world);
  expect(contents()).toEqual(before);

  storeAsEarlier(world);
  // Broken off after some commits, the rebuild begins again.
  await rebuildRows(world, 12);
  await rebuildRows(world);
  const once = contents();
  await rebuildRows(world);
  expect(contents()).toEqual(once);
});

it('keeps the general chat of a second league as a channel of its own', async () => {
  storeAsEarlier(world);
  const path = 'chats/liga-noturna__global';
  store(path, { ...read(path)!, lastMessageAt: '2026-09-01T10:00:00.000Z' });
  await rebuildRows(world);
  expect(read(path)).toMatchObject({ type: 'custom', status: 'active', title: 'Geral · Liga Noturna' });
  const members = all('chatChannelMemberships').filter(({ channelId }) => channelId === 'liga-noturna__global');
  expect(members).toContainEqual(expect.objectContaining({ userId: 'ana', canRead: true, canWrite: true }));
});

it.each<[string, Fields, string]>([
  ['the running season', {}, 'active'],
  ['a season with an end', { endDate: '2026-08-30' }, 'closed'],
  ['a season before another one', { id: 'liga-de-verao-season-0' }, 'closed'],
])(
  'gives %s a status, so that the app opens no second one',
  async (_, { id = `${league}-season-1`, ...more }, status) => {
    const path = `seasons/${String(id)}`;
    store(path, { ...withoutFields(read(`seasons/${league}-season-1`)!, 'status'), ...more });
    await rebuildRows(world);
    expect(read(path)).toMatchObject({ status });
    // Also when it is damaged later.
    world.serve((draft) => draft.merge(path, { status: 'running' }));
    expect(read(path)).toMatchObject({ status });
  },
);

it('forgets a league that was deleted in the console, in the channels that it shares', async () => {
  const general = 'chats/clube-marlume__global';
  const draft = new Draft(world.documents);
  draft.remove('leagues/liga-de-verao');
  world.documents.apply(draft);
  await rebuildRows(world);
  expect(read(general)).toMatchObject({ leagueId: 'liga-noturna', sharedLeagueIds: ['liga-noturna'] });
  expect(read('chatChannelMemberships/clube-marlume__global__ana')).toMatchObject({ leagueIds: ['liga-noturna'] });
});

it('shows older messages before new ones, as read', async () => {
  storeAsEarlier(world);
  await rebuildRows(world);
  const channelId = `${league}__division__${division}`;
  expect(read(`chats/${channelId}`)).toMatchObject({ messageCount: 0, chatSchemaVersion: 2, counterEpoch: 'earlier' });
  const sent = all('messages').filter((one) => one['channelId'] === channelId);
  expect(sent.map(({ sequence, countsTowardUnread }) => [sequence, countsTowardUnread])).toEqual([
    [0, true],
    [0, true],
  ]);
});

it('sets aside a document that it fails to bring up to date, and goes on', async () => {
  storeAsEarlier(world);
  const broken = 'clubPlayers/clube-marlume__player__ana';
  const { documents } = world;
  const get = documents.get.bind(documents);
  vi.spyOn(documents, 'get').mockImplementation((path) => {
    if (path === broken) throw new TypeError('Broken');
    return get(path);
  });
  expect(await rebuildRows(world)).toContain(broken);
  expect(read('clubPlayers/clube-marlume__player__bruno')).toMatchObject({ accountStatus: 'active' });
});

it('counts approvals that older apps only tell in the chat', async () => {
  const createdAt = '2026-09-15T22:00:00.000Z';
  const approval = (uid: string, text: string) => ({
    ...{
      leagueId: league,
      channel: 'match',
      channelId: chat,
      matchId: pending,
      senderUserId: uid,
      senderName: 'Sistema',
    },
    ...{ kind: 'system', systemKind: 'match_result_confirmed', text, createdAt, sentAt: createdAt },
  });
  store(`chats/${chat}`, { id: chat, leagueId: league, type: 'match', matchId: pending, divisionId: division });
  store('messages/a', approval('filipe', '✅ Filipe Mota concordou com o resultado submetido.'));
  // These approvals don't count: Eva has submitted the result, and Ana isn't in this match.
  store('messages/b', approval('eva', '✅ Eva Couto concordou com o resultado submetido.'));
  store('messages/c', approval('ana', '✅ Ana Reis concordou com o resultado submetido.'));
  await rebuildRows(world);
  expect(read(`matches/${pending}`)).toMatchObject({ workflowMeta: { approvedByUserIds: ['filipe'] } });

  world.serve((draft) => draft.set('messages/d', approval('gil', '✅ Gil Nunes concordou com o resultado submetido.')));
  expect(read(`matches/${pending}`)).toMatchObject({ workflowMeta: { approvedByUserIds: ['filipe', 'gil'] } });

  // Helena accepted an earlier result. Her phone's clock is ahead, so her message seems to be newer than this result.
  const step = (about: string): Fields => ({ step: { happened: 'result_approved', about } });
  const { submittedAt } = read(`matches/${pending}`)!['workflowMeta'] as { submittedAt: string };
  const ahead = { ...approval('helena', '✅'), createdAt: '2099-01-01T00:00:00.000Z' };
  world.serve((draft) => draft.set('messages/e', { ...ahead, ...step('2026-09-01T20:00:00.000Z') }));
  expect(read(`matches/${pending}`)).toMatchObject({ workflowMeta: { approvedByUserIds: ['filipe', 'gil'] } });
  const behind = { ...ahead, createdAt: '2020-01-01T00:00:00.000Z' };
  world.serve((draft) => draft.set('messages/f', { ...behind, ...step(submittedAt) }));
  expect(read(`matches/${pending}`)).toMatchObject({
    workflowMeta: { approvedByUserIds: ['filipe', 'gil', 'helena'] },
  });
});

it('identifies players by their new cards, also in matches that this release has already seen', async () => {
  const { people, playerIds, teamA, teamB, ...match } = read(`matches/${pending}`)!;
  const named = (team: Fields[string] | undefined) => withoutFields(team as Fields, 'player1Id', 'player2Id');
  const byAccount = Object.entries(people as Fields).map(([uid, one]) => [uid, { ...(one as Fields), playerId: uid }]);
  store(`matches/${pending}`, {
    ...{ ...match, teamA: named(teamA), teamB: named(teamB) },
    ...{ people: Object.fromEntries(byAccount) as Fields, playerIds: ['eva', 'gil', 'filipe', 'helena'] },
  });
  await rebuildRows(world);
  expect(read(`matches/${pending}`)).toMatchObject({ people: people!, playerIds: playerIds! });
});

it('keeps players in their matches when their places get a card, whichever is stored first', () => {
  const [place, card] = [`divisionMembers/${division}-eva`, 'clube-marlume__player__eva'];
  const { people, playerIds, teamA, ...match } = read(`matches/${pending}`)!;
  const request = { ...{ id: 's', status: 'requested', requestedAt: '2026-09-15' }, replacedPlayerName: 'Eva Couto' };
  const naming = (id: string) => ({
    ...{ ...match, teamA: { ...(teamA as Fields), player1Id: id } },
    substitutions: [{ ...request, replacedPlayerId: id }],
  });
  const expected = { ...naming(card), playerIds: playerIds! };

  store(place, withoutFields(read(place)!, 'clubPlayerId', 'playerId'));
  world.serve((draft) => draft.set(`matches/${pending}`, naming('eva')));
  expect(read(`matches/${pending}`)).toMatchObject({ ...naming('eva'), people: { eva: { playerId: 'eva' } } });
  world.serve((draft) => draft.merge(place, { playerId: 'eva' }));
  expect(read(`matches/${pending}`)).toMatchObject(expected);

  world.serve((draft) => draft.set(`matches/${pending}`, naming('eva')));
  expect(read(`matches/${pending}`)).toMatchObject(expected);
  expect(Object.keys(read(`matches/${pending}`)!['people'] as Fields)).toEqual(Object.keys(people as Fields));
});

it('lets an older invite link the account to the new card of a place', async () => {
  const place = `divisionMembers/${division}-gil`;
  world.serve((draft) => draft.remove('clubPlayers/clube-marlume__player__gil'));
  const local = { userId: 'local-player-9', accountStatus: 'invited', email: 'Nuno@clube.test' };
  store(place, { ...withoutFields(read(place)!, 'clubPlayerId', 'playerId'), ...local });
  await rebuildRows(world);
  const card = `clubPlayers/clube-marlume__player__local-player-9`;
  expect(read(card)).toMatchObject({ displayName: 'Gil Nunes', normalizedEmail: 'nuno@clube.test' });
  expect(read(place)).not.toHaveProperty('email');

  const invite = { divisionMemberId: `${division}-gil`, status: 'accepted', acceptedByUserId: 'nuno' };
  store('playerInvites/i', invite);
  world.serve((draft) => draft.merge(place, { userId: 'nuno', accountStatus: 'active', acceptedInviteId: 'i' }));
  expect(read(card)).toMatchObject({ userId: 'nuno', accountStatus: 'active' });
  expect(read('rights/nuno')).toMatchObject({ leagueIds: [league] });
});

it('gives a new card all leagues of its player, also if their places come in different batches', async () => {
  storeAsEarlier(world);
  for (let index = 0; index < 50; index += 1)
    store(`divisionMembers/liga-m${index}`, { divisionId: division, displayName: 'Sub', seasonPlaceholder: {} });
  await rebuildRows(world);
  const card = read('clubPlayers/clube-marlume__player__carla');
  expect(card).toMatchObject({ activeLeagueIds: ['liga-de-verao', 'liga-noturna'] });
});

it('keeps the points that were taken from a player before players had cards', async () => {
  const [card, relative] = ['clube-marlume__player__eva', 'clubPlayers/clube-marlume__player__gil'];
  store(relative, { ...read(relative), userId: 'eva' });
  store(`penalties/${division}__eva`, { divisionId: division, playerId: 'eva', value: -3 });
  const local = `divisionMembers/${division}-helena`;
  store(local, { ...withoutFields(read(local)!, 'clubPlayerId', 'playerId'), userId: 'local-player-9' });
  store(`penalties/${division}__local-player-9`, { divisionId: division, playerId: 'local-player-9', value: -2 });
  await rebuildRows(world);
  expect(all('penalties').map(({ playerId, value }) => [playerId, value])).toEqual([
    [card, -3],
    ['clube-marlume__player__local-player-9', -2],
  ]);
});

it('moves the email address of a place to a card without one', async () => {
  const [place, card] = [`divisionMembers/${division}-eva`, 'clubPlayers/clube-marlume__player__eva'];
  store(card, withoutFields(read(card)!, 'email', 'normalizedEmail'));
  store(place, { ...read(place), email: 'Eva@clube.test' });
  await rebuildRows(world);
  expect(read(card)).toMatchObject({ email: 'eva@clube.test', normalizedEmail: 'eva@clube.test' });
  expect(read(place)).not.toHaveProperty('email');
});

it.each<[string, Fields]>([
  ['the account', {}],
  ['the account as the id of the player', { playerId: 'ana' }],
  ['the id from before the player had an account', { playerId: 'local-player-7' }],
])('disables a player in a place that names only %s', async (_, ids) => {
  const place = `divisionMembers/${division.replace(/2$/, '1')}-ana`;
  store(place, { ...withoutFields(read(place)!, 'clubPlayerId', 'playerId'), ...ids });
  await rebuildRows(world);
  world.serve((draft) => draft.update('clubPlayers/clube-marlume__player__ana', { accountStatus: 'disabled' }));
  expect(read(place)).toMatchObject({ accountStatus: 'inactive' });
});

it('lets an older invite be accepted: with capitals in its address, and an expiry that is no date', async () => {
  const invite = { clubId: 'clube-marlume', email: 'Nuno@Clube.test', normalizedEmail: 'Nuno@Clube.test' };
  store('clubInvites/i', { ...invite, expiresAt: 'em breve' });
  store('clubInvites/j', { ...invite, expiresAt: '2026-09-30T10:00:00+01:00' });
  await rebuildRows(world);
  expect(read('clubInvites/i')).toMatchObject({ normalizedEmail: 'nuno@clube.test', status: 'pending', expiresAt: '' });
  expect(read('clubInvites/j')).toMatchObject({ expiresAt: '2026-09-30T09:00:00.000Z' });
});

it('takes players without an account out of leagues in which they have no place', async () => {
  const ofCard = { clubId: 'clube-marlume', clubPlayerId: 'nova' };
  store('clubPlayers/nova', { ...ofCard, accountStatus: 'local' });
  store(`clubPlayerLeagueMemberships/nova__${league}`, { ...ofCard, leagueId: league, status: 'active' });
  await rebuildRows(world);
  expect(read(`clubPlayerLeagueMemberships/nova__${league}`)).toMatchObject({ status: 'removed' });
});

it('finds the club of a league without one by its players, or else by its creator', async () => {
  for (const [id, fields] of [
    ['liga-noturna', read('leagues/liga-noturna')!],
    ['vazia', { name: 'Vazia', createdBy: 'sofia' }],
  ] as const)
    store(`leagues/${id}`, withoutFields(fields, 'clubId', 'clubAccountId', 'accountId'));
  await rebuildRows(world);
  expect(read('leagues/liga-noturna')).toMatchObject({ clubAccountId: 'clube-marlume' });
  expect(read('leagues/vazia')).toMatchObject({ clubAccountId: 'clube-selvane' });
  expect(texts(read('rights/ana')!['leagueIds'])).toContain('liga-noturna');
});

it('keeps what the owner has forbidden to admins in the settings of a league', async () => {
  const chatOf = () => texts((read('rights/rita')!['may'] as Fields)['clube-marlume']).includes('chat');
  expect(chatOf()).toBe(true);
  const path = `leagues/${league}`;
  store(path, { ...read(path), adminDashboardSettings: { sections: { chat: false }, actions: {} } });
  await rebuildRows(world);
  expect(chatOf()).toBe(false);
});

it('names the people of a channel in the order of their ids', async () => {
  const group = { type: 'custom', leagueId: league, accessMode: 'players', allowedUserIds: ['ana', 'bruno', 'eva'] };
  const wanted = { allowedPlayerNames: ['Ana Reis', 'Bruno Sá', 'Eva Couto'] };
  store('chats/g', { ...group, allowedPlayerNames: ['Eva Couto', 'Bruno Sá', 'Ana Reis'] });
  await rebuildRows(world);
  expect(read('chats/g')).toMatchObject(wanted);
  world.serve((draft) => draft.merge('chats/g', { allowedPlayerNames: ['Bruno Sá', 'Nome antigo', 'Ana Reis'] }));
  expect(read('chats/g')).toMatchObject({ allowedPlayerNames: ['Ana Reis', 'Bruno Sá', 'Nome antigo'] });
});

it('lets no disabled player in again', async () => {
  const card = 'clubPlayers/clube-marlume__player__ana';
  const disable = (userId: string, ids: Fields) => {
    for (const { path, fields } of world.documents.find('divisionMembers', { userId }))
      store(path, { ...fields, ...ids, accountStatus: 'inactive' });
  };
  disable('ana', {});
  disable('eva', { clubPlayerId: '', playerId: '' });
  store(card, { ...read(card), accountStatus: 'local' });
  world.serve((draft) => draft.remove('clubPlayers/clube-marlume__player__eva'));
  await rebuildRows(world);
  expect(read(card)).toMatchObject({ accountStatus: 'disabled' });
  expect(read('clubPlayers/clube-marlume__player__eva')).toBeUndefined();

  world.serve((draft) => draft.merge(card, { accountStatus: 'local' }));
  expect(read(card)).toMatchObject({ accountStatus: 'disabled' });
});

it('completes what older apps still write', () => {
  const card = 'clubPlayers/clube-marlume__player__ana';
  world.serve((draft) => draft.merge(card, { accountStatus: 'local' }));
  expect(read(card)).toMatchObject({ accountStatus: 'active' });
  const place = `divisionMembers/division-member-${division}-ana`;
  world.serve((draft) => draft.set(place, { divisionId: division, userId: 'ana', displayName: 'Ana Reis' }));
  expect(read(place)).toMatchObject({ clubPlayerId: 'clube-marlume__player__ana', leagueStatus: 'active' });
});
