/*
 * Runs each stored form of a time through both readers side by side. Their expected results differ
 * for empty texts, numbers and plain maps with seconds.
 */
import { mapFirestoreDateString, mapOptionalDateString } from './stored-values';

const instant = '2026-08-03T16:15:00.000Z';
/**
 * Has `seconds` as well, to show that `toDate` wins: reading the seconds would give a time in
 * 1970.
 */
const databaseTime = { seconds: 1, toDate: () => new Date(instant) };
/**
 * An invalid date from `toDate` must not lead to a second attempt with `seconds`, so null is
 * expected.
 */
const brokenTime = { seconds: 1, toDate: () => new Date(NaN) };

describe('stored times', () => {
  it.each([
    ['a text', instant, instant, instant],
    ['a text that is not a time', 'ontem', 'ontem', 'ontem'],
    ['an empty text', '', '', null],
    ['a date', new Date(instant), instant, instant],
    ['an invalid date', new Date(NaN), '', null],
    ["the database's own time", databaseTime, instant, instant],
    ['an invalid time of the database', brokenTime, '', null],
    ['milliseconds', 0, '1970-01-01T00:00:00.000Z', null],
    ['NaN', NaN, '', null],
    ['a map of seconds', { seconds: 1 }, '', '1970-01-01T00:00:01.000Z'],
    ['a map of seconds and nanoseconds', { seconds: 1, nanoseconds: 2_999_999 }, '', '1970-01-01T00:00:01.002Z'],
    ['nothing', undefined, '', null],
  ])('reads %s', (_, stored, inAnyForm, optional) => {
    expect(mapFirestoreDateString(stored)).toBe(inAnyForm);
    expect(mapOptionalDateString(stored)).toBe(optional);
  });
});
