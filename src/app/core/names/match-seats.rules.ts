import type { Match, MatchTeam } from '../data/matches/match.record';
import { personIdOf } from './person-id.rules';
import { slugOf, foldText } from './text-keys';

export interface MatchPlayer {
  readonly id: string;
  readonly name: string;
}

/** The fields of a place that identify its player. */
export interface NamedPlace {
  readonly id?: string;
  readonly clubPlayerId?: string;
  readonly playerId?: string;
  readonly userId?: string;
  readonly displayName: string;
  readonly nickname?: string;
}

type Teams = Pick<Match, 'teamA' | 'teamB'>;

/** Normalizes a name for comparisons. Needs a fallback, because `slugOf` is empty for names without Latin letters. */
export const nameKey = (name: string): string => slugOf(name) || foldText(name);

/** For players who are known only by name. The prefix prevents collisions with other ids. */
export const idOfName = (name: string): string => `name:${nameKey(name)}`;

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

/** The id of the player in a message of an earlier release, which contains only an account or a name. */
export function idNamedIn(
  match: Teams | undefined,
  places: readonly NamedPlace[] = [],
  { userId, name = '' }: { readonly userId?: string; readonly name?: string },
): string {
  const ofAccount = userId && places.find((place) => place.userId === userId);
  if (ofAccount) return personIdOf(ofAccount);
  const player = match && playersOf(match).find((one) => nameKey(one.name) === nameKey(name));
  if (player && name) return player.id;
  return userId || (name && idOfName(name));
}
