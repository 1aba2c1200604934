import { inject, signal, untracked, type Signal } from '@angular/core';

import type { AppNotificationStatus } from '../../core/data/people/app-notification-state.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { injectDataService } from '../../core/data/lazy-data-service';
import { safeLocalStorage } from '../../core/tools/storage';
import { nowText } from '../../core/tools/time';

type IdSet = ReadonlySet<string>;

const notificationReadStorageKey = 'tovalo.notifications.readIds.v1';
const notificationDeletedStorageKey = 'tovalo.notifications.deletedIds.v1';

const globalKeys: Readonly<Record<AppNotificationStatus, string>> = {
  read: notificationReadStorageKey,
  deleted: notificationDeletedStorageKey,
};

export const getUserNotificationStorageKey = (kind: AppNotificationStatus, userId: string, leagueId: string): string =>
  `tovalo.notifications.${kind}Ids.${userId}.${leagueId}.v1`;

/** How much the clock of a device may be wrong, in milliseconds: two days. */
const clockError = 2 * 86_400_000;

function loadNotificationIdSet(key: string): IdSet {
  try {
    const ids: unknown = JSON.parse(safeLocalStorage.read(key) ?? '[]');
    return new Set(Array.isArray(ids) ? ids.filter((id) => typeof id === 'string') : []);
  } catch {
    // The stored text is not valid JSON. Treat it as empty.
    return new Set();
  }
}

/** Keeps the ids that another tab has stored. The server is only asked for new ones. */
const persistNotificationIdSet = (key: string, ids: IdSet): void =>
  safeLocalStorage.write(key, JSON.stringify([...new Set([...loadNotificationIdSet(key), ...ids])]));

/** The notifications that the user has read or deleted, stored on this device and on the server. */
export function marksTopic(currentUserId: Signal<string>, currentLeagueId: Signal<string>) {
  const reader = inject(FirebaseReadService);
  const dataService = injectDataService();
  const read = signal(loadNotificationIdSet(notificationReadStorageKey));
  const deleted = signal(loadNotificationIdSet(notificationDeletedStorageKey));
  const cells = { read, deleted };
  /** The user and league whose stored marks are loaded or loading. */
  let loadedKey = '';
  /** The time from which on the server may have marks that are missing here. */
  let missingSince: string | undefined;

  function persistCurrentUserNotificationIdSet(kind: AppNotificationStatus): void {
    const [userId, leagueId] = [untracked(currentUserId), untracked(currentLeagueId)];
    const key = userId && leagueId ? getUserNotificationStorageKey(kind, userId, leagueId) : globalKeys[kind];
    persistNotificationIdSet(key, untracked(cells[kind]));
  }

  /** Stores a mark for the user's other devices. Ignores errors, because this device already has the mark. */
  async function persistNotificationStateToFirebase(
    notificationId: string,
    status: AppNotificationStatus,
  ): Promise<void> {
    const [userId, leagueId] = [untracked(currentUserId), untracked(currentLeagueId)];
    if (!userId || !leagueId) return;
    try {
      await (await dataService()).upsertAppNotificationState({ userId, leagueId, notificationId, status });
    } catch {
      // The user's other devices don't get this mark.
    }
  }

  function markNotificationAsRead(id: string): void {
    if (untracked(read).has(id)) return;
    read.update((ids) => new Set(ids).add(id));
    persistCurrentUserNotificationIdSet('read');
    void persistNotificationStateToFirebase(id, 'read');
  }

  function markNotificationAsDeleted(id: string): void {
    deleted.update((ids) => new Set(ids).add(id));
    read.update((ids) => without(ids, new Set([id])));
    persistCurrentUserNotificationIdSet('read');
    persistCurrentUserNotificationIdSet('deleted');
    void persistNotificationStateToFirebase(id, 'deleted');
  }

  function take(readIds: Iterable<string>, deletedIds: Iterable<string>): void {
    deleted.set(new Set(deletedIds));
    read.set(without(new Set(readIds), untracked(deleted)));
    persistCurrentUserNotificationIdSet('read');
    persistCurrentUserNotificationIdSet('deleted');
  }

  async function ensurePersistedNotificationStateForUser(userId: string, leagueId: string): Promise<void> {
    const [user, league] = [userId.trim(), leagueId.trim()];
    const key = user && league && `${user}::${league}`;
    if (key === loadedKey) return;
    const isSameUser = user !== '' && loadedKey.startsWith(`${user}::`);
    loadedKey = key;
    if (!key) return;

    const storedHere = (kind: AppNotificationStatus) => [
      ...loadNotificationIdSet(globalKeys[kind]),
      ...loadNotificationIdSet(getUserNotificationStorageKey(kind, user, league)),
    ];
    // A tap on a notification can mark it as read and open another league at once.
    const known = (kind: AppNotificationStatus) => (isSameUser ? untracked(cells[kind]) : []);
    take([...known('read'), ...storedHere('read')], [...known('deleted'), ...storedHere('deleted')]);
    const [sinceKey, begun] = [`tovalo.notifications.since.${user}.${league}.v1`, nowText()];
    const since = isSameUser && missingSince ? missingSince : safeLocalStorage.read(sinceKey);
    missingSince = since;
    try {
      // This device keeps all marks, also when the league changes, so it only asks for new ones.
      const states = since
        ? await reader.getAppNotificationStatesSince(user, new Date(Date.parse(since) - clockError))
        : await reader.getAppNotificationStatesForUser(user);
      if (loadedKey !== key) return;
      // Marks apply in all leagues, since some notifications show in all of them.
      const marked = (status: AppNotificationStatus) =>
        states.filter((state) => state.status === status).map((state) => state.notificationId);
      take([...untracked(read), ...marked('read')], [...untracked(deleted), ...marked('deleted')]);
      missingSince = begun;
      const isKept = (['read', 'deleted'] as const).every((kind) => {
        const stored = loadNotificationIdSet(getUserNotificationStorageKey(kind, user, league));
        return [...untracked(cells[kind])].every((id) => stored.has(id));
      });
      // If the storage is full, the next start needs all marks again.
      safeLocalStorage.write(sinceKey, isKept ? begun : undefined);
    } catch {
      if (loadedKey === key) loadedKey = `${user}::`;
    }
  }

  return {
    read: read.asReadonly(),
    deleted: deleted.asReadonly(),
    markNotificationAsRead,
    markNotificationAsDeleted,
    ensurePersistedNotificationStateForUser,
  };
}

const without = (ids: IdSet, dropped: IdSet): IdSet => new Set([...ids].filter((id) => !dropped.has(id)));
