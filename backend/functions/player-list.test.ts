import { expect, it } from 'vitest';

import { openWorld } from './calls.fixture';
import type { ListedPlayer } from './new-league';
import type { PlayerList } from './player-list';

const seasonId = 'liga-noturna-season-1';
const aList = (players: readonly Partial<ListedPlayer>[], changes: Partial<PlayerList> = {}) => ({
  seasonId,
  players: players.map((player) => ({ displayName: 'Rui Novo', status: 'outside', ...player })),
  seenIds: [],
  enteredAt: '2026-01-05T10:00:00.000Z',
  ...changes,
});
type World = ReturnType<typeof openWorld>;
const named = ({ world }: World, collection: string, name: string) =>
  world.documents.list(collection).filter(({ fields }) => fields['displayName'] === name);

it('stores the players once, also if it is asked again after they were moved', () => {
  const world = openWorld();
  const list = aList([
    { status: 'active', divisionNumber: 2 },
    { displayName: 'Eva Nova', status: 'substitute' },
  ]);
  expect(world.call('olga', 'importPlayers', list)).toEqual({ addressed: 0 });
  const [place] = named(world, 'divisionMembers', 'Rui Novo');
  expect(place?.fields).toMatchObject({ divisionId: `${seasonId}-division-2`, placedBy: { name: 'Olga Dias' } });
  world.put(place!.path, { divisionId: `${seasonId}-division-1` });
  world.call('olga', 'importPlayers', list);
  expect(named(world, 'clubPlayers', 'Rui Novo')).toHaveLength(1);
  expect(named(world, 'divisionMembers', 'Rui Novo').map(({ fields }) => fields['divisionId'])).toEqual([
    `${seasonId}-division-1`,
  ]);
});

it('stores nothing if one of the players can’t join', () => {
  const world = openWorld();
  const players = [{}, { displayName: 'Eva Nova', status: 'substitute' } as const];
  const locked = aList(players, { seasonId: 'liga-de-verao-season-1' });
  world.refuses('failed-precondition', ['olga'], 'importPlayers', locked);
  world.refuses('failed-precondition', ['olga'], 'importPlayers', aList([{}, { status: 'active', divisionNumber: 9 }]));
  // Another admin has added Ana in the meantime.
  const known = aList([{}, { displayName: 'ana reis' }]);
  world.refuses('failed-precondition', ['olga'], 'importPlayers', known);
  world.put('users/olga', { language: 'es-ES' });
  expect(() => world.call('olga', 'importPlayers', known)).toThrow('otra persona');
  const seenIds = ['clube-marlume__player__ana'];
  world.call('olga', 'importPlayers', aList([{ displayName: 'ana reis' }], { seenIds }));
});

it('is only for admins who may import players', () => {
  const world = openWorld();
  world.refuses('permission-denied', ['ana', 'sofia'], 'importPlayers', aList([{}]));
  world.put('clubAccounts/clube-marlume/settings/adminDashboard', { sections: {}, actions: { importPlayers: false } });
  world.refuses('permission-denied', ['rita'], 'importPlayers', aList([{}]));
});

it('only adds an address to a card of the club that has none', () => {
  const world = openWorld();
  const card = (id: string) => `clubPlayers/${id}`;
  const [zita, other] = ['clube-marlume__player__zita', 'clube-selvane__player__rui'];
  world.put(card(zita), { clubId: 'clube-marlume', displayName: 'Zita', accountStatus: 'local' });
  world.put(card(other), { clubId: 'clube-selvane', displayName: 'Rui', accountStatus: 'local' });
  const email = 'Novo@x.test';
  const people = [zita, other, 'clube-marlume__player__ana'].map((personId) => ({ personId, email }));
  expect(world.call('olga', 'importPlayers', aList(people))).toEqual({ addressed: 1 });
  expect(world.fields(card(zita))).toMatchObject({ email: 'novo@x.test', normalizedEmail: 'novo@x.test' });
  expect(world.fields(card(other))).not.toHaveProperty('email');
  expect(world.fields(card('clube-marlume__player__ana'))).toMatchObject({ email: 'ana@clube.test' });
});
