import type { Match } from '../../core/data/matches/match.record';

type Players = Pick<Match, 'teamA' | 'teamB'>;

/** Team A, then team B. */
export const playerNamesOf = ({ teamA, teamB }: Players): [string, string, string, string] => [
  teamA.player1Name,
  teamA.player2Name,
  teamB.player1Name,
  teamB.player2Name,
];

export function withPlayerNames<M extends Players>(match: M, rename: (name: string) => string): M {
  const [a1, a2, b1, b2] = playerNamesOf(match).map(rename) as [string, string, string, string];
  return {
    ...match,
    teamA: { ...match.teamA, player1Name: a1, player2Name: a2 },
    teamB: { ...match.teamB, player1Name: b1, player2Name: b2 },
  };
}

/** The other player of the team in which `isPlayer` finds somebody. */
export const partnerOf = ({ teamA, teamB }: Players, isPlayer: (name: string) => boolean): string | undefined =>
  [teamA, teamB]
    .map(({ player1Name, player2Name }) =>
      isPlayer(player1Name) ? player2Name : isPlayer(player2Name) ? player1Name : undefined,
    )
    .find((name) => name !== undefined);
