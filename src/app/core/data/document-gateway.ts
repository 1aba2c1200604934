import {
  collection,
  deleteField,
  doc,
  documentId as idField,
  getCountFromServer,
  getDoc,
  getDocsFromServer,
  limit,
  onSnapshot,
  orderBy,
  query,
  runTransaction,
  serverTimestamp,
  snapshotEqual,
  startAfter,
  where,
  type DocumentData,
  type DocumentReference,
  type DocumentSnapshot,
  type Firestore,
  type FirestoreError,
  type QueryConstraint,
  type QuerySnapshot,
  type Transaction,
} from 'firebase/firestore';

import { whileStored } from '../connection/being-stored';
import { caughtUp } from '../connection/caught-up';
import { askForNothing, connectionInUse, openDatabaseFor } from '../connection/database-connection';
import { CodedError } from '../connection/failure.rules';
import { forgetAccess, onceReadable, onceWritable } from '../connection/late-rows';
import { withPatience } from '../connection/patience';
import { pause } from '../tools/time';
import {
  documentId,
  fieldDeletion,
  serverTime,
  type DocumentQuery,
  type DocumentTransaction,
  type DocumentWrite,
  type StoredDocument,
  type StoredFields,
  type Unsubscribe,
} from './document';
import { lastAnswers } from './last-answers';
import { isAsSent } from './sent-writes.rules';

/** What a try has put on its way, and what it would answer. */
interface Sent<T> {
  readonly value: T;
  readonly writes: readonly DocumentWrite[];
  /** Nobody knows whether it has arrived. */
  readonly isUnheard?: boolean;
}

/** After so long the SDK counts as offline. */
const longestSilence = 10_000;
const shortSilence = 2000;
/** More than any list has. */
const mostFound = 9999;

export type DocumentGateway = ReturnType<typeof openDocumentGateway>;

export const openDocumentGatewayFor = async (userId: string | undefined): Promise<DocumentGateway> =>
  openDocumentGateway(await openDatabaseFor(userId));

