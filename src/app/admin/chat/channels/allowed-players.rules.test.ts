import { buildAdminChatPlayerPickerItems } from './allowed-players.rules';

const players = Array.from({ length: 12 }, (_, index) => ({
  id: `m${index}`,
  userId: `u${index}`,
  displayName: `João ${index}`,
  leagueStatus: index === 0 ? ('disabled' as const) : ('active' as const),
  divisionName: index < 6 ? 'Divisão 1' : 'Divisão 2',
}));

it.each([
  ['  ', 0, undefined],
  ['JOAO', 8, 'João 2'],
  ['divisao 2', 6, 'João 6'],
  ['joao 1', 2, 'João 10'],
])('finds for "%s" %i players who may be let in', (search, count, first) => {
  const found = buildAdminChatPlayerPickerItems(players, search, ['joao 1']);
  expect(found).toHaveLength(count);
  expect(found[0]?.displayName).toBe(first);
});
