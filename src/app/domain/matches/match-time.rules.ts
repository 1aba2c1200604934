import type { Match } from '../../core/data/matches/match.record';
import { timeToMinutes } from '../../core/tools/calendar.rules';
import { isOpenToResult } from './match-list.rules';

export type MatchSlot = Pick<Match, 'scheduledDate' | 'scheduledStartTime' | 'scheduledEndTime'>;

const earliestMorning = 6 * 60;
export const isAfterMidnight = (time: string): boolean => timeToMinutes(time) < earliestMorning;

/**
 * Minutes since the midnight before a match. Times before 6:00 belong to the night after its day: the last match of an
 * evening can end at midnight or later.
 */
export function minutesOfMatch(time: string): number {
  return timeToMinutes(time) + (isAfterMidnight(time) ? 24 * 60 : 0);
}

/** The date and time of a match in local time; midnight if it has no time. */
export function parseScheduledMatchDate(date: string | undefined, time: string | undefined): Date | undefined {
  if (!date) return undefined;
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})/.exec(date) ?? [];
  const [clockTime] = /^\d{1,2}:\d{2}/.exec(time ?? '') ?? [];
  const minutes = clockTime ? minutesOfMatch(clockTime) : 0;
  const moment = day ? new Date(Number(year), Number(month) - 1, Number(day), 0, minutes) : new Date(date);
  return Number.isNaN(moment.getTime()) ? undefined : moment;
}

export const matchStart = ({ scheduledDate, scheduledStartTime }: MatchSlot): Date | undefined =>
  parseScheduledMatchDate(scheduledDate, scheduledStartTime);

export const matchEnd = ({ scheduledDate, scheduledStartTime, scheduledEndTime }: MatchSlot): Date | undefined =>
  parseScheduledMatchDate(scheduledDate, scheduledEndTime || scheduledStartTime);

/** When a match is overdue: after its end, or else its start. Without times, after the whole day. */
export const matchDue = (match: MatchSlot): Date | undefined =>
  matchEnd({ ...match, scheduledEndTime: match.scheduledEndTime || match.scheduledStartTime || '24:00' });

/** Whether the scheduled end has passed, and the result is missing or was rejected. */
export function isMatchReadyForResult(match: Match, now: Date): boolean {
  const end = matchEnd(match);
  return isOpenToResult(match) && end !== undefined && end < now;
}
