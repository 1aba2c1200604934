/*
 * Turns a stored coach document into a typed record, replacing unusable optional values with
 * defaults. `mapTrainingCoach` rejects a document without its essential texts, and passes the two
 * nested lists to private mappers that drop unusable entries one by one. The weekday reader is
 * exported because the weekly slots of groups use it too.
 */
import type { StoredFields } from '../document';
import { calendarDate, mapped, numeric, oneOf, optionalInstant, trimmed, trimmedText } from '../stored-values';

/** Monday is 1, Sunday 7. */
export const isoWeekdays = [1, 2, 3, 4, 5, 6, 7] as const;
export type IsoWeekday = (typeof isoWeekdays)[number];

export interface CoachAvailability {
  readonly id: string;
  readonly weekday: IsoWeekday;
  /**
   * Trimmed and not blank, but the format is not checked.
   */
  readonly startTime: string;
  readonly endTime: string;
}

/** A day on which the coach is not available. */
export interface CoachUnavailability {
  readonly date: string;
  readonly kind: 'vacation' | 'unavailable';
}

const trainingCoachStatuses = ['draft', 'active', 'archived'] as const;
export type TrainingCoachStatus = (typeof trainingCoachStatuses)[number];

export interface TrainingCoach {
  readonly id: string;
  readonly clubId: string;
  readonly name: string;
  readonly description: string;
  readonly photoUrl?: string;
  readonly photoStoragePath?: string;
  readonly availability: readonly CoachAvailability[];
  readonly unavailability: readonly CoachUnavailability[];
  readonly status: TrainingCoachStatus;
  /**
   * Empty if no time is stored. A stored text is kept as it is, even if it is not a time.
   */
  readonly createdAt: string;
  readonly createdByUserId: string;
  readonly updatedAt: string;
  readonly updatedByUserId: string;
}

export function mapTrainingCoach(id: string, stored: StoredFields): TrainingCoach | undefined {
  const clubId = trimmedText(stored['clubId']);
  const name = trimmedText(stored['name']);
  // A coach without a club or a name is treated as no coach at all, so callers must handle
  // undefined.
  if (!clubId || !name) return undefined;
  // Comparing the unavailable dates as texts puts them in calendar order, because `calendarDate`
  // admits only the form yyyy-mm-dd. An unknown status reads as active.
  return {
    id,
    clubId,
    name,
    description: trimmed(stored['description']),
    photoUrl: trimmedText(stored['photoUrl']),
    photoStoragePath: trimmedText(stored['photoStoragePath']),
    availability: mapped(stored['availability'], mapCoachAvailability),
    unavailability: mapped(stored['unavailability'], mapCoachUnavailability).sort((a, b) =>
      a.date < b.date ? -1 : a.date > b.date ? 1 : 0,
    ),
    status: oneOf(trainingCoachStatuses, stored['status'], 'active'),
    createdAt: optionalInstant(stored['createdAt']) ?? '',
    createdByUserId: trimmed(stored['createdByUserId']),
    updatedAt: optionalInstant(stored['updatedAt']) ?? '',
    updatedByUserId: trimmed(stored['updatedByUserId']),
  };
}

/**
 * Accepts numbers stored as text, so "3" gives 3. Anything outside 1 to 7, such as 0, 8 or a
 * missing value, reads as Monday.
 */
export const mapIsoWeekday = (value: unknown): IsoWeekday => oneOf(isoWeekdays, numeric(value), 1);

/**
 * A blank id or time drops the entry, but an unusable weekday doesn't: it moves the entry to
 * Monday.
 */
function mapCoachAvailability(stored: StoredFields): CoachAvailability | undefined {
  const id = trimmedText(stored['id']);
  const startTime = trimmedText(stored['startTime']);
  const endTime = trimmedText(stored['endTime']);
  return id && startTime && endTime ? { id, weekday: mapIsoWeekday(stored['weekday']), startTime, endTime } : undefined;
}

/**
 * Trims before checking the format: " 2030-05-04 " is kept, while "2030-5-4" drops the entry. Any
 * kind other than vacation reads as unavailable.
 */
function mapCoachUnavailability(stored: StoredFields): CoachUnavailability | undefined {
  const date = calendarDate(trimmed(stored['date']));
  return date ? { date, kind: stored['kind'] === 'vacation' ? 'vacation' : 'unavailable' } : undefined;
}
