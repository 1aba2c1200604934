import { mostDivisions } from '../../core/data/leagues/league-settings';
import { movementsOf, movesFrom, type MovementSettings } from '../standings/movements.rules';
import type { LeagueSize } from './league-size.rules';

export interface FilledDivision {
  readonly name: string;
  readonly players: number;
  readonly places: number;
}

/** The divisions with too many or too few players. Empty if none has too many and none is empty. */
export const unevenDivisions = (divisions: readonly FilledDivision[]): readonly FilledDivision[] =>
  divisions.some(({ players, places }) => players > places || players === 0)
    ? divisions.filter(({ players, places }) => players !== places)
    : [];

/** The divisions after the promotions and relegations of a season in which all of them were full. */
export function divisionsAfterSeason(
  { divisionsCount, playersPerDivision: places }: LeagueSize,
  settings: MovementSettings,
  nameOf: (number: number) => string,
): readonly FilledDivision[] {
  const count = Math.min(divisionsCount, mostDivisions);
  const orders = Array.from({ length: count }, (_, index) => index + 1);
  const moves = orders.map((order) => movesFrom(places, movementsOf(order, orders, settings)));
  return moves.map(({ up, down }, index) => ({
    name: nameOf(index + 1),
    players: places - up - down + (moves[index + 1]?.up ?? 0) + (moves[index - 1]?.down ?? 0),
    places,
  }));
}

/** The nearest number of promotions and relegations, the same for both, with which all divisions remain full. */
export function evenMovement(
  { divisionsCount, playersPerDivision }: LeagueSize,
  { promotedPerDivision, relegatedPerDivision }: MovementSettings,
): number {
  const most = divisionsCount > 2 ? Math.floor(playersPerDivision / 2) : playersPerDivision - 1;
  return Math.min(Math.max(1, Math.min(promotedPerDivision, relegatedPerDivision)), most);
}

export interface EvenMove {
  readonly count: number;
  readonly from: string;
  readonly to: string;
}

/**
 * Moves between neighbouring divisions after which each one is full, top division first. Each move goes to a division
 * that has room by then. Empty if there are more or fewer players than places.
 */
export function evenMoves(divisions: readonly FilledDivision[]): readonly EvenMove[] {
  let excess = 0;
  const passedDown = divisions.map(({ players, places }) => (excess += players - places));
  if (excess !== 0) return [];
  const move = (count: number, from: number, to: number): EvenMove[] =>
    count > 0 ? [{ count, from: divisions[from]!.name, to: divisions[to]!.name }] : [];
  return [
    ...passedDown.flatMap((count, index) => move(-count, index + 1, index)),
    ...passedDown.flatMap((count, index) => move(count, index, index + 1)).reverse(),
  ];
}