/** The only place that calls the SDK's document functions. */
export function openDocumentGateway(database: Firestore) {
  const { answer, follow, close } = untilClosed();
  const catchUp = () => caughtUp(() => askForNothing(database));

  /**
   * Every write is a transaction. The SDK's ordinary writes count as done on this device at once, wait for as long as
   * there is no connection, and may be refused long after; a transaction is stored by the backend, or has failed.
   */
  const attempt = <T>(work: (transaction: DocumentTransaction) => Promise<T>): Promise<T> => {
    const touched: string[] = [];
    return onceWritable(touched, () => insistOn(work, touched));
  };
  const insistOn = async <T>(work: (transaction: DocumentTransaction) => Promise<T>, touched: string[]): Promise<T> => {
    let sent: Sent<T> | undefined;
    const tryOnce = async () => {
      const earlier = sent;
      if (earlier?.isUnheard && (await isStored(earlier))) return earlier.value;
      const seen: DocumentSnapshot[] = [];
      const writes: DocumentWrite[] = [];
      const run = async (running: Transaction): Promise<T> => {
        const value = await work({
          read: async (path) => {
            touched.push(path);
            const found = await running.get(doc(database, path));
            seen.push(found);
            return storedDocument(found);
          },
          find: async (wanted) => (await getDocsFromServer(sdkQuery(database, wanted))).docs.map(foundDocument),
          apply: (write) => {
            apply(database, running, write);
            writes.push(write);
            touched.push(write.path);
          },
        });
        if (writes.length > 0) sent = { value, writes };
        return value;
      };
      /** Of a try that had nothing to store, because the one before has done it after all. */
      const isDone = async () => sent === earlier && earlier !== undefined && (await isStored(earlier));
      try {
        const value = await runTransaction(database, run, { maxAttempts: 1 });
        return (await isDone()) ? earlier!.value : value;
      } catch (error) {
        if (await isDone()) return earlier!.value;
        const code = String((error as { code?: unknown }).code);
        if (sent) sent = { ...sent, isUnheard: passingFailures[code] === outage };
        if (code !== 'permission-denied') throw error;
        if (await haveChanged(seen)) throw new CodedError('aborted');
        if (sent && (await isStored(sent))) return sent.value;
        throw error;
      }
    };
    return insist(tryOnce);
  };
  /**
   * An answer may get lost on a line that is fine: then everything stands there already, the rules may refuse it a second
   * time, and whoever decides by what is stored would take it for somebody else's.
   */
  const isStored = async ({ writes }: Sent<unknown>): Promise<boolean> => {
    const paths = [...new Set(writes.map(({ path }) => path))];
    if (paths.length > mostLookedFor) return false;
    const found = await lookFor(paths.map((path) => doc(database, path)));
    return writes.every((write) => {
      const stored = found[paths.indexOf(write.path)];
      return stored !== undefined && isAsSent(stored.data(), write);
    });
  };
  /** A write that comes too late is judged by what stands there by then, so it may look forbidden. */
  const haveChanged = async (seen: readonly DocumentSnapshot[]): Promise<boolean> => {
    const now = await lookFor(seen.map(({ ref }) => ref)).catch(() => []);
    return now.some((document, index) => document && !snapshotEqual(document, seen[index]!));
  };
  /** As the server has them now; undefined where the user may not look. */
  const lookFor = async (wanted: readonly DocumentReference[]): Promise<readonly (DocumentSnapshot | undefined)[]> => {
    let found: readonly (DocumentSnapshot | undefined)[] | undefined;
    const orClosed = (error: FirestoreError) =>
      error.code === 'permission-denied' ? undefined : Promise.reject(error);
    const look = async (running: Transaction) => {
      found = await Promise.all(wanted.map((reference) => running.get(reference).catch(orClosed)));
      throw new TypeError('There is nothing to store.');
    };
    if (wanted.length > 0) {
      await runTransaction(database, look, { maxAttempts: 1 }).catch((error) => found ?? Promise.reject(error));
    }
    return found ?? [];
  };
  const store = <T>(work: () => Promise<T>): Promise<T> =>
    answer(() => whileStored(withPatience(work()).finally(catchUp)));

  const ask = <T>(name: string, question: () => Promise<T>): Promise<T> =>
    answer(() => onceReadable(name, () => onOneConnection(question), lastAnswers.of(name) !== undefined));

  /** The SDK counts as offline when only its line for live answers is slow or down: a transaction reads without it. */
  const look = async (path: string): Promise<DocumentSnapshot> => {
    const reference = doc(database, path);
    try {
      return await getDoc(reference);
    } catch (error) {
      const [found] =
        navigator.onLine && (error as FirestoreError).code === 'unavailable' ? await lookFor([reference]) : [];
      if (found) return found;
      throw error;
    }
  };

  const find = async (wanted: DocumentQuery): Promise<readonly StoredDocument[]> => {
    const cursor = wanted.after === undefined ? undefined : await getDoc(doc(database, wanted.after));
    if (cursor && !cursor.exists()) return [];
    // The SDK answers a query that has a listener from that listener. A limit makes it another query.
    const asked = sdkQuery(database, { ...wanted, limit: wanted.limit ?? mostFound }, cursor);
    return (await getDocsFromServer(asked)).docs.map(foundDocument);
  };

  /**
   * Whoever loses a right is refused in mid-stream, and the database then keeps what all other listeners should hear, the
   * loss itself too, until it is asked for something new.
   */
  const refused = (fail: (error: Error) => void) => (error: FirestoreError) => {
    fail(error);
    if (error.code === 'permission-denied') void catchUp();
  };

  /** A listener that is refused before the server has answered begins anew, for as long as its rows may be on their way. */
  const followOnceReadable = (
    name: string,
    start: (heard: () => void, fail: (error: Error) => void) => Unsubscribe,
    failed: (error: Error) => void,
  ): Unsubscribe =>
    follow((fail) => {
      let stop: Unsubscribe = () => undefined;
      let isHeard = false;
      let isWanted = true;
      let giveUp: (error: Error) => void = () => undefined;
      const begin = () =>
        new Promise<void>((resolve, reject) => {
          giveUp = reject;
          if (!isWanted) return reject(new CodedError('cancelled'));
          const heard = () => {
            isHeard = true;
            resolve();
          };
          stop = start(heard, (error) => (isHeard ? fail(error) : reject(error)));
        });
      onceReadable(name, begin).catch((error: Error) => isWanted && fail(error));
      return () => {
        isWanted = false;
        stop();
        giveUp(new CodedError('cancelled'));
      };
    }, failed);

  const inOrder = oneByOne();
  const commit = (writes: readonly DocumentWrite[]): Promise<void> =>
    store(() =>
      inOrder(
        writes.map(({ path }) => path),
        () => attempt(async ({ apply }) => writes.forEach(apply)),
      ),
    );

  return {
    close(): void {
      forgetAccess();
      close();
    },

    read: (path: string) => ask(path, async () => storedDocument(await look(path))),

    readAll: (paths: readonly string[]): Promise<readonly StoredDocument[]> =>
      ask(paths.join(), async () =>
        (await Promise.all(paths.map(look))).map(storedDocument).filter((document) => document !== undefined),
      ),

    find: (wanted: DocumentQuery): Promise<readonly StoredDocument[]> => ask(nameOf(wanted), () => find(wanted)),

    count: (wanted: DocumentQuery): Promise<number> =>
      ask(nameOf(wanted), async () => (await getCountFromServer(sdkQuery(database, wanted))).data().count),

    /** Goes on after it has told that nobody answers: `found` follows when somebody does. */
    listen(
      wanted: DocumentQuery,
      found: (documents: StoredDocument[]) => void,
      failed: (error: Error) => void,
    ): Unsubscribe {
      let hasAnswered = false;
      const take = (snapshot: QuerySnapshot, heard: () => void) => {
        const isNews = !hasAnswered || snapshot.docChanges().length > 0;
        if (!snapshot.metadata.fromCache) {
          hasAnswered = true;
          heard();
        }
        if (hasAnswered && isNews) found(snapshot.docs.map(foundDocument));
        // Before the server has answered, an empty list mostly means that there is no connection. Documents are then those
        // that other queries have brought.
        else if (!hasAnswered && snapshot.empty) giveUpAfter(navigator.onLine ? shortSilence : 0);
      };
      let timer: ReturnType<typeof setTimeout> | undefined;
      const giveUpAfter = (silence: number) => {
        clearTimeout(timer);
        timer = setTimeout(() => hasAnswered || failed(new CodedError('unavailable')), silence);
      };
      giveUpAfter(longestSilence);
      // That nothing is there becomes certain without any change to what is there.
      const options = { includeMetadataChanges: true };
      const start = (heard: () => void, fail: (error: Error) => void) =>
        onSnapshot(sdkQuery(database, wanted), options, (snapshot) => take(snapshot, heard), refused(fail));
      const stop = followOnceReadable(nameOf(wanted), start, (error) => {
        clearTimeout(timer);
        failed(error);
      });
      return () => {
        clearTimeout(timer);
        stop();
      };
    },

    listenToDocument: (
      path: string,
      found: (document: StoredDocument | undefined, fromCache: boolean) => void,
      failed: (error: Error) => void,
    ): Unsubscribe =>
      followOnceReadable(
        path,
        (heard, fail) =>
          onSnapshot(
            doc(database, path),
            { includeMetadataChanges: true },
            (snapshot) => {
              if (!snapshot.metadata.fromCache) heard();
              found(storedDocument(snapshot), snapshot.metadata.fromCache);
            },
            refused(fail),
          ),
        failed,
      ),

    commit,
    transaction: <T>(work: (transaction: DocumentTransaction) => Promise<T>): Promise<T> => store(() => attempt(work)),
  };
}

