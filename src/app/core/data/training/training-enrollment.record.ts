/*
 * Turns a stored enrollment into a typed record, or into undefined if it can't be tied to a club,
 * a group and a user.
 */
import type { StoredFields } from '../document';
import { optionalInstant, trimmed, trimmedText } from '../stored-values';

export interface TrainingEnrollment {
  readonly id: string;
  readonly clubId: string;
  readonly groupId: string;
  readonly userId: string;
  readonly coachId: string;
  readonly status: 'active' | 'cancelled';
  readonly joinedAt: string;
  readonly updatedAt: string;
}

export function mapTrainingEnrollment(id: string, stored: StoredFields): TrainingEnrollment | undefined {
  const clubId = trimmedText(stored['clubId']);
  const groupId = trimmedText(stored['groupId']);
  const userId = trimmedText(stored['userId']);
  if (!clubId || !groupId || !userId) return undefined;
  // A missing coach reads as "". Any status other than the exact text "cancelled" counts as
  // active, including a missing one.
  return {
    id,
    clubId,
    groupId,
    userId,
    coachId: trimmed(stored['coachId']),
    status: stored['status'] === 'cancelled' ? 'cancelled' : 'active',
    joinedAt: optionalInstant(stored['joinedAt']) ?? '',
    updatedAt: optionalInstant(stored['updatedAt']) ?? '',
  };
}
