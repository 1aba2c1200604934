import { onLog, type FirebaseApp } from 'firebase/app';
import { beforeAuthStateChanged } from 'firebase/auth';
import {
  clearIndexedDbPersistence,
  collection,
  connectFirestoreEmulator,
  disableNetwork,
  doc,
  enableNetwork,
  getDocFromServer,
  getDocsFromCache,
  getFirestore,
  initializeFirestore,
  limit,
  persistentLocalCache,
  query,
  setLogLevel,
  terminate,
  type Firestore,
} from 'firebase/firestore';

import { allStored } from './being-stored';
import { setDefaultProbe } from './caught-up';
import { requireAuth, requireBackendApp } from './accounts';
import { cacheOwnerKey, discardCache, isBackendConfigured, localBackend } from './backend-connection';
import { inTurn } from '../tools/in-turn';
import { safeLocalStorage } from '../tools/storage';
import { pause } from '../tools/time';

let database: Firestore | undefined;
let reader: string | undefined;
let followsUser = false;
const takeTurn = inTurn();

export const getDatabaseOrNull = (): Firestore | null => (isBackendConfigured() ? requireDatabase() : null);

function requireDatabase(): Firestore {
  database ??= createDatabase(getFirestore);
  return database;
}

/**
 * Time in the background, in milliseconds, after which the app reconnects. Phones silently close the connections of
 * hidden apps, and the SDK would notice that only after half a minute.
 */
const reconnectsAfter = 5000;
let hiddenSince = Infinity;
let reconnecting: Promise<void> = Promise.resolve();
/**
 * Returns the promise of the last reconnect. If a read fails and this function returns another promise than at the
 * start of the read, the reconnect has interrupted the read, which can be repeated.
 */
export const connectionInUse = (): Promise<void> => reconnecting;

document.addEventListener('visibilitychange', () => {
  if (document.hidden) {
    hiddenSince = Date.now();
  } else if (database && Date.now() - hiddenSince > reconnectsAfter) {
    const current = database;
    reconnecting = disableNetwork(current).then(() => enableNetwork(current));
    reconnecting.catch(() => undefined);
  }
});

/**
 * Opens the database for this user. After a change of user, it opens a new instance, because the SDK has cached data of
 * the previous user in the old one.
 */
export const openDatabaseFor = (userId: string | undefined): Promise<Firestore> =>
  takeTurn('database', async () => {
    if (database && reader === userId) return database;
    if (database) await close(database);
    reader = userId;
    database = await openWithCache(userId);
    storeBeforeUserLeaves();
    return requireDatabase();
  });

/**
 * Opens the cache on the device, so that a query that was read less than half an hour ago only costs what has changed.
 * Returns undefined if another tab uses it, or if it is not of this user. It is then deleted, and used from the next
 * start on: the first sign-in would take a second longer with it.
 */
async function openWithCache(userId: string | undefined): Promise<Firestore | undefined> {
  if (userId && safeLocalStorage.read(cacheOwnerKey) === userId) {
    if (!(await holdCache())) return undefined;
    const opened = createDatabase(withCache);
    // On some iPhones, IndexedDB never answers, and then no query does.
    const look = async () => void (await getDocsFromCache(query(collection(opened, 'users'), limit(1))));
    if (await inTime(look)) {
      restartIfCacheFails(opened, userId);
      return opened;
    }
    void terminate(opened).catch(() => undefined);
  }
  // Must not wait for the lock: a user who signs in again at once would open the cache while it is being deleted.
  discardCache();
  // The SDK deletes a cache only for an instance that has not been used. Ending it lets the next one open at once.
  const unused = getFirestore(requireBackendApp());
  const ended = terminate(unused);
  void ended.then(() => replaceCache(unused, userId)).catch(() => undefined);
  return undefined;
}

/**
 * After an unexpected failure of its cache, the SDK stops for good, and reports that only in its log. The next start
 * deletes the cache and does without it.
 */
function restartIfCacheFails(opened: Firestore, userId: string): void {
  const restart = ({ message }: { readonly message: string }) => {
    if (database !== opened || !/INTERNAL (ASSERTION FAILED|UNHANDLED ERROR)/.test(message)) return;
    discardCache();
    // Otherwise the app would restart forever.
    if (safeLocalStorage.read(cacheOwnerKey) !== userId) location.reload();
  };
  onLog(restart, { level: 'error' });
}

/** Deletes the cache, which this user may use from the next start on. */
async function replaceCache(unused: Firestore, userId: string | undefined): Promise<void> {
  if (!(await holdCache())) return;
  await clearIndexedDbPersistence(unused);
  safeLocalStorage.write(cacheOwnerKey, userId);
}

let isCacheHeld: Promise<boolean> | undefined;
/**
 * Reserves the cache for this tab until it closes. The SDK could share it between tabs, but then a tab that deletes it, or
 * a full local storage, ends the database in all of them.
 */
function holdCache(): Promise<boolean> {
  isCacheHeld ??= new Promise<boolean>((resolve) => {
    const hold = (lock: Lock | null) => {
      resolve(lock !== null);
      return lock ? new Promise(() => undefined) : undefined;
    };
    // Older browsers have no locks.
    if ('locks' in navigator)
      navigator.locks.request('tovalo-cache', { ifAvailable: true }, hold).catch(() => resolve(false));
    else resolve(false);
  }).then((isHeld) => {
    if (!isHeld) isCacheHeld = undefined;
    return isHeld;
  });
  return isCacheHeld;
}

const withCache = (app: FirebaseApp): Firestore => initializeFirestore(app, { localCache: persistentLocalCache() });

function close(closing: Firestore): Promise<boolean> {
  database = undefined;
  return inTime(() => terminate(closing));
}

function storeBeforeUserLeaves(): void {
  if (followsUser) return;
  followsUser = true;
  const auth = requireAuth();
  beforeAuthStateChanged(auth, async (next) => {
    const leaves = reader !== undefined && auth.currentUser?.uid === reader && next?.uid !== reader;
    if (leaves) await inTime(allStored);
  });
}

/** Whether `work` succeeded within three seconds. It may never end while offline, or if another tab is suspended. */
async function inTime(work: () => Promise<void>): Promise<boolean> {
  const done = async () => {
    await work();
    return true;
  };
  return Promise.race([done().catch(() => false), pause(3000).then(() => false)]);
}

/**
 * Waits for an answer of the server, by reading a document that does not exist. For a document that a listener follows,
 * the SDK could answer from the cache.
 */
export const askForNothing = async (asked: Firestore): Promise<unknown> =>
  getDocFromServer(doc(collection(asked, 'chats')));

/** Retries a request that failed because the app resumed and reconnected meanwhile. */
export async function onOneConnection<T>(ask: () => Promise<T>): Promise<T> {
  const connection = connectionInUse();
  try {
    return await ask();
  } catch (error) {
    if (connection === connectionInUse()) throw error;
    await connectionInUse();
    return ask();
  }
}

function createDatabase(open: (app: FirebaseApp) => Firestore): Firestore {
  // Must come first: the database waits for the restored sign-in only if the auth instance already exists.
  requireAuth();
  // The SDK's warnings contain the data of refused writes, such as door codes. Callers get the error anyway.
  setLogLevel('error');
  const created = open(requireBackendApp());
  if (localBackend) connectFirestoreEmulator(created, localBackend.host, localBackend.ports.firestore);
  setDefaultProbe(() => askForNothing(created));
  return created;
}
