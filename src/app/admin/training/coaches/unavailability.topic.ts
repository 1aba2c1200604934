import { computed, inject, signal } from '@angular/core';

import { oneAtATime } from '../../../core/connection/one-at-a-time';
import type { CoachUnavailability, TrainingCoach } from '../../../core/data/training/training-coach.record';
import { dateFormat } from '../../../core/language/date-format';
import { clock } from '../../../core/tools/clock';
import { TrainingService } from '../../../domain/training/training.service';
import type { TrainingSectionTopic } from '../training-section.topic';
import { buildMonthCalendarDays, firstOfMonth, monthAfter, type CoachUnavailabilityDay } from './unavailability.rules';

export type UnavailabilityTopic = ReturnType<typeof unavailabilityTopic>;

/** Edits the days on which a coach is unavailable. The selection may span several months, and is saved in one step. */
export function unavailabilityTopic(section: TrainingSectionTopic) {
  const training = inject(TrainingService);
  const coachId = signal('');
  const month = signal('');
  const selectedDates = signal<ReadonlySet<string>>(new Set());
  const kind = signal<CoachUnavailability['kind']>('unavailable');
  const submitError = signal<string | null>(null);
  const saving = oneAtATime(submitError);

  const coach = computed(() => section.coaches().find(({ id }) => id === coachId()) ?? null);
  const calendarDays = computed(() =>
    month() ? buildMonthCalendarDays(month(), clock.today(), coach()?.unavailability ?? [], selectedDates()) : [],
  );
  const monthLabel = computed(() =>
    month()
      ? dateFormat(section.language(), { month: 'long', year: 'numeric', timeZone: 'UTC' }).format(new Date(month()))
      : '',
  );

  function openCoachUnavailability({ id }: TrainingCoach): void {
    coachId.set(id);
    month.set(firstOfMonth(clock.today()));
    selectedDates.set(new Set());
    kind.set('unavailable');
    submitError.set(null);
    section.showResult();
  }

  function closeCoachUnavailability(): void {
    coachId.set('');
    selectedDates.set(new Set());
    submitError.set(null);
  }

  function toggleCoachUnavailabilityDate(day: CoachUnavailabilityDay): void {
    if (day.isPast && !day.kind) return;
    submitError.set(null);
    selectedDates.update((dates) => {
      const next = new Set(dates);
      if (!next.delete(day.date)) next.add(day.date);
      return next;
    });
  }

  async function saveCoachUnavailability(remove = false): Promise<void> {
    const absent = coach();
    if (!absent || selectedDates().size === 0) return;
    submitError.set(null);
    const dates = [...selectedDates()];
    const kept = absent.unavailability.filter(({ date }) => !dates.includes(date));
    const marked = remove ? [] : dates.map((date) => ({ date, kind: kind() }));
    const unavailability = [...kept, ...marked].sort((a, b) => (a.date < b.date ? -1 : 1));
    const changes = { clubId: absent.clubId, coachId: absent.id, unavailability, dates };
    if (!(await saving.run(() => training.saveCoachUnavailability(changes), section.texts().daysNotSaved))) return;
    closeCoachUnavailability();
    section.showResult({ message: remove ? section.texts().daysRemoved : section.texts().daysSaved });
  }

  return {
    coach,
    monthLabel,
    calendarDays,
    selectedDates: selectedDates.asReadonly(),
    kind,
    saving: saving.busy,
    submitError: submitError.asReadonly(),
    getUnavailabilityKindLabel: (of: CoachUnavailability['kind']): string =>
      of === 'vacation' ? section.texts().vacation : section.texts().unavailable,
    changeCoachUnavailabilityMonth: (delta: number): void => month.update((shown) => monthAfter(shown, delta)),
    openCoachUnavailability,
    closeCoachUnavailability,
    toggleCoachUnavailabilityDate,
    saveCoachUnavailability,
  };
}
