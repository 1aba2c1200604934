import type { TrainingCoach } from '../../../core/data/training/training-coach.record';
import { aTrainingGroup } from '../../../core/data/training/training-group.fixture';
import { buildWeekCalendarEvents, firstDayToShow, firstLessonOf, taughtHours } from './week-calendar.rules';

const monday = '2025-01-06';
const rui = { id: 'rui', unavailability: [{ date: '2025-01-08', kind: 'vacation' }] } as unknown as TrainingCoach;
const noFilter = { coachId: '', openOnly: false };

const lesson = (startTime: string, durationMinutes: number, weekday = 1) =>
  aTrainingGroup({
    id: `${weekday} ${startTime}`,
    startDate: '2025-01-01',
    durationMinutes,
    weeklySlots: [{ id: 's', weekday: weekday as 1, startTime }],
  });

const boxes = (...groups: ReturnType<typeof lesson>[]) =>
  buildWeekCalendarEvents(monday, groups, [rui], noFilter).map(
    ({ startTime, gridRow, gridSpan, laneIndex, laneCount }) => [startTime, gridRow, gridSpan, laneIndex, laneCount],
  );

describe('week calendar', () => {
  it('puts overlapping lessons side by side', () => {
    expect(boxes(lesson('18:00', 60), lesson('18:30', 60), lesson('19:00', 60))).toEqual([
      ['18:00', 22, 2, 0, 2],
      ['18:30', 23, 2, 1, 2],
      ['19:00', 24, 2, 0, 2],
    ]);
    expect(boxes(lesson('18:00', 45), lesson('18:45', 45)).map((box) => box.slice(3))).toEqual([
      [0, 1],
      [0, 1],
    ]);
  });

  it.each([
    ['the next lesson', '2025-01-08', '2025-01-09'],
    ['the first lesson, if all are over', '2025-01-11', '2025-01-07'],
  ])('begins on a phone with %s', (_, today, expected) => {
    const lessons = buildWeekCalendarEvents(monday, [lesson('18:00', 60, 2), lesson('18:00', 60, 4)], [rui], noFilter);
    expect(firstDayToShow(lessons, today)).toBe(expected);
  });

  it('omits lessons before the first hour, and cuts off those that end after the last', () => {
    expect(boxes(lesson('07:30', 60), lesson('18:15', 60), lesson('23:30', 60))).toEqual([
      ['18:15', 22, 2, 0, 1],
      ['23:30', 33, 1, 0, 1],
    ]);
  });

  it('omits days before the start date, after the end date and without the coach', () => {
    const week = aTrainingGroup({
      coachId: 'rui',
      startDate: '2025-01-07',
      endDate: '2025-01-09',
      weeklySlots: [1, 2, 3, 4, 5].map((weekday) => ({ id: `${weekday}`, weekday: weekday as 1, startTime: '18:00' })),
    });
    const days = buildWeekCalendarEvents(monday, [week], [rui], noFilter).map(({ date }) => date);
    expect(days).toEqual(['2025-01-07', '2025-01-09']);
  });
});

it.each([
  ['this week', [lesson('18:00', 60, 4)], '2025-01-09'],
  ['next week, if its day has passed', [lesson('18:00', 60, 1), lesson('18:00', 60, 2)], '2025-01-13'],
  ['on a Sunday', [lesson('18:00', 60, 7)], '2025-01-12'],
  ['after the coach’s day off', [{ ...lesson('18:00', 60, 3), coachId: 'rui' }], '2025-01-15'],
  ['months later', [{ ...lesson('18:00', 60), startDate: '2025-09-02' }], '2025-09-08'],
  ['never', [], undefined],
])('finds the first lesson of new classes: %s', (_, groups, first) =>
  expect(firstLessonOf(groups, [rui], '2025-01-08')).toBe(first),
);

it.each([
  [[lesson('18:00', 60), lesson('20:30', 90, 3)], 20, 28],
  [[lesson('08:30', 60)], 0, 4],
  [[], 18, 28],
])('shows the range of hours with classes', (groups, first, last) => {
  expect(taughtHours(groups)).toEqual({ first, last });
});
