import type { TrainingCoach } from '../../../core/data/training/training-coach.record';
import type { TrainingGroup } from '../../../core/data/training/training-group.record';
import { dictionaryOrder } from '../../../core/language/text-order';
import { addDays, weekdayOf } from '../../../core/tools/calendar.rules';
import { cellMinutes, firstMinute, minutesOf, weekGridTimes } from '../../../shared/week-grid/week-cells.rules';

export interface TrainingWeekEvent {
  readonly id: string;
  readonly group: TrainingGroup;
  readonly date: string;
  readonly startTime: string;
  readonly coachColor: string;
  readonly gridColumn: number;
  readonly gridRow: number;
  readonly gridSpan: number;
  readonly startMinutes: number;
  readonly endMinutes: number;
  readonly laneIndex: number;
  readonly laneCount: number;
}

export interface CalendarFilter {
  readonly coachId: string;
  readonly openOnly: boolean;
}

const coachColours = ['#1d4ed8', '#7e22ce', '#be123c', '#4338ca', '#9f1239', '#0369a1', '#86198f', '#3730a3'] as const;

/** A coach's colour only changes if a coach with a smaller id is added or removed. */
function getCoachCalendarColor(coachId: string, coaches: readonly TrainingCoach[]): string {
  const place = coaches
    .map(({ id }) => id)
    .sort((a, b) => a.localeCompare(b))
    .indexOf(coachId);
  return coachColours[Math.max(0, place) % coachColours.length] ?? coachColours[0];
}

/** The lessons of one week. Overlapping lessons are side by side. */
export function buildWeekCalendarEvents(
  weekStart: string,
  groups: readonly TrainingGroup[],
  coaches: readonly TrainingCoach[],
  { coachId, openOnly }: CalendarFilter,
): TrainingWeekEvent[] {
  const shown = groups.filter(
    (group) =>
      group.status !== 'archived' && (!coachId || group.coachId === coachId) && (!openOnly || group.status === 'open'),
  );
  const week = Array.from({ length: 7 }, (_, index) => addDays(weekStart, index));
  return week.flatMap((date, index) =>
    inLanes(
      shown
        .filter((group) => takesPlaceOn(date, group, coaches))
        .flatMap((group) => boxesOf(group, date, index, getCoachCalendarColor(group.coachId, coaches)))
        .sort((a, b) =>
          a.startTime === b.startTime
            ? dictionaryOrder(a.group.name, b.group.name)
            : a.startTime < b.startTime
              ? -1
              : 1,
        ),
    ),
  );
}

const takesPlaceOn = (date: string, group: TrainingGroup, coaches: readonly TrainingCoach[]): boolean =>
  date >= group.startDate &&
  (!group.endDate || date <= group.endDate) &&
  !coaches.find(({ id }) => id === group.coachId)?.unavailability.some((day) => day.date === date);

/** The date of the first lesson from `today` on. A class may begin much later. */
export function firstLessonOf(
  groups: readonly TrainingGroup[],
  coaches: readonly TrainingCoach[],
  today: string,
): string | undefined {
  const dates = groups.flatMap((group) => {
    const start = group.startDate > today ? group.startDate : today;
    const days = Array.from({ length: 12 * 7 }, (_, index) => addDays(start, index));
    const isTaughtOn = (date: string) => group.weeklySlots.some(({ weekday }) => weekday % 7 === weekdayOf(date));
    return days.find((date) => isTaughtOn(date) && takesPlaceOn(date, group, coaches)) ?? [];
  });
  return dates.sort()[0];
}

/**
 * The day with which a narrow screen begins: the next one with a lesson, counted from `from`. If they are over this week,
 * the first one. Without lessons, `from` itself.
 */
export function firstDayToShow(lessons: readonly TrainingWeekEvent[], from: string): string {
  const dates = lessons.map(({ date }) => date).sort();
  return dates.find((date) => date >= from) ?? dates[0] ?? from;
}

const boxesOf = (group: TrainingGroup, date: string, index: number, coachColor: string): TrainingWeekEvent[] =>
  group.weeklySlots.flatMap(({ id, weekday, startTime }) => {
    const startMinutes = minutesOf(startTime);
    const row = Math.floor((startMinutes - firstMinute) / cellMinutes);
    if (weekday !== index + 1 || row < 0 || row >= weekGridTimes.length) return [];
    const rows = Math.max(1, Math.ceil(group.durationMinutes / cellMinutes));
    return {
      id: `${group.id}:${date}:${id}`,
      group,
      date,
      startTime,
      coachColor,
      gridColumn: index + 2,
      gridRow: row + 2,
      gridSpan: Math.min(rows, weekGridTimes.length - row),
      startMinutes,
      endMinutes: startMinutes + group.durationMinutes,
      laneIndex: 0,
      laneCount: 1,
    };
  });

/** Overlapping lessons share the width, each in the first free lane. Other lessons have the full width. */
function inLanes(events: readonly TrainingWeekEvent[]): TrainingWeekEvent[] {
  const placed: TrainingWeekEvent[] = [];
  let cluster: { event: TrainingWeekEvent; lane: number }[] = [];
  let laneEnds: number[] = [];
  const finish = () => {
    placed.push(...cluster.map(({ event, lane }) => ({ ...event, laneIndex: lane, laneCount: laneEnds.length })));
    cluster = [];
    laneEnds = [];
  };
  for (const event of events) {
    if (cluster.length > 0 && event.startMinutes >= Math.max(...laneEnds)) finish();
    const free = laneEnds.findIndex((end) => end <= event.startMinutes);
    const lane = free < 0 ? laneEnds.length : free;
    laneEnds[lane] = event.endMinutes;
    cluster.push({ event, lane });
  }
  finish();
  return placed;
}

/** The range of half-hours with classes, extended to whole hours. Without classes, the evening. */
export function taughtHours(groups: readonly TrainingGroup[]): { readonly first: number; readonly last: number } {
  const lessons = groups
    .filter(({ status }) => status !== 'archived')
    .flatMap(({ weeklySlots, durationMinutes }) =>
      weeklySlots.map(({ startTime }) => {
        const start = minutesOf(startTime);
        return { start, end: start + durationMinutes };
      }),
    );
  const cellOf = (minutes: number) => (minutes - firstMinute) / cellMinutes;
  const hour = 60;
  const from = Math.min(...lessons.map(({ start }) => start));
  const to = Math.max(...lessons.map(({ end }) => end));
  if (lessons.length === 0) return { first: cellOf(17 * hour), last: cellOf(22 * hour) };
  return {
    first: Math.max(0, cellOf(Math.floor(from / hour) * hour)),
    last: Math.min(weekGridTimes.length, cellOf(Math.ceil(to / hour) * hour)),
  };
}
