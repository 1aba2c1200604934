/*
 * Turns a stored notification about a class into a typed record, or into undefined if its kind is
 * unknown or one of its user, club and group ids is missing.
 */
import type { StoredFields } from '../document';
import { oneOf, optionalInstant, trimmed, trimmedText } from '../stored-values';

const trainingNotificationKinds = [
  'training_join_request_received',
  'training_join_request_accepted',
  'training_join_request_rejected',
] as const;
export type TrainingNotificationKind = (typeof trainingNotificationKinds)[number];

export interface TrainingNotification {
  readonly id: string;
  readonly kind: TrainingNotificationKind;
  readonly userId: string;
  readonly clubId: string;
  readonly groupId: string;
  readonly requestId?: string;
  /** The player of the class, if several players share the account. */
  readonly playerName?: string;
  /** True if the player lost a spot in the class, false if a request to join was rejected. */
  readonly hadPlace: boolean;
  readonly title: string;
  readonly body: string;
  readonly createdAt: string;
}

export function mapTrainingNotification(id: string, stored: StoredFields): TrainingNotification | undefined {
  // No fallback is passed, so an unknown kind gives undefined and the notification is dropped
  // below. A kind added to the stored data must also be added to the list above to get through.
  const kind = oneOf(trainingNotificationKinds, stored['kind']);
  const userId = trimmedText(stored['userId']);
  const clubId = trimmedText(stored['clubId']);
  const groupId = trimmedText(stored['groupId']);
  if (!kind || !userId || !clubId || !groupId) return undefined;
  // The body comes from `body`, or from `preview` if that is blank: { body: ' ', preview: 'Olá' }
  // gives "Olá". With neither, it is "".
  return {
    id,
    kind,
    userId,
    clubId,
    groupId,
    requestId: trimmedText(stored['requestId']),
    playerName: trimmedText(stored['playerName']),
    hadPlace: stored['hadPlace'] === true,
    title: trimmed(stored['title']),
    body: trimmedText(stored['body']) ?? trimmed(stored['preview']),
    createdAt: optionalInstant(stored['createdAt']) ?? '',
  };
}
