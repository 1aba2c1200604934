import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { Match, MatchSubstitution } from '../../../core/data/matches/match.record';
import { allNamesOf, matchNamesOf, playerFinder, type NamedPlayer } from '../../../core/names/player-names.rules';
import { foldName, foldText } from '../../../core/names/text-keys';
import type { ReadMessage } from './message-reading.rules';

/** Who reads. The differences between them are meant: each asks the messages another question. */
export type WorkflowReader = 'chats' | 'inbox' | 'match' | 'home';

export type WorkflowPlayer = NamedPlayer & { readonly userId?: string };

export interface WorkflowViewer {
  readonly userId: string;
  /** The name in the profile, and those that the player had before. */
  readonly names: readonly string[];
  /** All that others may call the player: nickname and e-mail too. */
  readonly knownNames: readonly string[];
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
  user: { readonly id: string; readonly name: string; readonly nickname?: string; readonly email?: string },
  member: NamedPlayer | undefined,
  isAdmin: boolean,
): WorkflowViewer {
  const names = withoutBlanks([user.name, ...(member?.formerNames ?? [])]);
  const others = [user.nickname, user.email, ...(member ? allNamesOf(member) : [])];
  return { userId: user.id, names, knownNames: withoutBlanks([...names, ...others]), isAdmin };
}

/** Names are compared by these keys; next to a match, "@ana" is "ana". */
export function keysOf({ reader }: WorkflowScene, names: Names | undefined): string[] {
  const fold = reader === 'match' || reader === 'home' ? foldName : foldText;
  return withoutBlanks(names ?? []).map(fold);
}

type FindPlayer = (name: string | undefined) => WorkflowPlayer | undefined;
const finders = new WeakMap<readonly WorkflowPlayer[], FindPlayer>();

/** An inbox reads many messages with the same players. */
function finderOf(players: readonly WorkflowPlayer[]): FindPlayer {
  const finder = finders.get(players) ?? playerFinder(players);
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
  return userIds.includes(viewer.userId) || shareKey(keysOf(scene, viewer.knownNames), keysOf(scene, names));
}

export function isReplaced(scene: WorkflowScene): boolean {
  const { viewer } = scene;
  if (!viewer) return false;
  const names = keysOf(scene, viewer.names);
  return assignedSubstitutions(scene).some(
    ({ replacedPlayerUserId, replacedPlayerName }) =>
      replacedPlayerUserId === viewer.userId || shareKey(names, keysOf(scene, [replacedPlayerName])),
  );
}
