import { collectionNames } from '../collections';
import type { DocumentQuery } from '../document';

/** The latest items in a user's inbox. All callers use this query, so that they share one listener. */
export const latestNotificationItems = (userId: string): DocumentQuery => ({
  collection: `${collectionNames.userNotifications}/${userId}/${collectionNames.notificationItems}`,
  orderBy: [['createdAt', 'desc']],
  limit: 60,
});
