import type { Match, MatchSubstitution, MatchTeam } from '../../core/data/matches/match.record';
import { onCourtFor, withoutSubstituteMark } from '../../core/names/match-player-name.rules';
import { playersOf, withPlayers, type MatchPlayer, type NamedPlace } from '../../core/names/match-seats.rules';
import { personIdOf, type KnownPerson } from '../../core/names/person-id.rules';

type Teams = Pick<Match, 'teamA' | 'teamB'>;
type Person = KnownPerson & { readonly displayName: string };

/** A team as matches store it. The ids identify the players even after their names have changed. */
export const teamOf = (player1: Person, player2: Person): MatchTeam => ({
  player1Name: player1.displayName,
  player2Name: player2.displayName,
  player1Id: personIdOf(player1) || undefined,
  player2Id: personIdOf(player2) || undefined,
});

/** The ids of the four players: team A, then team B. */
export const playerIdsOf = (match: Teams): string[] => playersOf(match).map(({ id }) => id);

/**
 * The person who plays in a team with this player. Undefined if the partner left the season and has no substitute. A
 * substitute has the partner of the replaced player.
 */
export function partnerOf(
  match: Teams & Pick<Match, 'substitutions'>,
  playerId: string | undefined,
): MatchPlayer | undefined {
  const players = playersOf(match);
  const place = players.findIndex(({ id }) => id === playerId);
  // The first two players are team A, the last two are team B.
  if (place >= 0) {
    const { id, name } = onCourtFor(match, players[place % 2 === 0 ? place + 1 : place - 1]!);
    return id ? { id, name: withoutSubstituteMark(name) } : undefined;
  }
  const taken = match.substitutions?.find(
    ({ status, substitutePlayerId }) => status === 'assigned' && !!playerId && substitutePlayerId === playerId,
  );
  if (!taken) return undefined;
  const substitutions = match.substitutions?.filter((substitution) => substitution !== taken);
  return partnerOf({ ...match, substitutions }, taken.replacedPlayerId);
}

/**
 * Whether a player is replaced in a match. An open substitute request only counts if the player has left the season.
 */
export const isPlaceTaken = ({ status, origin }: MatchSubstitution): boolean =>
  status === 'assigned' || (status === 'requested' && origin === 'season_withdrawal');

/** Replaces the names in the match, which can be outdated, by the current ones. */
export function withNamesOfNow(match: Match, places: readonly NamedPlace[]): Match {
  const nameOf = new Map(places.map((place) => [personIdOf(place), place.displayName.trim()]));
  return withPlayers(match, ({ id, name }) => ({ id, name: nameOf.get(id) || name }));
}
