import { computed, inject, linkedSignal, signal } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import type { TrainingLevel } from '../../../core/data/training/training-group.record';
import { TrainingService } from '../../../domain/training/training.service';
import { clock } from '../../../core/tools/clock';
import { uniqueId } from '../../../core/tools/unique-id';
import type { TrainingSectionTopic } from '../training-section.topic';
import { countAutomaticGroupSlots, validatePlan, type ClassField, type ClassFieldErrors } from './class-form.rules';

interface ClassPlan {
  readonly coachId: string;
  readonly durationMinutes: number;
  readonly capacity: number;
  readonly level: TrainingLevel;
}

const usualPlan: ClassPlan = { coachId: '', durationMinutes: 60, capacity: 4, level: 'all' };

export type AutomaticClassesTopic = ReturnType<typeof automaticClassesTopic>;

/** Fills a coach's free time with classes of the same kind. */
export function automaticClassesTopic(section: TrainingSectionTopic) {
  const training = inject(TrainingService);
  const open = signal(false);
  const chosen = signal(usualPlan);
  const plan = computed((): ClassPlan => ({ ...chosen(), coachId: chosen().coachId || section.firstCoachId() }));
  /** Stays the same when a plan is retried, so that the server creates the classes once. */
  const requestId = linkedSignal({ source: plan, computation: uniqueId });
  const fieldErrors = signal<ClassFieldErrors>({});
  const submitError = signal<string | null>(null);
  const saving = oneAtATime(submitError);

  /** The number of classes that fit. Undefined while coaches or classes are loading. */
  const previewCount = computed(() => {
    if (section.countOf('coaches') === undefined || section.countOf('groups') === undefined) return undefined;
    const { coachId, durationMinutes } = plan();
    const coach = section.activeCoaches().find(({ id }) => id === coachId);
    if (!coach || !(durationMinutes >= 30)) return 0;
    // If the answer of an earlier attempt was lost, its classes may exist. Ignore them, because a retry reuses them.
    const others = section.groups().filter(({ id }) => !id.includes(requestId()));
    return countAutomaticGroupSlots(coach, durationMinutes, others, clock.today());
  });

  function clearErrors(): void {
    fieldErrors.set({});
    submitError.set(null);
  }

  function openAutomaticGroupGenerator(): void {
    chosen.set({ ...usualPlan });
    clearErrors();
    section.showResult();
    open.set(true);
  }

  function closeAutomaticGroupGenerator(): void {
    open.set(false);
    clearErrors();
  }

  function change(fields: Partial<ClassPlan>): void {
    chosen.update((before) => ({ ...before, ...fields }));
    if ('level' in fields) return;
    clearErrors();
  }

  async function generateAutomaticGroups(): Promise<void> {
    const clubId = section.clubId();
    if (!clubId || saving.busy()) return;
    fieldErrors.set(validatePlan(plan(), section.texts()));
    submitError.set(null);
    if (Object.keys(fieldErrors()).length > 0) return;
    if (!previewCount()) return submitError.set(section.texts().noFreePeriods);
    const isDone = await saving.run(async () => {
      const { createdCount } = await training.generateGroups({ ...plan(), clubId, requestId: requestId() });
      section.createdBy.set(requestId());
      section.showResult({ message: section.texts().classesCreated(createdCount) });
    }, section.texts().classesNotCreated);
    if (isDone) closeAutomaticGroupGenerator();
  }

  return {
    automaticGroupEditorOpen: open.asReadonly(),
    plan,
    saving: saving.busy,
    submitError: submitError.asReadonly(),
    automaticGroupPreviewCount: previewCount,
    getAutomaticGroupFieldError: (field: ClassField): string => fieldErrors()[field] ?? '',
    openAutomaticGroupGenerator,
    closeAutomaticGroupGenerator,
    change,
    generateAutomaticGroups,
  };
}
