import { expect, it } from 'vitest';

import { parsePushNotificationTarget } from '../../src/app/domain/push/push-target.rules';
import { Draft } from '../documents/documents';
import { keepRecords } from '../records/records';
import { mostImportedPlayers, mostListedPlayers } from '../../src/app/core/data/leagues/league-settings';
import { laySeed } from '../seeds/cached-seeds';
import { commitSize, largestCommit } from '../documents/commit-size';
import { World } from '../world';
import { openWorld } from './calls.fixture';
import { aNewLeague } from './new-league.fixture';
import { callables } from './callables';

const leagueId = 'liga-de-verao';
const seasonId = `${leagueId}-season-1`;
const division = `${seasonId}-division-1`;

it('deletes a league with all of its data, except what it shares with others', () => {
  const { world, call, fields, put, refuses } = openWorld();
  put(`chats/${leagueId}__match__m`, { leagueId, type: 'match', matchId: 'm' });
  const others = ['penalties', 'playerAvailabilities', 'playerInvites', 'friendlyMatches', 'adminAuditLogs'];
  for (const name of others) put(`${name}/${division}-ana`, { leagueId, seasonId, divisionId: division });
  refuses('permission-denied', ['ana', 'rita', 'sofia'], 'deleteLeagueCascade', { leagueId });
  refuses('invalid-argument', ['olga'], 'deleteLeagueCascade', { leagueId: 'liga-de-verao/../x' });
  put(`leagueMembers/${leagueId}__nuno`, { leagueId, userId: 'nuno', role: 'player', status: 'active' });
  const known = () => fields('clubPeople/clube-marlume');
  expect(known()).toMatchObject({
    ana: { divisionIds: [division, expect.any(String)] },
    nuno: { leagueIds: [leagueId] },
  });
  expect(call('olga', 'deleteLeagueCascade', { leagueId })).toMatchObject({
    seasonsDeleted: 1,
    divisionMembersDeleted: 8,
    matchesDeleted: 6,
    chatChannelsDeleted: 3,
    chatMessagesDeleted: 4,
  });

  const left = world.documents
    .paths()
    .filter((path) => path.includes(leagueId) && !path.includes('clube-marlume__global'));
  expect(left).toEqual([]);
  expect(fields('chats/clube-marlume__global')).toMatchObject({
    leagueId: 'liga-noturna',
    sharedLeagueIds: ['liga-noturna'],
    messageCount: 3,
  });
  expect(fields('clubPlayers/clube-marlume__player__ana')).toMatchObject({ activeLeagueIds: ['liga-noturna'] });
  expect(JSON.stringify(known())).not.toContain(leagueId);
  expect(known()).toMatchObject({ ana: { name: 'Ana Reis', leagueIds: ['liga-noturna'] }, nuno: null });
  refuses('not-found', ['olga'], 'deleteLeagueCascade', { leagueId });
});

