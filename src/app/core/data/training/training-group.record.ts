/*
 * Turns a stored training group into a typed record with usable defaults. `mapTrainingGroup` first
 * checks the texts that a group can't do without, then fills in the rest, and hands participants
 * and weekly slots to private mappers that drop incomplete entries. One bad entry therefore
 * doesn't cost the whole group.
 */
import type { StoredFields } from '../document';
import { finiteNumber, mapped, oneOf, optionalInstant, trimmed, trimmedText, trimmedTexts } from '../stored-values';
import { mapIsoWeekday, type IsoWeekday } from './training-coach.record';

const trainingLevels = ['beginner', 'intermediate', 'advanced', 'all'] as const;
export type TrainingLevel = (typeof trainingLevels)[number];

const trainingGroupStatuses = ['open', 'full', 'closed', 'archived'] as const;
export type TrainingGroupStatus = (typeof trainingGroupStatuses)[number];

export interface TrainingGroupParticipant {
  readonly userId: string;
  /** The card. Relatives can share an account. */
  readonly playerId?: string;
  readonly displayName: string;
}

export interface TrainingWeeklySlot {
  readonly id: string;
  readonly weekday: IsoWeekday;
  readonly startTime: string;
}

export interface TrainingGroup {
  readonly id: string;
  readonly clubId: string;
  readonly coachId: string;
  readonly name: string;
  /**
   * Required, but any text that is not blank passes: the format is not checked.
   */
  readonly startDate: string;
  readonly endDate?: string;
  readonly coachName: string;
  readonly description?: string;
  readonly level: TrainingLevel;
  readonly courtName: string;
  readonly durationMinutes: number;
  readonly capacity: number;
  readonly acceptedCount: number;
  /**
   * Read independently of `participants`, so the two lists can differ in length. An entry without
   * a display name is missing there, while its user id can still be here.
   */
  readonly participantUserIds: readonly string[];
  readonly participants: readonly TrainingGroupParticipant[];
  readonly weeklySlots: readonly TrainingWeeklySlot[];
  readonly status: TrainingGroupStatus;
  readonly createdAt: string;
  readonly createdByUserId: string;
  readonly updatedAt: string;
  readonly updatedByUserId: string;
}

export function mapTrainingGroup(id: string, stored: StoredFields): TrainingGroup | undefined {
  const clubId = trimmedText(stored['clubId']);
  const coachId = trimmedText(stored['coachId']);
  const name = trimmedText(stored['name']);
  const startDate = trimmedText(stored['startDate']);
  // Any one of these four missing or blank makes the whole group undefined.
  if (!clubId || !coachId || !name || !startDate) return undefined;
  // Read before the record is built because the accepted count can fall back on its length.
  // Repeated ids are kept and counted.
  const participantUserIds = trimmedTexts(stored['participantUserIds']);
  // With `||`, a 0 gets the default just as a missing number or a text does: a duration of 0 or
  // "90" becomes 60 minutes, and a capacity of 0 becomes 1. An accepted count of 0 with two
  // participant ids becomes 2. Negative numbers pass unchanged.
  return {
    id,
    clubId,
    coachId,
    name,
    startDate,
    endDate: trimmedText(stored['endDate']),
    coachName: trimmedText(stored['coachName']) ?? 'Treinador',
    description: trimmedText(stored['description']),
    level: oneOf(trainingLevels, stored['level'], 'all'),
    courtName: trimmed(stored['courtName']),
    durationMinutes: finiteNumber(stored['durationMinutes']) || 60,
    capacity: finiteNumber(stored['capacity']) || 1,
    acceptedCount: finiteNumber(stored['acceptedCount']) || participantUserIds.length,
    participantUserIds,
    participants: mapped(stored['participants'], mapParticipant),
    weeklySlots: mapped(stored['weeklySlots'], mapWeeklySlot),
    status: oneOf(trainingGroupStatuses, stored['status'], 'open'),
    createdAt: optionalInstant(stored['createdAt']) ?? '',
    createdByUserId: trimmed(stored['createdByUserId']),
    updatedAt: optionalInstant(stored['updatedAt']) ?? '',
    updatedByUserId: trimmed(stored['updatedByUserId']),
  };
}

function mapParticipant(stored: StoredFields): TrainingGroupParticipant | undefined {
  const userId = trimmedText(stored['userId']);
  const displayName = trimmedText(stored['displayName']);
  const playerId = trimmedText(stored['playerId']);
  // The spread leaves the `playerId` key out entirely when there is no card, rather than setting
  // it to undefined.
  return userId && displayName ? { userId, ...(playerId && { playerId }), displayName } : undefined;
}

/**
 * A slot needs an id and a start time. With an unusable weekday it is kept, and falls on Monday.
 */
function mapWeeklySlot(stored: StoredFields): TrainingWeeklySlot | undefined {
  const id = trimmedText(stored['id']);
  const startTime = trimmedText(stored['startTime']);
  return id && startTime ? { id, weekday: mapIsoWeekday(stored['weekday']), startTime } : undefined;
}
