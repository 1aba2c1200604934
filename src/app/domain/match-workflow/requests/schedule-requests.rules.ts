import type { ToldStep } from '../../../core/data/chat/told-step.record';
import type { Match } from '../../../core/data/matches/match.record';
import { isPendingMatchReschedule } from '../../matches/match-list.rules';
import type { ScheduleProposal } from '../messages/message-parts.rules';
import { isAbout } from './approvals.rules';
import { answerCounts, plays, requiredApprovals, type MatchScene, type StepMessage } from './match-scene.rules';

/** A player asks for another date: the others accept it, then an admin sets it. */
export interface ScheduleRequest {
  readonly messageId: string;
  /** There is no decision yet, and no newer request. */
  readonly isOpen: boolean;
  /** It has ended before all players accepted it: by a decision, a newer request or its withdrawal. */
  readonly isOver: boolean;
  readonly approvals: number;
  readonly required: number;
  /** The account whose approval was the last that the request needed. */
  readonly completedBy?: string;
  readonly isOwn: boolean;
  readonly hasApproved: boolean;
  readonly canApprove: boolean;
  /** The author can withdraw the request until an admin has decided. */
  readonly canWithdraw: boolean;
  readonly proposal?: ScheduleProposal;
}

const endings: readonly (ToldStep['happened'] | undefined)[] = [
  'schedule_requested',
  'schedule_set',
  'schedule_rejected',
];

/**
 * Whether a message ends a reschedule request. If the request has an `about`, the message needs an `about` or a new
 * date.
 */
const endsRequest = ({ step }: StepMessage, request: StepMessage): boolean =>
  endings.includes(step?.happened) &&
  (!request.step?.about || !!step?.about || (step?.happened === 'schedule_set' && !!step.date));

export const scheduleRequests = (scene: MatchScene): ScheduleRequest[] =>
  scene.messages
    .filter(({ step }) => step?.happened === 'schedule_requested')
    .map((request) => scheduleRequest(scene, request));

function scheduleRequest(scene: MatchScene, request: StepMessage): ScheduleRequest {
  const { match, messages, viewer } = scene;
  const { about } = request.step ?? {};
  const author = request.senderUserId;
  const later = messages.slice(messages.indexOf(request) + 1);
  const end = later.findIndex((message) => endsRequest(message, request));
  const isOpen = end < 0 && (!match || (isPendingMatchReschedule(match) && isSameMoment(about, match.rescheduleMeta)));
  const agreeing = (end < 0 ? later : later.slice(0, end)).filter(
    ({ step }) => step?.happened === 'schedule_approved' && isAbout(step, about),
  );
  const approvers = [...new Set(agreeing.map(({ senderUserId = '' }) => senderUserId))].filter(
    (approver) => approver && approver !== author,
  );
  const counted = approvers.filter((approver) => answerCounts(scene, approver));
  const required = requiredApprovals(scene, author);
  // The message can arrive before the updated match.
  const isAwaited = end < 0 && !!about && about > (match?.rescheduleMeta?.requestedAt ?? '');
  const isOwn = !!viewer && viewer.userId === author;
  const hasApproved = !!viewer && approvers.includes(viewer.userId);
  return {
    messageId: request.id,
    isOpen,
    isOver: !isOpen && !isAwaited && counted.length < required,
    approvals: counted.length,
    required,
    completedBy: counted[required - 1],
    isOwn,
    hasApproved,
    // Also for admins who play: a new date needs all four players.
    canApprove: isOpen && !!viewer && plays(scene) && !isOwn && !hasApproved,
    canWithdraw: isOpen && !!viewer && match?.rescheduleMeta?.requestedByUserId === viewer.userId,
    proposal: (isOpen && proposalOf(match)) || proposalIn(request),
  };
}

export const pendingScheduleRequest = ({ schedule }: { readonly schedule: readonly ScheduleRequest[] }) =>
  schedule.find(({ isOpen }) => isOpen);

/** The requested date and time. */
export function proposalOf(match: Match | undefined): ScheduleProposal | undefined {
  const {
    proposedScheduledDate: date,
    proposedScheduledStartTime: startTime,
    proposedScheduledEndTime: endTime,
  } = match?.rescheduleMeta ?? {};
  return date && startTime ? { date, startTime, endTime } : undefined;
}

function proposalIn({ step }: StepMessage): ScheduleProposal | undefined {
  const { date, startTime, endTime } = step ?? {};
  return date && startTime ? { date, startTime, endTime } : undefined;
}

const isSameMoment = (about: string | undefined, asked: { readonly requestedAt?: string } | undefined): boolean =>
  !about || about === asked?.requestedAt;
