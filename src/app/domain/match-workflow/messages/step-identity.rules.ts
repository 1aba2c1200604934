import type { ToldStep } from '../../../core/data/chat/told-step.record';
import type { Match, MatchRescheduleMeta, MatchSubstitution } from '../../../core/data/matches/match.record';
import { isPendingMatchReschedule } from '../../matches/match-list.rules';

type Settled = Pick<Match, 'workflowMeta' | 'score'>;
type Scheduled = Pick<
  Match,
  'schedulingMeta' | 'rescheduleMeta' | 'scheduledDate' | 'scheduledStartTime' | 'scheduledEndTime'
>;

/** Identifies the message about a step, independent of its text. */
export interface StepIdentity {
  readonly id: string;
  readonly step?: ToldStep;
}

const idOf = (channelId: string, step: string, ...marks: readonly (string | undefined)[]): string =>
  [channelId, step, ...marks.map((mark) => mark?.replaceAll('/', '-') || 'x')].join('__');

const aboutResult = (happened: ToldStep['happened'], { workflowMeta }: Settled): ToldStep => ({
  happened,
  about: workflowMeta?.submittedAt,
});

const aboutSchedule = (happened: ToldStep['happened'], { rescheduleMeta }: Scheduled): ToldStep => ({
  happened,
  about: rescheduleMeta?.requestedAt,
});

const aboutSubstitute = (happened: ToldStep['happened'], substitution: MatchSubstitution): ToldStep => ({
  happened,
  about: substitution.requestedAt,
  playerId: substitution.replacedPlayerId,
  playerName: substitution.replacedPlayerName,
  playerUserId: substitution.replacedPlayerUserId,
});

const slotOf = ({ scheduledDate, scheduledStartTime, scheduledEndTime }: Scheduled) => ({
  date: scheduledDate,
  startTime: scheduledStartTime,
  endTime: scheduledEndTime,
});

/**
 * Identifies the messages about the steps of a match. The ids derive from the match, not from the sender: a message is
 * stored once, even if several devices post it.
 */
