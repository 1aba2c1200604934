import { getMatchScheduleValidationError, nextLocalDay, readSets } from './match-input.rules';

const typed = (...sets: readonly string[]) =>
  sets.map((set) => {
    const [teamA = '', teamB = ''] = set.split('-');
    return { teamA, teamB };
  });

describe('typed sets', () => {
  it('end with the last set that was played', () => {
    const score = [
      { teamA: 6, teamB: 4 },
      { teamA: 0, teamB: 6 },
    ];
    expect(readSets(typed('6-4', '0-6', '-'))).toEqual({ score });
    expect(readSets(typed('6-4', '0-6', '0-0'))).toEqual({ score });
    // Keyboards for numbers have a comma beside the digits.
    expect(readSets(typed('6,-4', '0-6.'))).toEqual({ score });
  });

  it.each([
    [['-', '-'], 'invalidSets'],
    [['0-0', '-'], 'invalidSets'],
    [['6-4', '-', '6-3'], 'incompleteSet'],
    [['6-4', '6-'], 'incompleteSet'],
    [['6.5-4'], 'invalidSets'],
  ])('%j: %s', (sets, problem) => {
    expect(readSets(typed(...sets)).problem).toBe(problem);
  });
});

describe('the new date of a match', () => {
  const now = new Date(2026, 11, 23, 12, 0);

  it.each([
    ['', '19:00', 'invalidDate'],
    ['2026-12-24', 'noite', 'invalidDate'],
    ['2026-12-23', '12:00', 'pastDate'],
    ['2026-12-24', '07:30', 'wrongHour'],
    ['2026-12-24', '23:45', undefined],
    ['2026-12-23', '12:01', undefined],
  ])('%s at %s: %s', (date, time, problem) => {
    expect(getMatchScheduleValidationError(date, time, now)).toBe(problem);
  });

  it('is tomorrow by default, even at the end of a year', () => {
    expect(nextLocalDay(new Date(2026, 11, 31, 23, 59))).toBe('2027-01-01');
  });
});
