import type { Match, MatchStatus, MatchWorkflowMeta } from '../../../core/data/matches/match.record';
import type { MatchItem } from '../../shared/matches/match-item';

interface Slot {
  readonly scheduledDate?: string;
  readonly scheduledStartTime?: string;
  readonly scheduledEndTime?: string;
}

type ResultHistory = Pick<
  MatchWorkflowMeta,
  | 'submittedByName'
  | 'submittedAt'
  | 'confirmedByName'
  | 'confirmedAt'
  | 'finalizedByName'
  | 'finalizedAt'
  | 'conflictMarkedByName'
  | 'conflictMarkedAt'
  | 'conflictReason'
>;

export interface MatchReviewItem<Status extends MatchStatus = MatchStatus> extends MatchItem, Slot, ResultHistory {
  readonly status: Status;
  readonly roundId: string;
  readonly statusLabel: string;
  readonly scoreLabel: string;
  /** The match that this item shows. A decision applies to this result, and not to a later one. */
  readonly match: Match;
}

export interface PendingRescheduleItem extends MatchItem {
  readonly status: 'reschedule';
  readonly roundId: string;
  readonly statusLabel: string;
  readonly currentSlotLabel: string;
  /** The requested date and time; empty if the request proposes none. */
  readonly proposedSlotLabel: string;
  readonly requestedByName: string;
  readonly requestedAt?: string;
  readonly reason?: string;
}

export interface OverdueMatchItem extends MatchItem {
  readonly status: 'overdue';
  readonly statusLabel: string;
  readonly currentSlotLabel: string;
  readonly overdueSince: string;
}

export interface UnscheduledMatchItem extends MatchItem {
  readonly currentSlotLabel: string;
  readonly missingFieldsLabel: string;
}

export interface UpcomingMatchItem extends MatchItem, Slot {
  readonly timestamp: number;
}

/** A result that an admin has to decide on. */
export type ResultItem = MatchReviewItem<'submitted' | 'conflict' | 'confirmed'>;
export type MatchValidationItem = PendingRescheduleItem | ResultItem | OverdueMatchItem;

export interface MatchListFilterOption {
  readonly id: string;
  readonly name: string;
  readonly count: number;
}
