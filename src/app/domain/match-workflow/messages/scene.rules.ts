import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { Match, MatchSubstitution } from '../../../core/data/matches/match.record';
import {
  matchNamesOf,
  matchPlayerFinder,
  type FindPlayer,
  type NamedPlayer,
} from '../../../core/names/player-names.rules';
import { foldName, foldText } from '../../../core/names/text-keys';
import type { ReadMessage } from './message-reading.rules';

/** Who reads. The differences between them are meant: each asks the messages another question. */
export type WorkflowReader = 'chats' | 'inbox' | 'match' | 'home';

export type WorkflowPlayer = NamedPlayer & { readonly userId?: string };

export interface WorkflowViewer {
  readonly userId: string;
  /** The account, and the id under which the division lists the player. */
  readonly userIds: readonly string[];
  /** The names under which the player can stand in a match. Nicknames are not among them: anybody can take one. */
  readonly names: readonly string[];
  readonly isAdmin: boolean;
}

/** What a reader knows of one match and its channel. */
export interface WorkflowScene {
  readonly reader: WorkflowReader;
  /** As loaded, oldest first. */
  readonly messages: readonly ReadMessage[];
  readonly channel?: ChatChannel;
  readonly match?: Match;
  readonly viewer?: WorkflowViewer;
  /** The season's players: matches and messages keep the names that they had at the time. */
  readonly members?: readonly WorkflowPlayer[];
}

type Names = readonly (string | undefined)[];

const withoutBlanks = (names: Names): string[] => names.filter((name): name is string => !!name?.trim());

export function workflowViewer(
  user: { readonly id: string; readonly name: string },
  member: WorkflowPlayer | undefined,
  isAdmin: boolean,
): WorkflowViewer {
  const names = withoutBlanks([user.name, ...(member ? matchNamesOf(member) : [])]);
  const userIds = withoutBlanks([user.id, member?.userId]);
  return { userId: user.id, userIds: [...new Set(userIds)], names: [...new Set(names)], isAdmin };
}

/** Names are compared by these keys; next to a match, "@ana" is "ana". */
export function keysOf({ reader }: WorkflowScene, names: Names | undefined): string[] {
  const fold = reader === 'match' || reader === 'home' ? foldName : foldText;
  return withoutBlanks(names ?? []).map(fold);
}

const finders = new WeakMap<readonly WorkflowPlayer[], FindPlayer<WorkflowPlayer>>();

/** An inbox reads many messages with the same players. */
function finderOf(players: readonly WorkflowPlayer[]): FindPlayer<WorkflowPlayer> {
  const finder = finders.get(players) ?? matchPlayerFinder(players);
  finders.set(players, finder);
  return finder;
}

/** The keys of all names under which the player so named can stand in a match. */
export function keysOfPlayer(scene: WorkflowScene, name: string | undefined): string[] {
  const player = scene.members && finderOf(scene.members)(name);
  return keysOf(scene, [name, ...(player ? matchNamesOf(player) : [])]);
}

export const shareKey = (some: readonly string[], others: readonly string[]): boolean =>
  some.some((key) => others.includes(key));

/** Whether the viewer is meant: by the account where it is known, else by a name that was the viewer's at the time. */
export function isViewer(scene: WorkflowScene, userId: string | undefined, name: string | undefined): boolean {
  const { viewer, members, match } = scene;
  if (!viewer) return false;
  const meant = userId || (members && finderOf(members)(name, match)?.userId);
  return meant ? viewer.userIds.includes(meant) : shareKey(keysOf(scene, viewer.names), keysOf(scene, [name]));
}

export const assignedSubstitutions = ({ match }: WorkflowScene): MatchSubstitution[] =>
  match?.substitutions?.filter(({ status }) => status === 'assigned') ?? [];

export interface Participants {
  readonly userIds: readonly string[];
  /** Keys, one for each name. */
  readonly names: readonly string[];
}

/** Whose approval a match channel waits for: the people whom it lists, less the replaced players. */
export function participantsOf(scene: WorkflowScene): Participants {
  const {
    participantUserIds = [],
    allowedUserIds = [],
    participantNames = [],
    allowedPlayerNames = [],
  } = scene.channel ?? {};
  const replaced = assignedSubstitutions(scene);
  const replacedIds = replaced.map((player) => player.replacedPlayerUserId);
  const replacedNames = replaced.flatMap((player) => keysOfPlayer(scene, player.replacedPlayerName));
  const userIds = withoutBlanks([...participantUserIds, ...allowedUserIds]).map((userId) => userId.trim());
  const names = keysOf(scene, [...participantNames, ...allowedPlayerNames]);
  return {
    userIds: [...new Set(userIds)].filter((userId) => !replacedIds.includes(userId)),
    names: [...new Set(names)].filter((name) => !replacedNames.includes(name)),
  };
}

/** A channel that lists nobody is open to everybody; a replaced player still takes part. */
export function takesPart(scene: WorkflowScene): boolean {
  const { channel, viewer } = scene;
  if (!channel || !viewer) return false;
  const userIds = [...(channel.participantUserIds ?? []), ...(channel.allowedUserIds ?? [])];
  const names = [...(channel.participantNames ?? []), ...(channel.allowedPlayerNames ?? [])];
  if (userIds.length === 0 && names.length === 0) return true;
  return userIds.some((userId) => viewer.userIds.includes(userId)) || names.some((name) => isViewer(scene, '', name));
}

export const isReplaced = (scene: WorkflowScene): boolean =>
  assignedSubstitutions(scene).some(({ replacedPlayerUserId, replacedPlayerName }) =>
    isViewer(scene, replacedPlayerUserId, replacedPlayerName),
  );
