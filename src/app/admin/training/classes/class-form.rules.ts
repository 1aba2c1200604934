import { reasonOf } from '../../../core/connection/refusal';
import type { RefusalReason } from '../../../core/connection/refusals.texts';
import type { TrainingCoach } from '../../../core/data/training/training-coach.record';
import type {
  TrainingGroup,
  TrainingLevel,
  TrainingWeeklySlot,
} from '../../../core/data/training/training-group.record';
import { findFreeTimes } from '../../../domain/training/free-times.rules';
import { minutesOf } from '../../../shared/week-grid/week-cells.rules';
import type { AdminTrainingTexts } from '../training-section.texts';

export interface ClassForm {
  readonly coachId: string;
  readonly description: string;
  readonly level: TrainingLevel;
  readonly durationMinutes: number;
  readonly capacity: number;
  readonly startDate: string;
  readonly endDate: string;
  readonly status: 'open' | 'closed';
  readonly weeklySlots: readonly TrainingWeeklySlot[];
}

export type ClassField = 'coachId' | 'durationMinutes' | 'capacity' | 'startDate' | 'endDate' | 'weeklySlots';
export type ClassFieldErrors = Partial<Readonly<Record<ClassField, string>>>;

function isValidDateKey(text: string): boolean {
  const noon = new Date(`${text}T12:00:00.000Z`);
  return /^\d{4}-\d{2}-\d{2}$/.test(text) && !Number.isNaN(noon.getTime()) && noon.toISOString().startsWith(text);
}

/** Checks that apply to single and to generated classes. */
export const validatePlan = (
  { coachId, durationMinutes, capacity }: Pick<ClassForm, 'coachId' | 'durationMinutes' | 'capacity'>,
  texts: AdminTrainingTexts,
): ClassFieldErrors => ({
  ...(!coachId.trim() && { coachId: texts.chooseCoach }),
  ...(!(durationMinutes >= 30 && durationMinutes <= 240) && { durationMinutes: texts.chooseDuration }),
  ...(!(Number.isInteger(capacity) && capacity >= 1 && capacity <= 30) && { capacity: texts.capacityRange }),
});

export function validateGroupFields(form: ClassForm, texts: AdminTrainingTexts): ClassFieldErrors {
  const [start, end] = [form.startDate.trim(), form.endDate.trim()];
  const endDate = endDateError(start, end, texts);
  const weeklySlots = slotsError(form.weeklySlots, texts);
  return {
    ...validatePlan(form, texts),
    ...(!isValidDateKey(start) && { startDate: texts.startDateInvalid }),
    ...(endDate && { endDate }),
    ...(weeklySlots && { weeklySlots }),
  };
}

function endDateError(start: string, end: string, texts: AdminTrainingTexts): string | undefined {
  if (!end) return undefined;
  if (!isValidDateKey(end)) return texts.endDateInvalid;
  return start && end < start ? texts.endBeforeStart : undefined;
}

function slotsError(slots: readonly TrainingWeeklySlot[], texts: AdminTrainingTexts): string | undefined {
  if (slots.length === 0) return texts.noSlots;
  if (slots.some(({ startTime }) => !/^([01]\d|2[0-3]):[0-5]\d$/.test(startTime))) return texts.slotTimeInvalid;
  const times = new Set(slots.map(({ weekday, startTime }) => `${weekday} ${startTime}`));
  return times.size < slots.length ? texts.slotsRepeated : undefined;
}

/** The form field that shows the error, for each reason of a refusal by the server. */
const fieldOfReason: Partial<Readonly<Record<RefusalReason, ClassField>>> = {
  coachMissing: 'coachId',
  coachGone: 'coachId',
  classDuration: 'durationMinutes',
  classCapacity: 'capacity',
  capacityBelow: 'capacity',
  classStart: 'startDate',
  classEnd: 'endDate',
  classEndsFirst: 'endDate',
  slotMissing: 'weeklySlots',
  slotTime: 'weeklySlots',
  slotTwice: 'weeklySlots',
  slotOutside: 'weeklySlots',
};

export function groupFieldForError(failure: unknown): ClassField | null {
  const reason = reasonOf(failure);
  return (reason && fieldOfReason[reason]) ?? null;
}

/** How many more classes of this length fit into the coach's availability. */
export function countAutomaticGroupSlots(
  coach: TrainingCoach,
  durationMinutes: number,
  groups: readonly TrainingGroup[],
  today: string,
): number {
  const running = groups.filter(
    ({ coachId, status, endDate }) =>
      coachId === coach.id && status !== 'closed' && status !== 'archived' && (!endDate || endDate >= today),
  );
  const taken = running.flatMap((group) =>
    group.weeklySlots.map(({ weekday, startTime }) => {
      const start = minutesOf(startTime);
      return { weekday, start, end: start + group.durationMinutes };
    }),
  );
  return findFreeTimes(coach.availability, taken, durationMinutes).length;
}
