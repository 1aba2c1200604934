import { formatLeagueRankingPoints, formatSignedPoints } from './points.rules';

it('uses the decimal separator of the language, and separates thousands', () => {
  const points = [2.5, 0.1 + 0.2, -0.001, Number.NaN, undefined, 9999, 10_000];
  expect(points.map((each) => formatLeagueRankingPoints(each))).toEqual([
    '2,5',
    '0,3',
    '0',
    '0',
    '0',
    '9999',
    '10 000',
  ]);
  expect([formatSignedPoints(2.5, 'en-GB'), formatSignedPoints(-0.5, 'es-ES')]).toEqual(['+2.5', '-0,5']);
});
