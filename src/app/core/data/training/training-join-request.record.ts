/*
 * Turns a stored request to join a class into a typed record. The club, group and user are
 * required, and the other fields fall back to defaults or stay undefined.
 */
import type { StoredFields } from '../document';
import { finiteNumber, oneOf, optionalInstant, trimmed, trimmedText } from '../stored-values';

const trainingJoinRequestStatuses = ['pending', 'accepted', 'rejected', 'withdrawn'] as const;
export type TrainingJoinRequestStatus = (typeof trainingJoinRequestStatuses)[number];

export interface TrainingJoinRequest {
  readonly id: string;
  readonly clubId: string;
  readonly groupId: string;
  readonly userId: string;
  /** The card. Relatives can share an account. */
  readonly playerId?: string;
  readonly coachId: string;
  /**
   * Falls back to a generic Portuguese word for a player, so it is not blank.
   */
  readonly displayName: string;
  readonly email?: string;
  readonly status: TrainingJoinRequestStatus;
  /** The club has disabled the player's account. The request can't be accepted until the account is enabled again. */
  readonly accountDisabled: boolean;
  readonly requestedAt: string;
  /**
   * Reads as 1 if the stored count is missing, 0 or not a finite number.
   */
  readonly requestCount: number;
  /**
   * Stays undefined without a stored time, unlike `requestedAt` and `updatedAt`, which become "".
   */
  readonly resolvedAt?: string;
  readonly resolvedByUserId?: string;
  readonly updatedAt: string;
}

export function mapTrainingJoinRequest(id: string, stored: StoredFields): TrainingJoinRequest | undefined {
  const clubId = trimmedText(stored['clubId']);
  const groupId = trimmedText(stored['groupId']);
  const userId = trimmedText(stored['userId']);
  // Without all three ids the request is dropped. A missing coach is tolerated and reads as "".
  if (!clubId || !groupId || !userId) return undefined;
  // An unknown status reads as pending. The account counts as disabled only for the boolean true,
  // so the text "true" gives false.
  return {
    id,
    clubId,
    groupId,
    userId,
    playerId: trimmedText(stored['playerId']),
    coachId: trimmed(stored['coachId']),
    displayName: trimmedText(stored['displayName']) ?? 'Jogador',
    email: trimmedText(stored['email']),
    status: oneOf(trainingJoinRequestStatuses, stored['status'], 'pending'),
    accountDisabled: stored['accountDisabled'] === true,
    requestedAt: optionalInstant(stored['requestedAt']) ?? '',
    requestCount: finiteNumber(stored['requestCount']) || 1,
    resolvedAt: optionalInstant(stored['resolvedAt']),
    resolvedByUserId: trimmedText(stored['resolvedByUserId']),
    updatedAt: optionalInstant(stored['updatedAt']) ?? '',
  };
}
