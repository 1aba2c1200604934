import { foldText, slugOf } from './text-keys';

export interface NamedPlayer {
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
  readonly formerNames?: readonly string[];
}

/** How names in matches are compared. Names without Latin letters keep their own. */
export const playerKey = (name: string | undefined): string => slugOf(name ?? '') || foldText(name ?? '');

/** The names under which a player can stand in a match: matches keep those with which they were played. */
export const matchNamesOf = ({ displayName, formerNames = [] }: NamedPlayer): string[] => [displayName, ...formerNames];

/** Every name by which a player can be meant. */
export const allNamesOf = (player: NamedPlayer): string[] =>
  [...matchNamesOf(player), player.nickname, player.email].filter((name) => name !== undefined);

/**
 * Finds players by any of their names. A name in use wins over one that somebody had before, and both over
 * nicknames, so that nobody takes another one's results.
 */
export function playerFinder<P extends NamedPlayer>(
  players: readonly P[],
): (name: string | undefined) => P | undefined {
  const found = new Map<string, P>();
  const claims = [
    (player: P) => [player.displayName],
    (player: P) => player.formerNames ?? [],
    (player: P) => [player.nickname, player.email],
  ];
  for (const namesOf of claims) {
    for (const player of players) {
      for (const key of namesOf(player).map(playerKey)) {
        if (key && !found.has(key)) found.set(key, player);
      }
    }
  }
  return (name) => found.get(playerKey(name));
}

/** Whoever changes a name keeps the old one, under which the earlier matches were played. */
export function formerNamesAfter(player: NamedPlayer, newName: string): string[] | undefined {
  if (player.displayName === newName) return player.formerNames && [...player.formerNames];
  return [...new Set([...(player.formerNames ?? []), player.displayName])].filter((name) => name !== newName);
}
