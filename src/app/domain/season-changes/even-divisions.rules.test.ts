import { expect, it } from 'vitest';

import { divisionsAfterSeason, evenMovement, evenMoves, unevenDivisions } from './even-divisions.rules';

const named = (number: number): string => `D${number}`;

it.each([
  ['3 of 8', 3, 3, '8 8 8', 3],
  ['3 of 8', 3, 2, '9 8 7', 2],
  ['4 of 8', 2, 3, '7 8 8 9', 2],
  ['3 of 4', 3, 3, '4 6 2', 2],
  ['2 of 4', 3, 3, '4 4', 3],
  ['2 of 4', 0, 3, '1 7', 1],
  ['1 of 8', 3, 0, '8', 1],
])('%s with %i up and %i down become %s', (size, promotedPerDivision, relegatedPerDivision, expected, even) => {
  const [divisionsCount = 0, playersPerDivision = 0] = size.split(' of ').map(Number);
  const league = { divisionsCount, playersPerDivision };
  const settings = { promotedPerDivision, relegatedPerDivision };
  const counts = divisionsAfterSeason(league, settings, named).map(({ players }) => players);
  expect(counts.join(' ')).toBe(expected);

  expect(evenMovement(league, settings)).toBe(even);
  const advised = { promotedPerDivision: even, relegatedPerDivision: even };
  expect(unevenDivisions(divisionsAfterSeason(league, advised, named))).toEqual([]);
});

it.each([
  [[9, 8, 7], '1 D2>D3, 1 D1>D2'],
  [[7, 8, 9], '1 D2>D1, 1 D3>D2'],
  [[7, 10, 7], '1 D2>D1, 1 D2>D3'],
  [[8, 8, 8], ''],
  [[9, 8, 8], ''],
])('divisions with %j players become even by these moves: %s', (counts, expected) => {
  const divisions = counts.map((players, index) => ({ name: named(index + 1), players, places: 8 }));
  const moves = evenMoves(divisions).map(({ count, from, to }) => `${count} ${from}>${to}`);
  expect(moves.join(', ')).toBe(expected);
});
