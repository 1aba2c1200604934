import { collectionNames } from '../collections';
import type { DocumentQuery } from '../document';

/** The latest that the server has written into the user's inbox. Who asks for any of it follows the same query. */
export const latestNotificationItems = (userId: string): DocumentQuery => ({
  collection: `${collectionNames.userNotifications}/${userId}/${collectionNames.notificationItems}`,
  orderBy: [['createdAt', 'desc']],
  limit: 60,
});
