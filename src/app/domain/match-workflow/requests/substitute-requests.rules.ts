import type { ToldStep } from '../../../core/data/chat/told-step.record';
import type { Match, MatchSubstitution } from '../../../core/data/matches/match.record';
import { isOpenToResult } from '../../matches/match-list.rules';
import { partnerOf } from '../../matches/match-players.rules';
import {
  isWithoutAccount,
  playerOfStep,
  toldReplacements,
  type MatchScene,
  type StepMessage,
} from './match-scene.rules';

/** Somebody can't play: the partner chooses who does, or an admin for a partner without an account. */
export interface SubstituteRequest {
  readonly messageId: string;
  /** Who stays away. */
  readonly requesterId: string;
  /** As the match names the player. */
  readonly requester: string;
  readonly requesterUserId?: string;
  /** Whoever stays away has asked for nothing: an admin took them out of the season or the club. */
  readonly isForAnother: boolean;
  /** Who chooses the substitute; "" when the match does not tell. */
  readonly partner: string;
  readonly isAssigned: boolean;
  readonly substitute: string;
  readonly isOwn: boolean;
  readonly isPartner: boolean;
  /** The partner has no account. */
  readonly isForAdmins: boolean;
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

/** A rejected result opens the request again. */
const isPlayedWithout = ({ status, origin }: MatchSubstitution, match: Match | undefined): boolean =>
  !!match && !isOpenToResult(match) && status === 'requested' && origin !== 'season_withdrawal';

function substituteRequest(scene: MatchScene, request: StepMessage): SubstituteRequest {
  const { match, messages, viewer } = scene;
  const { playerUserId: requesterUserId, playerName: requester = '', about } = request.step ?? {};
  const requesterId = playerOfStep(scene, request.step);

  const later = messages
    .slice(messages.indexOf(request) + 1)
    .flatMap(({ step }) => (step && playerOfStep(scene, step) === requesterId ? step : []));
  const stored = match?.substitutions?.filter(({ replacedPlayerId }) => replacedPlayerId === requesterId).at(-1);
  const isOver = stored
    ? stored.status === 'cancelled' || isPlayedWithout(stored, match) || (!!about && about < stored.requestedAt)
    : later.some(({ happened, about: withdrawn }) => happened === 'substitute_withdrawn' && withdrawn === about);
  const latest = later.filter(({ happened }) => choices.includes(happened)).at(-1);
  // Its channel hears of a choice a moment before the match, as it is known here, has it.
  const told = latest?.happened === 'substitute_assigned' ? latest : undefined;
  const assigned = stored?.status === 'assigned' ? stored : undefined;
  const isAssigned = !isOver && (!!assigned || !!told);
  const partner = match && partnerOf(match, requesterId);
  const isOpen = !!stored && !!match && !isOver && isOpenToResult(match);
  const isViewer = (id: string | undefined) => !!id && !!viewer?.playerIds.includes(id);
  const isOwn = isViewer(requesterId) || (!!viewer && viewer.userId === requesterUserId);
  const isPartner = isViewer(partner?.id);
  const isForAdmins = !!partner && isWithoutAccount(scene, partner.id);
  const mayChoose = isPartner || (isForAdmins && !!viewer?.rights.choosesPlayers);
  return {
    messageId: request.id,
    requesterId,
    requester,
    requesterUserId,
    isForAnother: !!requesterUserId && request.senderUserId !== requesterUserId,
    partner: partner?.name.trim() ?? '',
    isAssigned,
    substitute: assigned?.substitutePlayerName ?? told?.substituteName ?? '',
    isOwn,
    isPartner,
    isForAdmins,
    canAssign: !isOver && !isAssigned && !isOwn && mayChoose && (!match || isOpenToResult(match)),
    isOver,
    substitution: stored,
    canWithdraw: isOpen && isOwn && !isAssigned && stored?.origin !== 'season_withdrawal',
    canRelease: isOpen && mayChoose && !!assigned,
  };
}

/** Whether the message tells the viewer that they play in somebody's place. */
export function isAssignedToViewer(scene: MatchScene, { step }: StepMessage): boolean {
  const { viewer } = scene;
  if (step?.happened !== 'substitute_assigned' || !viewer) return false;
  const replacedId = playerOfStep(scene, step);
  return toldReplacements(scene).some(
    (one) =>
      one.replacedId === replacedId &&
      (one.substituteUserId === viewer.userId || viewer.playerIds.includes(one.substituteId)),
  );
}
