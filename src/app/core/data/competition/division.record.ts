export interface Division {
  readonly id: string;
  readonly seasonId: string;
  readonly name: string;
  /** The top division is 1. */
  readonly order: number;
  readonly maxPlayers: number;
  /** From Sunday (0) on; without any, the league's own days count. */
  readonly preferredDaysOfWeek: readonly number[];
}
