import { foldText, slugOf } from './text-keys';

export interface NamedPlayer {
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
  readonly formerNames?: readonly string[];
  readonly userId?: string;
  /** When the player came. */
  readonly createdAt?: string;
}

/** What a match tells of who its names meant. */
interface NamingMatch {
  readonly scheduledDate?: string;
  readonly playerUserIds?: readonly string[];
}

/** How names in matches are compared. Names without Latin letters keep their own. */
export const playerKey = (name: string | undefined): string => slugOf(name ?? '') || foldText(name ?? '');

/** The names under which a player can stand in a match: matches keep those with which they were played. */
export const matchNamesOf = ({ displayName, formerNames = [] }: NamedPlayer): string[] => [displayName, ...formerNames];

/** Every name by which a player can be meant. */
export const allNamesOf = (player: NamedPlayer): string[] =>
  [...matchNamesOf(player), player.nickname, player.email].filter((name) => name !== undefined);

export type FindPlayer<P> = (name: string | undefined, match?: NamingMatch) => P | undefined;

type Claims<P> = readonly ((player: P) => readonly (string | undefined)[])[];

/** Who has always borne a name comes before who bore it once, and both before who has taken it since. */
const matchNameClaims: Claims<NamedPlayer> = [
  ({ displayName, formerNames }) => (formerNames?.length ? [] : [displayName]),
  ({ formerNames = [] }) => formerNames,
  ({ displayName }) => [displayName],
];

/**
 * Finds whom a match means by a name. Of several who bear it, or once did, it is the one whose account the server found
 * when the name came into the match, else one who was there already when it was played.
 */
export const matchPlayerFinder = <P extends NamedPlayer>(players: readonly P[]): FindPlayer<P> =>
  finderOf(players, matchNameClaims);

/** Finds players by any of their names, nicknames and e-mail addresses last. Opens nothing: anybody can take those. */
export const playerFinder = <P extends NamedPlayer>(players: readonly P[]): FindPlayer<P> =>
  finderOf(players, [...matchNameClaims, ({ nickname, email }) => [nickname, email]]);

function finderOf<P extends NamedPlayer>(players: readonly P[], claims: Claims<P>): FindPlayer<P> {
  const bearers = new Map<string, P[]>();
  for (const namesOf of claims) {
    for (const player of players) {
      for (const key of namesOf(player).map(playerKey)) {
        const known = bearers.get(key) ?? [];
        if (key && !known.includes(player)) bearers.set(key, [...known, player]);
      }
    }
  }
  // The same few names stand in every match of a division.
  const met = new Map<string | undefined, readonly P[]>();
  return (name, { scheduledDate: day, playerUserIds = [] } = {}) => {
    const found = met.get(name) ?? bearers.get(playerKey(name)) ?? [];
    met.set(name, found);
    if (found.length < 2) return found[0];
    const played = found.find(({ userId }) => userId && playerUserIds.includes(userId));
    return played ?? found.find(({ createdAt }) => !day || !createdAt || createdAt.slice(0, 10) <= day) ?? found[0];
  };
}

/** Whoever changes a name keeps the old one, under which the earlier matches were played. */
export function formerNamesAfter(player: NamedPlayer, newName: string): string[] | undefined {
  if (player.displayName === newName) return player.formerNames && [...player.formerNames];
  return [...new Set([...(player.formerNames ?? []), player.displayName])].filter((name) => name !== newName);
}
