import { aDivisionMember } from '../../core/data/competition/division-member.fixture';
import { buildDivision } from '../divisions/division.rules';
import { buildNextSeasonMembers, type ClosingDivision } from './season-transition.rules';
import type { StandingRow } from '../standings/standings.rules';

const settings = { divisionsCount: 0, playersPerDivision: 8 };
const next = (count: number) =>
  Array.from({ length: count }, (_, index) => buildDivision('liga-season-2', index + 1, settings));

/** "abcd" are the players of a division, best first. */
const closing = (...tables: string[]): ClosingDivision[] =>
  tables.map((players, index) => ({
    order: index + 1,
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
      'the ends move, the top and the bottom have nowhere to go',
      ['abcd', 'efgh', 'ijkl'],
      1,
      1,
      3,
      ['abce', 'dfgi', 'hjkl'],
    ],
    ['a small division promotes first', ['abcd', 'efg', 'hijk'], 2, 2, 3, ['abef', 'cdhi', 'gjk']],
    ['nobody moves in a single division', ['abcd'], 3, 3, 1, ['abcd']],
    ['fewer divisions: the last ones share', ['ab', 'cd', 'ef', 'gh'], 0, 1, 3, ['a', 'bc', 'defgh']],
  ])('%s', (_what, tables, promotedPerDivision, relegatedPerDivision, count, places) => {
    const plan = buildNextSeasonMembers(closing(...tables), next(count), { promotedPerDivision, relegatedPerDivision });
    expect(placesIn(plan.members, count)).toEqual(places);
  });

  it('takes people along as they are, without the marks of the old season', () => {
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
    const plan = buildNextSeasonMembers([{ order: 1, standings, members }], next(1), {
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
