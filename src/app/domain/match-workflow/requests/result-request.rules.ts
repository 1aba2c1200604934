import type { ToldStep } from '../../../core/data/chat/told-step.record';
import type { Match } from '../../../core/data/matches/match.record';
import { isAbout } from './approvals.rules';
import { plays, requiredApprovals, type MatchScene, type StepMessage } from './match-scene.rules';

/** A submitted result without a decision: players can still accept it. */
export interface ResultRequest {
  /** The message about the submission, if it is loaded. */
  readonly messageId?: string;
  readonly score?: Match['score'];
  /** The name of the submitter at that time; "" if unknown. */
  readonly submitter: string;
  /** Account ids, without duplicates. */
  readonly approvers: readonly string[];
  readonly required: number;
  readonly isOwn: boolean;
  readonly hasApproved: boolean;
  /** The viewer is asked to accept the result. */
  readonly canApprove: boolean;
}

const tellsResult = ({ step }: StepMessage): boolean =>
  step?.happened === 'result_submitted' || step?.happened === 'result_rejected' || step?.happened === 'result_final';

const latestResultMessage = (messages: readonly StepMessage[]): StepMessage | undefined =>
  messages.filter(tellsResult).at(-1);

/** Whether the message about a submitted result has arrived, but not the updated match. */
export const isResultComing = ({ match, messages }: MatchScene): boolean =>
  match?.status === 'scheduled' && latestResultMessage(messages)?.step?.happened === 'result_submitted';

/**
 * Whether the submitted result waits for a decision. The message about a decision can arrive before the updated match.
 * If the match is not loaded, only the messages count.
 */
function isUndecided(match: Match | undefined, latest: ToldStep | undefined): boolean {
  if (!match) return latest?.happened === 'result_submitted';
  const { submittedAt } = match.workflowMeta ?? {};
  const isDecided = latest?.happened !== 'result_submitted' && !!submittedAt && latest?.about === submittedAt;
  return match.status === 'submitted' && !isDecided;
}

export function resultRequest(scene: MatchScene): ResultRequest | undefined {
  const { match, messages, viewer } = scene;
  const latest = latestResultMessage(messages);
  if (!isUndecided(match, latest?.step)) return undefined;
  const submission = submissionAmong(messages, match);
  const posted = submission?.step;
  const {
    submittedByUserId: author = posted?.playerUserId ?? submission?.senderUserId,
    submittedByName: submitter = posted?.playerName ?? '',
    submittedAt = posted?.about,
    approvedByUserIds = [],
  } = match?.workflowMeta ?? {};

  const later = submission ? messages.slice(messages.indexOf(submission) + 1) : [];
  const agreeing = (submission ? later : messages).filter(
    ({ step }) => step?.happened === 'result_approved' && (submission || step.about) && isAbout(step, submittedAt),
  );
  const approvers = [
    ...new Set([...agreeing.map(({ senderUserId = '' }) => senderUserId), ...approvedByUserIds]),
  ].filter((approver) => approver && approver !== author);
  const isOwn = !!viewer && viewer.userId === author;
  const hasApproved = !!viewer && approvers.includes(viewer.userId);
  const isAsked = !!viewer && !viewer.rights.decidesResults && plays(scene);
  return {
    messageId: submission?.id,
    score: posted?.score ?? match?.score,
    submitter: submitter.trim(),
    approvers,
    required: requiredApprovals(scene, author),
    isOwn,
    hasApproved,
    canApprove: isAsked && !isOwn && !hasApproved,
  };
}

/** Finds the message that announced the current result. Undefined if the message is not loaded or missing. */
export function submissionAmong(messages: readonly StepMessage[], match: Match | undefined): StepMessage | undefined {
  const { submittedAt } = match?.workflowMeta ?? {};
  const current = messages.filter(
    ({ step }) => step?.happened === 'result_submitted' && !!step.about && step.about === submittedAt,
  );
  if (current.length > 0) return current.at(-1);
  const latest = latestResultMessage(messages);
  const { happened, about } = latest?.step ?? {};
  return happened === 'result_submitted' && (!about || !match) ? latest : undefined;
}
