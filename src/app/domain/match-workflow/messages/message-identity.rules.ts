import type { Match, MatchSubstitution } from '../../../core/data/matches/match.record';

type Settled = Pick<Match, 'workflowMeta'>;
type Scheduled = Pick<Match, 'schedulingMeta' | 'rescheduleMeta'>;

const idOf = (channelId: string, step: string, ...marks: readonly (string | undefined)[]): string =>
  [channelId, step, ...marks.map((mark) => mark?.replaceAll('/', '-') || 'x')].join('__');

/**
 * The ids of the messages that tell the steps of a match. They follow from the step, not from who posts it, so that
 * a message exists once however many devices think that it is missing.
 */
export const messageIds = {
  begun: (channelId: string) => idOf(channelId, 'begun'),
  submitted: (channelId: string, { workflowMeta }: Settled) =>
    idOf(channelId, 'submitted', workflowMeta?.submittedAt, workflowMeta?.submittedByUserId),
  approved: (channelId: string, { workflowMeta }: Settled, userId: string) =>
    idOf(channelId, 'approved', workflowMeta?.submittedAt, userId),
  approvedByAll: (channelId: string, { workflowMeta }: Settled) =>
    idOf(channelId, 'approved-by-all', workflowMeta?.submittedAt),
  rejected: (channelId: string, { workflowMeta }: Settled) =>
    idOf(channelId, 'rejected', workflowMeta?.conflictMarkedAt),
  /** A decision can have more than one thing to say. */
  final: (channelId: string, { workflowMeta }: Settled, place: number) =>
    idOf(channelId, 'final', workflowMeta?.finalizedAt, String(place)),

  scheduled: (channelId: string, { schedulingMeta }: Scheduled) =>
    idOf(channelId, 'scheduled', schedulingMeta?.manualAdjustedAt),
  scheduleRequested: (channelId: string, { rescheduleMeta }: Scheduled) =>
    idOf(channelId, 'schedule-requested', rescheduleMeta?.requestedAt, rescheduleMeta?.requestedByUserId),
  scheduleApproved: (channelId: string, { rescheduleMeta }: Scheduled, userId: string) =>
    idOf(channelId, 'schedule-approved', rescheduleMeta?.requestedAt, userId),
  scheduleApprovedByAll: (channelId: string, { rescheduleMeta }: Scheduled) =>
    idOf(channelId, 'schedule-approved-by-all', rescheduleMeta?.requestedAt),
  scheduleValidated: (channelId: string, { rescheduleMeta }: Scheduled) =>
    idOf(channelId, 'schedule-validated', rescheduleMeta?.resolvedAt),
  substituteRequested: (channelId: string, { id, requestedAt }: MatchSubstitution) =>
    idOf(channelId, 'substitute-requested', id, requestedAt),
  substituteAssigned: (channelId: string, { id, assignedAt }: MatchSubstitution) =>
    idOf(channelId, 'substitute-assigned', id, assignedAt),
};
