import type { Match } from '../../core/data/matches/match.record';

/** The date and time of a match in local time; midnight if it has no time. */
export function parseScheduledMatchDate(date: string | undefined, time: string | undefined): Date | undefined {
  if (!date) return undefined;
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})/.exec(date) ?? [];
  const [, hours = 0, minutes = 0] = /^(\d{1,2}):(\d{2})/.exec(time ?? '') ?? [];
  const moment = day
    ? new Date(Number(year), Number(month) - 1, Number(day), Number(hours), Number(minutes))
    : new Date(date);
  return Number.isNaN(moment.getTime()) ? undefined : moment;
}

export const matchStart = ({ scheduledDate, scheduledStartTime }: Match): Date | undefined =>
  parseScheduledMatchDate(scheduledDate, scheduledStartTime);

export const matchEnd = ({ scheduledDate, scheduledStartTime, scheduledEndTime }: Match): Date | undefined =>
  parseScheduledMatchDate(scheduledDate, scheduledEndTime || scheduledStartTime);

/** Whether the scheduled end has passed, and the result is missing or was rejected. */
export function isMatchReadyForResult(match: Match, now: Date): boolean {
  const end = matchEnd(match);
  return (match.status === 'scheduled' || match.status === 'conflict') && end !== undefined && end < now;
}
