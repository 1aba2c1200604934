import { expect, it } from 'vitest';

import { getDefaultLeagueStructureSettings } from '../../src/app/core/data/leagues/league-structure.record';
import { openWorld } from './calls.fixture';
import { aNewLeague } from './new-league.fixture';
import type { ListedPlayer } from './new-league';

type World = ReturnType<typeof openWorld>;
const card = (id: string) => `clubPlayers/clube-marlume__player__${id}`;
const create = ({ call }: World, ...given: Parameters<typeof aNewLeague>) =>
  call('olga', 'createLeague', { ...aNewLeague(...given) });
const placesOf = ({ world }: World, leagueId: string) =>
  world.documents
    .list('divisionMembers')
    .filter(({ id }) => id.startsWith(`${leagueId}-season-1-`))
    .sort((a, b) => (String(a.fields['createdAt']) < String(b.fields['createdAt']) ? -1 : 1))
    .map(({ fields }) => fields);

it('stores a league with its season, divisions, players and channel', () => {
  const world = openWorld('vazio');
  const players = [{ displayName: 'Ana Silva', nickname: 'ana', email: 'Ana@X.test', divisionNumber: 2 }, {}];
  const league = create(world, 'Liga de Verão 2026!', players, { clubId: 'clube-novo' });
  const id = 'clube-novo--liga-de-verao-2026';
  expect(league).toMatchObject({ id, slug: 'liga-de-verao-2026', active: true, setupStatus: 'players_imported' });
  expect(placesOf(world, id)).toMatchObject([
    { id: `${id}-season-1-division-2-ana-silva-ana`, leagueStatus: 'active', accountStatus: 'invited' },
    { id: `${id}-season-1-player-pool-rui`, leagueStatus: 'inactive', accountStatus: 'local' },
  ]);
  expect(world.fields(`divisions/${id}-season-1-player-pool`)).toMatchObject({ order: 3, maxPlayers: 2 });
  expect(world.fields(`leagueMembers/${id}__olga`)).toMatchObject({ role: 'super_admin', status: 'active' });
  expect(world.fields('chats/clube-novo__global')).toMatchObject({
    leagueId: id,
    sharedLeagueIds: [id],
    type: 'global',
  });
  expect(create(world, '!!!', [{}], { clubId: 'clube-novo' }).id).toMatch(/^clube-novo--league-\d+$/);
});

it('counts a league as ready only when every division is exactly full', () => {
  const world = openWorld();
  const statusOf = (name: string, count: number) =>
    create(world, name, Array(count).fill({ divisionNumber: 1 }), { divisionsCount: 1, playersPerDivision: 2 });
  expect(statusOf('Um', 1)).toMatchObject({ setupStatus: 'players_imported', setupCompletedAt: undefined });
  expect(statusOf('Dois', 2)).toMatchObject({ setupStatus: 'divisions_ready', setupCompletedAt: expect.any(String) });
  expect(statusOf('Três', 3)).toMatchObject({ setupStatus: 'players_imported' });
});

it('allows equal league names in different clubs, and does not change existing leagues', () => {
  const world = openWorld();
  expect(create(world, 'Liga Sol', [{}]).id).toBe('clube-marlume--liga-sol');
  const before = world.fields('leagues/clube-marlume--liga-sol');
  const again = { ...aNewLeague('liga  SOL', [{}]), requestId: 'another device' };
  world.refuses('already-exists', ['olga'], 'createLeague', again);
  expect(create(world, 'Liga Sol!', [{}]).id).toBe('clube-marlume--liga-sol-2');
  expect(world.fields('leagues/clube-marlume--liga-sol')).toEqual(before);
  const other = { ...aNewLeague('Liga Sol', [{}], { clubId: 'clube-selvane' }) };
  expect(world.call('sofia', 'createLeague', other).id).toBe('clube-selvane--liga-sol');
});

it('does not create a deleted league again when the first request is repeated', () => {
  const world = openWorld();
  const wanted = aNewLeague('Liga Sol', [{}]);
  const { id: leagueId } = world.call('olga', 'createLeague', { ...wanted });
  world.call('olga', 'deleteLeagueCascade', { leagueId });
  world.refuses('failed-precondition', ['olga'], 'createLeague', { ...wanted });
  expect(world.call('olga', 'createLeague', { ...wanted, requestId: 'wanted again' })).toMatchObject({
    name: 'Liga Sol',
  });
});

it('ignores a league that an earlier release has only half stored', () => {
  const world = openWorld();
  world.put('leagues/clube-marlume--liga-sol', {
    clubId: 'clube-marlume',
    name: 'Liga Sol',
    setupStatus: 'season_draft',
  });
  expect(create(world, 'Liga Sol', [{}]).id).toBe('clube-marlume--liga-sol-2');
});

it('is only for admins who may set up leagues', () => {
  const world = openWorld();
  world.refuses('permission-denied', ['rita', 'ana', 'sofia'], 'createLeague', { ...aNewLeague('Liga Sol', [{}]) });
  world.refuses('unauthenticated', [''], 'createLeague', { ...aNewLeague('Liga Sol', [{}]) });
  world.refuses('invalid-argument', ['olga'], 'createLeague', { ...aNewLeague('Liga Sol', Array(601).fill({})) });
});