it('leaves the friendly matches of the club when a league is deleted, and tells the players of all others', () => {
  const { world, call, fields, put } = openWorld();
  const create = (channelId: string) => {
    const startsAt = new Date(Date.now() + 3_600_000).toISOString();
    put(`chats/${channelId}`, { friendlyMatchesEnabled: true });
    const game = { leagueId, channelIds: [channelId], startsAt, capacity: 4, level: 'm3' };
    const { friendlyMatchId } = fields(`messages/${call('ana', 'createFriendlyMatch', game).messageId}`);
    call('bruno', 'toggleFriendlyMatchParticipation', { friendlyMatchId });
    return friendlyMatchId;
  };
  const cancelledFor = (uid: string) =>
    world.documents
      .list(`userNotifications/${uid}/items`)
      .filter(({ fields }) => fields['kind'] === 'open_match_cancelled')
      .map(({ fields }) => fields['matchId']);
  const ofClub = create('clube-marlume__global');
  const ofDivision = create(`${leagueId}__division__${division}`);
  const picture = `friendly-match-events/${leagueId}/a.png`;
  put(`friendlyMatches/${ofClub}`, { imageStoragePath: picture });
  const file = { contentType: 'image/png', cacheControl: '', metadata: {}, downloadToken: '', storedAt: new Date() };
  for (const path of [picture, `friendly-match-events/${leagueId}/b.png`]) {
    world.files.put({ path, ...file, bytes: new Uint8Array() });
  }

  put('users/bruno/pushTokens/phone', { token: 'bruno', platform: 'android', enabled: true });
  call('olga', 'deleteLeagueCascade', { leagueId });
  expect(fields(`friendlyMatches/${ofClub}`)).toMatchObject({ leagueId: 'liga-noturna', status: 'open' });
  // The notifications about it have moved with it.
  expect(world.documents.find('userNotifications/bruno/items', { matchId: ofClub })).toMatchObject([
    { fields: { kind: 'open_match_created', leagueId: 'liga-noturna' } },
  ]);
  expect(fields(`friendlyMatches/${ofDivision}`)).toBeUndefined();
  expect([cancelledFor('ana'), cancelledFor('bruno')]).toEqual([[ofDivision], [ofDivision]]);
  expect(world.files.all().map(({ path }) => path)).toEqual([picture]);

  // The club has no other league, so its players can't open the match any more.
  call('olga', 'deleteLeagueCascade', { leagueId: 'liga-noturna' });
  expect(fields(`friendlyMatches/${ofClub}`)).toBeUndefined();
  expect(cancelledFor('bruno').sort()).toEqual([ofDivision, ofClub].sort());
  // A push without a league opens the club.
  expect(world.pushes.map(({ payload }) => parsePushNotificationTarget(payload))).toMatchObject(
    [ofDivision, ofClub].map(() => ({ kind: 'open_match_cancelled', leagueId: '', clubId: 'clube-marlume' })),
  );
});

it('keeps the pictures of a deleted league that its club or another league shows', () => {
  const { world, call, put } = openWorld();
  const folder = `league-branding/${leagueId}`;
  const address = (path: string) => `https://files.example/o/${encodeURIComponent(path)}?alt=media&token=a`;
  const [ofClub, ofOther, own] = ['club.png', 'other.png', 'own.png'].map((name) => `${folder}/logo/${name}`) as [
    string,
    string,
    string,
  ];
  const file = { contentType: 'image/png', cacheControl: '', metadata: {}, downloadToken: '', storedAt: new Date() };
  for (const path of [ofClub, ofOther, own]) world.files.put({ path, ...file, bytes: new Uint8Array() });
  put('clubAccounts/clube-marlume', { logoUrl: address(ofClub), logoStoragePath: ofClub });
  put('leagues/liga-noturna', { logoUrl: address(ofOther) });
  put(`leagues/${leagueId}`, { logoUrl: address(own), logoStoragePath: own, clubLogoStoragePath: ofClub });

  call('olga', 'deleteLeagueCascade', { leagueId });
  expect(world.files.all().map(({ path }) => path)).toEqual([ofClub, ofOther]);
});

