import type { ToldStep } from '../../../core/data/chat/told-step.record';
import { foldName } from '../../../core/names/text-keys';
import {
  assignedSubstitutions,
  keysOf,
  keysOfPerson,
  listedPeople,
  shareKey,
  type MatchScene,
  type MatchViewer,
  type NamedPerson,
  type StepMessage,
} from './match-scene.rules';

/** How many have to agree with somebody's result or request: all who play, less the author. */
export function requiredApprovals(scene: MatchScene, author: NamedPerson): number {
  const replaced = assignedSubstitutions(scene);
  const replacedIds = replaced.map((player) => player.replacedPlayerUserId);
  const replacedNames = replaced.flatMap(({ replacedPlayerUserId: userId, replacedPlayerName: name }) =>
    keysOfPerson(scene, { userId, name }),
  );
  const listed = listedPeople(scene);
  const userIds = [...new Set(listed.userIds)].filter((userId) => !replacedIds.includes(userId));
  const names = [...new Set(keysOf(listed.names))].filter((name) => !replacedNames.includes(name));
  const count = Math.max(userIds.length, names.length) || 4;
  const authorPlays = userIds.includes(author.userId ?? '') || shareKey(keysOfPerson(scene, author), names);
  return authorPlays ? Math.max(1, count - 1) : count;
}

/** Who agrees, each once: by the account, or by the name where messages did not tell their sender yet. */
export const approverOf = ({ senderUserId, step }: StepMessage): string =>
  senderUserId || markOfName(step?.playerName ?? '');

const markOfName = (name: string): string => `name:${foldName(name)}`;

export const isAmong = (approvers: readonly string[], viewer: MatchViewer | undefined): boolean =>
  !!viewer && [...viewer.userIds, ...viewer.names.map(markOfName)].some((mark) => approvers.includes(mark));

/** Earlier messages don't say what they are about: their place among the others does. */
export const isAbout = (step: ToldStep, moment: string | undefined): boolean =>
  !step.about || !moment || step.about === moment;