const nameOf = (wanted: DocumentQuery): string => JSON.stringify(wanted);

/** Writes to the same document reach the backend in the order of the calls; others don't wait for each other. */
function oneByOne() {
  const last = new Map<string, Promise<unknown>>();
  return <T>(paths: readonly string[], work: () => Promise<T>): Promise<T> => {
    const before = Promise.allSettled(paths.map((path) => last.get(path)));
    const turn = before.then(work);
    for (const path of paths) last.set(path, turn);
    const forget = () => paths.filter((path) => last.get(path) === turn).forEach((path) => last.delete(path));
    turn.then(forget, forget);
    return turn;
  };
}

/** The SDK leaves open what it was asked when a connection closes: those who wait are told here. */
function untilClosed() {
  const closing = new AbortController();
  const { signal } = closing;
  const userLeft = () => new CodedError('user-mismatch');

  return {
    close: (): void => closing.abort(),

    answer: <T>(ask: () => Promise<T>): Promise<T> =>
      new Promise((resolve, reject) => {
        const end = () => reject(userLeft());
        if (signal.aborted) return end();
        signal.addEventListener('abort', end);
        void ask()
          .then(resolve, reject)
          .finally(() => signal.removeEventListener('abort', end));
      }),

    follow(start: (fail: (error: Error) => void) => Unsubscribe, failed: (error: Error) => void): Unsubscribe {
      if (signal.aborted) {
        failed(userLeft());
        return () => undefined;
      }
      const forget = () => signal.removeEventListener('abort', end);
      const stop = start((error) => {
        forget();
        failed(error);
      });
      const end = () => {
        stop();
        failed(userLeft());
      };
      signal.addEventListener('abort', end, { once: true });
      return () => {
        forget();
        stop();
      };
    },
  };
}

