import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import type { DivisionMember } from '../../core/data/competition/division-member.record';
import { buildDivision } from '../divisions/division.rules';
import { buildNextSeasonMembers, buildNextSeasonPool, type ClosingDivision } from './season-transition.rules';
import type { StandingRow } from '../standings/standings.rules';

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
    ['two become four', ['abcd', 'efgh'], [4, 2], ['ab', 'ce', 'df', 'gh'], [0, 3, 5]],
    ['three become two larger ones', ['abcd', 'efgh', 'ijkl'], [2, 6], ['abcedf', 'ghijkl'], [3, 8, 1]],
    ['no division has room', ['abcd', 'efgh'], [1, 4], ['abcdefgh'], [1, 6, 1]],
  ] as const)('fills divisions in the order of the tables when %s', (_what, tables, [count, size], places, totals) => {
    const plan = buildNextSeasonMembers(closing(...tables), next(count, size), {
      promotedPerDivision: 1,
      relegatedPerDivision: 1,
    });
    expect([placesIn(plan.members, count), Object.values(plan.totals)]).toEqual([places, totals]);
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
      { ...ana!, clubPlayerId: 'card', formerNames: ['Ana'], email: 'ana@clube.test' },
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
        formerNames: ['Ana'],
        email: 'ana@clube.test',
      }),
    ]);
    expect(plan.totals).toEqual({ promoted: 0, stayed: 1, relegated: 0 });
  });
});
