/*
 * Checks the label functions with a fixed time and with matches from the `aMatch` fixture. The
 * tables cover the limits between units of a duration, and slots from empty to complete. Each slot
 * goes through three functions, so a row shows how they differ for the same missing data.
 */
import { aMatch } from '../../../core/data/matches/match.fixture';
import {
  buildAdminMatchPlayersLabel,
  buildAdminScheduleSlotLabel,
  buildUnscheduledMatchSlotLabel,
  buildUnscheduledMissingFieldsLabel,
  formatMatchValidationRelativeDuration,
} from './match-labels.rules';

/**
 * Passed in instead of read from the clock, so that the expected durations stay the same.
 */
const now = new Date('2025-03-05T12:00:00Z');
/**
 * One minute in milliseconds, the unit of the elapsed times in the table.
 */
const minutes = 60_000;

describe('match labels for admins', () => {
  it.each([
    [59_000, 'menos de 1 min'],
    [60_000, '1 min'],
    [59 * minutes + 59_000, '59 min'],
    [90 * minutes, '1 h'],
    [1439 * minutes, '23 h'],
    [47 * 60 * minutes, '1 d'],
    [-5 * minutes, 'menos de 1 min'],
  ])('shows %i ms as %s', (elapsed, expected) => {
    // A negative elapsed time gives a start after `now`: -5 minutes is 12:05, which counts as less
    // than a minute.
    const since = new Date(now.getTime() - elapsed).toISOString();
    expect(formatMatchValidationRelativeDuration(since, now, 'pt-PT')).toBe(expected);
  });

  it('shows no duration for an invalid time', () => {
    expect(formatMatchValidationRelativeDuration('soon', now, 'en-GB')).toBe('—');
  });

  it('names the substitute instead of the replaced player', () => {
    const match = aMatch({
      substitutions: [
        {
          id: 's',
          status: 'assigned',
          replacedPlayerName: 'bruno',
          substitutePlayerName: 'Eva',
          requestedAt: '2025-03-01T10:00:00.000Z',
          scoringMode: 'replaced_player_zero_points',
        },
      ],
    });
    // The replaced name is given in lower case, and the substitute is still expected in the second
    // seat.
    expect(buildAdminMatchPlayersLabel(match)).toBe('Ana / (Sub) Eva vs Carla / Duarte');
  });

  it.each([
    [{}, '—', 'Date to be defined · Time to be defined · Court to be defined', 'date · time · court'],
    [
      { scheduledEndTime: '20:30' },
      '—',
      'Date to be defined · Time to be defined · Court to be defined',
      'date · time · court',
    ],
    [
      { scheduledDate: '2025-03-05', scheduledStartTime: '19:00', courtName: '  ' },
      '2025-03-05 · 19:00',
      'Wed 05 Mar · 19:00 · Court to be defined',
      'court',
    ],
    [
      { scheduledDate: '2025-03-05', scheduledStartTime: '19:00', scheduledEndTime: '20:30', courtName: 'Campo 1' },
      '2025-03-05 · 19:00 - 20:30',
      'Wed 05 Mar · 19:00 - 20:30 · Campo 1',
      '',
    ],
  ])('labels the slot %o', (slot, pending, unscheduled, missing) => {
    // The empty court comes first, so that a row can override it. A row without `courtName` stands
    // for a match without a court.
    const match = aMatch({ courtName: '', ...slot });
    // `false` leaves out the court, so the last row expects just date and time here, but "Campo 1"
    // in the next label.
    expect(buildAdminScheduleSlotLabel(match, false)).toBe(pending);
    expect(buildUnscheduledMatchSlotLabel(match, 'en-GB')).toBe(unscheduled);
    expect(buildUnscheduledMissingFieldsLabel(match, 'en-GB')).toBe(missing);
  });
});