/** Asks again what failed only because the app woke up and opened a new connection meanwhile. */
async function onOneConnection<T>(ask: () => Promise<T>): Promise<T> {
  const connection = connectionInUse();
  try {
    return await ask();
  } catch (error) {
    if (connection === connectionInUse()) throw error;
    await connectionInUse();
    return ask();
  }
}

/** Of more, only those who store them know. */
const mostLookedFor = 50;

/** Somebody else was faster: trying again soon helps. It ends before `usualPatience`, so that people read why. */
const race = { longestPause: 200, patience: 15_000 };
/** The backend is busy or out of reach: it may be back in a moment, and people should know when it is not. */
const outage = { longestPause: 2000, patience: 8000 };

const passingFailures: Readonly<Record<string, typeof race>> = {
  aborted: race,
  'already-exists': race,
  'failed-precondition': race,
  cancelled: outage,
  'deadline-exceeded': outage,
  internal: outage,
  'resource-exhausted': outage,
  unavailable: outage,
  unknown: outage,
};

/** The SDK itself waits a second after each lost race and gives up after five: too early for a busy channel. */
async function insist<T>(attempt: () => Promise<T>): Promise<T> {
  const begun = Date.now();
  for (;;) {
    try {
      return await attempt();
    } catch (error) {
      const failure = passingFailures[String((error as { code?: unknown }).code)];
      if (!failure || !navigator.onLine || Date.now() - begun > failure.patience) throw error;
      await pause(Math.random() * failure.longestPause);
    }
  }
}

function sdkQuery(database: Firestore, wanted: DocumentQuery, cursor?: DocumentSnapshot) {
  const constraints: QueryConstraint[] = [
    ...(wanted.where ?? []).map(([field, operator, value]) =>
      where(field === documentId ? idField() : field, operator, value),
    ),
    ...(wanted.orderBy ?? []).map(([field, direction]) => orderBy(field, direction)),
  ];
  if (cursor) constraints.push(startAfter(cursor));
  if (wanted.limit !== undefined) constraints.push(limit(wanted.limit));
  return query(collection(database, wanted.collection), ...constraints);
}

/** Times that wait for the server read as null, as the database itself has it. */
const foundDocument = (snapshot: DocumentSnapshot): StoredDocument => ({
  id: snapshot.id,
  fields: snapshot.data() ?? {},
});

const storedDocument = (snapshot: DocumentSnapshot): StoredDocument | undefined =>
  snapshot.exists() ? foundDocument(snapshot) : undefined;

function apply(database: Firestore, batch: Transaction, write: DocumentWrite): void {
  const reference = doc(database, write.path);
  switch (write.kind) {
    case 'merge':
      batch.set(reference, sdkFields(write.fields), { merge: true });
      break;
    case 'replace':
      batch.set(reference, sdkFields(write.fields));
      break;
    case 'update':
      batch.update(reference, sdkFields(write.fields));
      break;
    case 'remove':
      batch.delete(reference);
      break;
  }
}

const sdkFields = (fields: StoredFields): DocumentData => {
  const ready: DocumentData = {};
  for (const [name, value] of Object.entries(fields)) {
    if (value !== undefined) ready[name] = sdkValue(value);
  }
  return ready;
};

function sdkValue(value: unknown): unknown {
  if (value === serverTime) return serverTimestamp();
  if (value === fieldDeletion) return deleteField();
  if (Array.isArray(value)) return value.filter((item) => item !== undefined).map(sdkValue);
  const plainMap = typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;
  return plainMap ? sdkFields(value as StoredFields) : value;
}
