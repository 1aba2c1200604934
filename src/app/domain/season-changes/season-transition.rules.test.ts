import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import { mapDivisionMember, type DivisionMember } from '../../core/data/competition/division-member.record';
import { buildDivision } from '../divisions/division.rules';
import {
  buildNextSeasonMembers,
  buildNextSeasonPool,
  ownDaysOf,
  type ClosingDivision,
} from './season-transition.rules';
import { rankDivision, type StandingRow } from '../standings/standings.rules';

const next = (count: number, playersPerDivision = 8) =>
  Array.from({ length: count }, (_, index) =>
    buildDivision('liga-season-2', index + 1, { divisionsCount: 0, playersPerDivision }),
  );

/** "abcd" are the players of a division, best first. */
const closing = (...tables: string[]): ClosingDivision[] =>
  tables.map((players, index) => ({
    order: index + 1,
    maxPlayers: 8,
    standings: [...players].map((name) => ({ playerId: name, playerName: name, rosterRole: 'player' }) as StandingRow),
    members: [...players].map((name) => aDivisionMember({ id: `old-${name}`, userId: name, displayName: name })),
  }));

const placesIn = (members: readonly { divisionId: string; displayName: string }[], count: number) =>
  next(count).map(({ id }) =>
    members
      .filter(({ divisionId }) => divisionId === id)
      .map(({ displayName }) => displayName)
      .join(''),
  );

