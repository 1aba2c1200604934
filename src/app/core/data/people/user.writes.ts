import { callServerFunction } from '../../connection/server-functions';
import { nowText } from '../../tools/time';
import { uniqueId } from '../../tools/unique-id';
import { collectionNames, documentIds, userPath } from '../collections';
import { fieldDeletion, serverTime, type DocumentWrite } from '../document';
import type { DocumentStore } from '../document-store';
import { filled, only, replace, type WithDefaults, type Payload } from '../write-values';
import type { AdminAuditLog } from '../clubs/admin-audit-log.record';
import type { AppNotificationState } from './app-notification-state.record';
import type { PushToken } from './push-token.record';
import type { UserGender, UserProfile } from './user-profile.record';

const pushTokenPath = (userId: string, tokenId: string): string => `${userPath(userId)}/pushTokens/${tokenId}`;

type GenderChange = { readonly gender: UserGender; readonly targetUserId?: string } & (
  { readonly clubId?: undefined } | { readonly clubId: string; readonly clubPlayerId: string }
);

/** Club invites are logged with their own entity type, which `mapAdminAuditLog` reads as "league". */
export type AdminAuditEntry = Omit<
  WithDefaults<AdminAuditLog, 'before' | 'after' | 'createdAt'>,
  'id' | 'entityType'
> & {
  readonly entityType: AdminAuditLog['entityType'] | 'clubInvite';
};

export const userWrites = (store: DocumentStore) => ({
  upsertUserProfile: (profile: Pick<UserProfile, 'id'> & Partial<UserProfile>): Promise<void> =>
    store.write(userPath(profile.id), { ...profile, updatedAt: serverTime }),

  upsertPushToken: ({
    userId,
    tokenId,
    token,
    platform,
  }: Omit<PushToken, 'enabled'> & { readonly tokenId: string }): Promise<void> => {
    const registration: PushToken = { userId, token, platform, enabled: true };
    return store.commit([replace(pushTokenPath(userId, tokenId), { ...registration, updatedAt: serverTime })]);
  },

  deletePushToken: (userId: string, tokenId: string): Promise<void> => store.remove(pushTokenPath(userId, tokenId)),

  upsertAppNotificationState({
    userId,
    leagueId,
    notificationId,
    status,
  }: Pick<AppNotificationState, 'userId' | 'leagueId' | 'notificationId' | 'status'>): Promise<void> {
    const now = nowText();
    const id = documentIds.appNotificationState(userId, notificationId);
    return store.write(`${collectionNames.appNotificationStates}/${id}`, {
      id,
      userId,
      leagueId,
      notificationId,
      status,
      ...(status === 'read' ? { readAt: now, deletedAt: fieldDeletion } : { deletedAt: now }),
      createdAt: now,
      updatedAt: now,
      firestoreUpdatedAt: serverTime,
    } satisfies Payload<Omit<AppNotificationState, 'readAt'>>);
  },

  /** No page calls this. */
  createAdminAuditLog: (entry: AdminAuditEntry): Promise<void> => store.commit([auditWrite(entry)]),

  /** Stores the gender in the user's profile, or on a card if `clubId` is given. The server copies it to the other. */
  async syncPlayerGender(change: GenderChange): Promise<void> {
    await callServerFunction('syncPlayerGender', change);
  },
});

export const auditWrite = (entry: AdminAuditEntry): DocumentWrite =>
  replace(`${collectionNames.adminAuditLogs}/${uniqueId()}`, {
    ...only(entry, 'leagueId', 'actorUserId', 'action', 'entityType', 'entityId', 'before', 'after'),
    ...filled(entry, 'actorName', 'entityLabel', 'targetUserId', 'targetUserName', 'metadata'),
    createdAt: entry.createdAt ?? nowText(),
    firestoreCreatedAt: serverTime,
  } satisfies Payload<AdminAuditLog, 'id'>);
