/*
 * Runs the attention rules and `isMatchReadyForResult` against one fixed clock, 19:30 on 5 March
 * 2025. The rows vary a match around that moment, so that its start or end falls just before, at
 * or after it. A match starts as the `aMatch` fixture, and the row overrides the fields that
 * matter.
 */
import { aMatch } from '../../core/data/matches/match.fixture';
import type { Match } from '../../core/data/matches/match.record';
import { countMatchesForAttention, startsWithinDays } from './match-attention.rules';
import { isMatchReadyForResult } from './match-time.rules';

// In local time, like the times of matches.
const now = new Date(2025, 2, 5, 19, 30);
/**
 * In play at `now`: 19:00 has passed and 20:30 has not. Rows that spread it change one side of
 * that.
 */
const tonight = { scheduledDate: '2025-03-05', scheduledStartTime: '19:00', scheduledEndTime: '20:30' };
const requested = { rescheduleMeta: { status: 'requested' } } as const;

describe('matches that wait for an admin', () => {
  it.each<[string, Partial<Match>, string]>([
    ['being played', tonight, ''],
    ['after its end', { ...tonight, scheduledEndTime: '19:30' }, 'overdue'],
    ['after its start, without an end', { ...tonight, scheduledEndTime: undefined }, 'overdue'],
    ['before its end at midnight', { ...tonight, scheduledStartTime: '22:30', scheduledEndTime: '00:00' }, ''],
    ['with a blank court', { ...tonight, courtName: ' ' }, 'unscheduled'],
    ['with an invalid date', { ...tonight, scheduledDate: 'soon' }, ''],
    [
      'after its end, with a reschedule request',
      { ...tonight, scheduledEndTime: '19:10', ...requested },
      'pendingReschedule',
    ],
    [
      'with a submitted result and a reschedule request',
      { status: 'submitted', ...requested },
      'submitted pendingReschedule',
    ],
    ['with a rejected reschedule request', { rescheduleMeta: { status: 'rejected' } }, 'unscheduled'],
    ['with a final result', { ...tonight, status: 'final' }, ''],
  ])('counts a match %s', (_, fields, expected) => {
    // An end must lie strictly before the clock to be overdue, so one extra millisecond makes an
    // end at 19:30 count. The reasons are joined in the key order of the returned object.
    const counts = Object.entries(countMatchesForAttention([aMatch(fields)], new Date(now.getTime() + 1)));
    expect(counts.flatMap(([name, count]) => (count ? [name] : [])).join(' ')).toBe(expected);
  });

  // The start at 19:00 has passed, although the match runs until 20:30.
  it('counts a match as overdue from its start, on request', () => {
    expect(countMatchesForAttention([aMatch(tonight)], now, 'start').overdue).toBe(1);
  });

  // With three days, the window closes at midnight as 9 March begins: 23:00 on the 8th is inside,
  // 00:00 on the 9th is not.
  it.each([
    ['2025-03-05', '19:29', false],
    ['2025-03-05', '19:30', true],
    ['2025-03-08', '23:00', true],
    ['2025-03-09', '00:00', false],
    ['2025-03-06', undefined, false],
  ])('finds a match on %s at %s within three days: %s', (scheduledDate, scheduledStartTime, expected) => {
    expect(startsWithinDays(aMatch({ scheduledDate, scheduledStartTime }), now, 3)).toBe(expected);
  });
});

// Times after midnight belong to the night that follows the date, so 00:30 to 02:00 is still ahead
// at 19:30.
it.each([
  ['18:00', '19:29', true],
  ['22:30', '00:00', false],
  ['00:30', '02:00', false],
])('asks for the result of a match only after its end: %s to %s', (scheduledStartTime, scheduledEndTime, expected) => {
  const match = aMatch({ scheduledDate: '2025-03-05', scheduledStartTime, scheduledEndTime });
  expect(isMatchReadyForResult(match, now)).toBe(expected);
});