const settings = getDefaultLeagueStructureSettings();
const court = (index: number) => ({ id: `c${index}`, name: `Campo ${index}`, active: true, order: index });
const scheduled = (changes: object) => ({ scheduling: { ...settings.scheduling, ...changes } });
it.each<[string, object]>([
  ['too many courts', { courts: Array.from({ length: 201 }, (_, index) => court(index)) }],
  ['negative points', { pointsPerSet: -1 }],
  ['half a round', { roundsPerSeason: 2.5 }],
  ['too many divisions', { divisionsCount: 1e9 }],
  ['an hour after midnight', scheduled({ defaultStartTime: '25:00' })],
  ['an eighth weekday', scheduled({ preferredDaysOfWeek: [7] })],
  ['no minutes for a match', scheduled({ matchDurationMinutes: 0 })],
])('refuses %s', (_, changes) => {
  const world = openWorld();
  const wanted = aNewLeague('Liga Sol', [{}]);
  const structure = { ...wanted.structure, ...changes };
  world.refuses('invalid-argument', ['olga'], 'createLeague', { ...wanted, structure });
});

it('refuses a person in two divisions', () => {
  const ana = { personId: 'clube-marlume__player__ana' };
  const players = [1, 2].map((divisionNumber) => ({ ...ana, divisionNumber }));
  openWorld().refuses('invalid-argument', ['olga'], 'createLeague', { ...aNewLeague('Liga Sol', players) });
});

it('adds the league to the general channel, also for an admin who may not edit channels', () => {
  const world = openWorld();
  world.put('clubAccounts/clube-marlume/members/rita', { userId: 'rita', role: 'club_admin', status: 'active' });
  world.put('clubAccounts/clube-marlume/settings/adminDashboard', {
    sections: { setup: true },
    actions: { editChatChannels: false },
  });
  const { id } = world.call('rita', 'createLeague', { ...aNewLeague('Liga Sol', [{}]) });
  const general = world.world.documents.list('chats').filter(({ fields }) => fields['type'] === 'global');
  expect(general.map(({ fields }) => fields['sharedLeagueIds'])).toEqual([
    expect.arrayContaining(['liga-de-verao', 'liga-noturna', id]),
  ]);
});

it('creates separate cards for players with equal names or addresses', () => {
  const world = openWorld();
  const emails = ['casa@x.test', 'CASA@x.test', 'b@x.test', 'b@x.test'];
  const players = emails.map((email): Partial<ListedPlayer> => ({
    displayName: 'João Silva',
    email,
    divisionNumber: 1,
  }));
  const places = placesOf(world, create(world, 'Liga Sol', players).id);
  for (const name of ['id', 'clubPlayerId', 'userId']) expect(new Set(places.map((place) => place[name])).size).toBe(4);
  // Only one of the players who share an address can be invited.
  expect(places.map(({ accountStatus }) => accountStatus)).toEqual(['invited', 'local', 'invited', 'local']);
});

it('keeps the account and the other leagues of an existing person, and adds a first address', () => {
  const world = openWorld();
  world.put(card('rui'), { clubId: 'clube-marlume', displayName: 'Rui Mar', accountStatus: 'local' });
  const { activeLeagueIds } = world.fields(card('ana'));
  const { id } = create(world, 'Liga Sol', [
    { displayName: 'Ana R.', personId: 'clube-marlume__player__ana', divisionNumber: 1 },
    { personId: 'clube-marlume__player__rui', email: 'Rui@x.test', divisionNumber: 2 },
  ]);
  expect(world.fields(card('ana'))).toMatchObject({ displayName: 'Ana Reis', userId: 'ana', accountStatus: 'active' });
  expect(world.fields(card('ana')).activeLeagueIds).toEqual([...activeLeagueIds, id]);
  expect(world.fields(card('rui'))).toMatchObject({ normalizedEmail: 'rui@x.test' });
  expect(placesOf(world, id).map(({ displayName }) => displayName)).toEqual(['Ana Reis', 'Rui Mar']);
});

it('stores nothing if the club has disabled one of the players', () => {
  const world = openWorld();
  world.put(card('gil'), { accountStatus: 'disabled' });
  const players = [{}, { personId: 'clube-marlume__player__gil' }];
  world.refuses('failed-precondition', ['olga'], 'createLeague', { ...aNewLeague('Liga Sol', players) });
});

it('does not touch a card of another club', () => {
  const world = openWorld();
  const other = 'clubPlayers/clube-selvane__player__rui';
  world.put(other, { clubId: 'clube-selvane', displayName: 'Rui', accountStatus: 'local', activeLeagueIds: [] });
  const before = world.fields(other);
  const { id } = create(world, 'Liga Sol', [{ personId: 'clube-selvane__player__rui', divisionNumber: 1 }]);
  expect(world.fields(other)).toEqual(before);
  expect(placesOf(world, id)).toMatchObject([{ clubPlayerId: 'clube-marlume__player__rui' }]);
});
