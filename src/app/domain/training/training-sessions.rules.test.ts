import { aTrainingGroup } from '../../core/data/training/training-group.fixture';
import type { TrainingGroup } from '../../core/data/training/training-group.record';
import { getUpcomingTrainingSessions, inWeekOrder, type TrainingSessionOptions } from './training-sessions.rules';

const slot = (weekday: 1 | 2 | 3 | 4 | 5 | 6 | 7, startTime: string) => ({ id: startTime, weekday, startTime });
const startsOf = (group: Partial<TrainingGroup>, options: TrainingSessionOptions) =>
  getUpcomingTrainingSessions(aTrainingGroup(group), options).map(({ startsAt }) => startsAt.slice(0, 16));

/** A Tuesday, 20:00 in Lisbon, where summer time ends on the 25th. */
const now = new Date('2026-10-20T19:00:00Z');

describe('upcoming training sessions', () => {
  it.each<[string, Partial<TrainingGroup>, TrainingSessionOptions, string[]]>([
    [
      'keep their local time when summer time ends',
      {},
      {},
      ['2026-10-22T18:00', '2026-10-27T19:00', '2026-10-29T19:00'],
    ],
    ['begin with the class', { startDate: '2026-10-27' }, { limit: 2 }, ['2026-10-27T19:00', '2026-10-29T19:00']],
    ['end with the class', { endDate: '2026-10-22' }, {}, ['2026-10-22T18:00']],
    ['are empty after the end of the class', { endDate: '2026-10-19' }, {}, []],
    ['skip the days off', {}, { unavailableDates: [{ date: '2026-10-22' }], limit: 1 }, ['2026-10-27T19:00']],
    ['include full classes', { status: 'full' }, { limit: 1 }, ['2026-10-22T18:00']],
    ['are empty for a closed class', { status: 'closed' }, {}, []],
    ['include one that starts now', { weeklySlots: [slot(2, '20:00')] }, { limit: 1 }, ['2026-10-20T19:00']],
    ['ignore invalid times', { weeklySlots: [slot(3, '19'), slot(3, 'às 19:00')] }, {}, []],
    ['are sorted by time', { weeklySlots: [slot(7, '18:00'), slot(7, '09:00')] }, { limit: 1 }, ['2026-10-25T09:00']],
    [
      'use the time zone of the club',
      { weeklySlots: [slot(3, '01:00')] },
      { limit: 1, timeZone: 'Atlantic/Azores' },
      ['2026-10-21T01:00'],
    ],
  ])('%s', (_case, group, options, expected) => {
    expect(startsOf(group, { now, limit: 3, ...options })).toEqual(expected);
  });

  it('are limited to eight, and to the next twelve weeks', () => {
    expect(startsOf({}, { now })).toHaveLength(8);
    const weekly = startsOf({ weeklySlots: [slot(2, '21:00')] }, { now, limit: 100 });
    expect([weekly.length, weekly.at(-1)]).toEqual([13, '2027-01-12T21:00']);
  });

  it('have the coach, the court and the duration', () => {
    const group = aTrainingGroup({ courtName: 'Campo 1', durationMinutes: 90 });
    expect(getUpcomingTrainingSessions(group, { now, limit: 1 })).toEqual([
      {
        id: 'turma:2026-10-22:quinta',
        clubId: 'clube',
        groupId: 'turma',
        coachId: 'rui',
        coachName: 'Treinador',
        groupName: 'Terça-feira · 19:00',
        courtName: 'Campo 1',
        startsAt: '2026-10-22T18:00:00.000Z',
        endsAt: '2026-10-22T19:30:00.000Z',
      },
    ]);
  });
});

it('sorts classes by their first lesson in the week', () => {
  const classes = [
    aTrainingGroup({ id: 'wednesday', weeklySlots: [slot(3, '18:00')] }),
    aTrainingGroup({ id: 'saturday', weeklySlots: [slot(6, '10:00')] }),
    aTrainingGroup({ id: 'friday', weeklySlots: [slot(5, '18:00')] }),
    aTrainingGroup({ id: 'wednesday morning', weeklySlots: [slot(7, '09:00'), slot(3, '09:00')] }),
  ];
  expect(inWeekOrder(classes).map(({ id }) => id)).toEqual(['wednesday morning', 'wednesday', 'friday', 'saturday']);
});
