import { expect, it } from 'vitest';

import { adviseSize } from './league-size.rules';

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
  const advice = adviseSize({ divisionsCount, playersPerDivision }, players);
  const more = advice?.missing ? `${advice.missing} more for ` : '';
  const less = advice?.smaller ? `, or ${sizeText(advice.smaller.size)} and ${advice.smaller.waiting} wait` : '';
  expect(advice ? more + sizeText(advice.full) + less : 'fits').toBe(expected);
});
