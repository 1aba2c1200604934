import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import type { TrainingGroup, TrainingWeeklySlot } from '../../../core/data/training/training-group.record';
import { clock } from '../../../core/tools/clock';
import { uniqueId } from '../../../core/tools/unique-id';
import { TrainingService } from '../../../domain/training/training.service';
import { keptForm } from '../../../shared/kept-form';
import type { TrainingSectionTopic } from '../training-section.topic';
import {
  groupFieldForError,
  validateGroupFields,
  type ClassField,
  type ClassFieldErrors,
  type ClassForm,
} from './class-form.rules';

export type ClassEditorTopic = ReturnType<typeof classEditorTopic>;

const newSlot = (id: string = uniqueId()): TrainingWeeklySlot => ({ id: `slot-${id}`, weekday: 1, startTime: '18:00' });

const emptyForm = (): ClassForm => ({
  coachId: '',
  description: '',
  level: 'all',
  durationMinutes: 60,
  capacity: 4,
  startDate: clock.today(),
  endDate: '',
  status: 'open',
  // The same id each time: an edit of this lesson must not become a second one when the form opens again.
  weeklySlots: [newSlot('1')],
});

/** The form has no status "full": a full class appears as "open". */
const formOf = (group: TrainingGroup): ClassForm => ({
  coachId: group.coachId,
  description: group.description ?? '',
  level: group.level,
  durationMinutes: group.durationMinutes,
  capacity: group.capacity,
  startDate: group.startDate,
  endDate: group.endDate ?? '',
  status: group.status === 'closed' ? 'closed' : 'open',
  weeklySlots: group.weeklySlots,
});

const checkedFields: readonly string[] = [
  'coachId',
  'durationMinutes',
  'capacity',
  'startDate',
  'endDate',
  'weeklySlots',
] satisfies ClassField[];

/** Creates or edits a single class. */
export function classEditorTopic(section: TrainingSectionTopic) {
  const training = inject(TrainingService);
  const groupEditorOpen = signal(false);
  const opened = signal<TrainingGroup | undefined>(undefined);
  const form = keptForm(
    () => {
      const group = opened();
      return group ? formOf(section.getGroup(group.id) ?? group) : { ...emptyForm(), coachId: section.firstCoachId() };
    },
    () => `class ${section.clubId()} ${opened()?.id ?? ''}`,
  );
  const fieldErrors = signal<ClassFieldErrors>({});
  const submitError = signal<string | null>(null);
  const saving = oneAtATime(submitError);

  function clearErrors(): void {
    fieldErrors.set({});
    submitError.set(null);
  }

  function open(group?: TrainingGroup): void {
    opened.set(group);
    // Only the response to the last attempt was lost.
    if (!group && section.groups().some(({ id }) => id.includes(form.id()))) form.discard();
    clearErrors();
    section.showResult();
    groupEditorOpen.set(true);
  }

  function closeGroupEditor(): void {
    groupEditorOpen.set(false);
    clearErrors();
  }

  function cancelGroupEditor(): void {
    form.discard();
    closeGroupEditor();
  }

  /** Clears the error of each changed field. */
  function change(fields: Partial<ClassForm>): void {
    form.edit(fields);
    const changed = Object.keys(fields).filter((name) => checkedFields.includes(name));
    if (changed.length === 0) return;
    submitError.set(null);
    fieldErrors.update((errors) =>
      Object.fromEntries(Object.entries(errors).filter(([name]) => !changed.includes(name))),
    );
  }

  const changeSlots = (slots: (before: readonly TrainingWeeklySlot[]) => readonly TrainingWeeklySlot[]): void =>
    change({ weeklySlots: slots(form.value().weeklySlots) });

  /** Shows an error about one field at this field. */
  function explained(failure: unknown): string | null {
    const text = section.errorMessage(failure, section.texts().classNotSaved);
    const field = groupFieldForError(failure);
    if (!field) return text;
    fieldErrors.update((errors) => ({ ...errors, [field]: text }));
    return null;
  }

  async function saveGroup(): Promise<void> {
    const clubId = section.clubId();
    if (!clubId || saving.busy()) return;
    fieldErrors.set(validateGroupFields(form.value(), section.texts()));
    submitError.set(null);
    if (Object.keys(fieldErrors()).length > 0) return;
    const requestId = form.id();
    const group = { ...form.value(), clubId, endDate: form.value().endDate.trim() || undefined };
    const store = (edits: Partial<ClassForm>): Promise<void> => {
      const groupId = opened()?.id;
      return training.saveGroup({ ...group, ...(groupId ? { groupId, edited: Object.keys(edits) } : { requestId }) });
    };
    const isSaved = await saving.run(async () => {
      if (opened()) await section.refuseOvertaken(form);
      await form.save(store);
    }, explained);
    if (!isSaved) return;
    cancelGroupEditor();
    if (!opened()) section.createdBy.set(requestId);
    section.showResult({ message: section.texts().classSaved });
  }

  return {
    groupEditorOpen: groupEditorOpen.asReadonly(),
    editingGroupId: computed(() => opened()?.id ?? ''),
    form: form.value,
    hasEdits: form.hasEdits,
    discard: form.discard,
    saving: saving.busy,
    submitError: submitError.asReadonly(),
    /** The class's coach if they are no longer active, until another one is selected. */
    formerCoach: computed(() => {
      const coach = section.coaches().find(({ id }) => id === form.value().coachId);
      if (!coach || coach.status === 'active') return undefined;
      return { id: coach.id, label: `${coach.name} · ${section.getStatusLabel(coach.status)}` };
    }),
    getGroupFieldError: (field: ClassField): string => fieldErrors()[field] ?? '',
    openNewGroup: (): void => open(),
    editGroup: (group: TrainingGroup): void => open(group),
    closeGroupEditor,
    cancelGroupEditor,
    change,
    addWeeklySlot: (): void => changeSlots((slots) => [...slots, newSlot()]),
    removeWeeklySlot: (id: string): void =>
      changeSlots((slots) => (slots.length > 1 ? slots.filter((slot) => slot.id !== id) : slots)),
    updateWeeklySlot: (id: string, fields: Partial<TrainingWeeklySlot>): void =>
      changeSlots((slots) => slots.map((slot) => (slot.id === id ? { ...slot, ...fields } : slot))),
    saveGroup,
  };
}
