import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import type { ToldStep } from '../../../core/data/chat/told-step.record';
import type { Match } from '../../../core/data/matches/match.record';
import type { MatchRights } from '../../../core/rights/admin-permissions.rules';
import { peopleOnCourt, withoutSubstituteMark } from '../../../core/names/match-player-name.rules';
import { idNamedIn, playersOf, type MatchPlayer, type NamedPlace } from '../../../core/names/match-seats.rules';
import { personIdOf } from '../../../core/names/person-id.rules';
import { isPlaceTaken } from '../../matches/match-players.rules';

/** A message of a match's channel, as far as its step goes. */
export type StepMessage = Pick<ChatMessage, 'id' | 'senderUserId' | 'step'>;

export interface MatchViewer {
  /** The account: who does something. */
  readonly userId: string;
  /** The ids under which the viewer can stand in a match. */
  readonly playerIds: readonly string[];
  readonly rights: MatchRights;
}

/** What is known of one match: its record, what its channel has told, and who asks. */
export interface MatchScene {
  readonly match?: Match;
  readonly channel?: ChatChannel;
  /** As loaded, oldest first. */
  readonly messages: readonly StepMessage[];
  readonly viewer?: MatchViewer;
  /** The division's players: they tell the accounts of those who play. */
  readonly members?: readonly NamedPlace[];
}

/** Whom a step is about. */
export const playerOfStep = ({ match, members }: MatchScene, step: ToldStep | undefined): string =>
  step?.playerId ?? idNamedIn(match, members, { userId: step?.playerUserId, name: step?.playerName });

const substituteOfStep = ({ match, members }: MatchScene, step: ToldStep): string =>
  step.substituteId ?? idNamedIn(match, members, { userId: step.substituteUserId, name: step.substituteName });

interface Replacement {
  readonly replacedId: string;
  readonly substituteId: string;
  readonly substituteUserId?: string;
}

/** Substitutes often come from another division, and their device may know the match from its channel alone. */
export function toldReplacements(scene: MatchScene): readonly Replacement[] {
  const standing: Replacement[] = [];
  for (const { step } of scene.messages) {
    if (step?.happened !== 'substitute_assigned' && step?.happened !== 'substitute_released') continue;
    const substituteId = substituteOfStep(scene, step);
    const place = standing.findIndex((one) => one.substituteId === substituteId);
    if (place >= 0) standing.splice(place, 1);
    if (step.happened === 'substitute_assigned') {
      standing.push({ replacedId: playerOfStep(scene, step), substituteId, substituteUserId: step.substituteUserId });
    }
  }
  return standing;
}

/** Whoever is not known by an account is so by the id. */
function accountIn({ match, members = [] }: MatchScene, id: string): string {
  const substitution = match?.substitutions?.find((one) => one.substitutePlayerId === id);
  return substitution?.substitutePlayerUserId || members.find((place) => personIdOf(place) === id)?.userId || id;
}

/** Known to have none: nobody can wait for this player's answer. */
export const isWithoutAccount = (scene: MatchScene, id: string): boolean =>
  accountIn(scene, id).startsWith('local-player-');

/** The accounts of those who play: a substitute is among them, whoever was replaced is not. */
function accountsOnCourt(scene: MatchScene): readonly string[] {
  const { match, channel } = scene;
  const accountOf = (id: string): string => accountIn(scene, id);
  if (match) return peopleOnCourt(match).map(({ id }) => accountOf(id));
  const replaced = toldReplacements(scene);
  const away = replaced.map(({ replacedId }) => accountOf(replacedId));
  const here = replaced.map(({ substituteId, substituteUserId }) => substituteUserId || accountOf(substituteId));
  return [...(channel?.participantUserIds ?? []), ...here].filter((userId) => !away.includes(userId));
}

/** As whom the viewer stands on court, where the match is known. */
export const playsAs = ({ match, viewer }: MatchScene): MatchPlayer | undefined =>
  match && peopleOnCourt(match).find(({ id }) => viewer?.playerIds.includes(id));

/** Whoever does something in a match is called by their seat: a mother's account may play as her child. */
export function nameInMatch(scene: MatchScene, userId: string, accountName: string): string {
  const { match, members = [], viewer } = scene;
  const isTheirs = ({ id }: MatchPlayer): boolean =>
    accountIn(scene, id) === userId || (viewer?.userId === userId && viewer.playerIds.includes(id));
  // Also after somebody else has taken it.
  const seat = match && userId ? [...peopleOnCourt(match), ...playersOf(match)].find(isTheirs) : undefined;
  if (!seat) return accountName;
  const place = members.find((one) => personIdOf(one) === seat.id);
  // People sign with a name that they bear by their account or on a card, and older places have none.
  if (place ? !place.clubPlayerId : seat.id === userId) return accountName;
  // The match keeps the name under which it was drawn up.
  return place?.displayName.trim() || withoutSubstituteMark(seat.name);
}

/** Whether the viewer plays. Home, the inbox, the match's own page and the chats all ask here. */
export const plays = (scene: MatchScene): boolean =>
  !!playsAs(scene) || (!!scene.viewer && accountsOnCourt(scene).includes(scene.viewer.userId));

/** A match has four players. */
const playerCount = 4;

/** How many have to agree with somebody's result or request: all who play, less the author. */
export const requiredApprovals = (scene: MatchScene, authorUserId: string | undefined): number =>
  accountsOnCourt(scene).includes(authorUserId ?? '') ? playerCount - 1 : playerCount;

/** Somebody else plays for the viewer, or will: who has left the season stands in the match still. */
export const isReplaced = (scene: MatchScene): boolean =>
  !plays(scene) &&
  (scene.match?.substitutions ?? []).some(
    (one) => isPlaceTaken(one) && !!scene.viewer?.playerIds.includes(one.replacedPlayerId ?? ''),
  );
