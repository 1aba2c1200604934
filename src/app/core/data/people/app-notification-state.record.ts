export const appNotificationStatuses = ['read', 'deleted'] as const;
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
