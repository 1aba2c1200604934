import type { Match } from '../../core/data/matches/match.record';
import { matchEnd } from '../../domain/matches/match-time.rules';

const hasPendingReschedule = ({ rescheduleMeta }: Match): boolean =>
  rescheduleMeta?.status === 'requested' || rescheduleMeta?.status === 'waiting_new_date';

const lacksSchedule = ({ scheduledDate, scheduledStartTime, courtName }: Match): boolean =>
  !scheduledDate || !scheduledStartTime || courtName.trim() === '';

/** A result to decide on, a date that is asked for, missing or past: each is one thing to do. */
function thingsToDo(match: Match, now: Date): number {
  const reschedule = hasPendingReschedule(match);
  if (match.status === 'final') return Number(reschedule);
  if (match.status !== 'scheduled') return 1 + Number(reschedule);
  if (reschedule || lacksSchedule(match)) return 1;
  const end = matchEnd(match);
  return Number(end !== undefined && end < now);
}

/** How much of the season waits for an admin. */
export const attentionCount = (matches: readonly Match[], now: Date): number =>
  matches.reduce((sum, match) => sum + thingsToDo(match, now), 0);
