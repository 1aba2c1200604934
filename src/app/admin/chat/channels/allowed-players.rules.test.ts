import {
  allowedListsOf,
  allowedPeopleOf,
  allowedPersonOf,
  buildAdminChatPlayerPickerItems,
} from './allowed-players.rules';

const players = Array.from({ length: 12 }, (_, index) => ({
  id: `m${index}`,
  clubPlayerId: `c${index}`,
  userId: `u${index}`,
  accountStatus: index % 2 === 0 ? ('active' as const) : ('local' as const),
  displayName: `João ${index}`,
  leagueStatus: index === 0 ? ('disabled' as const) : ('active' as const),
  divisionName: index < 6 ? 'Divisão 1' : 'Divisão 2',
}));

it.each([
  ['  ', 0, undefined],
  ['JOAO', 8, 'João 2'],
  ['divisao 2', 6, 'João 6'],
  ['joao 1', 2, 'João 10'],
])('the search "%s" finds %i players to add', (search, count, first) => {
  const found = buildAdminChatPlayerPickerItems(players, search, [allowedPersonOf(players[1]!)]);
  expect(found).toHaveLength(count);
  expect(found[0]?.displayName).toBe(first);
});

it('adds two players with the same name, by account or, without one, by card', () => {
  const alike = players.slice(1, 4).map((player) => allowedPersonOf({ ...player, displayName: 'João Silva' }));
  const lists = allowedListsOf(alike);
  expect(lists).toEqual({
    allowedUserIds: ['u2'],
    allowedPlayerIds: ['c1', 'c3'],
    allowedPlayerNames: ['João Silva', 'João Silva', 'João Silva'],
  });
  expect(allowedPeopleOf(lists).map(({ id }) => id)).toEqual(['u2', 'c1', 'c3']);
});
