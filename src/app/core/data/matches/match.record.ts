/** "final" is the only one that the standings count. */
export const matchStatuses = ['scheduled', 'submitted', 'confirmed', 'conflict', 'final'] as const;
export type MatchStatus = (typeof matchStatuses)[number];

export interface MatchTeam {
  readonly player1Name: string;
  readonly player2Name: string;
}

export interface MatchSetScore {
  readonly teamA: number;
  readonly teamB: number;
}

export const matchSubstitutionStatuses = ['requested', 'assigned', 'cancelled'] as const;
export type MatchSubstitutionStatus = (typeof matchSubstitutionStatuses)[number];

export const matchSubstitutionOrigins = ['season_withdrawal', 'player_request'] as const;
export type MatchSubstitutionOrigin = (typeof matchSubstitutionOrigins)[number];

export interface MatchSubstitution {
  readonly id: string;
  readonly status: MatchSubstitutionStatus;
  readonly replacedPlayerName: string;
  readonly replacedPlayerUserId?: string;
  readonly partnerPlayerName?: string;
  readonly partnerPlayerUserId?: string;
  readonly substitutePlayerName?: string;
  readonly substitutePlayerUserId?: string;
  readonly substituteDivisionMemberId?: string;
  readonly substituteDivisionId?: string;
  readonly substituteDivisionName?: string;
  readonly requestedByName?: string;
  readonly requestedByUserId?: string;
  readonly requestedAt: string;
  readonly assignedByName?: string;
  readonly assignedByUserId?: string;
  readonly assignedAt?: string;
  /** Where the request was made. */
  readonly sourceChannelId?: string;
  readonly origin?: MatchSubstitutionOrigin;
  readonly displayPlaceholderName?: string;
  readonly scoringMode: 'replaced_player_zero_points';
}

/** Who moved the result on, and where the match was announced. */
export interface MatchWorkflowMeta {
  readonly submittedByName?: string;
  readonly submittedByUserId?: string;
  readonly submittedAt?: string;
  readonly confirmedByName?: string;
  readonly confirmedByUserId?: string;
  readonly confirmedAt?: string;
  readonly finalizedByName?: string;
  readonly finalizedByUserId?: string;
  readonly finalizedAt?: string;
  readonly conflictMarkedByName?: string;
  readonly conflictMarkedByUserId?: string;
  readonly conflictMarkedAt?: string;
  readonly conflictReason?: string;
  readonly upcomingPublishedAt?: string;
  readonly upcomingPublishedByName?: string;
  readonly upcomingPublishedByUserId?: string;
  readonly upcomingPublishedChannelIds?: readonly string[];
  readonly resultPublishedAt?: string;
  readonly resultPublishedByName?: string;
  readonly resultPublishedByUserId?: string;
  readonly resultPublishedChannelIds?: readonly string[];
}

export const matchRescheduleStatuses = ['requested', 'waiting_new_date', 'scheduled', 'rejected'] as const;
export type MatchRescheduleStatus = (typeof matchRescheduleStatuses)[number];

export interface MatchRescheduleMeta {
  readonly status: MatchRescheduleStatus;
  readonly requestedByName?: string;
  readonly requestedByUserId?: string;
  readonly requestedAt?: string;
  readonly reason?: string;
  readonly originalScheduledDate?: string;
  readonly originalScheduledStartTime?: string;
  readonly originalScheduledEndTime?: string;
  readonly originalCourtName?: string;
  readonly proposedScheduledDate?: string;
  readonly proposedScheduledStartTime?: string;
  readonly proposedScheduledEndTime?: string;
  readonly resolvedByName?: string;
  readonly resolvedByUserId?: string;
  readonly resolvedAt?: string;
  readonly resolutionNote?: string;
}

/** The division's common slot, one that suits the players, or the league's default time. */
export const matchSchedulingModes = ['division_shared', 'availability_matched', 'fallback_default'] as const;
export type MatchSchedulingMode = (typeof matchSchedulingModes)[number];

export interface MatchSchedulingMeta {
  readonly mode: MatchSchedulingMode;
  readonly note?: string;
  readonly availabilityConflict?: boolean;
  readonly unavailablePlayerNames?: readonly string[];
  readonly manuallyAdjusted?: boolean;
  readonly manualAdjustedAt?: string;
  readonly manualAdjustedByName?: string;
}

export interface Match {
  readonly id: string;
  readonly seasonId: string;
  readonly divisionId: string;
  readonly roundId: string;
  readonly courtName: string;
  /** Opens the door of the court. */
  readonly entryCode?: string;
  readonly scheduledDate?: string;
  readonly scheduledStartTime?: string;
  readonly scheduledEndTime?: string;
  readonly schedulingMeta?: MatchSchedulingMeta;
  readonly teamA: MatchTeam;
  readonly teamB: MatchTeam;
  readonly score?: readonly MatchSetScore[];
  readonly status: MatchStatus;
  readonly workflowMeta?: MatchWorkflowMeta;
  readonly rescheduleMeta?: MatchRescheduleMeta;
  readonly substitutions?: readonly MatchSubstitution[];
}
