import type { ToldStep } from '../../../core/data/chat/told-step.record';
import type { Match } from '../../../core/data/matches/match.record';
import { isPendingMatchReschedule } from '../../matches/match-list.rules';
import type { ScheduleProposal } from '../messages/message-parts.rules';
import { isAbout } from './approvals.rules';
import { plays, requiredApprovals, type MatchScene, type StepMessage } from './match-scene.rules';

/** Somebody asks to play on another day: the others agree, then an admin sets it. */
export interface ScheduleRequest {
  readonly messageId: string;
  /** Nobody has decided on it, nor asked for another day since. */
  readonly isOpen: boolean;
  readonly approvals: number;
  readonly required: number;
  readonly isOwn: boolean;
  readonly hasApproved: boolean;
  readonly canApprove: boolean;
  /** Whoever asked can take it back until an admin has decided. */
  readonly canWithdraw: boolean;
  readonly proposal?: ScheduleProposal;
}

const endings: readonly (ToldStep['happened'] | undefined)[] = [
  'schedule_requested',
  'schedule_set',
  'schedule_rejected',
];

/** A message that does not say what it is about, nor which day is set, takes back nothing that does. */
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
  const isOwn = !!viewer && viewer.userId === author;
  const hasApproved = !!viewer && approvers.includes(viewer.userId);
  return {
    messageId: request.id,
    isOpen,
    approvals: approvers.length,
    required: requiredApprovals(scene, author),
    isOwn,
    hasApproved,
    // Admins who play, too: the day waits for all four.
    canApprove: isOpen && !!viewer && plays(scene) && !isOwn && !hasApproved,
    canWithdraw: isOpen && !!viewer && match?.rescheduleMeta?.requestedByUserId === viewer.userId,
    proposal: (isOpen && proposalOf(match)) || proposalIn(request),
  };
}

/** The one on which nobody has decided yet. */
export const openScheduleRequest = ({ schedule }: { readonly schedule: readonly ScheduleRequest[] }) =>
  schedule.find(({ isOpen }) => isOpen);

/** The day and time that somebody has asked for. */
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
