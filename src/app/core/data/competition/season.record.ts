import { nowText } from '../../tools/time';
import { localDate } from '../../tools/calendar.rules';
import type { StoredFields } from '../document';
import { instant, oneOf, optionalText, text, trimmedText } from '../stored-values';

export const seasonStatuses = ['draft', 'active', 'closed'] as const;
type SeasonStatus = (typeof seasonStatuses)[number];

export interface Season {
  readonly id: string;
  readonly leagueId: string;
  readonly name: string;
  readonly status: SeasonStatus;
  readonly startDate: string;
  readonly endDate?: string;
  readonly createdAt: string;
  readonly rosterLockedAt?: string;
  readonly rosterLockedByUserId?: string;
  readonly rosterLockedByName?: string;
}

export const mapSeason = (id: string, stored: StoredFields): Season => ({
  id,
  leagueId: text(stored['leagueId']),
  name: text(stored['name'], id),
  status: oneOf(seasonStatuses, stored['status'], 'draft'),
  startDate: optionalText(stored['startDate']) ?? localDate(new Date()),
  endDate: optionalText(stored['endDate']),
  createdAt: optionalText(stored['createdAt']) ?? nowText(),
  rosterLockedAt: instant(stored['rosterLockedAt']),
  rosterLockedByUserId: trimmedText(stored['rosterLockedByUserId']),
  rosterLockedByName: trimmedText(stored['rosterLockedByName']),
});
