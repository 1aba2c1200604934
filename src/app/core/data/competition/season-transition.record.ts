export const seasonMovements = ['promoted', 'stayed', 'relegated'] as const;
export type SeasonMovement = (typeof seasonMovements)[number];

export interface SeasonTransitionPlayerMovement {
  readonly playerId: string;
  readonly playerName: string;
  readonly movement: SeasonMovement;
  readonly fromDivisionNumber: number;
  readonly toDivisionNumber: number;
}

export type SeasonTransitionDivisionSummary = { readonly divisionNumber: number } & Readonly<
  Record<SeasonMovement, readonly SeasonTransitionPlayerMovement[]>
>;

/** Who moved where when the league's last season closed. */
export interface SeasonTransitionSummary {
  readonly fromSeasonId: string;
  readonly toSeasonId: string;
  readonly divisions: readonly SeasonTransitionDivisionSummary[];
  readonly totals: Readonly<Record<SeasonMovement, number>>;
}
