import {
  connectFirestoreEmulator,
  getFirestore,
  initializeFirestore,
  memoryLocalCache,
  persistentLocalCache,
  persistentMultipleTabManager,
  type Firestore,
  type FirestoreSettings,
} from 'firebase/firestore';

import { isBackendConfigured, localBackend, requireAuth, requireBackendApp } from './backend-connection';

let database: Firestore | undefined;

export const getDatabaseOrNull = (): Firestore | null => (isBackendConfigured() ? requireDatabase() : null);

export function requireDatabase(): Firestore {
  if (!database) {
    // Requests wait for the restored sign-in only when the authentication instance exists first.
    requireAuth();
    database = createDatabase();
    if (localBackend) connectFirestoreEmulator(database, localBackend.host, localBackend.port);
  }
  return database;
}

function createDatabase(): Firestore {
  const app = requireBackendApp();
  const settings: (() => FirestoreSettings)[] = [
    () => ({ localCache: persistentLocalCache({ tabManager: persistentMultipleTabManager() }) }),
    () => ({ localCache: memoryLocalCache() }),
  ];
  for (const build of settings) {
    try {
      return initializeFirestore(app, build());
    } catch {
      // This cache cannot be set up here; the next one asks for less.
    }
  }
  return getFirestore(app);
}
