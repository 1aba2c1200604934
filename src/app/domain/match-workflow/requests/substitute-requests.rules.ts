import { foldName } from '../../../core/names/text-keys';
import { partnerOf } from '../../matches/match-players.rules';
import {
  assignedSubstitutions,
  findMember,
  isViewer,
  keysOf,
  keysOfPerson,
  shareKey,
  type MatchScene,
  type StepMessage,
} from './match-scene.rules';

/** Somebody can't play: the partner chooses who does. */
export interface SubstituteRequest {
  readonly messageId: string;
  /** Who stays away, as the match names the player now. */
  readonly requester: string;
  readonly requesterUserId?: string;
  /** Who chooses the substitute; "" when the match does not tell. */
  readonly partner: string;
  readonly isAssigned: boolean;
  readonly substitute: string;
  readonly isOwn: boolean;
  readonly isPartner: boolean;
  readonly canAssign: boolean;
}

export const substituteRequests = (scene: MatchScene): SubstituteRequest[] =>
  scene.messages
    .filter(({ step }) => step?.happened === 'substitute_requested')
    .map((request) => substituteRequest(scene, request));

function substituteRequest(scene: MatchScene, request: StepMessage): SubstituteRequest {
  const { match, messages } = scene;
  const { playerUserId: userId, playerName = '' } = request.step ?? {};
  const member = findMember(scene, { userId, name: playerName });
  const requester = { userId: userId || member?.userId || undefined, name: playerName || member?.displayName };
  const requesterKeys = keysOfPerson(scene, requester);
  const isRequester = (name: string | undefined) => shareKey(requesterKeys, keysOf([name]));

  const substitution = assignedSubstitutions(scene).find(({ replacedPlayerName }) => isRequester(replacedPlayerName));
  const told = messages
    .slice(messages.indexOf(request) + 1)
    .filter(({ step }) => step?.happened === 'substitute_assigned' && isRequester(step.playerName))
    .at(-1)?.step;
  const isAssigned = !!substitution || !!told;
  const partner = (match && partnerOf(match, isRequester)?.trim()) ?? '';
  const isOwn = isViewer(scene, requester);
  const isPartner = partner !== '' && isViewer(scene, { name: partner });
  return {
    messageId: request.id,
    requester: member?.displayName.trim() || playerName,
    requesterUserId: requester.userId,
    partner,
    isAssigned,
    substitute: substitution?.substitutePlayerName ?? told?.substituteName ?? '',
    isOwn,
    isPartner,
    canAssign: !isAssigned && !isOwn && isPartner && match?.status !== 'final',
  };
}

/** Whether the message tells the viewer that they play in somebody's place. */
export function isAssignedToViewer({ viewer }: MatchScene, { step }: StepMessage): boolean {
  if (step?.happened !== 'substitute_assigned' || !viewer) return false;
  const { substituteUserId, substituteName = '' } = step;
  return substituteUserId
    ? viewer.userIds.includes(substituteUserId)
    : keysOf(viewer.names).includes(foldName(substituteName));
}
