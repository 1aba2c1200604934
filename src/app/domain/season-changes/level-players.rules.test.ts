import type { StandingRow } from '../standings/standings.rules';
import { buildNextSeasonMembers } from './season-transition.rules';
import { levelPlayers } from './level-players.rules';
import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import { buildDivision } from '../divisions/division.rules';

/** "a5 b5 c3" are the players of a division with their points, best first. */
const table = (name: string, order: number, players: string) => ({
  ...{ name, order, maxPlayers: 8 },
  standings: players.split(' ').map((player) => {
    const totalPoints = Number(player.slice(1));
    return {
      playerId: player[0],
      playerName: player[0],
      rosterRole: 'player',
      totalPoints,
      gameDiff: 0,
    } as StandingRow;
  }),
  members: players.split(' ').map(([id]) => aDivisionMember({ userId: id, displayName: id })),
});

it.each([
  ['no level players', ['a5 b4 c3 d2', 'e5 f4 g3 h2'], []],
  ['level players who all stay', ['a5 b4 c4 d2', 'e5 f4 g4 h2'], []],
  ['a title', ['a5 b5 c3 d2', 'e5 f4 g3 h2'], ['Divisão 1: a b, title']],
  ['a relegation', ['a5 b4 c3 d3', 'e5 f4 g3 h2'], ['Divisão 1: c d, relegation']],
  ['a title with a promotion', ['a5 b4 c3 d2', 'e5 f5 g3 h2'], ['Divisão 2: e f, title promotion']],
  [
    'everything before the first result, except for titles',
    ['a0 b0 c0 d0', 'e0 f0 g0 h0'],
    ['Divisão 1: a b c d, relegation', 'Divisão 2: e f g h, promotion'],
  ],
])('names the players of whom only their names decide %s', (_, tables, expected) => {
  const closing = tables.map((players, index) => table(`Divisão ${index + 1}`, index + 1, players));
  const next = [1, 2].map((order) =>
    buildDivision('liga-season-2', order, { divisionsCount: 2, playersPerDivision: 8 }),
  );
  const plan = buildNextSeasonMembers(closing, next, { promotedPerDivision: 1, relegatedPerDivision: 1 });
  const found = levelPlayers(closing, plan.divisions);
  expect(found.map((one) => `${one.divisionName}: ${one.names.join(' ')}, ${one.decides.join(' ')}`)).toEqual(expected);
});