describe('the next season', () => {
  it.each([
    [
      'moves the first and last players, but not beyond the top and the bottom',
      ['abcd', 'efgh', 'ijkl'],
      1,
      1,
      3,
      ['abce', 'dfgi', 'hjkl'],
    ],
    ['gives priority to promotions in a small division', ['abcd', 'efg', 'hijk'], 2, 2, 3, ['abef', 'cdhi', 'gjk']],
    ['relegates no leader of a small first division', ['abc', 'defgh', 'ijkl'], 3, 3, 3, ['adef', 'bcijk', 'ghl']],
    ['relegates no leader of a division without promotions', ['ab', 'cd', 'ef'], 0, 3, 3, ['a', 'bc', 'def']],
    ['moves no player in a single division', ['abcd'], 3, 3, 1, ['abcd']],
    [
      'moves all players whom the tables mark, even if the divisions become uneven',
      ['abcdefgh', 'ijklmnop', 'qrstuvwx'],
      3,
      2,
      3,
      ['abcdefijk', 'ghlmnqrs', 'optuvwx'],
    ],
    [
      'moves all players whom the tables mark, although a division is added',
      ['abcdefgh', 'ijklmnop', 'qrstuvwx'],
      3,
      2,
      4,
      ['abcdefijk', 'ghlmnqrs', 'optuvwx', ''],
    ],
    ['merges the last divisions if there are fewer', ['ab', 'cd', 'ef', 'gh'], 0, 1, 3, ['a', 'bc', 'defgh']],
  ])('%s', (_what, tables, promotedPerDivision, relegatedPerDivision, count, places) => {
    const plan = buildNextSeasonMembers(closing(...tables), next(count), { promotedPerDivision, relegatedPerDivision });
    expect(placesIn(plan.members, count)).toEqual(places);
  });

  it.each([
    ['one division becomes two', ['abcdefgh'], [2, 4], ['abcd', 'efgh'], [0, 4, 4]],
    ['two become four', ['abcd', 'efgh'], [4, 2], ['ae', 'bc', 'df', 'gh'], [1, 1, 6]],
    ['three become two larger ones', ['abcd', 'efgh', 'ijkl'], [2, 6], ['abcedf', 'ghijkl'], [3, 8, 1]],
    ['no division has room', ['abcd', 'efgh'], [1, 4], ['abcdefgh'], [1, 6, 1]],
  ] as const)('fills divisions in the order of the tables when %s', (_what, tables, [count, size], places, totals) => {
    const plan = buildNextSeasonMembers(closing(...tables), next(count, size), {
      promotedPerDivision: 1,
      relegatedPerDivision: 1,
    });
    expect([placesIn(plan.members, count), Object.values(plan.totals)]).toEqual([places, totals]);
  });

  it.each([
    ['four of 5', 2, 5, ['abcgh', 'defmn', 'ijklo', 'pqr'], 'dijpqr'],
    ['four of 4', 2, 4, ['abgh', 'cdmn', 'efijkl', 'opqr'], 'cdefijopqr'],
    ['four of 4, without places for all promoted players', 3, 4, ['aghi', 'bcmn', 'defojk', 'lpqr'], 'bcdefolpqr'],
    ['four of 4, with places for the leader only', 4, 4, ['aghi', 'bjmnop', 'cdef', 'klqr'], 'bjcdefklqr'],
  ])('promotes whom the tables mark when three divisions of 6 become %s', (_what, moving, size, places, displaced) => {
    const plan = buildNextSeasonMembers(closing('abcdef', 'ghijkl', 'mnopqr'), next(4, size), {
      promotedPerDivision: moving,
      relegatedPerDivision: moving,
    });
    expect([placesIn(plan.members, 4), plan.displaced.join('')]).toEqual([places, displaced]);
  });

  it('has every player once, and no promoted one below others of the same division, in a league of any size', () => {
    const tables = ['abcdef', 'ghijkl', 'mnopqr'];
    for (const count of [1, 2, 3, 4, 6])
      for (const size of [3, 4, 5, 8, 10])
        for (const promotedPerDivision of [1, 2, 4])
          for (const relegatedPerDivision of [0, 2, 3]) {
            const settings = { promotedPerDivision, relegatedPerDivision };
            const places = placesIn(
              buildNextSeasonMembers(closing(...tables), next(count, size), settings).members,
              count,
            );
            const what = JSON.stringify({ count, size, ...settings, places });
            expect([...places.join('')].sort().join(''), what).toBe(tables.join(''));
            const divisionOf = (player: string) => places.findIndex((players) => players.includes(player));
            for (const table of tables.slice(1)) {
              const lowest = Math.max(...[...table.slice(0, promotedPerDivision)].map(divisionOf));
              const highest = Math.min(...[...table.slice(promotedPerDivision)].map(divisionOf));
              expect(lowest, what).toBeLessThanOrEqual(highest);
            }
          }
  });

  it('keeps disabled players outside the league', () => {
    const [{ members }] = closing('ab') as [ClosingDivision];
    const [ana, bruno] = members as [DivisionMember, DivisionMember];
    const pool = buildNextSeasonPool([], [{ ...ana, accountStatus: 'inactive' }, bruno], [bruno], 'pool');
    expect(pool).toMatchObject([{ userId: 'a', divisionId: 'pool', leagueStatus: 'inactive' }]);
  });

  it.each([
    ['disabled and deleted', 'inactive', 'inactive', 0],
    ['disabled as a substitute', 'inactive', 'substitute', 1],
    ['not disabled', 'active', 'inactive', 1],
  ] as const)('gives a player who left no place if they are %s', (_what, accountStatus, destination, count) => {
    const [{ members }] = closing('a') as [ClosingDivision];
    const seasonRosterExit = {
      status: 'withdrawn',
      destination,
      effectiveAt: '',
      preserveHistoricalPoints: true,
      annulHistoricalPoints: false,
    } as const;
    const left = { ...members[0]!, accountStatus, leagueStatus: destination, seasonRosterExit };
    expect(buildNextSeasonPool([], [left], [], 'pool')).toHaveLength(count);
  });

  it('keeps players apart whose places have only a name, in the table and in later seasons', () => {
    const nameless = ['Ana', 'Bruno', 'Carla'].map((displayName) =>
      mapDivisionMember(`place-${displayName}`, { divisionId: 'liga-season-1-division-1', displayName }),
    );
    let members: readonly DivisionMember[] = nameless.slice(0, 2);
    let pool: readonly DivisionMember[] = nameless.slice(2);
    for (let season = 0; season < 2; season++) {
      const standings = rankDivision({ divisionId: 'division', members, impacts: [], penaltyOf: () => 0 });
      expect(standings.map(({ playerName }) => playerName)).toEqual(['Ana', 'Bruno']);
      const placed = buildNextSeasonMembers([{ order: 1, maxPlayers: 8, standings, members }], next(1), {
        promotedPerDivision: 1,
        relegatedPerDivision: 1,
      }).members;
      pool = buildNextSeasonPool(pool, members, placed, 'pool');
      expect([placed, pool].map((places) => places.map(({ displayName }) => displayName))).toEqual([
        ['Ana', 'Bruno'],
        ['Carla'],
      ]);
      members = placed;
    }
  });

  it('copies players without the data of the old season', () => {
    const [division] = closing('ab');
    const [ana, bruno] = division!.members;
    const left = {
      status: 'withdrawn',
      destination: 'inactive',
      effectiveAt: '',
      preserveHistoricalPoints: true,
      annulHistoricalPoints: false,
    } as const;
    const members = [
      { ...ana!, clubPlayerId: 'card', email: 'ana@clube.test' },
      { ...bruno!, seasonRosterExit: left },
    ];
    const standings = [
      { ...division!.standings[0]!, playerId: 'card' },
      { ...division!.standings[1]!, rosterRole: 'withdrawn' as const },
    ];
    const plan = buildNextSeasonMembers([{ order: 1, maxPlayers: 8, standings, members }], next(1), {
      promotedPerDivision: 1,
      relegatedPerDivision: 1,
    });
    expect(plan.members).toEqual([
      expect.objectContaining({
        id: 'division-member-liga-season-2-division-1-card',
        divisionId: 'liga-season-2-division-1',
        userId: 'a',
        clubPlayerId: 'card',
        email: 'ana@clube.test',
      }),
    ]);
    expect(plan.totals).toEqual({ promoted: 0, stayed: 1, relegated: 0 });
  });
});

it.each([
  ['the old days of the league', [2, 4], []],
  ['its new day', [0], []],
  ['days of its own', [5], [5]],
])('gives a division with %s only days of its own', (_, preferredDaysOfWeek, own) => {
  expect(ownDaysOf({ preferredDaysOfWeek }, [[4, 2], [0]])).toEqual(own);
});
