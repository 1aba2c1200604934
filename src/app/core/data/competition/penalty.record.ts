import type { AdjustmentTrigger } from '../leagues/league-structure.record';

export interface PenaltyAdjustment {
  readonly id: string;
  readonly ruleId?: string;
  readonly ruleName: string;
  readonly description?: string;
  readonly trigger?: AdjustmentTrigger;
  readonly pointsDelta: number;
  readonly appliedAt?: string;
}

/** The points given to or taken from one player of a division. */
export interface Penalty {
  readonly id: string;
  readonly divisionId: string;
  readonly playerId: string;
  readonly adjustments: readonly PenaltyAdjustment[];
  readonly value: number;
  readonly updatedAt?: string;
}
