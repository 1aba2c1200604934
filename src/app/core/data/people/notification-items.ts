import { collectionNames } from '../collections';
import type { DocumentQuery } from '../document';

export const itemsOf = (userId: string): string =>
  `${collectionNames.userNotifications}/${userId}/${collectionNames.notificationItems}`;

/** The latest items in a user's inbox. All callers use this query, so that they share one listener. */
export const latestNotificationItems = (userId: string): DocumentQuery => ({
  collection: itemsOf(userId),
  orderBy: [['createdAt', 'desc']],
  limit: 60,
});
