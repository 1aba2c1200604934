import type { Match } from '../../core/data/matches/match.record';
import { isPendingMatchReschedule } from './match-list.rules';
import { matchDue, matchEnd, matchStart } from './match-time.rules';

export const isMatchMissingSchedule = ({ scheduledDate, scheduledStartTime, courtName }: Match): boolean =>
  !scheduledDate?.trim() || !scheduledStartTime?.trim() || !courtName.trim();

const waitsForItsDay = (match: Match): boolean => match.status === 'scheduled' && !isPendingMatchReschedule(match);

/** Whether a match still needs a date, time or court. Matches with an open reschedule request don't count. */
export const isUnscheduledMatch = (match: Match): boolean => waitsForItsDay(match) && isMatchMissingSchedule(match);

/** Whether a match has a date, time and court, but no result. Matches with an open reschedule request don't count. */
export const isScheduledMatch = (match: Match): boolean => waitsForItsDay(match) && !isMatchMissingSchedule(match);

/** Whether the time of a match has passed without a result. `from` says whether its start or its end counts. */
export function isMatchOverdue(match: Match, now: Date, from: 'start' | 'end' = 'end'): boolean {
  if (!isScheduledMatch(match)) return false;
  const due = from === 'start' ? matchStart(match) : matchEnd(match);
  return due !== undefined && due < now;
}

/**
 * The matches of a season that were not played: their time has passed without a result, or an admin has rejected it. A
 * match without a date has passed once all others have.
 */
export function unplayedMatches(matches: readonly Match[], now: Date): readonly Match[] {
  const latest = Math.max(...matches.flatMap((match) => matchDue(match)?.getTime() ?? []));
  return matches.filter(
    (match) =>
      (match.status === 'conflict' || (match.status === 'scheduled' && !match.score?.length)) &&
      Number.isFinite(latest) &&
      (matchDue(match)?.getTime() ?? latest) < now.getTime(),
  );
}

/** Whether the match starts between now and the end of the day that is `days` days away. */
export function startsWithinDays(match: Match, now: Date, days: number): boolean {
  const start = match.scheduledStartTime?.trim() ? matchStart(match) : undefined;
  const end = new Date(now.getFullYear(), now.getMonth(), now.getDate() + days + 1);
  return start !== undefined && start >= now && start < end;
}

/** Counts the matches that need an admin, by reason. A match can count for several reasons. */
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
