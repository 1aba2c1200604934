import type { Match } from '../../../core/data/matches/match.record';
import { playerNamesOf, playersOf } from '../../matches/match-players.rules';
import type { ScheduleProposal } from './message-parts.rules';
import {
  approverIn,
  isResultApproval,
  isResultClosing,
  isResultClosingAtHome,
  isScheduleApproval,
  isScheduleValidation,
  proposedSlot,
  scheduleRequesterName,
  submitterName,
  type ReadMessage,
} from './message-reading.rules';
import {
  isReplaced,
  isViewer,
  keysOf,
  keysOfPlayer,
  participantsOf,
  shareKey,
  takesPart,
  type Participants,
  type WorkflowReader,
  type WorkflowScene,
} from './scene.rules';

export type RequestTopic = 'result' | 'schedule';

const topicOf = (request: ReadMessage): RequestTopic =>
  request.systemKind === 'reschedule_requested' ? 'schedule' : 'result';

const isRequest = (topic: RequestTopic, message: ReadMessage): boolean =>
  message.systemKind === (topic === 'result' ? 'match_result_submitted' : 'reschedule_requested');

function closes(topic: RequestTopic, reader: WorkflowReader, message: ReadMessage): boolean {
  if (topic === 'schedule') return isScheduleValidation(message);
  return reader === 'home' ? isResultClosingAtHome(message) : isResultClosing(message);
}

/** The newest request, unless something after it settles it. */
export function pendingRequest(scene: WorkflowScene, topic: RequestTopic): ReadMessage | undefined {
  const last = scene.messages
    .filter((message) => isRequest(topic, message) || closes(topic, scene.reader, message))
    .at(-1);
  return last && isRequest(topic, last) ? last : undefined;
}

/** The newest result submission, settled or not. */
export const latestSubmission = (scene: WorkflowScene): ReadMessage | undefined =>
  scene.messages.filter((message) => isRequest('result', message)).at(-1);

export interface RequestState {
  /** Something after the request settles it. */
  readonly closed: boolean;
  /** People: each account counts once. */
  readonly approvals: number;
  readonly required: number;
  readonly isOwn: boolean;
  readonly hasApproved: boolean;
  readonly canApprove: boolean;
}

/** Where a result submission or a schedule request stands, for the reader of the scene. */
export function requestState(scene: WorkflowScene, request: ReadMessage): RequestState {
  const topic = topicOf(request);
  const { reader, channel, viewer } = scene;
  const place = scene.messages.findIndex((message) => message.id === request.id);
  const later = place < 0 ? [] : scene.messages.slice(place + 1);
  const closed = place < 0 ? reader === 'inbox' : later.some((message) => closes(topic, reader, message));
  const approvers = approversAmong(scene, request, approvalsAmong(scene, topic, later));
  const { userId, name } = authorOf(scene, request);
  const isOwn = isViewer(scene, userId, name);
  const marks = [...(viewer?.userIds ?? []), ...keysOf(scene, viewer?.names).map(markOfName)];
  const hasApproved = approvers.some((approver) => marks.includes(approver));
  const mayApprove = !!viewer && !viewer.isAdmin && channel?.status === 'active' && takesPart(scene);
  const isAsked = topic === 'schedule' || (!closed && !isReplaced(scene));
  return {
    closed,
    approvals: approvers.length,
    required: requiredApprovals(scene, topic, { userId, name }),
    isOwn,
    hasApproved,
    canApprove: mayApprove && isAsked && !isOwn && !hasApproved,
  };
}

interface Author {
  readonly userId?: string;
  readonly name: string;
}

/** A submission can have been posted by somebody who found it missing: the match knows whose it is. */
function authorOf({ match, messages }: WorkflowScene, request: ReadMessage): Author {
  if (topicOf(request) === 'schedule') {
    return { userId: request.senderUserId, name: scheduleRequesterName(request.text) };
  }
  const isStanding = isStandingResult({ match, messages }, request);
  const userId = (isStanding && match?.workflowMeta?.submittedByUserId) || request.senderUserId;
  return { userId, name: submitterName(request.text) };
}

/** The submission whose result the match holds. */
const isStandingResult = ({ match, messages }: Pick<WorkflowScene, 'match' | 'messages'>, request: ReadMessage) =>
  match?.status === 'submitted' && messages.filter((message) => isRequest('result', message)).at(-1)?.id === request.id;

/** Who approved before messages named their sender. */
const markOfName = (name: string): string => `name:${name}`;

