import type { Match, MatchSubstitution, MatchTeam } from '../data/matches/match.record';
import { personIdOf } from './person-id.rules';
import { slugOf, foldText } from './text-keys';

export interface MatchPlayer {
  readonly id: string;
  readonly name: string;
}

/** The fields of a place that identify its player. */
export interface NamedPlace {
  readonly clubPlayerId?: string;
  readonly playerId?: string;
  readonly userId?: string;
  readonly displayName: string;
  readonly nickname?: string;
  /** The names that the player had before. Old matches may contain them. */
  readonly formerNames?: readonly string[];
  readonly createdAt?: string;
}

type Teams = Pick<Match, 'teamA' | 'teamB'>;
type Known = Teams & Partial<Pick<Match, 'substitutions' | 'scheduledDate' | 'playerUserIds'>>;

/** Normalizes a name for comparisons. Needs a fallback, because `slugOf` is empty for names without Latin letters. */
const nameKey = (name: string): string => slugOf(name) || foldText(name);

/** For players who are known only by name. The prefix prevents collisions with other ids. */
const idOfName = (name: string): string => `name:${nameKey(name)}`;

/** The four original players of a match: team A, then team B. Substitutes are not included. */
export const playersOf = ({ teamA, teamB }: Teams): [MatchPlayer, MatchPlayer, MatchPlayer, MatchPlayer] => [
  { id: teamA.player1Id || idOfName(teamA.player1Name), name: teamA.player1Name },
  { id: teamA.player2Id || idOfName(teamA.player2Name), name: teamA.player2Name },
  { id: teamB.player1Id || idOfName(teamB.player1Name), name: teamB.player1Name },
  { id: teamB.player2Id || idOfName(teamB.player2Name), name: teamB.player2Name },
];

export function withPlayers<M extends Teams>(match: M, replace: (player: MatchPlayer) => MatchPlayer): M {
  const [a1, a2, b1, b2] = playersOf(match).map(replace) as [MatchPlayer, MatchPlayer, MatchPlayer, MatchPlayer];
  const team = (player1: MatchPlayer, player2: MatchPlayer): MatchTeam => ({
    player1Name: player1.name,
    player2Name: player2.name,
    player1Id: player1.id,
    player2Id: player2.id,
  });
  return { ...match, teamA: team(a1, a2), teamB: team(b1, b2) };
}

const hasIds = ({ teamA, teamB, substitutions = [] }: Known): boolean =>
  !!(teamA.player1Id && teamA.player2Id && teamB.player1Id && teamB.player2Id) && substitutions.every(isWhole);

const isWhole = (substitution: MatchSubstitution): boolean =>
  !!substitution.replacedPlayerId && (!substitution.substitutePlayerName || !!substitution.substitutePlayerId);

/**
 * Adds player ids to matches of earlier releases, which contain only names. Of several players with the same name, it
 * prefers those whose account is stored in the match, then those who had joined by the day of the match, then those who
 * had the name first.
 */
export function withPlayerIds<M extends Known>(match: M, places: readonly NamedPlace[]): M {
  if (hasIds(match)) return match;
  const { teamA, teamB } = match;
  const taken = new Set([teamA.player1Id, teamA.player2Id, teamB.player1Id, teamB.player2Id]);
  const idOf = (name: string): string => {
    const free = candidatesFor(name, match, places).find((place) => !taken.has(personIdOf(place)));
    const id = free ? personIdOf(free) : idOfName(name);
    taken.add(id);
    return id;
  };
  const team = (stored: MatchTeam): MatchTeam => ({
    ...stored,
    player1Id: stored.player1Id || idOf(stored.player1Name),
    player2Id: stored.player2Id || idOf(stored.player2Name),
  });
  const seated = { ...match, teamA: team(teamA), teamB: team(teamB) };
  if (!match.substitutions) return seated;

  const known: MatchPlayer[] = [...playersOf(seated)];
  const ofAccount = (userId: string | undefined): string | undefined => {
    const place = userId ? places.find((one) => one.userId === userId) : undefined;
    return place && personIdOf(place);
  };
  const substitutions = match.substitutions.map((one): MatchSubstitution => {
    const called = known.filter(({ name }) => nameKey(name) === nameKey(one.replacedPlayerName)).at(-1);
    const replacedPlayerId =
      one.replacedPlayerId || ofAccount(one.replacedPlayerUserId) || called?.id || idOfName(one.replacedPlayerName);
    const { substitutePlayerName: name, substitutePlayerUserId: userId } = one;
    if (!name) return { ...one, replacedPlayerId };
    const [candidate] = candidatesFor(name, match, places);
    const substitutePlayerId =
      one.substitutePlayerId || ofAccount(userId) || userId || (candidate ? personIdOf(candidate) : idOfName(name));
    // A substitute can be replaced as well.
    known.push({ id: substitutePlayerId, name });
    return { ...one, replacedPlayerId, substitutePlayerId };
  });
  return { ...seated, substitutions };
}

function candidatesFor(name: string, { scheduledDate: day, playerUserIds = [] }: Known, places: readonly NamedPlace[]) {
  const key = nameKey(name);
  if (!key) return [];
  const hasName = ({ displayName }: NamedPlace) => nameKey(displayName) === key;
  const hadName = ({ formerNames = [] }: NamedPlace) => formerNames.some((former) => nameKey(former) === key);
  const preferences = [
    (place: NamedPlace) => hasName(place) && !place.formerNames?.length,
    hadName,
    (place: NamedPlace) => hasName(place) && !!place.formerNames?.length && !hadName(place),
    ({ displayName, nickname = '' }: NamedPlace) => nameKey(nickname) === key && nameKey(displayName) !== key,
  ];
  const found = preferences.flatMap((isPreferred) => places.filter(isPreferred));
  const wasThere = ({ createdAt }: NamedPlace) => !day || !createdAt || createdAt.slice(0, 10) <= day;
  const rank = (place: NamedPlace) =>
    place.userId && playerUserIds.includes(place.userId) ? 0 : wasThere(place) ? 1 : 2;
  return found.sort((a, b) => rank(a) - rank(b));
}

/** The id of the player in a message of an earlier release, which contains only an account or a name. */
export function idNamedIn(
  match: Known | undefined,
  places: readonly NamedPlace[] = [],
  { userId, name = '' }: { readonly userId?: string; readonly name?: string },
): string {
  const ofAccount = userId && places.find((place) => place.userId === userId);
  if (ofAccount) return personIdOf(ofAccount);
  const player = match && playersOf(match).find((one) => nameKey(one.name) === nameKey(name));
  if (player && name) return player.id;
  return userId || (name && idOfName(name));
}
