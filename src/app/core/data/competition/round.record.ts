import { localDate } from '../../tools/calendar.rules';
import type { StoredFields } from '../document';
import { number, optionalText, text } from '../stored-values';

export interface Round {
  readonly id: string;
  readonly seasonId: string;
  readonly divisionId: string;
  readonly number: number;
  readonly name: string;
  readonly scheduledDate: string;
}

export const mapRound = (id: string, stored: StoredFields): Round => ({
  id,
  seasonId: text(stored['seasonId']),
  divisionId: text(stored['divisionId']),
  number: number(stored['number'], 1),
  name: text(stored['name'], id),
  scheduledDate: optionalText(stored['scheduledDate']) ?? localDate(new Date()),
});
