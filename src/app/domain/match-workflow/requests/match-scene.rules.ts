import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ToldStep } from '../../../core/data/chat/told-step.record';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import type { Match, MatchSubstitution } from '../../../core/data/matches/match.record';
import {
  matchNamesOf,
  matchPlayerFinder,
  type FindPlayer,
  type NamedPlayer,
} from '../../../core/names/player-names.rules';
import { foldName } from '../../../core/names/text-keys';
import { isPlaceTaken, playersOf } from '../../matches/match-players.rules';

export type WorkflowPlayer = NamedPlayer & { readonly userId?: string };

/** A message of a match's channel, as far as its step goes. */
export type StepMessage = Pick<ChatMessage, 'id' | 'senderUserId' | 'step'>;

export interface MatchViewer {
  readonly userId: string;
  /** The account, and the id under which the division lists the player. */
  readonly userIds: readonly string[];
  /** The names under which the player can stand in a match. Nicknames are not among them: anybody can take one. */
  readonly names: readonly string[];
  readonly isAdmin: boolean;
}

/** What is known of one match: its record, what its channel has told, and who asks. */
export interface MatchScene {
  readonly match?: Match;
  readonly channel?: ChatChannel;
  /** As loaded, oldest first. */
  readonly messages: readonly StepMessage[];
  readonly viewer?: MatchViewer;
  /** The division's players: matches and messages keep the names that they had at the time. */
  readonly members?: readonly WorkflowPlayer[];
}

type Names = readonly (string | undefined)[];

const withoutBlanks = (names: Names): string[] => names.filter((name): name is string => !!name?.trim());

export function matchViewer(
  user: { readonly id: string; readonly name: string },
  member: WorkflowPlayer | undefined,
  isAdmin: boolean,
): MatchViewer {
  const names = withoutBlanks([user.name, ...(member ? matchNamesOf(member) : [])]);
  const userIds = withoutBlanks([user.id, member?.userId]);
  return { userId: user.id, userIds: [...new Set(userIds)], names: [...new Set(names)], isAdmin };
}

/** Names are compared by these keys. */
export const keysOf = (names: Names | undefined): string[] => withoutBlanks(names ?? []).map(foldName);

const finders = new WeakMap<readonly WorkflowPlayer[], FindPlayer<WorkflowPlayer>>();

/** An inbox reads many matches with the same players. */
function finderOf(players: readonly WorkflowPlayer[]): FindPlayer<WorkflowPlayer> {
  const finder = finders.get(players) ?? matchPlayerFinder(players);
  finders.set(players, finder);
  return finder;
}

/** Somebody whom a match or a message names: the account comes first, where it is known. */
export interface NamedPerson {
  readonly userId?: string;
  readonly name?: string;
}

export const findMember = ({ members = [], match }: MatchScene, { userId, name }: NamedPerson) =>
  (userId && members.find((member) => member.userId === userId)) || finderOf(members)(name, match);

/** The keys of all names under which the person can stand in the match. */
export function keysOfPerson(scene: MatchScene, person: NamedPerson): string[] {
  const member = findMember(scene, person);
  return keysOf([person.name, ...(member ? matchNamesOf(member) : [])]);
}

export const shareKey = (some: readonly string[], others: readonly string[]): boolean =>
  some.some((key) => others.includes(key));

/** Whether the viewer is meant: by the account where it is known, else by a name that was the viewer's at the time. */
export function isViewer(scene: MatchScene, { userId, name }: NamedPerson): boolean {
  const { viewer, members, match } = scene;
  if (!viewer) return false;
  const meant = userId || (members && finderOf(members)(name, match)?.userId);
  return meant ? viewer.userIds.includes(meant) : shareKey(keysOf(viewer.names), keysOf([name]));
}

export const isInMatch = (scene: MatchScene): boolean =>
  !!scene.match && playersOf(scene.match).some((player) => isViewer(scene, player));

type Replacement = Pick<
  MatchSubstitution,
  'replacedPlayerName' | 'replacedPlayerUserId' | 'substitutePlayerName' | 'substitutePlayerUserId'
>;

/** Substitutes often come from another division, and their device knows the match from its channel alone. */
export function assignedSubstitutions({ match, messages }: MatchScene): readonly Replacement[] {
  if (match) return match.substitutions?.filter(({ status }) => status === 'assigned') ?? [];
  const isUndone = (chosen: ToldStep, place: number) =>
    messages
      .slice(place + 1)
      .some(({ step }) => step?.happened === 'substitute_released' && step.substituteName === chosen.substituteName);
  return messages.flatMap(({ step }, place) =>
    step?.happened === 'substitute_assigned' && !isUndone(step, place)
      ? {
          replacedPlayerName: step.playerName ?? '',
          replacedPlayerUserId: step.playerUserId,
          substitutePlayerName: step.substituteName,
          substitutePlayerUserId: step.substituteUserId,
        }
      : [],
  );
}

/** The people whom the channel lists: its players, and who was let in since. Before it is there, the match tells. */
export function listedPeople(scene: MatchScene): { readonly userIds: string[]; readonly names: string[] } {
  if (!scene.channel) {
    const players = scene.match ? playersOf(scene.match) : [];
    const substitutes = assignedSubstitutions(scene).map(
      ({ substitutePlayerUserId: userId, substitutePlayerName: name }) => ({ userId, name }),
    );
    const people: readonly NamedPerson[] = [...players, ...substitutes];
    return {
      userIds: withoutBlanks(people.map(({ userId }) => userId)),
      names: withoutBlanks(people.map(({ name }) => name)),
    };
  }
  const {
    participantUserIds = [],
    allowedUserIds = [],
    participantNames = [],
    allowedPlayerNames = [],
  } = scene.channel;
  return {
    userIds: withoutBlanks([...participantUserIds, ...allowedUserIds]).map((userId) => userId.trim()),
    names: withoutBlanks([...participantNames, ...allowedPlayerNames]),
  };
}

/** A channel that lists nobody is open to everybody; a replaced player still takes part in it. */
export function takesPart(scene: MatchScene): boolean {
  const { channel, viewer } = scene;
  if (!viewer) return false;
  if (isInMatch(scene)) return true;
  const { userIds, names } = listedPeople(scene);
  if (channel && userIds.length === 0 && names.length === 0) return true;
  return userIds.some((userId) => viewer.userIds.includes(userId)) || names.some((name) => isViewer(scene, { name }));
}

/** Somebody else plays for the viewer, or will: who has left the season stands in the match still. */
export const isReplaced = (scene: MatchScene): boolean =>
  (scene.match?.substitutions ?? [])
    .filter(isPlaceTaken)
    .some(({ replacedPlayerUserId: userId, replacedPlayerName: name }) => isViewer(scene, { userId, name }));
