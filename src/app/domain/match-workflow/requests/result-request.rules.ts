import type { ToldStep } from '../../../core/data/chat/told-step.record';
import type { Match } from '../../../core/data/matches/match.record';
import { isAbout } from './approvals.rules';
import { plays, requiredApprovals, type MatchScene, type StepMessage } from './match-scene.rules';

/** A result on which nobody has decided yet: the players can still agree with it. */
export interface ResultRequest {
  /** The message that tells it, where it is loaded. */
  readonly messageId?: string;
  readonly score?: Match['score'];
  /** Who sent it, as named then; "" where nobody knows. */
  readonly submitter: string;
  /** Each account once. */
  readonly approvers: readonly string[];
  readonly required: number;
  readonly isOwn: boolean;
  readonly hasApproved: boolean;
  /** The result waits for the viewer's own word. */
  readonly canApprove: boolean;
}

const tellsResult = ({ step }: StepMessage): boolean =>
  step?.happened === 'result_submitted' || step?.happened === 'result_rejected' || step?.happened === 'result_final';

const latestResultMessage = (messages: readonly StepMessage[]): StepMessage | undefined =>
  messages.filter(tellsResult).at(-1);

/** The channel has heard of a result a moment before the match, as it is known here, has it. */
export const isResultComing = ({ match, messages }: MatchScene): boolean =>
  match?.status === 'scheduled' && latestResultMessage(messages)?.step?.happened === 'result_submitted';

/**
 * The match itself tells whether its result waits. Its channel may have heard of the decision a moment earlier, and
 * speaks alone where the match is not loaded.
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
  const told = submission?.step;
  const {
    submittedByUserId: author = told?.playerUserId ?? submission?.senderUserId,
    submittedByName: submitter = told?.playerName ?? '',
    submittedAt = told?.about,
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
    score: told?.score ?? match?.score,
    submitter: submitter.trim(),
    approvers,
    required: requiredApprovals(scene, author),
    isOwn,
    hasApproved,
    canApprove: isAsked && !isOwn && !hasApproved,
  };
}

/** The message of the result that stands, if it has reached the channel. */
export function submissionAmong(messages: readonly StepMessage[], match: Match | undefined): StepMessage | undefined {
  const { submittedAt } = match?.workflowMeta ?? {};
  const standing = messages.filter(
    ({ step }) => step?.happened === 'result_submitted' && !!step.about && step.about === submittedAt,
  );
  if (standing.length > 0) return standing.at(-1);
  const latest = latestResultMessage(messages);
  const { happened, about } = latest?.step ?? {};
  return happened === 'result_submitted' && (!about || !match) ? latest : undefined;
}
