import type { Match, MatchSetScore } from '../../../core/data/matches/match.record';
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
  submittedScore,
  submitterName,
  type ReadMessage,
} from './message-reading.rules';
import {
  isReplaced,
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
  /** Messages, not people: a player who approves twice counts twice. */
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
  const approvals = approvalsAmong(scene, topic, later);
  const author = topic === 'result' ? submitterName(request.text) : scheduleRequesterName(request.text);
  const names = keysOf(scene, topic === 'result' ? viewer?.knownNames : viewer?.names);
  const isOwn = !!viewer && (request.senderUserId === viewer.userId || shareKey(names, keysOf(scene, [author])));
  const hasApproved = keysOf(scene, approvals.map(approverIn)).some((approver) =>
    names.some((name) => approver.includes(name)),
  );
  const mayApprove = !!viewer && !viewer.isAdmin && channel?.status === 'active' && takesPart(scene);
  const isAsked = topic === 'schedule' || (!closed && !isReplaced(scene));
  return {
    closed,
    approvals: approvals.length,
    required: requiredApprovals(scene, request, author),
    isOwn,
    hasApproved,
    canApprove: mayApprove && isAsked && !isOwn && !hasApproved,
  };
}

/** A newer request takes over the approvals; only the chats page goes on counting those of a schedule request. */
function approvalsAmong(scene: WorkflowScene, topic: RequestTopic, later: readonly ReadMessage[]): ReadMessage[] {
  const isApproval = topic === 'result' ? isResultApproval : isScheduleApproval;
  if (topic === 'schedule' && scene.reader === 'chats') return later.filter(isApproval);
  const end = later.findIndex((message) => isRequest(topic, message) || closes(topic, scene.reader, message));
  return (end < 0 ? later : later.slice(0, end)).filter(isApproval);
}

function requiredApprovals(scene: WorkflowScene, request: ReadMessage, author: string): number {
  if (scene.reader === 'match') {
    const players = new Set(keysOf(scene, playersOf(scene)));
    const submitter = keysOfPlayer(scene, scene.match?.workflowMeta?.submittedByName?.trim() || author);
    return Math.max(1, players.size - (shareKey(submitter, [...players]) ? 1 : 0));
  }
  const participants = participantsOf(scene);
  const count = Math.max(participants.userIds.length, participants.names.length) || 4;
  const { userIds, names } = topicOf(request) === 'schedule' ? schedulePlayers(scene, participants) : participants;
  const authorTakesPart = userIds.includes(request.senderUserId ?? '') || shareKey(keysOfPlayer(scene, author), names);
  return authorTakesPart ? Math.max(1, count - 1) : count;
}

/** For the chats page, only the players whom the channel was made for can ask as one of them. */
function schedulePlayers(scene: WorkflowScene, participants: Participants): Participants {
  if (scene.reader !== 'chats') return participants;
  const { participantUserIds = [], participantNames } = scene.channel ?? {};
  return { userIds: participantUserIds, names: keysOf(scene, participantNames) };
}

const playersOf = ({ match }: WorkflowScene): string[] =>
  match ? [match.teamA, match.teamB].flatMap((team) => [team.player1Name, team.player2Name]) : [];

export function isInMatch(scene: WorkflowScene): boolean {
  return shareKey(keysOf(scene, scene.viewer?.knownNames), keysOf(scene, playersOf(scene)));
}

/** Whether the viewer entered the result that stands on the match. */
export function isOwnResult(scene: WorkflowScene): boolean {
  const { match, viewer } = scene;
  if (!viewer) return false;
  const { submittedByUserId, submittedByName } = match?.workflowMeta ?? {};
  return (
    submittedByUserId === viewer.userId || shareKey(keysOf(scene, viewer.knownNames), keysOf(scene, [submittedByName]))
  );
}

/** Whether a player of the match still has to accept its result; only the match page asks for a pending submission. */
export function mustAcceptResult(scene: WorkflowScene): boolean {
  if (scene.match?.status !== 'submitted' || !scene.viewer || scene.viewer.isAdmin) return false;
  if (!isInMatch(scene) || isOwnResult(scene)) return false;
  const submission = scene.reader === 'match' ? pendingRequest(scene, 'result') : latestSubmission(scene);
  return !submission || !requestState(scene, submission).hasApproved;
}

/** The sets that a validation makes final; none when neither the message nor the match has any. */
export function scoreToValidate(request: ReadMessage, match: Match | undefined): readonly MatchSetScore[] {
  const submitted = submittedScore(request.text);
  return submitted.length > 0 ? submitted : (match?.score ?? []);
}

export function proposalToValidate(request: ReadMessage, match: Match | undefined): ScheduleProposal | undefined {
  const { proposedScheduledDate: date, proposedScheduledStartTime: startTime } = match?.rescheduleMeta ?? {};
  if (!date || !startTime) return proposedSlot(request.text);
  return { date, startTime, endTime: match?.rescheduleMeta?.proposedScheduledEndTime };
}
