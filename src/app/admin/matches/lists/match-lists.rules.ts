/*
 * Turns matches into the items that the admin lists show, without keeping any state. First
 * listMatches pairs every match with the fields common to all lists; the other functions take
 * these pairs, select by the match, add their own fields to the shared ones and sort where the
 * list needs it. Time and language are passed in, so a caller has to run them again when either
 * changes. New arrays are returned and the given ones stay unchanged.
 */
import type { DivisionMember } from '../../../core/data/competition/division-member.record';
import type { Division } from '../../../core/data/competition/division.record';
import type { Match, MatchStatus } from '../../../core/data/matches/match.record';
import type { UserProfile } from '../../../core/data/people/user-profile.record';
import type { AppLanguage } from '../../../core/language/app-language';
import { naturalOrder } from '../../../core/language/text-order';
import { scoreLabel } from '../../../domain/match-workflow/messages/match-workflow';
import { proposalOf } from '../../../domain/match-workflow/requests/schedule-requests.rules';
import { isPendingMatchReschedule } from '../../../domain/matches/match-list.rules';
import { withNamesOfNow } from '../../../domain/matches/match-players.rules';
import { matchEnd, matchStart } from '../../../domain/matches/match-time.rules';
import { reasonFor } from '../../../domain/matches/reschedule-reason.texts';
import { adminReviewTexts } from '../../shared/admin-review.texts';
import {
  isMatchOverdue,
  isScheduledMatch,
  isUnscheduledMatch,
  startsWithinDays,
} from '../../../domain/matches/match-attention.rules';
import { matchAvatars } from '../../shared/matches/match-avatars.rules';
import type { MatchItem } from '../../shared/matches/match-item';
import {
  buildAdminMatchPlayersLabel,
  buildUnscheduledMatchSlotLabel,
  buildUnscheduledMissingFieldsLabel,
  getOverdueScheduledAgeLabel,
  matchSlotLabel,
} from '../../shared/matches/match-labels.rules';
import { matchLabelTexts } from '../../shared/matches/match-labels.texts';
import type {
  MatchReviewItem,
  OverdueMatchItem,
  PendingRescheduleItem,
  UnscheduledMatchItem,
  UpcomingMatchItem,
} from './match-items';

/** A match of the season, with the fields that all lists show. */
export interface ListedMatch {
  /**
   * The stored record, which the lists use for selecting and for their own fields.
   */
  readonly match: Match;
  readonly item: MatchItem;
}

/**
 * Handles one division per call. Its id and name are written to every item without looking at the
 * match, so pass only matches of that division and its own members.
 */
export function listMatches(
  division: Division,
  matches: readonly Match[],
  members: readonly DivisionMember[],
  user: UserProfile | null,
  roundNameOf: (roundId: string) => string,
): ListedMatch[] {
  // Prepared once for the division and then applied to each match.
  const avatarsOf = matchAvatars(division.name, members, user);
  return matches.map((match) => ({
    match,
    item: {
      divisionId: division.id,
      matchId: match.id,
      divisionName: division.name,
      roundName: roundNameOf(match.roundId),
      courtName: match.courtName,
      playersLabel: buildAdminMatchPlayersLabel(withNamesOfNow(match, members)),
      avatarItems: avatarsOf(match),
    },
  }));
}

/**
 * Same contract as the callback of Array.sort: negative puts a first, positive puts b first, and
 * zero means equal.
 */
type Order<T> = (a: T, b: T) => number;

/** Combines several sort orders into one. A later order only applies to items that are equal in the earlier ones. */
export const inOrderOf =
  <T>(...orders: readonly Order<T>[]): Order<T> =>
  (a, b) => {
    for (const order of orders) {
      const difference = order(a, b);
      // Zero is falsy, so a tie moves on to the next order. Two matches with the same start give 0
      // by time and are then compared by division name.
      if (difference) return difference;
    }
    // Array.sort is stable, so items equal in all orders keep the sequence they came in.
    return 0;
  };

export const byDivisionName: Order<MatchItem> = (a, b) => naturalOrder(a.divisionName, b.divisionName);
export const byRoundName: Order<MatchItem> = (a, b) => naturalOrder(a.roundName, b.roundName);

/**
 * A missing date becomes 0, which sorts before any present-day time and keeps the timestamp a
 * number.
 */
const timeValue = (date: Date | undefined): number => date?.getTime() ?? 0;

function proposedSlotLabel(match: Match, language: AppLanguage): string {
  // Without a proposal all three values are undefined, and the label ends up empty.
  const { date, startTime, endTime } = proposalOf(match) ?? {};
  // The proposed slot replaces the current one in a copy, so the usual label function can format
  // it. Times that the proposal leaves out are overwritten with undefined too; otherwise the new
  // date would appear with the old times.
  const proposed = { ...match, scheduledDate: date, scheduledStartTime: startTime, scheduledEndTime: endTime };
  return date ? matchSlotLabel(proposed, language, false) : '';
}

