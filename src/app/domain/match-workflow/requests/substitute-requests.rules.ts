import type { ToldStep } from '../../../core/data/chat/told-step.record';
import type { Match, MatchSubstitution } from '../../../core/data/matches/match.record';
import type { MatchPlayer } from '../../../core/names/match-seats.rules';
import { isOpenToResult } from '../../matches/match-list.rules';
import { partnerOf } from '../../matches/match-players.rules';
import { asStep } from '../messages/step-identity.rules';
import {
  currentNameIn,
  isWithoutAccount,
  playerOfStep,
  toldReplacements,
  type MatchScene,
  type StepMessage,
} from './match-scene.rules';

/** A player can't play: the partner is asked to choose a substitute. Admins can choose, too. */
export interface SubstituteRequest {
  readonly messageId: string;
  /** The absent player. */
  readonly requesterId: string;
  /** The name of the absent player. */
  readonly requester: string;
  readonly requesterUserId?: string;
  /** The request was made by an admin, not by the absent player. */
  readonly isForAnother: boolean;
  /** The name of the partner, who chooses the substitute; "" if unknown. */
  readonly partner: string;
  readonly isAssigned: boolean;
  readonly substitute: string;
  readonly isOwn: boolean;
  readonly isPartner: boolean;
  /** The partner can't choose, because they have no account, or left the season and have no substitute. */
  readonly isForAdmins: boolean;
  /** The viewer can choose. This is always true for admins, because the partner may never open the app. */
  readonly canAssign: boolean;
  /** The viewer is asked to choose: the partner, or an admin if the partner can't. */
  readonly isAsked: boolean;
  /** The request was withdrawn or replaced by a newer one, or the match was played without a substitute. */
  readonly isOver: boolean;
  /** As stored in the match: needed to withdraw the request or to undo the choice. */
  readonly substitution?: MatchSubstitution;
  /** The viewer can withdraw the request, because the player plays after all. */
  readonly canWithdraw: boolean;
  /** The viewer can undo the choice of the substitute. */
  readonly canRelease: boolean;
}

export type SubstituteToChoose = Pick<SubstituteRequest, 'requesterId' | 'messageId'>;

interface SubstituteRequests {
  readonly scene: MatchScene;
  readonly substitutes: readonly SubstituteRequest[];
}

const choices: readonly (ToldStep['happened'] | undefined)[] = ['substitute_assigned', 'substitute_released'];

export const substituteRequests = (scene: MatchScene): SubstituteRequest[] =>
  scene.messages
    .filter(({ step }) => step?.happened === 'substitute_requested')
    .map((request) => substituteRequest(scene, request));

/** Whether the match was played without a substitute. A rejected result opens the request again. */
const isPlayedWithout = ({ status, origin }: MatchSubstitution, match: Match | undefined): boolean =>
  !!match && !isOpenToResult(match) && status === 'requested' && origin !== 'season_withdrawal';

/** Whether only admins can choose the substitute, because there is no partner or the partner has no account. */
export const isChosenByAdmins = (scene: MatchScene, partner: MatchPlayer | undefined): boolean =>
  !partner || isWithoutAccount(scene, partner.id);

/** The players who still wait for a substitute. */
export const playersToReplace = ({
  match,
  isSeasonOver,
}: Pick<MatchScene, 'match' | 'isSeasonOver'>): readonly MatchSubstitution[] =>
  match && isOpenToResult(match) && !isSeasonOver
    ? (match.substitutions ?? []).filter(({ status }) => status === 'requested')
    : [];

/** Who the viewer is for a player who needs a substitute. */
function viewerFor({ match, viewer }: MatchScene, playerId: string | undefined) {
  const isViewer = (id: string | undefined): boolean => !!id && !!viewer?.playerIds.includes(id);
  const partner = match && partnerOf(match, playerId);
  const isOwn = isViewer(playerId);
  const isPartner = isViewer(partner?.id);
  return { partner, isOwn, isPartner, isAdmin: !!viewer?.rights.choosesPlayers };
}

/**
 * The requests for which the viewer can choose a substitute. Only the latest messages are loaded, so this also looks at
 * the match.
 */
export const substitutesToChoose = ({ scene, substitutes }: SubstituteRequests): readonly SubstituteToChoose[] => [
  ...substitutes.filter(({ canAssign }) => canAssign),
  ...playersToReplace(scene)
    .filter(({ replacedPlayerId }) => !substitutes.some(({ requesterId }) => requesterId === replacedPlayerId))
    .filter(({ replacedPlayerId }) => {
      const { isOwn, isPartner, isAdmin } = viewerFor(scene, replacedPlayerId);
      return isAdmin || (isPartner && !isOwn);
    })
    .map((request) => ({
      requesterId: request.replacedPlayerId ?? '',
      messageId: asStep.substituteRequested(scene.channel?.id ?? request.sourceChannelId ?? '', request).id,
    })),
];

export const canChooseSubstitute = (requests: SubstituteRequests): boolean => substitutesToChoose(requests).length > 0;

function substituteRequest(scene: MatchScene, request: StepMessage): SubstituteRequest {
  const { match, messages, viewer } = scene;
  const { playerUserId: requesterUserId, playerName, about } = request.step ?? {};
  const requesterId = playerOfStep(scene, request.step);
  const requester = currentNameIn(scene, requesterId, playerName);

  const later = messages
    .slice(messages.indexOf(request) + 1)
    .flatMap(({ step }) => (step && playerOfStep(scene, step) === requesterId ? step : []));
  const stored = match?.substitutions?.filter(({ replacedPlayerId }) => replacedPlayerId === requesterId).at(-1);
  const isOver = stored
    ? stored.status === 'cancelled' || isPlayedWithout(stored, match) || (!!about && about < stored.requestedAt)
    : later.some(({ happened, about: withdrawn }) => happened === 'substitute_withdrawn' && withdrawn === about);
  const latest = later.filter(({ happened }) => choices.includes(happened)).at(-1);
  // The message about a choice can arrive before the updated match.
  const posted = latest?.happened === 'substitute_assigned' ? latest : undefined;
  const assigned = stored?.status === 'assigned' ? stored : undefined;
  const isAssigned = !isOver && (!!assigned || !!posted);
  const { partner, isPartner, isAdmin, ...known } = viewerFor(scene, requesterId);
  const isOwn = known.isOwn || (!!viewer && viewer.userId === requesterUserId);
  const isOpen = !!stored && !!match && !isOver && isOpenToResult(match);
  // Without both, the request is about a player who is not in the match.
  const isInMatch = !!partner || !!stored;
  const isForAdmins = isInMatch && isChosenByAdmins(scene, partner);
  const isChooser = (isPartner && !isOwn) || (isInMatch && isAdmin);
  const canAssign = isChooser && !isOver && !isAssigned && !!match && isOpenToResult(match);
  return {
    messageId: request.id,
    requesterId,
    requester,
    requesterUserId,
    isForAnother: !!requesterUserId && request.senderUserId !== requesterUserId,
    partner: partner?.name.trim() ?? '',
    isAssigned,
    substitute: assigned?.substitutePlayerName ?? posted?.substituteName ?? '',
    isOwn,
    isPartner,
    isForAdmins,
    canAssign,
    isAsked: canAssign && (isPartner || isForAdmins),
    isOver,
    substitution: stored,
    canWithdraw: isOpen && (isOwn || isAdmin) && !isAssigned && stored?.origin !== 'season_withdrawal',
    canRelease: isOpen && (isPartner || isAdmin) && !!assigned,
  };
}

/** Whether the message says that the viewer plays as a substitute. */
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
