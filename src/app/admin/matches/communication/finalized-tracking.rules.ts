import { parseScheduledMatchDate } from '../../../domain/matches/match-time.rules';
import { normalizeMatchValidationSearchTerm } from '../../shared/matches/match-labels.rules';
import type { MatchReviewItem } from '../lists/match-items';
import { byDivisionName, byRoundName, inOrderOf } from '../lists/match-lists.rules';

export const finalizedTrackingRanges = ['all', 'today', 'seven-days'] as const;
export type FinalizedTrackingRange = (typeof finalizedTrackingRanges)[number];

export const nextRange = (range: FinalizedTrackingRange): FinalizedTrackingRange =>
  finalizedTrackingRanges[(finalizedTrackingRanges.indexOf(range) + 1) % finalizedTrackingRanges.length] ?? 'all';

const weekMs = 7 * 24 * 3_600_000;

/**
 * The time of a finished match, for sorting and filters: when its result was settled, else when it was played, else 0.
 */
function getFinalizedMatchTrackingTimeValue(item: MatchReviewItem): number {
  const settledAt = item.finalizedAt || item.confirmedAt || item.submittedAt || item.conflictMarkedAt;
  const played = parseScheduledMatchDate(item.scheduledDate, item.scheduledStartTime);
  return Date.parse(settledAt ?? '') || (played?.getTime() ?? 0);
}

export function isInRange(item: MatchReviewItem, range: FinalizedTrackingRange, now: Date): boolean {
  if (range === 'all') return true;
  const time = getFinalizedMatchTrackingTimeValue(item);
  if (time === 0) return false;
  if (range === 'today') return new Date(time).toDateString() === now.toDateString();
  return time <= now.getTime() && time >= now.getTime() - weekMs;
}

/** The key by which rounds are filtered. It is the name, because the same round has a different id in each division. */
export const roundKeyOf = ({ roundName, roundId }: MatchReviewItem): string =>
  normalizeMatchValidationSearchTerm(roundName || roundId);

/** Sorts finished matches, newest first. */
export const sortFinalizedMatches = (items: readonly MatchReviewItem[]): MatchReviewItem[] =>
  [...items].sort(
    inOrderOf<MatchReviewItem>(
      (a, b) => getFinalizedMatchTrackingTimeValue(b) - getFinalizedMatchTrackingTimeValue(a),
      byDivisionName,
      byRoundName,
    ),
  );
