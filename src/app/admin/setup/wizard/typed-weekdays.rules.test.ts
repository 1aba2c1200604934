import { expect, it } from 'vitest';

import { typedWeekdays } from './typed-weekdays.rules';

it.each([
  ['2,4,', [2, 4]],
  ['seg a sex', [1, 2, 3, 4, 5]],
  ['Terças e quintas-feiras', [2, 4]],
  ['2ª a 4ª, sáb.', [1, 2, 3, 6]],
  ['Fri-Mon', [5, 6, 0, 1]],
  ['lunes y miércoles', [1, 3]],
  ['', []],
])('reads the days of "%s"', (text, days) => {
  expect(typedWeekdays(text)).toEqual({ days, unknown: [] });
});

it.each([
  ['dias úteis', ['dias', 'uteis']],
  ['2,9', ['9']],
  ['seg a', ['a']],
])('reports the words in "%s" that are not days', (text, unknown) => {
  expect(typedWeekdays(text).unknown).toEqual(unknown);
});
