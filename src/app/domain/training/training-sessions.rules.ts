import type { CoachUnavailability } from '../../core/data/training/training-coach.record';
import type { TrainingGroup } from '../../core/data/training/training-group.record';
import { dateFormat } from '../../core/language/date-format';
import { byField, naturalOrder } from '../../core/language/text-order';
import { clock } from '../../core/tools/clock';
import { addDays, weekdayOf } from '../../core/tools/calendar.rules';

/** One dated lesson of a class. */
export interface TrainingSession {
  readonly id: string;
  readonly clubId: string;
  readonly groupId: string;
  readonly coachId: string;
  readonly coachName: string;
  readonly groupName: string;
  readonly courtName: string;
  readonly startsAt: string;
  readonly endsAt: string;
}

export interface TrainingSessionOptions {
  readonly now?: Date;
  readonly limit?: number;
  readonly horizonDays?: number;
  readonly timeZone?: string;
  readonly unavailableDates?: readonly Pick<CoachUnavailability, 'date'>[];
}

/** The next lessons of a class, derived from its weekly times. Like those of matches, they are in local time. */
export function getUpcomingTrainingSessions(
  group: TrainingGroup,
  { now = clock.now(), limit = 8, horizonDays = 84, timeZone, unavailableDates = [] }: TrainingSessionOptions = {},
): TrainingSession[] {
  if (group.status === 'closed' || group.status === 'archived') return [];
  const most = Math.max(1, limit);
  const skipped = new Set(unavailableDates.map(({ date }) => date));
  const today = new Date(wallClock(now.getTime(), timeZone)).toISOString().slice(0, 10);

  const sessions: TrainingSession[] = [];
  for (let offset = 0; offset <= Math.max(1, horizonDays) && sessions.length < most; offset++) {
    const date = addDays(today, offset);
    const isOut = date < group.startDate || (group.endDate !== undefined && date > group.endDate) || skipped.has(date);
    if (isOut) continue;
    const weekday = weekdayOf(date) || 7;
    for (const slot of group.weeklySlots) {
      const start = slot.weekday === weekday ? instantOf(date, slot.startTime, timeZone) : undefined;
      if (start === undefined || start < now.getTime()) continue;
      sessions.push({
        id: `${group.id}:${date}:${slot.id}`,
        clubId: group.clubId,
        groupId: group.id,
        coachId: group.coachId,
        coachName: group.coachName,
        groupName: group.name,
        courtName: group.courtName,
        startsAt: new Date(start).toISOString(),
        endsAt: new Date(start + group.durationMinutes * 60_000).toISOString(),
      });
    }
  }
  return sessions.sort(byField('startsAt')).slice(0, most);
}

export const hasUpcomingTrainingSession = (group: TrainingGroup, options?: TrainingSessionOptions): boolean =>
  getUpcomingTrainingSessions(group, { ...options, limit: 1 }).length > 0;

/**
 * Converts a local time to a timestamp. If a clock change skips that time, the result is approximate.
 */
function instantOf(date: string, time: string, timeZone?: string): number | undefined {
  const [, hours, minutes] = /^(\d{1,2}):(\d{1,2})(?::|$)/.exec(time) ?? [];
  if (hours === undefined) return undefined;
  const wanted = Date.parse(date) + (Number(hours) * 60 + Number(minutes)) * 60_000;
  let instant = wanted;
  for (let tries = 0; tries < 3; tries++) {
    const difference = wanted - wallClock(instant, timeZone);
    if (difference === 0) break;
    instant += difference;
  }
  return instant;
}

const clockParts = ['year', 'month', 'day', 'hour', 'minute'] as const;
const numericParts = Object.fromEntries(clockParts.map((part) => [part, 'numeric']));

/** Converts a timestamp to the local time, as a timestamp that shows this time in UTC. */
function wallClock(instant: number, timeZone?: string): number {
  const parts = dateFormat('en-GB', { ...numericParts, hourCycle: 'h23', timeZone }).formatToParts(instant);
  const [year = 0, month = 0, day, hour, minute] = clockParts.map((part) =>
    Number(parts.find(({ type }) => type === part)?.value),
  );
  return Date.UTC(year, month - 1, day, hour, minute);
}

const firstInWeek = ({ weeklySlots }: TrainingGroup): string =>
  weeklySlots.map(({ weekday, startTime }) => `${weekday} ${startTime}`).sort(naturalOrder)[0] ?? '';

/** Sorts classes by their first lesson in the week, Monday first. */
export const inWeekOrder = (groups: readonly TrainingGroup[]): TrainingGroup[] =>
  [...groups].sort((a, b) => naturalOrder(firstInWeek(a), firstInWeek(b)));
