import type { SeasonMovement } from '../../core/data/competition/season-transition.record';

export interface MovementSettings {
  readonly promotedPerDivision: number;
  readonly relegatedPerDivision: number;
}

export interface DivisionMovements {
  readonly isFirst: boolean;
  readonly isLast: boolean;
  readonly promoted: number;
  readonly relegated: number;
}

/** The movements of the division with this order. `orders` are those of all divisions. */
export const movementsOf = (
  order: number,
  orders: readonly number[],
  { promotedPerDivision, relegatedPerDivision }: MovementSettings,
): DivisionMovements => ({
  isFirst: order === Math.min(...orders),
  isLast: order === Math.max(...orders),
  promoted: promotedPerDivision,
  relegated: relegatedPerDivision,
});

/**
 * How many players change their division at the end of the season. A small division relegates fewer: neither its leader
 * nor a promoted player goes down.
 */
export function movesFrom(
  count: number,
  { isFirst, isLast, promoted, relegated }: DivisionMovements,
): { readonly up: number; readonly down: number } {
  const up = isFirst ? 0 : Math.min(promoted, count);
  const down = isLast ? 0 : Math.min(relegated, Math.max(0, count - Math.max(1, up)));
  return { up, down };
}

/** What a rank means at the end of the season. `count` leaves out each "Sub" and the players who have left. */
export function movementAt(rank: number, count: number, movements: DivisionMovements): SeasonMovement {
  const { up, down } = movesFrom(count, movements);
  if (rank <= up) return 'promoted';
  return rank > count - down ? 'relegated' : 'stayed';
}
