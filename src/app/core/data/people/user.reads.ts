import { latestFirst } from '../../language/text-order';
import { collectionNames } from '../collections';
import type { LiveSource } from '../live-records';
import { optionalInstant } from '../stored-values';
import { distinctIds, forId, matching, type RecordReader } from '../record-reader';
import { mapAdminAuditLog, type AdminAuditLog } from '../clubs/admin-audit-log.record';
import { mapAppNotificationState } from './app-notification-state.record';
import {
  itemsOf,
  latestNotificationItems,
  notificationItemMappers,
  type NotificationItemKind,
  type NotificationItems,
} from './notification-items';
import { mapUserProfile, type UserProfile } from './user-profile.record';

const { adminAuditLogs, appNotificationStates, users } = collectionNames;

export const userReads = (reader: RecordReader) => ({
  followUserProfiles:
    (userIds: readonly string[]): LiveSource<UserProfile[], Error> =>
    (found, failed) => {
      const profiles = new Map<string, UserProfile | undefined>();
      const emit = () => {
        if (profiles.size === userIds.length) found([...profiles.values()].filter((one) => one !== undefined));
      };
      if (userIds.length === 0) emit();
      const stops = userIds.map((id) =>
        reader.followOne(
          users,
          id,
          mapUserProfile,
        )((profile) => {
          profiles.set(id, profile);
          emit();
        }, failed),
      );
      return () => stops.forEach((stop) => stop());
    },

  async getUserProfilesByIds(userIds: readonly string[]): Promise<UserProfile[]> {
    return reader.each(users, distinctIds(userIds), mapUserProfile);
  },

  getAppNotificationStatesForUser: forId((userId) =>
    reader.all(matching(appNotificationStates, { userId }), mapAppNotificationState),
  ),

  /** Only the states that were stored since then. */
  getAppNotificationStatesSince: (userId: string, since: Date) =>
    reader.all(
      matching(appNotificationStates, { userId }, ['firestoreUpdatedAt', '>', since]),
      mapAppNotificationState,
    ),

  /** The last pause. The server pauses users who send far too much. */
  getPause: (userId: string) =>
    reader.one(itemsOf(userId), 'pause', (_, stored) => ({
      end: optionalInstant(stored['forgetAt']),
      /** Whether the user can still send texts. */
      isForFiles: stored['isForFiles'] === true,
    })),

  followNotificationItems:
    <Kind extends NotificationItemKind>(userId: string, kind: Kind): LiveSource<NotificationItems[Kind][], Error> =>
    (found, failed) =>
      reader.followAll({ queries: [latestNotificationItems(userId)], map: notificationItemMappers[kind] })(
        (items) => found(items.filter((item) => item !== undefined)),
        failed,
      ),

  async getAdminAuditLogsForLeague(leagueId: string, limit = 100): Promise<AdminAuditLog[]> {
    const query = { ...matching(adminAuditLogs, { leagueId }), orderBy: [['createdAt', 'desc']], limit } as const;
    return reader.all(query, mapAdminAuditLog, latestFirst('createdAt'));
  },
});
