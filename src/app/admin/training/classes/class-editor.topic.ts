import { computed, inject, signal } from '@angular/core';

import type { TrainingGroup, TrainingWeeklySlot } from '../../../core/data/training/training-group.record';
import { clock } from '../../../core/tools/clock';
import { uniqueId } from '../../../core/tools/unique-id';
import { TrainingService } from '../../../domain/training/training.service';
import { editsSince } from '../../shared/edits-since';
import type { TrainingSectionTopic } from '../training-section.topic';
import {
  groupFieldForError,
  validateGroupFields,
  type ClassField,
  type ClassFieldErrors,
  type ClassForm,
} from './class-form.rules';

export type ClassEditorTopic = ReturnType<typeof classEditorTopic>;

const newSlot = (): TrainingWeeklySlot => ({ id: `slot-${uniqueId()}`, weekday: 1, startTime: '18:00' });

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
  const editingGroupId = signal('');
  let requestId = '';
  const form = signal(emptyForm());
  let withEdits = editsSince(form());
  const fieldErrors = signal<ClassFieldErrors>({});
  const submitError = signal('');

  function emptyForm(): ClassForm {
    return {
      coachId: section.activeCoaches()[0]?.id ?? '',
      description: '',
      level: 'all',
      durationMinutes: 60,
      capacity: 4,
      startDate: clock.today(),
      endDate: '',
      status: 'open',
      weeklySlots: [newSlot()],
    };
  }

  function clearErrors(): void {
    fieldErrors.set({});
    submitError.set('');
  }

  function open(groupId: string, fields: ClassForm): void {
    editingGroupId.set(groupId);
    requestId = uniqueId();
    form.set(fields);
    withEdits = editsSince(fields);
    clearErrors();
    section.clearMessage();
    groupEditorOpen.set(true);
  }

  function closeGroupEditor(): void {
    if (section.saving()) return;
    groupEditorOpen.set(false);
    clearErrors();
  }

  /** Clears the error of each changed field. */
  function change(fields: Partial<ClassForm>): void {
    form.update((before) => ({ ...before, ...fields }));
    const changed = Object.keys(fields).filter((name) => checkedFields.includes(name));
    if (changed.length === 0) return;
    submitError.set('');
    fieldErrors.update((errors) =>
      Object.fromEntries(Object.entries(errors).filter(([name]) => !changed.includes(name))),
    );
  }

  const changeSlots = (slots: (before: readonly TrainingWeeklySlot[]) => readonly TrainingWeeklySlot[]): void =>
    change({ weeklySlots: slots(form().weeklySlots) });

  async function saveGroup(): Promise<void> {
    const clubId = section.clubId();
    if (!clubId || section.saving()) return;
    fieldErrors.set(validateGroupFields(form(), section.texts()));
    submitError.set('');
    if (Object.keys(fieldErrors()).length > 0) return;
    const saved = await section.save(
      async () => {
        const identity = editingGroupId() ? { groupId: editingGroupId() } : { requestId };
        const stored = section.getGroup(editingGroupId());
        const fields = withEdits(form(), stored ? formOf(stored) : undefined);
        await training.saveGroup({ ...fields, ...identity, clubId, endDate: fields.endDate.trim() || undefined });
        return section.texts().classSaved;
      },
      section.texts().classNotSaved,
      (text, failure) => {
        const field = groupFieldForError(failure);
        if (field) fieldErrors.update((errors) => ({ ...errors, [field]: text }));
        else submitError.set(text);
      },
    );
    if (saved) closeGroupEditor();
  }

  return {
    groupEditorOpen: groupEditorOpen.asReadonly(),
    editingGroupId: editingGroupId.asReadonly(),
    form: form.asReadonly(),
    submitError: submitError.asReadonly(),
    /** The class's coach if they are no longer active, until another one is selected. */
    formerCoach: computed(() => {
      const coach = section.coaches().find(({ id }) => id === form().coachId);
      if (!coach || coach.status === 'active') return undefined;
      return { id: coach.id, label: `${coach.name} · ${section.getStatusLabel(coach.status)}` };
    }),
    getGroupFieldError: (field: ClassField): string => fieldErrors()[field] ?? '',
    openNewGroup: (): void => open('', emptyForm()),
    editGroup: (group: TrainingGroup): void => open(group.id, formOf(group)),
    closeGroupEditor,
    change,
    addWeeklySlot: (): void => changeSlots((slots) => [...slots, newSlot()]),
    removeWeeklySlot: (id: string): void =>
      changeSlots((slots) => (slots.length > 1 ? slots.filter((slot) => slot.id !== id) : slots)),
    updateWeeklySlot: (id: string, fields: Partial<TrainingWeeklySlot>): void =>
      changeSlots((slots) => slots.map((slot) => (slot.id === id ? { ...slot, ...fields } : slot))),
    saveGroup,
  };
}
