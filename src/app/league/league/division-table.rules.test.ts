/*
 * Checks the counts of matches per player, the movement tone of each rank, and the shortening of a
 * long table. Each part has a helper that flattens the result into a short string, so a case is
 * little more than an input and its expected text. Matches are made by `played`, which reads the
 * characters at positions 0 and 2 of each set, so games must be single digits, as in '6-4 3-6'.
 */
import { aMatch } from '../../core/data/matches/match.fixture';
import type { Match, MatchSubstitution } from '../../core/data/matches/match.record';
import {
  buildMatchRecordsByPlayer,
  getMovementToneForRank,
  isLongTable,
  shortenTable,
  type StandingViewRow,
} from './division-table.rules';

/** A match of Ana and Bruno against Carla and Duarte. */
const played = (sets: string, fields: Partial<Match> = {}): Match =>
  aMatch({
    status: 'final',
    score: sets.split(' ').map((set) => ({ teamA: Number(set[0]), teamB: Number(set[2]) })),
    ...fields,
  });

/**
 * Writes each player as "id played-wins-losses" in the insertion order of the map, so the expected
 * strings also fix the order in which players are first counted.
 */
const records = (matches: readonly Match[]): string =>
  [...buildMatchRecordsByPlayer(matches)]
    .map(([id, { played: all, wins, losses }]) => `${id} ${all}-${wins}-${losses}`)
    .join(', ');

/**
 * Ana's place is assigned to Eva. With this status neither of them is counted, so the expected
 * text names three players; the cases with another status override it and count Ana again.
 */
const replaced: MatchSubstitution = {
  id: 's',
  status: 'assigned',
  replacedPlayerName: 'Ana',
  substitutePlayerName: 'Eva',
  requestedAt: '2026-05-01T10:00:00.000Z',
  scoringMode: 'replaced_player_zero_points',
};

// Wins and losses need not add up to the matches played: '6-4 3-6' gives each team one set, so
// everyone ends with 1-0-0.
describe('matches of each player', () => {
  it.each([
    ['a win', [played('6-4 3-6 6-2')], 'ana 1-1-0, bruno 1-1-0, carla 1-0-1, duarte 1-0-1'],
    ['one set each', [played('6-4 3-6')], 'ana 1-0-0, bruno 1-0-0, carla 1-0-0, duarte 1-0-0'],
    [
      'results that are not final, or not there',
      [played('6-4', { status: 'submitted' }), played('6-4', { score: [] })],
      '',
    ],
    [
      'a place taken by somebody else',
      [played('4-6 4-6', { substitutions: [replaced] })],
      'bruno 1-0-1, carla 1-1-0, duarte 1-1-0',
    ],
    [
      'whoever asked for a substitute and played, nobody having answered',
      [played('6-4', { substitutions: [{ ...replaced, status: 'requested' }] })],
      'ana 1-1-0, bruno 1-1-0, carla 1-0-1, duarte 1-0-1',
    ],
    [
      'a replacement that was called off',
      [played('6-4', { substitutions: [{ ...replaced, status: 'cancelled' }] })],
      'ana 1-1-0, bruno 1-1-0, carla 1-0-1, duarte 1-0-1',
    ],
  ])('count %s', (_what, matches, expected) => expect(records(matches)).toBe(expected));

  // The two Anas win the first match as team A and lose the second as team B, which gives each
  // 2-1-1. Keyed by name, they would merge into one record of 4-2-2.
  it('are counted apart for players with the same name', () => {
    const teamA = { player1Name: 'Ana', player1Id: 'ana-1', player2Name: 'Ana', player2Id: 'ana-2' };
    const matches = [played('6-4', { teamA }), played('6-4', { teamB: teamA, teamA: played('6-4').teamB })];
    expect(records(matches)).toBe('ana-1 2-1-1, ana-2 2-1-1, carla 2-1-1, duarte 2-1-1');
  });
});

describe('ranks at the end of a season', () => {
  // Gives one letter per rank, from 1 to `rows`: l for leader, p for promote, n for neutral, r for
  // relegate. The tone 'left' shares its letter with 'leader', but the tested function does not
  // return it.
  const tones = (division: 1 | 2 | 3, rows: number, promoted = 3, relegated = 3): string =>
    Array.from({ length: rows }, (_, index) =>
      getMovementToneForRank(
        { isFirst: division === 1, isLast: division === 3, promoted, relegated },
        index + 1,
        rows,
      ).charAt(0),
    ).join('');

  // Promotion takes precedence where the zones overlap: with 4 rows and 3 places each way, ranks 1
  // to 3 go up and only rank 4 is left to go down, hence 'pppr'.
  it.each([
    ['win or are relegated in the first division', tones(1, 8), 'lnnnnrrr'],
    ['are promoted or relegated in between', tones(2, 8), 'pppnnrrr'],
    ['are promoted rather than relegated in a small division', tones(2, 4), 'pppr'],
    ['relegate no leader of a small first division', tones(1, 3), 'lrr'],
    ['relegate no leader of a small division without promotions', tones(2, 2, 0), 'nr'],
    ['are only promoted in the last division', tones(3, 8), 'pppnnnnn'],
    ['stay if the league has no promotion or relegation', tones(2, 4, 0, 0), 'nnnn'],
  ])('%s', (_what, shown, expected) => expect(shown).toBe(expected));
});

describe('a long table', () => {
  // The cast is enough because the tests read only these two fields. Without `own`, no rank equals
  // undefined, so no row belongs to the user.
  const table = (length: number, own?: number) =>
    Array.from({ length }, (_, index) => ({ rank: index + 1, isCurrentUser: index + 1 === own }) as StandingViewRow);
  const ranks = (rows: readonly StandingViewRow[]) => rows.map(({ rank }) => rank).join(' ');

  // With the user at rank 11, the first nine rows are kept and row 11 takes the tenth place, so
  // rank 10 drops out. At rank 4, or without a row of the user, the first ten rows stay as they
  // are.
  it('always shows the row of the user', () => {
    expect(ranks(shortenTable(table(11, 11)))).toBe('1 2 3 4 5 6 7 8 9 11');
    expect(ranks(shortenTable(table(11, 4)))).toBe('1 2 3 4 5 6 7 8 9 10');
    expect(ranks(shortenTable(table(11)))).toBe('1 2 3 4 5 6 7 8 9 10');
    // Ten rows still fit; the eleventh makes the table long.
    expect([isLongTable(table(10)), isLongTable(table(11))]).toEqual([false, true]);
  });
});
