import type { StoredFields } from '../document';
import { adjustmentTriggers, type AdjustmentTrigger } from '../leagues/league-structure.record';
import { fieldsOf, number, oneOf, optionalList, optionalText, text } from '../stored-values';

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

export function mapPenalty(id: string, stored: StoredFields): Penalty {
  const adjustments = mapPenaltyAdjustments(id, stored['adjustments'], stored['value']);
  return {
    id,
    divisionId: text(stored['divisionId']),
    playerId: text(stored['playerId']),
    adjustments,
    value:
      adjustments.length > 0
        ? adjustments.reduce((sum, { pointsDelta }) => sum + pointsDelta, 0)
        : number(stored['value']),
    updatedAt: optionalText(stored['updatedAt']),
  };
}

function mapPenaltyAdjustments(penaltyId: string, stored: unknown, value: unknown): PenaltyAdjustment[] {
  const adjustments = optionalList(stored);
  return adjustments
    ? adjustments.map((item, index) =>
        mapPenaltyAdjustment(`${penaltyId}-adjustment-${index + 1}`, fieldsOf(item) ?? {}),
      )
    : earlierAdjustments(penaltyId, number(value));
}

const mapPenaltyAdjustment = (id: string, stored: StoredFields): PenaltyAdjustment => ({
  id: text(stored['id'], id),
  ruleId: optionalText(stored['ruleId']),
  ruleName: text(stored['ruleName'], 'Adjustment'),
  description: optionalText(stored['description']),
  trigger: oneOf(adjustmentTriggers, stored['trigger']),
  pointsDelta: number(stored['pointsDelta']),
  appliedAt: optionalText(stored['appliedAt']),
});

/** The adjustments of an older penalty, which stores only their sum. */
const earlierAdjustments = (penaltyId: string, pointsDelta: number): PenaltyAdjustment[] =>
  pointsDelta
    ? [
        {
          id: `${penaltyId}-legacy-adjustment`,
          ruleName: 'Legacy adjustment',
          description: 'Imported from previous single-value penalty model.',
          trigger: 'manual',
          pointsDelta,
        },
      ]
    : [];