export const asStep = {
  begun: (channelId: string): StepIdentity => ({ id: idOf(channelId, 'begun'), step: { happened: 'chat_begun' } }),

  submitted: (channelId: string, match: Settled): StepIdentity => {
    const { submittedAt, submittedByUserId, submittedByName } = match.workflowMeta ?? {};
    return {
      id: idOf(channelId, 'submitted', submittedAt, submittedByUserId),
      step: {
        ...aboutResult('result_submitted', match),
        playerName: submittedByName,
        playerUserId: submittedByUserId,
        score: match.score,
      },
    };
  },
  approved: (channelId: string, match: Settled, userId: string): StepIdentity => ({
    id: idOf(channelId, 'approved', match.workflowMeta?.submittedAt, userId),
    step: aboutResult('result_approved', match),
  }),
  approvedByAll: (channelId: string, match: Settled): StepIdentity => ({
    id: idOf(channelId, 'approved-by-all', match.workflowMeta?.submittedAt),
    step: aboutResult('result_approved_by_all', match),
  }),
  rejected: (channelId: string, match: Settled): StepIdentity => ({
    id: idOf(channelId, 'rejected', match.workflowMeta?.conflictMarkedAt),
    step: aboutResult('result_rejected', match),
  }),
  /** A decision can have several messages, of which `left` are still to come. The last one closes the channel. */
  final: (channelId: string, match: Settled, left = 0): StepIdentity => ({
    id: idOf(channelId, 'final', match.workflowMeta?.finalizedAt, String(left)),
    step: { ...aboutResult('result_final', match), score: match.score },
  }),

  scheduleRequested: (channelId: string, match: Scheduled): StepIdentity => {
    const asked: Partial<MatchRescheduleMeta> = match.rescheduleMeta ?? {};
    return {
      id: idOf(channelId, 'schedule-requested', asked.requestedAt, asked.requestedByUserId),
      step: {
        ...aboutSchedule('schedule_requested', match),
        playerName: asked.requestedByName,
        date: asked.proposedScheduledDate,
        startTime: asked.proposedScheduledStartTime,
        endTime: asked.proposedScheduledEndTime,
      },
    };
  },
  scheduleApproved: (channelId: string, match: Scheduled, userId: string): StepIdentity => ({
    id: idOf(channelId, 'schedule-approved', match.rescheduleMeta?.requestedAt, userId),
    step: aboutSchedule('schedule_approved', match),
  }),
  /** The access rules check that the last player has accepted. So a message that comes too early can't take this id. */
  scheduleApprovedByAll: (channelId: string, match: Scheduled, lastUserId: string): StepIdentity => ({
    id: idOf(channelId, 'schedule-approved-by-all', match.rescheduleMeta?.requestedAt, lastUserId),
    step: aboutSchedule('schedule_approved_by_all', match),
  }),
  scheduleValidated: (channelId: string, match: Scheduled): StepIdentity => ({
    id: idOf(channelId, 'schedule-validated', match.rescheduleMeta?.resolvedAt),
    step: { ...aboutSchedule('schedule_set', match), ...slotOf(match) },
  }),
  /** The step has a score if a result has ended the request. Another score can replace it before this is posted. */
  scheduleRejected: (channelId: string, match: Scheduled & Settled): StepIdentity => ({
    id: idOf(channelId, 'schedule-validated', match.rescheduleMeta?.resolvedAt),
    step: { ...aboutSchedule('schedule_rejected', match), score: match.score },
  }),
  /** An admin has set or removed a date, with or without a reschedule request. */
  scheduled: (channelId: string, match: Scheduled): StepIdentity => {
    const id = idOf(channelId, 'scheduled', match.schedulingMeta?.manualAdjustedAt);
    // If a reschedule request is still open and the match has a date, only the court has changed. This message is no
    // step, and gets no id of one.
    if (isPendingMatchReschedule(match) && match.scheduledDate) return { id: id.replaceAll('__', '-') };
    return { id, step: { happened: 'schedule_set', ...slotOf(match) } };
  },

  substituteRequested: (channelId: string, substitution: MatchSubstitution): StepIdentity => ({
    id: idOf(channelId, 'substitute-requested', substitution.id, substitution.requestedAt),
    step: aboutSubstitute('substitute_requested', substitution),
  }),
  substituteAssigned: (channelId: string, substitution: MatchSubstitution): StepIdentity => ({
    id: idOf(channelId, 'substitute-assigned', substitution.id, substitution.assignedAt),
    step: {
      ...aboutSubstitute('substitute_assigned', substitution),
      substituteId: substitution.substitutePlayerId,
      substituteName: substitution.substitutePlayerName,
      substituteUserId: substitution.substitutePlayerUserId,
    },
  }),
  /** The request is withdrawn, because the player can play after all. */
  substituteWithdrawn: (channelId: string, substitution: MatchSubstitution): StepIdentity => ({
    id: idOf(channelId, 'substitute-withdrawn', substitution.id, substitution.requestedAt),
    step: aboutSubstitute('substitute_withdrawn', substitution),
  }),
  /** A player can't play. `request` is the request for a substitute that the report has created. */
  absent: (channelId: string, request: MatchSubstitution | undefined): StepIdentity => ({
    id: idOf(channelId, 'absent', request?.requestedAt),
    step: { happened: 'absence_reported', about: request?.requestedAt },
  }),
  /** The choice of a substitute is undone. `substitution` is the one from before, which still has the substitute. */
  substituteReleased: (channelId: string, substitution: MatchSubstitution): StepIdentity => ({
    id: idOf(channelId, 'substitute-released', substitution.id, substitution.assignedAt),
    step: {
      ...aboutSubstitute('substitute_released', substitution),
      substituteId: substitution.substitutePlayerId,
      substituteName: substitution.substitutePlayerName,
      substituteUserId: substitution.substitutePlayerUserId,
    },
  }),
};