/** Lists matches with an open reschedule request, oldest request first. */
export function listPendingReschedules(
  matches: readonly ListedMatch[],
  language: AppLanguage,
): PendingRescheduleItem[] {
  // Requests made at 1000 and 4000 ms give -3000, so the earlier one comes first. If a date is
  // missing, the subtraction gives NaN, which becomes 0 and leaves that pair to the division name.
  const byRequest: Order<PendingRescheduleItem> = (a, b) =>
    Date.parse(a.requestedAt ?? '') - Date.parse(b.requestedAt ?? '') || 0;
  return matches
    .filter(({ match }) => isPendingMatchReschedule(match))
    .map(({ match, item }): PendingRescheduleItem => ({
      ...item,
      status: 'reschedule',
      roundId: match.roundId,
      statusLabel: matchLabelTexts[language].rescheduleRequested,
      currentSlotLabel: matchSlotLabel(match, language, false),
      proposedSlotLabel: proposedSlotLabel(match, language),
      requestedByName: match.rescheduleMeta?.requestedByName || 'Jogador',
      requestedAt: match.rescheduleMeta?.requestedAt,
      reason: reasonFor(language, match.rescheduleMeta?.reason),
    }))
    .sort(inOrderOf(byRequest, byDivisionName));
}

/** Lists matches whose time has passed without a result, longest overdue first. */
export const listOverdue = (matches: readonly ListedMatch[], now: Date, language: AppLanguage): OverdueMatchItem[] =>
  matches
    .filter(({ match }) => isMatchOverdue(match, now))
    .map(({ match, item }): OverdueMatchItem => {
      // A match without an end time counts as overdue from now on, so it has no age yet and comes
      // after those that ended earlier.
      const overdueSince = (matchEnd(match) ?? now).toISOString();
      return {
        ...item,
        status: 'overdue',
        statusLabel: getOverdueScheduledAgeLabel(overdueSince, now, language),
        currentSlotLabel: matchSlotLabel(match, language),
        overdueSince,
      };
    })
    .sort(
      inOrderOf<OverdueMatchItem>((a, b) => Date.parse(a.overdueSince) - Date.parse(b.overdueSince), byDivisionName),
    );

/**
 * The court name is set after the shared fields are spread, so it replaces theirs. A court of
 * spaces only is trimmed to nothing and shows the missing-court text. Rows are sorted by division,
 * then round, then players.
 */
export const listUnscheduled = (matches: readonly ListedMatch[], language: AppLanguage): UnscheduledMatchItem[] =>
  matches
    .filter(({ match }) => isUnscheduledMatch(match))
    .map(({ match, item }) => ({
      ...item,
      courtName: match.courtName.trim() || matchLabelTexts[language].missingCourt,
      currentSlotLabel: buildUnscheduledMatchSlotLabel(match, language),
      missingFieldsLabel: buildUnscheduledMissingFieldsLabel(match, language),
    }))
    .sort(inOrderOf(byDivisionName, byRoundName, (a, b) => naturalOrder(a.playersLabel, b.playersLabel)));

/**
 * Picks just the three slot fields, so that spreading the result into an item brings along nothing
 * else from the match.
 */
const slotOf = ({ scheduledDate, scheduledStartTime, scheduledEndTime }: Match) => ({
  scheduledDate,
  scheduledStartTime,
  scheduledEndTime,
});

/**
 * Sorted by start time; matches that start together are ordered by division and then by round. The
 * timestamp stays on the item because the sort runs after the mapping.
 */
export const listUpcoming = (matches: readonly ListedMatch[], now: Date, days: number): UpcomingMatchItem[] =>
  matches
    .filter(({ match }) => isScheduledMatch(match) && startsWithinDays(match, now, days))
    .map(({ match, item }) => ({ ...item, ...slotOf(match), timestamp: timeValue(matchStart(match)) }))
    .sort(inOrderOf<UpcomingMatchItem>((a, b) => a.timestamp - b.timestamp, byDivisionName, byRoundName));

/** Lists the matches that have one of the given statuses. Keeps the order of `matches`. */
export const buildReviewMatches = <Status extends MatchStatus>(
  matches: readonly ListedMatch[],
  statuses: readonly Status[],
  language: AppLanguage,
): MatchReviewItem<Status>[] =>
  matches.flatMap(({ match, item }) => {
    // Taking the value from the wanted statuses, and not from the match, gives it the narrower
    // type Status that the returned item promises.
    const status = statuses.find((wanted) => wanted === match.status);
    // An empty array adds nothing in flatMap, so selecting and mapping happen in one pass.
    if (!status) return [];
    // The default lets a match without workflow data pass through, with its history fields
    // undefined.
    const { workflowMeta: history = {} } = match;
    return {
      ...item,
      ...slotOf(match),
      status,
      roundId: match.roundId,
      statusLabel: adminReviewTexts[language].formatStatus(status),
      scoreLabel: scoreLabel(match.score),
      match,
      submittedByName: match.workflowMeta?.submittedByName,
      submittedAt: history.submittedAt,
      confirmedByName: history.confirmedByName,
      confirmedAt: history.confirmedAt,
      finalizedByName: history.finalizedByName,
      finalizedAt: history.finalizedAt,
      conflictMarkedByName: history.conflictMarkedByName,
      conflictMarkedAt: history.conflictMarkedAt,
      conflictReason: history.conflictReason,
    };
  });
