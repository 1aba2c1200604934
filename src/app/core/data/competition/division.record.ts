import type { StoredFields } from '../document';
import { number, numbers, text } from '../stored-values';

export interface Division {
  readonly id: string;
  readonly seasonId: string;
  readonly name: string;
  /** The top division is 1. */
  readonly order: number;
  readonly maxPlayers: number;
  /** 0 is Sunday. If the list is empty, the days of the league apply. */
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
