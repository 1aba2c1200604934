import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import type { ToldStep } from '../../../core/data/chat/told-step.record';
import type { Match, MatchSetScore } from '../../../core/data/matches/match.record';
import type { MatchRights } from '../../../core/rights/admin-permissions.rules';
import { peopleOnCourt, withoutSubstituteMark } from '../../../core/names/match-player-name.rules';
import { idNamedIn, playersOf, type MatchPlayer, type NamedPlace } from '../../../core/names/match-seats.rules';
import { isRealUserId, personIdOf } from '../../../core/names/person-id.rules';
import { isPlaceTaken } from '../../matches/match-players.rules';

/** A message of a match channel, with only the fields that its step needs. */
export type StepMessage = Pick<ChatMessage, 'id' | 'senderUserId' | 'step'>;

export interface MatchViewer {
  readonly userId: string;
  /** The ids under which the viewer can appear in a match. */
  readonly playerIds: readonly string[];
  readonly rights: MatchRights;
}

/** The known data about a match: its record, the messages of its channel, and the viewer. */
export interface MatchScene {
  readonly match?: Match;
  readonly channel?: ChatChannel;
  /** The loaded messages of the channel, oldest first. */
  readonly messages: readonly StepMessage[];
  readonly viewer?: MatchViewer;
  /** The division's players, to find the accounts of the match's players. */
  readonly members?: readonly NamedPlace[];
  /** The season is closed. A match without a result was not played, so all of its requests have ended. */
  readonly isSeasonOver?: boolean;
  /** The result that the viewer has submitted, until the server has stored it. */
  readonly sentScore?: readonly MatchSetScore[];
}

/** The id of the player whom a step is about. */
export const playerOfStep = ({ match, members }: MatchScene, step: ToldStep | undefined): string =>
  step?.playerId ?? idNamedIn(match, members, { userId: step?.playerUserId, name: step?.playerName });

const substituteOfStep = ({ match, members }: MatchScene, step: ToldStep): string =>
  step.substituteId ?? idNamedIn(match, members, { userId: step.substituteUserId, name: step.substituteName });

interface Replacement {
  readonly replacedId: string;
  readonly substituteId: string;
  readonly substituteUserId?: string;
}

/**
 * The current substitutes, derived from the messages: for a substitute from another division, the match may not be
 * loaded.
 */
export function toldReplacements(scene: MatchScene): readonly Replacement[] {
  const current: Replacement[] = [];
  for (const { step } of scene.messages) {
    if (step?.happened !== 'substitute_assigned' && step?.happened !== 'substitute_released') continue;
    const substituteId = substituteOfStep(scene, step);
    const place = current.findIndex((one) => one.substituteId === substituteId);
    if (place >= 0) current.splice(place, 1);
    if (step.happened === 'substitute_assigned') {
      current.push({ replacedId: playerOfStep(scene, step), substituteId, substituteUserId: step.substituteUserId });
    }
  }
  return current;
}

/** The user id of a player if it is known, or else the player's own id. */
function accountIn({ match, members = [] }: MatchScene, id: string): string {
  const substitution = match?.substitutions?.find((one) => one.substitutePlayerId === id);
  return substitution?.substitutePlayerUserId || members.find((place) => personIdOf(place) === id)?.userId || id;
}

/** Whether a player is known to have no account, and so can't answer requests. */
export const isWithoutAccount = (scene: MatchScene, id: string): boolean => !isRealUserId(accountIn(scene, id));

/** The accounts of the players on court, with substitutes and without replaced players. */
function accountsOnCourt(scene: MatchScene): readonly string[] {
  const { match, channel } = scene;
  const accountOf = (id: string): string => accountIn(scene, id);
  if (match) return peopleOnCourt(match).map(({ id }) => accountOf(id));
  const replaced = toldReplacements(scene);
  const away = replaced.map(({ replacedId }) => accountOf(replacedId));
  const here = replaced.map(({ substituteId, substituteUserId }) => substituteUserId || accountOf(substituteId));
  return [...(channel?.participantUserIds ?? []), ...here].filter((userId) => !away.includes(userId));
}

/** The player of the match who is the viewer. Undefined if the viewer does not play, or if the match is not loaded. */
export const playsAs = ({ match, viewer }: MatchScene): MatchPlayer | undefined =>
  match && peopleOnCourt(match).find(({ id }) => viewer?.playerIds.includes(id));

/** The name of the player as whom an account plays: a parent's account can play for a child. */
export function nameInMatch(scene: MatchScene, userId: string, accountName: string): string {
  const { match, members = [], viewer } = scene;
  const isTheirs = ({ id }: MatchPlayer): boolean =>
    accountIn(scene, id) === userId || (viewer?.userId === userId && viewer.playerIds.includes(id));
  // `playersOf` also has the players who were replaced.
  const seat = match && userId ? [...peopleOnCourt(match), ...playersOf(match)].find(isTheirs) : undefined;
  if (!seat) return accountName;
  const place = members.find((one) => personIdOf(one) === seat.id);
  // Without a card, the player has the name of the account. Older places have no card.
  if (place ? !place.clubPlayerId : seat.id === userId) return accountName;
  // The name in the match can be outdated.
  return place?.displayName.trim() || withoutSubstituteMark(seat.name);
}

/** The current name of a player, or else the given one, which can be outdated or invented. */
export const currentNameIn = ({ match, members = [] }: MatchScene, playerId = '', name = ''): string =>
  members.find((place) => personIdOf(place) === playerId)?.displayName.trim() ||
  (match && playersOf(match).find(({ id }) => id === playerId)?.name) ||
  name;

/** Whether the viewer plays in the match. */
export const plays = (scene: MatchScene): boolean =>
  !!playsAs(scene) || (!!scene.viewer && accountsOnCourt(scene).includes(scene.viewer.userId));

const playerCount = 4;

/** How many approvals a result or a request needs: one of each player but the author. */
export const requiredApprovals = (scene: MatchScene, authorUserId: string | undefined): number =>
  accountsOnCourt(scene).includes(authorUserId ?? '') ? playerCount - 1 : playerCount;

/**
 * Whether an answer of this account still counts: its player may have been replaced since. Without the match, every
 * answer counts, because the channel can miss players who got their account later.
 */
export const answerCounts = (scene: MatchScene, userId: string): boolean =>
  !scene.match || accountsOnCourt(scene).includes(userId);

/** Whether the viewer has a substitute, or will get one because they have left the season. */
export const isReplaced = (scene: MatchScene): boolean =>
  !plays(scene) &&
  (scene.match?.substitutions ?? []).some(
    (one) => isPlaceTaken(one) && !!scene.viewer?.playerIds.includes(one.replacedPlayerId ?? ''),
  );
