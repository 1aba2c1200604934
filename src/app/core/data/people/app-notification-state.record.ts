import { nowText } from '../../tools/time';
import type { StoredFields } from '../document';
import { instant, oneOf, text } from '../stored-values';

const appNotificationStatuses = ['read', 'deleted'] as const;
export type AppNotificationStatus = (typeof appNotificationStatuses)[number];

/** What a user did with one item of the inbox. */
export interface AppNotificationState {
  readonly id: string;
  readonly userId: string;
  readonly leagueId: string;
  readonly notificationId: string;
  readonly status: AppNotificationStatus;
  readonly createdAt: string;
  readonly updatedAt: string;
  readonly readAt?: string;
  readonly deletedAt?: string;
}

export function mapAppNotificationState(id: string, stored: StoredFields): AppNotificationState {
  const now = nowText();
  return {
    id,
    userId: text(stored['userId']),
    leagueId: text(stored['leagueId']),
    notificationId: text(stored['notificationId'], id),
    status: oneOf(appNotificationStatuses, stored['status'], 'read'),
    createdAt: instant(stored['createdAt']) ?? now,
    updatedAt: instant(stored['updatedAt']) ?? now,
    readAt: instant(stored['readAt']),
    deletedAt: instant(stored['deletedAt']),
  };
}
