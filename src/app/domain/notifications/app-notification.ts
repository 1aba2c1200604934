import { timeOf } from '../../core/language/text-order';

export type AppNotificationTone = 'info' | 'warning' | 'success';
export type AppNotificationTargetType = 'chat' | 'match' | 'training' | 'training_admin';

interface KindOfNotification {
  /** Lower numbers come first. */
  readonly priority: number;
  readonly tone: AppNotificationTone;
  readonly icon: string;
  readonly targetType: AppNotificationTargetType;
}

export const appNotificationKinds = {
  chat_mention: { priority: 4, tone: 'info', icon: '@', targetType: 'chat' },
  assign_substitute: { priority: 5, tone: 'warning', icon: '🙋', targetType: 'chat' },
  submit_match_result: { priority: 8, tone: 'warning', icon: '⚠️', targetType: 'match' },
  open_match_cancelled: { priority: 8, tone: 'warning', icon: '⚠️', targetType: 'chat' },
  training_join_request_received: { priority: 8, tone: 'warning', icon: '🎓', targetType: 'training_admin' },
  validate_schedule: { priority: 10, tone: 'success', icon: '✅', targetType: 'chat' },
  validate_result: { priority: 10, tone: 'success', icon: '✅', targetType: 'chat' },
  confirm_submitted_result: { priority: 12, tone: 'info', icon: '🏆', targetType: 'match' },
  training_join_request_accepted: { priority: 12, tone: 'success', icon: '✅', targetType: 'training' },
  substitute_assigned_to_me: { priority: 15, tone: 'success', icon: '✅', targetType: 'chat' },
  open_match_left: { priority: 17, tone: 'warning', icon: '↩️', targetType: 'chat' },
  substitute_released: { priority: 17, tone: 'warning', icon: '↩️', targetType: 'match' },
  open_match_joined: { priority: 18, tone: 'success', icon: '🙋', targetType: 'chat' },
  waiting_admin_result: { priority: 18, tone: 'info', icon: '⏳', targetType: 'match' },
  approve_schedule: { priority: 20, tone: 'info', icon: '📅', targetType: 'chat' },
  approve_result: { priority: 20, tone: 'info', icon: '🏆', targetType: 'chat' },
  training_join_request_rejected: { priority: 20, tone: 'info', icon: 'ℹ️', targetType: 'training' },
  open_match_created: { priority: 22, tone: 'info', icon: '🎾', targetType: 'chat' },
  admin_substitute_watch: { priority: 30, tone: 'warning', icon: '🙋', targetType: 'chat' },
} satisfies Record<string, KindOfNotification>;

export type AppNotificationKind = keyof typeof appNotificationKinds;

/** One thing that needs the user's attention. Not stored, but derived from the data of the services. */
export interface AppNotification extends KindOfNotification {
  /** Identifies the notification in the read and deleted marks. */
  readonly id: string;
  readonly kind: AppNotificationKind;
  readonly title: string;
  readonly body: string;
  readonly meta: string;
  readonly createdAt: string;
  readonly read: boolean;
  /** Set if the item may belong to another league than the selected one. */
  readonly leagueId?: string;
  readonly channelId?: string;
  readonly messageId?: string;
  readonly divisionId?: string;
  readonly matchId?: string;
  readonly clubId?: string;
  readonly groupId?: string;
  readonly requestId?: string;
}

/** A notification as its builder returns it. `read` is only set if the source knows it. */
export type FoundNotification = Omit<AppNotification, 'read'> & Partial<Pick<AppNotification, 'read'>>;

export const lookOf = (kind: AppNotificationKind): KindOfNotification & Pick<AppNotification, 'kind'> => ({
  ...appNotificationKinds[kind],
  kind,
});

/** Unread ones first, then by priority, then the newest. Deleted ones are left out. */
export const buildAppNotifications = (
  found: readonly FoundNotification[],
  read: ReadonlySet<string>,
  deleted: ReadonlySet<string>,
): AppNotification[] =>
  found
    .filter(({ id }) => !deleted.has(id))
    .map((notification) => ({ ...notification, read: notification.read || read.has(notification.id) }))
    .sort(
      (a, b) => Number(a.read) - Number(b.read) || a.priority - b.priority || timeOf(b.createdAt) - timeOf(a.createdAt),
    );
