import { beforeAuthStateChanged } from 'firebase/auth';
import {
  collection,
  connectFirestoreEmulator,
  disableNetwork,
  doc,
  enableNetwork,
  getDocFromServer,
  getFirestore,
  setLogLevel,
  terminate,
  type Firestore,
} from 'firebase/firestore';

import { allStored } from './being-stored';
import { catchUpWith } from './caught-up';
import { requireAuth, requireBackendApp } from './accounts';
import { isBackendConfigured, localBackend } from './backend-connection';
import { inTurn } from '../tools/in-turn';
import { pause } from '../tools/time';

let database: Firestore | undefined;
let reader: string | undefined;
let followsUser = false;
const takeTurn = inTurn();

export const getDatabaseOrNull = (): Firestore | null => (isBackendConfigured() ? requireDatabase() : null);

function requireDatabase(): Firestore {
  database ??= createDatabase();
  return database;
}

/** Mobile systems close connections of a sleeping app without a word: the SDK would notice after half a minute. */
const sleepsAfter = 5000;
let hiddenSince = Infinity;
let reconnecting: Promise<void> = Promise.resolve();
/** Changes with each new connection: reads that were on their way fail with the old one. */
export const connectionInUse = (): Promise<void> => reconnecting;

document.addEventListener('visibilitychange', () => {
  if (document.hidden) {
    hiddenSince = Date.now();
  } else if (database && Date.now() - hiddenSince > sleepsAfter) {
    const woken = database;
    reconnecting = disableNetwork(woken).then(() => enableNetwork(woken));
    reconnecting.catch(() => undefined);
  }
});

/** The database as `userId` may see it: nothing that was read for somebody else is left in it. */
export const openDatabaseFor = (userId: string | undefined): Promise<Firestore> =>
  takeTurn('database', async () => {
    if (database && reader === userId) return database;
    if (database) await close(database);
    reader = userId;
    database = createDatabase();
    storeBeforeUserLeaves();
    return requireDatabase();
  });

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

/** Answers whether it succeeded soon: without a connection, or next to a sleeping tab, it may never end. */
async function inTime(work: () => Promise<void>): Promise<boolean> {
  const done = async () => {
    await work();
    return true;
  };
  return Promise.race([done().catch(() => false), pause(3000).then(() => false)]);
}

/** For a document under a new id: of others the SDK may have a listener, and would answer from it. */
export const askForNothing = async (asked: Firestore): Promise<unknown> =>
  getDocFromServer(doc(collection(asked, 'chats')));

function createDatabase(): Firestore {
  // Requests wait for the restored sign-in only when the authentication instance exists first.
  requireAuth();
  // Its warnings spell out each refused write, door codes and all; whoever asked hears of the failure anyway.
  setLogLevel('error');
  const created = getFirestore(requireBackendApp());
  if (localBackend) connectFirestoreEmulator(created, localBackend.host, localBackend.port);
  catchUpWith(() => askForNothing(created));
  return created;
}
