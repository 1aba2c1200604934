import type { StoredFields } from '../document';
import { fieldsOf, list, number, oneOf, text } from '../stored-values';

const seasonMovements = ['promoted', 'stayed', 'relegated'] as const;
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

/** Promotions and relegations at the end of the league's last season. */
export interface SeasonTransitionSummary {
  readonly fromSeasonId: string;
  readonly toSeasonId: string;
  readonly divisions: readonly SeasonTransitionDivisionSummary[];
  readonly totals: Readonly<Record<SeasonMovement, number>>;
}

export function mapSeasonTransitionSummary(stored: StoredFields): SeasonTransitionSummary {
  const totals = fieldsOf(stored['totals']);
  return {
    fromSeasonId: text(stored['fromSeasonId']),
    toSeasonId: text(stored['toSeasonId']),
    divisions: list(stored['divisions']).map(mapSeasonTransitionDivisionSummary),
    totals: {
      promoted: number(totals?.['promoted']),
      stayed: number(totals?.['stayed']),
      relegated: number(totals?.['relegated']),
    },
  };
}

function mapSeasonTransitionDivisionSummary(value: unknown): SeasonTransitionDivisionSummary {
  const stored = fieldsOf(value);
  return {
    divisionNumber: number(stored?.['divisionNumber']),
    promoted: list(stored?.['promoted']).map(mapSeasonTransitionPlayerMovement),
    stayed: list(stored?.['stayed']).map(mapSeasonTransitionPlayerMovement),
    relegated: list(stored?.['relegated']).map(mapSeasonTransitionPlayerMovement),
  };
}

function mapSeasonTransitionPlayerMovement(value: unknown): SeasonTransitionPlayerMovement {
  const stored = fieldsOf(value);
  return {
    playerId: text(stored?.['playerId']),
    playerName: text(stored?.['playerName']),
    movement: oneOf(seasonMovements, stored?.['movement'], 'stayed'),
    fromDivisionNumber: number(stored?.['fromDivisionNumber']),
    toDivisionNumber: number(stored?.['toDivisionNumber']),
  };
}
