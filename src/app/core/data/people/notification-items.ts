import { collectionNames } from '../collections';
import type { DocumentQuery, StoredFields } from '../document';
import { mapSubstituteRelease, type SubstituteRelease } from '../matches/substitute-release.record';

export const itemsOf = (userId: string): string =>
  `${collectionNames.userNotifications}/${userId}/${collectionNames.notificationItems}`;

/** The latest items in a user's inbox. All callers use this query, so that they share one listener. */
export const latestNotificationItems = (userId: string): DocumentQuery => ({
  collection: itemsOf(userId),
  orderBy: [['createdAt', 'desc']],
  limit: 60,
});

/** The records in an inbox, by kind. The services for friendly matches and training read theirs. */
export interface NotificationItems {
  readonly substitute_released: SubstituteRelease;
}
export type NotificationItemKind = keyof NotificationItems;

export const notificationItemMappers: {
  readonly [Kind in NotificationItemKind]: (id: string, stored: StoredFields) => NotificationItems[Kind] | undefined;
} = { substitute_released: mapSubstituteRelease };
