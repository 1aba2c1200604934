import { expect, it } from 'vitest';

import { usualSettings } from '../../core/data/leagues/league-settings';
import { adviseSize, adviseSizeForNames, resizedDivisions, roundsAfter } from './league-size.rules';

const sizeText = ({ divisionsCount, playersPerDivision }: { divisionsCount: number; playersPerDivision: number }) =>
  `${divisionsCount}x${playersPerDivision}`;

it.each<[present: string, players: readonly number[], advice: string]>([
  ['10x8', [8], '1x8'],
  ['10x8', [4, 4], '2x4'],
  ['10x8', [8, 3], '1 more for 3x4, or 1x8 and 3 wait'],
  ['10x8', [11], '1 more for 1x12, or 1x8 and 3 wait'],
  ['10x8', [4, 4, 3], '1 more for 3x4, or 2x4 and 3 wait'],
  ['2x8', [8, 7], '1 more for 2x8, or 3x4 and 3 wait'],
  ['10x8', [3], '1 more for 1x4'],
  ['10x8', [], '4 more for 1x4'],
  ['1x6', [6], '2 more for 1x8, or 1x4 and 2 wait'],
  ['2x8', [9, 7], 'fits'],
  ['2x8', [8, 8], 'fits'],
])('a league of %s with %j players: %s', (present, players, expected) => {
  const [divisionsCount = 0, playersPerDivision = 0] = present.split('x').map(Number);
  const advice = adviseSize({ divisionsCount, playersPerDivision, roundsPerSeason: 7 }, players);
  const more = advice?.missing ? `${advice.missing} more for ` : '';
  const less = advice?.smaller ? `, or ${sizeText(advice.smaller.size)} and ${advice.smaller.waiting} wait` : '';
  expect(advice ? more + sizeText(advice.full) + less : 'fits').toBe(expected);
});

it.each<[present: string, players: readonly number[], sizes: string]>([
  ['10x8', [8, 8], '2x8'],
  ['10x8', [8, 7], '2x8, 3x4'],
  ['3x8', [8, 10, 10], '3x8, 7x4'],
  ['10x8', [8, 8, 4], '5x4'],
  ['2x8', [8, 8, 4], '2x8, 5x4'],
  ['3x8', [4, 8, 8], '5x4'],
  ['10x8', [9, 9, 8], '3x8, 7x4'],
  ['4x8', [10, 10, 10, 10], '5x8'],
])('in a league of %s with %j players, offers first the size that moves the fewest: %s', (present, players, sizes) => {
  const [divisionsCount = 0, playersPerDivision = 0] = present.split('x').map(Number);
  const advice = adviseSize({ divisionsCount, playersPerDivision, roundsPerSeason: 7 }, players)!;
  expect(advice.ways.map(({ size }) => sizeText(size)).join(', ')).toBe(sizes);
});

it.each<[present: string, names: number, ways: string]>([
  ['10x8', 20, '5x4 moves 0'],
  ['2x10', 20, '5x4 moves 0, 2x8 moves 4'],
  ['2x8', 20, '2x8 moves 4, 5x4 moves 8'],
  ['3x8', 26, '3x8 moves 0, 7x4 lacks 2'],
  ['2x8', 13, '2x8 lacks 3, 3x4 moves 5'],
  ['10x8', 13, '3x4 moves 0, 2x8 lacks 3'],
  ['10x8', 9, '1x8 moves 0, 1x12 lacks 3'],
  ['10x8', 7, '1x8 lacks 1, 1x4 moves 3'],
])('in a league of %s, offers first the best start for %i names, unless it can keep its own size: %s', (...row) => {
  const [present, names, ways] = row;
  const [divisionsCount = 0, playersPerDivision = 0] = present.split('x').map(Number);
  const advice = adviseSizeForNames({ divisionsCount, playersPerDivision, roundsPerSeason: 7 }, names)!;
  const described = advice.ways.map(({ size, moving, missing }) =>
    [sizeText(size), missing ? `lacks ${missing}` : `moves ${moving}`].join(' '),
  );
  expect(described.join(', ')).toBe(ways);
});

it.each([
  ['10x8, 7 rounds', '3x4, 3 rounds'],
  ['3x8, 3 rounds', '3x4, 3 rounds'],
  ['3x8, 9 rounds', '3x4, 3 rounds'],
  ['1x4, 2 rounds', '3x4, 2 rounds'],
])('offers twelve players in a league of %s: %s', (present, offered) => {
  const [divisionsCount = 0, playersPerDivision = 0, roundsPerSeason = 0] = present.match(/\d+/g)!.map(Number);
  const advice = adviseSize({ divisionsCount, playersPerDivision, roundsPerSeason }, [4, 4, 4])!;
  expect(`${sizeText(advice.full)}, ${advice.full.roundsPerSeason} rounds`).toBe(offered);
});

it.each([
  [8, 7, 4, 3],
  [4, 3, 8, 7],
  [8, 7, 12, 7],
  [8, 6, 4, 6],
  [8, 7, 5, 7],
])('divisions of %d with %d rounds that change to %d players get %d rounds', (before, rounds, players, expected) =>
  expect(roundsAfter(before, rounds, players)).toBe(expected),
);

it.each([
  // Players stay in their divisions as long as there is room.
  ['1x4', 'abcde', 'abcd'],
  ['1x8', 'abcdefgh ijk', 'abcdefgh'],
  ['3x4', 'abcde fghi jklm', 'abcd fghi jklm'],
  ['4x8', 'abcde fghi', 'abcde fghi'],
  // Otherwise all are filled again, in the present order.
  ['3x4', 'abcdefgh ijkl', 'abcd efgh ijkl'],
  ['3x4', 'abcdefgh ijklmno', 'abcd efgh ijkl'],
  ['2x4', 'abcd efg h', 'abcd efgh'],
  ['3x4', 'abcde fghij kl', 'abcd efgh ijkl'],
  ['1x4', '', ''],
])('a league of %s gets the players "%s" as "%s"', (size, players, expected) => {
  const [divisionsCount = 0, playersPerDivision = 0] = size.split('x').map(Number);
  const divisions = players.split(' ').map((names) => [...names]);
  const resized = resizedDivisions(divisions, usualSettings, { divisionsCount, playersPerDivision });
  expect(
    resized
      .map((names) => names.join(''))
      .join(' ')
      .trim(),
  ).toBe(expected);
});
