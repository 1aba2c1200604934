import { latestFirst } from '../../language/text-order';
import { collectionNames } from '../collections';
import { distinctIds, forId, matching, type RecordReader } from '../record-reader';
import { mapAdminAuditLog, type AdminAuditLog } from '../clubs/admin-audit-log.record';
import { mapAppNotificationState } from './app-notification-state.record';
import { mapUserProfile, type UserProfile } from './user-profile.record';

const { adminAuditLogs, appNotificationStates, users } = collectionNames;

export const userReads = (reader: RecordReader) => ({
  async getUserProfilesByIds(userIds: readonly string[]): Promise<UserProfile[]> {
    return reader.each(users, distinctIds(userIds), mapUserProfile);
  },

  getAppNotificationStatesForUser: forId((userId) =>
    reader.all(matching(appNotificationStates, { userId }), mapAppNotificationState),
  ),

  async getAdminAuditLogsForLeague(leagueId: string, limit = 100): Promise<AdminAuditLog[]> {
    const query = matching(adminAuditLogs, { leagueId });
    const logs = await reader.all(query, mapAdminAuditLog, latestFirst('createdAt'));
    return logs.slice(0, limit);
  },
});
