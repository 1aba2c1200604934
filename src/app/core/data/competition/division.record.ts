import type { StoredFields } from '../document';
import { number, numbers, text } from '../stored-values';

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

export const mapDivision = (id: string, stored: StoredFields): Division => ({
  id,
  seasonId: text(stored['seasonId']),
  name: text(stored['name'], id),
  order: number(stored['order'], 1),
  maxPlayers: number(stored['maxPlayers'], 8),
  preferredDaysOfWeek: numbers(stored['preferredDaysOfWeek']),
});
