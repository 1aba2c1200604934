import type { SeasonMovement } from '../../core/data/competition/season-transition.record';

export interface DivisionMovements {
  readonly isFirst: boolean;
  readonly isLast: boolean;
  readonly promoted: number;
  readonly relegated: number;
}

/**
 * What a rank means at the end of the season. `rank` and `count` leave out each "Sub" and the players who have left. In
 * a small division, a rank can mean both promotion and relegation: then promotion takes precedence.
 */
export function movementAt(
  rank: number,
  count: number,
  { isFirst, isLast, promoted, relegated }: DivisionMovements,
): SeasonMovement {
  if (!isFirst && rank <= promoted) return 'promoted';
  return !isLast && rank > count - relegated ? 'relegated' : 'stayed';
}