it('resets a season to before its first match', () => {
  const { call, fields, put, refuses } = openWorld();
  const ana = `divisionMembers/${division}-ana`;
  put(ana, { leagueStatus: 'substitute', seasonRosterExit: { status: 'withdrawn', placeholderMemberId: 'sub' } });
  // Bruno has left as well, and was disabled since.
  const bruno = `divisionMembers/${division}-bruno`;
  put('clubPlayers/clube-marlume__player__bruno', { accountStatus: 'disabled' });
  put(bruno, { accountStatus: 'inactive', leagueStatus: 'inactive', seasonRosterExit: { status: 'withdrawn' } });
  put('divisionMembers/sub', { divisionId: division, displayName: 'Sub', seasonPlaceholder: { kind: 'sub' } });
  put(`seasons/${seasonId}`, { status: 'closed', endDate: '2026-01-01' });
  put(`penalties/${division}-ana`, { divisionId: division, playerId: 'ana', value: -1 });
  put('penalties/before', { divisionId: `${leagueId}-season-0-division-1`, playerId: 'ana', value: -1 });

  const reset = { leagueId, seasonId, setupStatus: 'divisions_ready' };
  // A reset is rejected when another season is active.
  put('seasons/next', { leagueId, status: 'active' });
  refuses('failed-precondition', ['olga'], 'resetLeagueSeason', reset);
  put('seasons/next', { status: 'draft' });
  refuses('permission-denied', ['ana', 'sofia'], 'resetLeagueSeason', reset);
  refuses('not-found', ['olga'], 'resetLeagueSeason', { ...reset, seasonId: 'liga-noturna-season-1' });
  expect(call('olga', 'resetLeagueSeason', reset)).toMatchObject({
    roundsDeleted: 6,
    matchesDeleted: 6,
    penaltiesDeleted: 1,
    chatChannelsDeleted: 2,
    chatMessagesDeleted: 4,
  });
  expect([fields(`penalties/${division}-ana`), fields('penalties/before')]).toMatchObject([undefined, { value: -1 }]);

  const season = fields(`seasons/${seasonId}`);
  expect(season).toMatchObject({ status: 'active', name: 'Época 1' });
  expect(Object.keys(season).filter((name) => /^endDate|^rosterLocked/.test(name))).toEqual([]);
  expect(fields(`leagues/${leagueId}`)).toMatchObject({ setupStatus: 'divisions_ready' });
  expect(fields('divisionMembers/sub')).toBeUndefined();
  expect(fields(ana)).toMatchObject({ leagueStatus: 'active', displayName: 'Ana Reis' });
  expect(fields(ana)).not.toHaveProperty('seasonRosterExit');
  expect(fields(bruno)).toMatchObject({ divisionId: `${seasonId}-player-pool`, leagueStatus: 'inactive' });
});

it('deletes a league with more channel ids than fit into one document', () => {
  const { world } = openWorld();
  const draft = new Draft(world.documents);
  for (let match = 0; match < 8000; match += 1) {
    const id = `${leagueId}__match__${seasonId}-division-1-round-1-match-${match}`;
    draft.set(`chats/${id}`, { leagueId, type: 'match', status: 'archived' });
  }
  world.documents.apply(draft);
  const call = { world, caller: world.accounts.get('olga'), data: { leagueId }, origin: '', from: '' };
  expect(callables.get('deleteLeagueCascade')?.(call)).toMatchObject({ chatChannelsDeleted: 8002 });
  expect(world.documents.find('chats', { leagueId })).toEqual([]);
  expect(world.documents.paths().filter((path) => path.startsWith('removals/'))).toEqual([]);
});

const listed = Array.from({ length: mostListedPlayers }, (_, index) => ({
  displayName: `Jogador Número ${index}`,
  email: `jogador-${index}@exemplo.test`,
  divisionNumber: 1 + (index % 30),
}));
it.each([
  ['olga', 'resetLeagueSeason', { leagueId, seasonId: `${leagueId}-season-4` }],
  ['olga', 'deleteLeagueCascade', { leagueId }],
  ['olga', 'createLeague', { ...aNewLeague('Liga Sol', listed, { divisionsCount: 30, playersPerDivision: 20 }) }],
  [
    'olga',
    'importPlayers',
    {
      seasonId: `${leagueId}-season-4`,
      players: listed.slice(0, mostImportedPlayers).map((player) => ({ ...player, status: 'outside' })),
      seenIds: [],
      enteredAt: '2026-01-05T10:00:00.000Z',
    },
  ],
  ['plataforma', 'platformSetClubStatus', { clubId: 'clube-marlume', status: 'suspended' }],
])('keeps within the hosted database’s commit size in a large club: %s calls %s', (uid, name, data) => {
  const world = new World('large');
  laySeed(world, 'grande');
  const draft = new Draft(world.documents);
  const serve = <T>(work: (draft: Draft) => T): T => work(draft);
  const { documents, accounts, pushes } = world;
  const over = {
    documents,
    accounts,
    pushes,
    serve,
    customToken: () => '',
    readChannel: () => world.readChannel('', ''),
  };
  callables.get(name)?.({ world: over, caller: world.accounts.get(uid), data, origin: '', from: '' });
  keepRecords(draft, over);
  // Real clubs have longer names and texts, so the commit must stay well below the limit.
  expect(commitSize(draft.changes())).toBeLessThan(largestCommit * 0.7);
});
