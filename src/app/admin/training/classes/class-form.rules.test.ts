import type { TrainingCoach } from '../../../core/data/training/training-coach.record';
import { aTrainingGroup } from '../../../core/data/training/training-group.fixture';
import { adminTrainingTexts } from '../training-section.texts';
import { countAutomaticGroupSlots, groupFieldForError, validateGroupFields, type ClassForm } from './class-form.rules';

const texts = adminTrainingTexts['pt-PT'];
const slot = { id: 's', weekday: 1 as const, startTime: '18:00' };
const form: ClassForm = {
  coachId: 'rui',
  description: '',
  level: 'all',
  durationMinutes: 240,
  capacity: 30,
  startDate: '2027-01-04',
  endDate: '2027-01-04',
  status: 'open',
  weeklySlots: [slot],
};

describe('class form', () => {
  it.each([
    [{}, {}],
    [{ coachId: ' ' }, { coachId: texts.chooseCoach }],
    [{ durationMinutes: 241 }, { durationMinutes: texts.chooseDuration }],
    [{ capacity: 0 }, { capacity: texts.capacityRange }],
    [{ capacity: 2.5 }, { capacity: texts.capacityRange }],
    [{ startDate: '2025-02-30', endDate: '' }, { startDate: texts.startDateInvalid }],
    [{ endDate: '2027-01-03' }, { endDate: texts.endBeforeStart }],
    [{ weeklySlots: [] }, { weeklySlots: texts.noSlots }],
    [{ weeklySlots: [{ ...slot, startTime: '24:00' }] }, { weeklySlots: texts.slotTimeInvalid }],
    [{ weeklySlots: [slot, { ...slot, id: 't' }] }, { weeklySlots: texts.slotsRepeated }],
  ])('reports what is wrong with %j', (fields: Partial<ClassForm>, errors) => {
    expect(validateGroupFields({ ...form, ...fields }, texts)).toEqual(errors);
  });

  it.each([
    ['slotOutside', 'weeklySlots'],
    ['coachGone', 'coachId'],
    ['capacityBelow', 'capacity'],
    ['classEndsFirst', 'endDate'],
    ['noRight', null],
    [undefined, null],
  ])('assigns the refusal "%s" to its field, regardless of the language of its message', (reason, field) => {
    const failure = Object.assign(new Error('The coach has no time for a class of this capacity.'), {
      details: { reason },
    });
    expect(groupFieldForError(failure)).toBe(field);
  });

  it('counts the classes that fit into the free time of a coach', () => {
    const coach = {
      id: 'rui',
      availability: [
        { id: 'a', weekday: 1, startTime: '18:00', endTime: '21:00' },
        { id: 'b', weekday: 1, startTime: '18:00', endTime: '19:00' },
      ],
    } as unknown as TrainingCoach;
    const running = aTrainingGroup({
      coachId: 'rui',
      durationMinutes: 60,
      weeklySlots: [{ ...slot, startTime: '18:30' }],
    });
    const count = (fields: object) => countAutomaticGroupSlots(coach, 60, [{ ...running, ...fields }], '2027-01-04');
    expect([count({}), count({ status: 'closed' }), count({ endDate: '2027-01-03' })]).toEqual([1, 3, 3]);
  });
});
