/*
 * Checks who gets a rank in a league, in which order, and how 10,000 points are spread over the
 * ranks.
 */
import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import { aDivision } from '../../core/data/competition/division.fixture';
import { playersOfDivisions, rankLeague } from './league-ranking.rules';

it('ranks a league by division and then by name, without substitutes and disabled players', () => {
  const members: Record<string, string[]> = {
    top: ['Zé 10', 'ána', 'Zé 2'],
    middle: [],
    low: ['Bruno', '-Sub', '(Gil)'],
  };
  // The divisions are given in reverse, so the ranking must come from `order`.
  const players = playersOfDivisions(
    [aDivision({ id: 'low', order: 3 }), aDivision({ id: 'middle', order: 2 }), aDivision({ id: 'top', order: 1 })],
    (id) =>
      (members[id] ?? []).map((displayName) =>
        aDivisionMember({
          displayName,
          leagueStatus: displayName.startsWith('-') ? 'substitute' : 'active',
          accountStatus: displayName.startsWith('(') ? 'inactive' : 'active',
        }),
      ),
  );
  // Four of the six are left, so each rank is 10000 / 4 = 2500 points below the one before.
  expect(
    rankLeague(players).map(({ player, ranking, points }) => `${ranking} ${player.displayName} ${points}`),
  ).toEqual(['1 ána 10000', '2 Zé 2 7500', '3 Zé 10 5000', '4 Bruno 2500']);
});

// With 32 players a step is 312.5, so the second gets 9687.5, rounded to 9688.
it.each([
  [1, [10000]],
  [3, [10000, 6667, 3333]],
  [32, [10000, 9688]],
  [0, []],
])('shares the points among %i players', (count, points) => {
  const players = Array.from({ length: count }, (_, index) => ({ displayName: `Jogador ${index}`, divisionOrder: 1 }));
  const given = rankLeague(players).map((ranked) => ranked.points);
  // For no players, `0 || undefined` keeps the whole list, so an unexpected row would fail the
  // test.
  expect(given.slice(0, points.length || undefined)).toEqual(points);
});
