import type { Match, MatchSubstitution, MatchTeam } from '../../core/data/matches/match.record';
import { foldText } from '../../core/names/text-keys';

type Teams = Pick<Match, 'teamA' | 'teamB'>;

/** Whoever stands in a match. Older matches know nothing but the name. */
export interface MatchPlayer {
  readonly name: string;
  readonly userId?: string;
}

/** The team of a new match: its players stay who they are, whatever they are called later. */
export const teamOf = (
  player1: { readonly displayName: string; readonly userId?: string },
  player2: { readonly displayName: string; readonly userId?: string },
): MatchTeam => ({
  player1Name: player1.displayName,
  player2Name: player2.displayName,
  player1UserId: player1.userId || undefined,
  player2UserId: player2.userId || undefined,
});

/** Team A, then team B. */
export const playersOf = ({ teamA, teamB }: Teams): [MatchPlayer, MatchPlayer, MatchPlayer, MatchPlayer] => [
  { name: teamA.player1Name, userId: teamA.player1UserId },
  { name: teamA.player2Name, userId: teamA.player2UserId },
  { name: teamB.player1Name, userId: teamB.player1UserId },
  { name: teamB.player2Name, userId: teamB.player2UserId },
];

/** Team A, then team B. */
export const playerNamesOf = ({ teamA, teamB }: Teams): [string, string, string, string] => [
  teamA.player1Name,
  teamA.player2Name,
  teamB.player1Name,
  teamB.player2Name,
];

/** What somebody is called in a match. The names beside a result or a request are whatever their author has written. */
export function nameOfAccount(match: Match, userId: string | undefined, told: string | undefined): string | undefined {
  if (!userId) return told;
  const substitute = match.substitutions?.find(({ substitutePlayerUserId }) => substitutePlayerUserId === userId);
  return playersOf(match).find((player) => player.userId === userId)?.name ?? substitute?.substitutePlayerName ?? told;
}

export const submitterOf = (match: Match): string | undefined =>
  nameOfAccount(match, match.workflowMeta?.submittedByUserId, match.workflowMeta?.submittedByName);

export function withPlayers<M extends Teams>(match: M, replace: (player: MatchPlayer) => MatchPlayer): M {
  const [a1, a2, b1, b2] = playersOf(match).map(replace) as [MatchPlayer, MatchPlayer, MatchPlayer, MatchPlayer];
  const team = (player1: MatchPlayer, player2: MatchPlayer): MatchTeam => ({
    player1Name: player1.name,
    player2Name: player2.name,
    player1UserId: player1.userId,
    player2UserId: player2.userId,
  });
  return { ...match, teamA: team(a1, a2), teamB: team(b1, b2) };
}

/** The other player of the team in which `isPlayer` finds somebody; a substitute has the partner of who is away. */
export function partnerOf(
  { teamA, teamB, substitutions = [] }: Teams & Pick<Match, 'substitutions'>,
  isPlayer: (name: string) => boolean,
): string | undefined {
  const partner = [teamA, teamB]
    .map(({ player1Name, player2Name }) =>
      isPlayer(player1Name) ? player2Name : isPlayer(player2Name) ? player1Name : undefined,
    )
    .find((name) => name !== undefined);
  const taken = substitutions.find(
    ({ status, substitutePlayerName: name }) => status === 'assigned' && !!name && isPlayer(name),
  );
  if (partner !== undefined || !taken) return partner;
  const others = substitutions.filter((substitution) => substitution !== taken);
  const replaced = foldText(taken.replacedPlayerName);
  return partnerOf({ teamA, teamB, substitutions: others }, (name) => foldText(name) === replaced);
}

/**
 * Somebody else plays in the place, or will. A request that nobody has answered takes it from nobody, unless its player has
 * left the season.
 */
export const isPlaceTaken = ({ status, origin }: MatchSubstitution): boolean =>
  status === 'assigned' || (status === 'requested' && origin === 'season_withdrawal');
