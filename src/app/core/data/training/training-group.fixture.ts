import { mapTrainingGroup, type TrainingGroup } from './training-group.record';

/** A class on Tuesdays and Thursdays at 19:00. */
export const aTrainingGroup = (fields: Partial<TrainingGroup> = {}): TrainingGroup => ({
  ...mapTrainingGroup('turma', {
    clubId: 'clube',
    coachId: 'rui',
    name: 'Terça-feira · 19:00',
    startDate: '2026-01-01',
    weeklySlots: [
      { id: 'terca', weekday: 2, startTime: '19:00' },
      { id: 'quinta', weekday: 4, startTime: '19:00' },
    ],
  })!,
  ...fields,
});
