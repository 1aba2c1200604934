import type { Match } from '../../core/data/matches/match.record';
import { isPendingMatchReschedule } from './match-list.rules';
import { matchEnd, matchStart } from './match-time.rules';

const isMatchMissingSchedule = ({ scheduledDate, scheduledStartTime, courtName }: Match): boolean =>
  !scheduledDate?.trim() || !scheduledStartTime?.trim() || !courtName.trim();

const waitsForItsDay = (match: Match): boolean => match.status === 'scheduled' && !isPendingMatchReschedule(match);

/** Still to be played, and nobody can tell yet when or where. */
export const isUnscheduledMatch = (match: Match): boolean => waitsForItsDay(match) && isMatchMissingSchedule(match);

/** Still to be played, with day, time and court. */
export const isScheduledMatch = (match: Match): boolean => waitsForItsDay(match) && !isMatchMissingSchedule(match);

/** Its time has passed without a result. The badge of the menu counts from the start, the lists from the end. */
export function isMatchOverdue(match: Match, now: Date, from: 'start' | 'end' = 'end'): boolean {
  if (!isScheduledMatch(match)) return false;
  const due = from === 'start' ? matchStart(match) : matchEnd(match);
  return due !== undefined && due < now;
}

/** Whether it starts between now and the end of the day that lies `days` after today. */
export function startsWithinDays(match: Match, now: Date, days: number): boolean {
  const start = match.scheduledStartTime?.trim() ? matchStart(match) : undefined;
  const end = new Date(now.getFullYear(), now.getMonth(), now.getDate() + days + 1);
  return start !== undefined && start >= now && start < end;
}

/** What waits for an admin. One match can count twice: a submitted result, and a request for another day. */
export function countMatchesForAttention(matches: readonly Match[], now: Date, overdueFrom: 'start' | 'end' = 'end') {
  const count = (waits: (match: Match) => boolean) => matches.filter(waits).length;
  return {
    submitted: count(({ status }) => status === 'submitted'),
    conflict: count(({ status }) => status === 'conflict'),
    confirmed: count(({ status }) => status === 'confirmed'),
    pendingReschedule: count(isPendingMatchReschedule),
    unscheduled: count(isUnscheduledMatch),
    overdue: count((match) => isMatchOverdue(match, now, overdueFrom)),
  };
}
