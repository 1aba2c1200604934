import type { Match, MatchSubstitution, MatchTeam } from '../../../src/app/core/data/matches/match.record';
import {
  idOfName,
  nameKey,
  playersOf,
  type MatchPlayer,
  type NamedPlace,
} from '../../../src/app/core/names/match-seats.rules';
import { personIdOf } from '../../../src/app/core/names/person-id.rules';

/** A place by which an older match can be read: it also has the names that the player had before. */
export interface OlderPlace extends NamedPlace {
  readonly formerNames?: readonly string[];
  readonly createdAt?: string;
}

const hasIds = ({ teamA, teamB, substitutions = [] }: Match): boolean =>
  !!(teamA.player1Id && teamA.player2Id && teamB.player1Id && teamB.player2Id) && substitutions.every(isWhole);

const isWhole = (substitution: MatchSubstitution): boolean =>
  !!substitution.replacedPlayerId && (!substitution.substitutePlayerName || !!substitution.substitutePlayerId);

/**
 * Adds player ids to matches of earlier releases, which contain only names. Of several players with the same name, it
 * prefers those whose account is stored in the match, then those who had joined by the day of the match, then those who
 * had the name first.
 */
export function withPlayerIds(match: Match, places: readonly OlderPlace[]): Match {
  if (hasIds(match)) return match;
  const seated = withSeats(match, places);
  return match.substitutions ? { ...seated, substitutions: substitutionsOf(seated, places) } : seated;
}

function withSeats(match: Match, places: readonly OlderPlace[]): Match {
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
  return { ...match, teamA: team(teamA), teamB: team(teamB) };
}

/** The requests for substitutes, with the ids of both players. */
function substitutionsOf(match: Match, places: readonly OlderPlace[]): MatchSubstitution[] {
  const known: MatchPlayer[] = [...playersOf(match)];
  const ofAccount = (userId: string | undefined): string | undefined => {
    const place = userId ? places.find((one) => one.userId === userId) : undefined;
    return place && personIdOf(place);
  };
  return (match.substitutions ?? []).map((one) => {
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
}

function candidatesFor(name: string, { scheduledDate: day, playerUserIds = [] }: Match, places: readonly OlderPlace[]) {
  const key = nameKey(name);
  if (!key) return [];
  const hasName = ({ displayName }: OlderPlace) => nameKey(displayName) === key;
  const hadName = ({ formerNames = [] }: OlderPlace) => formerNames.some((former) => nameKey(former) === key);
  const preferences = [
    (place: OlderPlace) => hasName(place) && !place.formerNames?.length,
    hadName,
    (place: OlderPlace) => hasName(place) && !!place.formerNames?.length && !hadName(place),
    ({ displayName, nickname = '' }: OlderPlace) => nameKey(nickname) === key && nameKey(displayName) !== key,
  ];
  const found = preferences.flatMap((isPreferred) => places.filter(isPreferred));
  const wasThere = ({ createdAt }: OlderPlace) => !day || !createdAt || createdAt.slice(0, 10) <= day;
  const rank = (place: OlderPlace) =>
    place.userId && playerUserIds.includes(place.userId) ? 0 : wasThere(place) ? 1 : 2;
  return found.sort((a, b) => rank(a) - rank(b));
}
