import { computed, linkedSignal, signal } from '@angular/core';

import { dateFormat } from '../../../core/language/date-format';
import { clock } from '../../../core/tools/clock';
import { addDays } from '../../../core/tools/calendar.rules';
import { mondayOf } from '../coaches/unavailability.rules';
import type { TrainingSectionTopic } from '../training-section.topic';
import { buildWeekCalendarEvents, firstDayToShow, firstLessonOf } from './week-calendar.rules';

export type WeekCalendarTopic = ReturnType<typeof weekCalendarTopic>;

/** The club's classes by week. */
export function weekCalendarTopic(section: TrainingSectionTopic) {
  /** The first lesson of new classes, or else today. */
  const firstDay = computed(() => {
    const created = section.groups().filter(({ id }) => section.createdBy() && id.includes(section.createdBy()));
    return firstLessonOf(created, section.coaches(), clock.today()) ?? clock.today();
  });
  const groupCalendarWeekStart = linkedSignal({
    source: computed(() => `${mondayOf(firstDay())} ${section.createdBy()}`),
    computation: (weekAndRequest) => weekAndRequest.slice(0, 10),
  });
  // New classes show, also those of other coaches.
  const coachId = linkedSignal<string, string>({
    source: section.createdBy,
    computation: (created, previous) => (created ? '' : (previous?.value ?? '')),
  });
  const openOnly = signal(false);

  const formatDay = (date: string, options: Intl.DateTimeFormatOptions): string =>
    dateFormat(section.language(), { ...options, timeZone: 'UTC' }).format(new Date(date));

  const events = computed(() =>
    buildWeekCalendarEvents(groupCalendarWeekStart(), section.groups(), section.coaches(), {
      coachId: coachId(),
      openOnly: openOnly(),
    }),
  );
  const firstShown = computed(() => firstDayToShow(events(), firstDay()));

  const days = computed(() =>
    Array.from({ length: 7 }, (_, index) => {
      const date = addDays(groupCalendarWeekStart(), index);
      return {
        date,
        weekday: index + 1,
        isToday: date === clock.today(),
        isFirst: date === firstShown(),
        shortLabel: formatDay(date, { weekday: 'short' }).slice(0, 3),
        dayLabel: formatDay(date, { day: '2-digit', month: '2-digit' }),
        absences: section
          .activeCoaches()
          .filter(({ id }) => !coachId() || id === coachId())
          .flatMap(({ name, unavailability }) =>
            unavailability.filter((day) => day.date === date).map(({ kind }) => ({ coachName: name, kind })),
          ),
      };
    }),
  );

  return {
    groupCalendarCoachId: coachId,
    groupCalendarOpenOnly: openOnly,
    groupCalendarDays: days,
    groupCalendarWeekLabel: computed(() =>
      [groupCalendarWeekStart(), addDays(groupCalendarWeekStart(), 6)]
        .map((date) => formatDay(date, { day: 'numeric', month: 'short' }))
        .join(' – '),
    ),
    groupCalendarFirstShown: firstShown,
    groupCalendarEvents: events,
    changeGroupCalendarWeek: (delta: number): void =>
      groupCalendarWeekStart.update((monday) => addDays(monday, 7 * delta)),
    goToCurrentGroupCalendarWeek(): void {
      section.createdBy.set('');
      groupCalendarWeekStart.set(mondayOf(clock.today()));
    },
  };
}
