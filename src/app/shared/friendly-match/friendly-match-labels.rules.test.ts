import { getFriendlyMatchDateLabel } from './friendly-match-labels.rules';

const texts = { today: 'Hoje', tomorrow: 'Amanhã' };

it.each([
  [new Date(2026, 2, 28, 23, 30), 'Hoje, 28/03, 23:30'],
  // Summer time begins in this night.
  [new Date(2026, 2, 29, 9, 0), 'Amanhã, 29/03, 09:00'],
  [new Date(2026, 2, 30, 9, 0), 'segunda, 30/03, 09:00'],
  [new Date(2026, 2, 27, 9, 0), 'sexta, 27/03, 09:00'],
])('a friendly match at %s has the label "%s"', (start, label) => {
  const now = new Date(2026, 2, 28, 12, 0);
  expect(getFriendlyMatchDateLabel({ startsAt: start.toISOString() }, now, 'pt-PT', texts)).toBe(label);
});
