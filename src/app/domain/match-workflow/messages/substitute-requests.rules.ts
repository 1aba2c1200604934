import {
  assignedSubstituteName,
  isSubstituteAssignment,
  partnerName,
  substituteRequesterName,
  type ReadMessage,
} from './message-reading.rules';
import { assignedSubstitutions, isViewer, keysOf, keysOfPlayer, shareKey, type WorkflowScene } from './scene.rules';

export interface SubstituteRequestState {
  readonly requester: string;
  /** Who chooses the substitute; "" when the match does not tell. */
  readonly partner: string;
  readonly isAssigned: boolean;
  readonly substitute: string;
  readonly isOwn: boolean;
  readonly isPartner: boolean;
  /** The viewer's right to write in the channel is not looked at. */
  readonly canAssign: boolean;
}

export function substituteRequestState(scene: WorkflowScene, request: ReadMessage): SubstituteRequestState {
  const { channel, match } = scene;
  const requester = requesterOf(scene, request);
  const requesterKeys = keysOfPlayer(scene, requester);
  const partner = partnerName(match, (name) => shareKey(requesterKeys, keysOf(scene, [name])));
  const assignment = assignmentsFor(scene, request).at(-1);
  const substitution = assignedSubstitutions(scene).find(({ replacedPlayerName }) =>
    shareKey(requesterKeys, keysOf(scene, [replacedPlayerName])),
  );
  const isAssigned = !!assignment || !!substitution;
  const isOwn = isViewer(scene, request.senderUserId, requester) || isViewer(scene, undefined, requester);
  const isPartner = partner !== '' && isViewer(scene, undefined, partner);
  return {
    requester,
    partner,
    isAssigned,
    substitute: assignedSubstituteName(assignment?.text ?? '') || (substitution?.substitutePlayerName ?? ''),
    isOwn,
    isPartner,
    canAssign: channel?.status === 'active' && !isAssigned && !isOwn && isPartner,
  };
}

/** Answered or not: a player asks once in each channel. */
export const hasOwnSubstituteRequest = (scene: WorkflowScene): boolean =>
  scene.messages.some(
    (message) => message.systemKind === 'substitute_requested' && substituteRequestState(scene, message).isOwn,
  );

function requesterOf(scene: WorkflowScene, request: ReadMessage): string {
  const poster = scene.reader === 'chats' && scene.members?.find((member) => member.userId === request.senderUserId);
  return (poster && poster.displayName.trim()) || substituteRequesterName(request.text);
}

/** On the chats page a newer request takes over the assignments that follow it. */
function assignmentsFor({ reader, messages }: WorkflowScene, request: ReadMessage): ReadMessage[] {
  const place = messages.findIndex((message) => message.id === request.id);
  const later = place < 0 ? [] : messages.slice(place + 1);
  const next = reader === 'chats' ? later.findIndex(({ systemKind }) => systemKind === 'substitute_requested') : -1;
  return (next < 0 ? later : later.slice(0, next)).filter(isSubstituteAssignment);
}