function approversAmong(scene: WorkflowScene, request: ReadMessage, approvals: readonly ReadMessage[]): string[] {
  const told = approvals.map((message) => message.senderUserId || markOfName(approverIn(message)));
  const stored = isStandingResult(scene, request) ? (scene.match?.workflowMeta?.approvedByUserIds ?? []) : [];
  return [...new Set([...told, ...stored])];
}

/** Who agrees with the result that stands. */
export function resultApprovers(scene: WorkflowScene): string[] {
  const request = pendingRequest(scene, 'result');
  if (!request) return [...(scene.match?.workflowMeta?.approvedByUserIds ?? [])];
  const later = scene.messages.slice(scene.messages.indexOf(request) + 1);
  return approversAmong(scene, request, approvalsAmong(scene, 'result', later));
}

/** How many have to agree with the result that stands. */
export function requiredResultApprovals(scene: WorkflowScene): number {
  const { submittedByUserId: userId, submittedByName: name = '' } = scene.match?.workflowMeta ?? {};
  return requiredApprovals(scene, 'result', { userId, name });
}

/** A newer request takes over the approvals; only the chats page goes on counting those of a schedule request. */
function approvalsAmong(scene: WorkflowScene, topic: RequestTopic, later: readonly ReadMessage[]): ReadMessage[] {
  const isApproval = topic === 'result' ? isResultApproval : isScheduleApproval;
  if (topic === 'schedule' && scene.reader === 'chats') return later.filter(isApproval);
  const end = later.findIndex((message) => isRequest(topic, message) || closes(topic, scene.reader, message));
  return (end < 0 ? later : later.slice(0, end)).filter(isApproval);
}

function requiredApprovals(scene: WorkflowScene, topic: RequestTopic, author: Author): number {
  if (scene.reader === 'match') {
    const players = new Set(keysOf(scene, scene.match && playerNamesOf(scene.match)));
    const submitter = keysOfPlayer(scene, scene.match?.workflowMeta?.submittedByName?.trim() || author.name);
    return Math.max(1, players.size - (shareKey(submitter, [...players]) ? 1 : 0));
  }
  const participants = participantsOf(scene);
  const count = Math.max(participants.userIds.length, participants.names.length) || 4;
  const { userIds, names } = topic === 'schedule' ? schedulePlayers(scene, participants) : participants;
  const authorTakesPart = userIds.includes(author.userId ?? '') || shareKey(keysOfPlayer(scene, author.name), names);
  return authorTakesPart ? Math.max(1, count - 1) : count;
}

/** For the chats page, only the players whom the channel was made for can ask as one of them. */
function schedulePlayers(scene: WorkflowScene, participants: Participants): Participants {
  if (scene.reader !== 'chats') return participants;
  const { participantUserIds = [], participantNames } = scene.channel ?? {};
  return { userIds: participantUserIds, names: keysOf(scene, participantNames) };
}

export const isInMatch = (scene: WorkflowScene): boolean =>
  !!scene.match && playersOf(scene.match).some(({ userId, name }) => isViewer(scene, userId, name));

/** Whether the viewer entered the result that stands on the match. */
export function isOwnResult(scene: WorkflowScene): boolean {
  const { submittedByUserId, submittedByName } = scene.match?.workflowMeta ?? {};
  return isViewer(scene, submittedByUserId, submittedByName);
}

/** Whether a player of the match still has to accept its result; only the match page asks for a pending submission. */
export function mustAcceptResult(scene: WorkflowScene): boolean {
  if (scene.match?.status !== 'submitted' || !scene.viewer || scene.viewer.isAdmin) return false;
  if (!isInMatch(scene) || isOwnResult(scene)) return false;
  if (scene.match.workflowMeta?.approvedByUserIds?.some((userId) => scene.viewer?.userIds.includes(userId)))
    return false;
  const submission = scene.reader === 'match' ? pendingRequest(scene, 'result') : latestSubmission(scene);
  return !submission || !requestState(scene, submission).hasApproved;
}

export function proposalToValidate(request: ReadMessage, match: Match | undefined): ScheduleProposal | undefined {
  const { proposedScheduledDate: date, proposedScheduledStartTime: startTime } = match?.rescheduleMeta ?? {};
  if (!date || !startTime) return proposedSlot(request.text);
  return { date, startTime, endTime: match?.rescheduleMeta?.proposedScheduledEndTime };
}
