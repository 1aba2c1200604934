import type { ToldStep } from '../../../core/data/chat/told-step.record';
import type { Match, MatchSubstitution } from '../../../core/data/matches/match.record';
import { foldName } from '../../../core/names/text-keys';
import { isOpenToResult } from '../../matches/match-list.rules';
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
  /** Taken back, or the match has been played without a substitute. */
  readonly isOver: boolean;
  /** As the match keeps it; whoever takes something back names it. */
  readonly substitution?: MatchSubstitution;
  /** Whoever asked plays after all. */
  readonly canWithdraw: boolean;
  /** Whoever chose has chosen the wrong person. */
  readonly canRelease: boolean;
}

const choices: readonly (ToldStep['happened'] | undefined)[] = ['substitute_assigned', 'substitute_released'];

export const substituteRequests = (scene: MatchScene): SubstituteRequest[] =>
  scene.messages
    .filter(({ step }) => step?.happened === 'substitute_requested')
    .map((request) => substituteRequest(scene, request));

const isPlayedWithout = ({ status, origin }: MatchSubstitution, match: Match | undefined): boolean =>
  match?.status === 'final' && status === 'requested' && origin !== 'season_withdrawal';

function substituteRequest(scene: MatchScene, request: StepMessage): SubstituteRequest {
  const { match, messages } = scene;
  const { playerUserId: userId, playerName = '', about } = request.step ?? {};
  const member = findMember(scene, { userId, name: playerName });
  const requester = { userId: userId || member?.userId || undefined, name: playerName || member?.displayName };
  const requesterKeys = keysOfPerson(scene, requester);
  const isRequester = (name: string | undefined) => shareKey(requesterKeys, keysOf([name]));

  const later = messages
    .slice(messages.indexOf(request) + 1)
    .flatMap(({ step }) => (step && isRequester(step.playerName) ? step : []));
  const stored = match?.substitutions?.filter(({ replacedPlayerName }) => isRequester(replacedPlayerName)).at(-1);
  const isOver = stored
    ? stored.status === 'cancelled' || isPlayedWithout(stored, match) || (!!about && about < stored.requestedAt)
    : later.some(({ happened, about: withdrawn }) => happened === 'substitute_withdrawn' && withdrawn === about);
  const substitution = assignedSubstitutions(scene).find(({ replacedPlayerName }) => isRequester(replacedPlayerName));
  const latest = later.filter(({ happened }) => choices.includes(happened)).at(-1);
  // Its channel hears of a choice a moment before the match, as it is known here, has it.
  const told = latest?.happened === 'substitute_assigned' ? latest : undefined;
  const isAssigned = !isOver && (!!substitution || !!told);
  const partner = (match && partnerOf(match, isRequester)?.trim()) ?? '';
  const isOpen = !!stored && !!match && !isOver && isOpenToResult(match);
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
    canAssign: !isOver && !isAssigned && !isOwn && isPartner && match?.status !== 'final',
    isOver,
    substitution: stored,
    canWithdraw: isOpen && isOwn && !isAssigned && stored?.origin !== 'season_withdrawal',
    canRelease: isOpen && isPartner && stored?.status === 'assigned',
  };
}

/** Whether the message tells the viewer that they play in somebody's place. */
export function isAssignedToViewer({ viewer, messages }: MatchScene, message: StepMessage): boolean {
  const { step } = message;
  if (step?.happened !== 'substitute_assigned' || !viewer) return false;
  const { substituteUserId, substituteName = '' } = step;
  const isUndone = messages
    .slice(messages.indexOf(message) + 1)
    .some(({ step: later }) => later?.happened === 'substitute_released' && later.substituteName === substituteName);
  if (isUndone) return false;
  return substituteUserId
    ? viewer.userIds.includes(substituteUserId)
    : keysOf(viewer.names).includes(foldName(substituteName));
}
