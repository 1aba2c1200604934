import { mapTrainingCoach } from './training-coach.record';
import { mapTrainingGroup } from './training-group.record';

describe('training', () => {
  it('reads the availability and the days off of a coach', () => {
    const coach = mapTrainingCoach('c', {
      clubId: 'clube',
      name: ' Rui Lobo ',
      availability: [{ id: 'a', weekday: '3', startTime: '18:00', endTime: '21:00' }, { id: 'b' }],
      unavailability: [
        { date: '2026-03-09', kind: 'vacation' },
        { date: '2026-2-3' },
        { date: '2026-03-02', kind: 'ill' },
      ],
    });
    expect(coach).toMatchObject({
      name: 'Rui Lobo',
      availability: [{ id: 'a', weekday: 3, startTime: '18:00', endTime: '21:00' }],
      unavailability: [
        { date: '2026-03-02', kind: 'unavailable' },
        { date: '2026-03-09', kind: 'vacation' },
      ],
      status: 'active',
    });
  });

  it('gives each class a capacity of at least one, and counts its participants', () => {
    const required = { clubId: 'clube', coachId: 'c', name: 'Segunda', startDate: '2026-03-02' };
    const group = mapTrainingGroup('g', { ...required, capacity: 0, participantUserIds: ['ana', ' ', 7, 'rui'] });
    expect(group).toMatchObject({ capacity: 1, acceptedCount: 2, durationMinutes: 60, level: 'all', status: 'open' });
    expect(mapTrainingGroup('g', { ...required, startDate: '' })).toBeUndefined();
  });
});
