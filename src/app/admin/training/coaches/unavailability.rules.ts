import type { CoachUnavailability } from '../../../core/data/training/training-coach.record';
import { addDays, weekdayOf } from '../../../core/tools/calendar.rules';

export interface CoachUnavailabilityDay {
  readonly date: string;
  readonly dayNumber: number;
  readonly inCurrentMonth: boolean;
  readonly isPast: boolean;
  readonly kind: CoachUnavailability['kind'] | null;
  readonly selected: boolean;
}

export const mondayOf = (date: string): string => addDays(date, -(((weekdayOf(date) ?? 1) + 6) % 7));

export const firstOfMonth = (date: string): string => `${date.slice(0, 7)}-01`;

/** The first day of the month that is `months` later. */
export function monthAfter(month: string, months: number): string {
  const [year = 0, number = 1] = month.split('-').map(Number);
  return new Date(Date.UTC(year, number - 1 + months, 1)).toISOString().slice(0, 10);
}

/** The days in the calendar of a month: always six weeks, so that the calendar keeps its height. */
export const buildMonthCalendarDays = (
  month: string,
  today: string,
  marked: readonly CoachUnavailability[],
  selected: ReadonlySet<string>,
): CoachUnavailabilityDay[] =>
  Array.from({ length: 42 }, (_, index) => {
    const date = addDays(mondayOf(month), index);
    return {
      date,
      dayNumber: Number(date.slice(8)),
      inCurrentMonth: date.startsWith(month.slice(0, 7)),
      isPast: date < today,
      kind: marked.find((day) => day.date === date)?.kind ?? null,
      selected: selected.has(date),
    };
  });
