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
import { CodedError, codeOf, mayHaveHappened } from '../connection/failure.rules';
import { forgetAccess, noteNewData, onceReadable, onceWritable } from '../connection/late-rows';
import { withPatience } from '../connection/patience';
import { retried, untilConnected } from '../connection/retries';
import { pause } from '../tools/time';
import { collectionNames } from './collections';
import {
  documentId,
  fieldDeletion,
  isMap,
  serverTime,
  type DocumentQuery,
  type DocumentTransaction,
  type DocumentWrite,
  type StoredDocument,
  type StoredFields,
  type Unsubscribe,
} from './document';
import { collectionOf, idOf } from './documents.rules';
import { lastAnswers } from './last-answers';
import { lateWrites } from './late-writes';
import { isAsSent } from './sent-writes.rules';

type Work<T> = (transaction: DocumentTransaction) => Promise<T>;

/** The writes of an attempt, and the value that it returns once they are stored. */
interface Sent<T> {
  readonly value: T;
  readonly writes: readonly DocumentWrite[];
  /** The response was lost, so the writes may have been stored. */
  readonly isUncertain?: boolean;
}

/** How long a listener waits for its first answer before it checks the connection. Doubled after each check. */
const firstPatience = 2000;
/** After these times without an answer, the connection is dead, and not only slow. */
const readTakesAtMost = 15_000;
const listenerTakesAtMost = 30_000;
/** A query limit that no result reaches. */
const noRealLimit = 9999;

export type DocumentGateway = ReturnType<typeof openDocumentGateway>;

export const openDocumentGatewayFor = async (userId: string | undefined): Promise<DocumentGateway> =>
  openDocumentGateway(await openDatabaseFor(userId));

/** Reads and writes the documents of a database. No other code calls Firestore's document functions. */
export function openDocumentGateway(database: Firestore) {
  const { answer, follow, close } = untilClosed();
  const late = lateWrites();
  noteNewData();
  /** Waits until the listeners have these writes. If that takes long, live queries show them from now on. */
  const catchUp = async (writes: readonly DocumentWrite[] = []): Promise<void> => {
    const probe = () => askForNothing(database);
    const isKnown = await caughtUp(probe);
    if (isKnown || writes.length === 0) return;
    const remove = late.add(writes);
    void untilConnected(probe).then(remove, remove);
  };

  const search = async (wanted: DocumentQuery, cursor?: DocumentSnapshot): Promise<readonly StoredDocument[]> => {
    // If the same query has an open listener, Firestore answers from it, and the answer may be stale. The limit makes
    // this a different query.
    const asked = sdkQuery(database, { ...wanted, limit: wanted.limit ?? noRealLimit }, cursor);
    return (await getDocsFromServer(asked)).docs.map(foundDocument);
  };

  /**
   * Every write is a transaction, which resolves when the server has stored it. Firestore's plain writes apply locally
   * at once, and may be rejected much later.
   */
  const attempt = <T>(work: Work<T>): Promise<T> => {
    const touched: string[] = [];
    return onceWritable(touched, () => runWithRetries(work, touched));
  };
  const runWithRetries = async <T>(work: Work<T>, touched: string[]): Promise<T> => {
    let sent: Sent<T> | undefined;
    const tryOnce = async () => {
      const earlier = sent;
      if (earlier?.isUncertain && (await isStored(earlier))) return earlier.value;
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
          find: search,
          apply: (write) => {
            apply(database, running, write);
            writes.push(write);
            touched.push(write.path);
          },
        });
        if (writes.length > 0) sent = { value, writes };
        return value;
      };
      /** Whether this attempt wrote nothing because an earlier one, whose response was lost, is stored after all. */
      const isDone = async () => sent === earlier && earlier !== undefined && (await isStored(earlier));
      try {
        const value = await runTransaction(database, run, { maxAttempts: 1 });
        return (await isDone()) ? earlier!.value : value;
      } catch (error) {
        if (await isDone()) return earlier!.value;
        if (sent) sent = { ...sent, isUncertain: mayHaveHappened(error) };
        if (codeOf(error) !== 'permission-denied') throw error;
        if (await haveChanged(seen)) throw new CodedError('aborted');
        if (sent && (await isStored(sent))) return sent.value;
        throw error;
      }
    };
    return retried('write', tryOnce);
  };
  /**
   * Whether these writes are stored. After a lost response, a retry without this check could be denied, or mistake its
   * own writes for those of another user.
   */
  const isStored = async ({ writes }: Sent<unknown>): Promise<boolean> => {
    const paths = [...new Set(writes.map(({ path }) => path))];
    if (paths.length > mostChecked) return false;
    const found = await lookFor(paths.map((path) => doc(database, path)));
    return writes.every((write) => {
      const stored = found[paths.indexOf(write.path)];
      return stored !== undefined && isAsSent(stored.data(), write);
    });
  };
  /**
   * Whether another user has changed these documents since they were read. Access rules check a write against the
   * current documents, so they may deny one that is only based on older versions.
   */
  const haveChanged = async (seen: readonly DocumentSnapshot[]): Promise<boolean> => {
    const now = await lookFor(seen.map(({ ref }) => ref)).catch(() => []);
    return now.some((document, index) => document && !snapshotEqual(document, seen[index]!));
  };
  /** Reads the documents from the server; undefined where access is denied. */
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
  const store = <T>(work: Work<T>, inTurn = (run: () => Promise<T>) => run()): Promise<T> =>
    answer(() => {
      let stored: readonly DocumentWrite[] = [];
      const { run, known } = recorded(work);
      const committed = inTurn(() => attempt(run)).then((value) => {
        stored = known();
        return value;
      });
      return whileStored(withPatience(committed).finally(() => catchUp(stored)));
    });

  const ask = <T>(name: string, question: () => Promise<T>): Promise<T> =>
    answer(() => onceReadable(name, () => onOneConnection(question), lastAnswers.of(name) !== undefined));

  /** Reads a document. If only Firestore's listen stream is down, `getDoc` fails, but a transaction can still read. */
  const look = async (path: string): Promise<DocumentSnapshot> => {
    const reference = doc(database, path);
    try {
      return await getDoc(reference);
    } catch (error) {
      const [found] = navigator.onLine && codeOf(error) === 'unavailable' ? await lookFor([reference]) : [];
      if (found) return found;
      throw error;
    }
  };

  const find = async (wanted: DocumentQuery): Promise<readonly StoredDocument[]> => {
    const cursor = wanted.after === undefined ? undefined : await getDoc(doc(database, wanted.after));
    return cursor && !cursor.exists() ? [] : search(wanted, cursor);
  };

  let checking: Promise<boolean> | undefined;
  /**
   * Whether the server can be reached, also by live queries. The ordinary read comes first: on a slow phone or connection,
   * the SDK counts as offline until its first answer arrives.
   */
  const isConnected = (): Promise<boolean> =>
    (checking ??= onOneConnection(async () => {
      await withPatience(lookFor([doc(collection(database, 'chats'))]), readTakesAtMost);
      await withPatience(askForNothing(database), listenerTakesAtMost);
    })
      .then(
        () => true,
        () => false,
      )
      .finally(() => (checking = undefined)));

  /** Wraps `fail`. After denying a listener, Firestore delays all others until a new request, which `catchUp` sends. */
  const refused = (fail: (error: Error) => void) => (error: FirestoreError) => {
    fail(error);
    if (error.code === 'permission-denied') void catchUp();
  };

  /** Starts a listener, and restarts it if it is denied while the server may still be writing the access rows. */
  const followOnceReadable = (
    name: string,
    start: (answered: () => void, fail: (error: Error) => void) => Unsubscribe,
    failed: (error: Error) => void,
  ): Unsubscribe =>
    follow((fail) => {
      let stop: Unsubscribe = () => undefined;
      let isAnswered = false;
      let isWanted = true;
      let giveUp: (error: Error) => void = () => undefined;
      const begin = () =>
        new Promise<void>((resolve, reject) => {
          giveUp = reject;
          if (!isWanted) return reject(new CodedError('cancelled'));
          const answered = () => {
            isAnswered = true;
            resolve();
          };
          stop = start(answered, (error) => (isAnswered ? fail(error) : reject(error)));
        });
      onceReadable(name, begin).catch((error: Error) => isWanted && fail(error));
      return () => {
        isWanted = false;
        stop();
        giveUp(new CodedError('cancelled'));
      };
    }, failed);

  const inOrder = queueByPath();
  const commit = (writes: readonly DocumentWrite[]): Promise<void> =>
    store(
      async ({ apply }) => writes.forEach(apply),
      (run) =>
        inOrder(
          writes.map(({ path }) => path),
          run,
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

    /** After `failed` with "unavailable" the listener stays open, and `found` is called when the connection is back. */
    listen(
      wanted: DocumentQuery,
      found: (documents: readonly StoredDocument[]) => void,
      failed: (error: Error) => void,
    ): Unsubscribe {
      let hasAnswered = false;
      const answers = late.follow(wanted, found);
      const take = (snapshot: QuerySnapshot, answered: () => void) => {
        const changes = snapshot.docChanges();
        const hasChanged = !hasAnswered || changes.length > 0;
        if (!snapshot.metadata.fromCache) {
          hasAnswered = true;
          answered();
        }
        if (!hasAnswered || !hasChanged) return;
        if (changes.some(({ type }) => mayNeedRows(wanted.collection, type === 'added'))) noteNewData();
        answers.report(snapshot.docs.map(foundDocument));
      };
      let isOpen = true;
      const isWaiting = () => isOpen && !hasAnswered;
      /** Only a failed check counts as a lost connection, never the time: an answer can take very long. */
      const reportLostConnection = async () => {
        for (let patience = firstPatience; isWaiting(); patience *= 2) {
          await pause(navigator.onLine ? patience : 0);
          const isLost = isWaiting() && !(navigator.onLine && (await isConnected()));
          if (isLost && isWaiting()) return failed(new CodedError('unavailable'));
        }
      };
      void reportLostConnection();
      // Without metadata changes, Firestore doesn't report that the server has confirmed an empty result.
      const options = { includeMetadataChanges: true };
      const start = (answered: () => void, fail: (error: Error) => void) =>
        onSnapshot(sdkQuery(database, wanted), options, (snapshot) => take(snapshot, answered), refused(fail));
      const stop = followOnceReadable(nameOf(wanted), start, (error) => {
        isOpen = false;
        failed(error);
      });
      return () => {
        isOpen = false;
        answers.stop();
        stop();
      };
    },

    listenToDocument(
      path: string,
      found: (document: StoredDocument | undefined, fromCache: boolean) => void,
      failed: (error: Error) => void,
    ): Unsubscribe {
      let isFromCache = true;
      let isKnown = false;
      const query: DocumentQuery = { collection: collectionOf(path), where: [[documentId, '==', idOf(path)]] };
      const answers = late.follow(query, ([document]) => found(document, isFromCache));
      const start = (answered: () => void, fail: (error: Error) => void) =>
        onSnapshot(
          doc(database, path),
          { includeMetadataChanges: true },
          (snapshot) => {
            isFromCache = snapshot.metadata.fromCache;
            if (!isFromCache) {
              if (mayNeedRows(query.collection, !isKnown)) noteNewData();
              isKnown = snapshot.exists();
              answered();
            }
            answers.report(snapshot.exists() ? [foundDocument(snapshot)] : []);
          },
          refused(fail),
        );
      const stop = followOnceReadable(path, start, failed);
      return () => {
        answers.stop();
        stop();
      };
    },

    commit,
    transaction: <T>(work: Work<T>): Promise<T> => store(work),
  };
}

/** Runs `work`, and remembers which documents the last run has read and written, as writes. */
function recorded<T>(work: Work<T>) {
  let known: DocumentWrite[] = [];
  const run: Work<T> = ({ read, find, apply }) => {
    known = [];
    const remember = (path: string, found: StoredDocument | undefined) =>
      known.push(found ? { kind: 'replace', path, fields: found.fields } : { kind: 'remove', path });
    return work({
      read: async (path) => {
        const found = await read(path);
        remember(path, found);
        return found;
      },
      find: async (wanted) => {
        const found = await find(wanted);
        for (const document of found) remember(`${wanted.collection}/${document.id}`, document);
        return found;
      },
      apply: (write) => {
        known.push(write);
        apply(write);
      },
    });
  };
  return { run, known: () => known };
}

const { chats, chatReadStates, messages } = collectionNames;
/**
 * Whether the server may still derive rows from a change that this device has just received. Messages need none, and
 * update their channel.
 */
const mayNeedRows = (changed: string, isNew: boolean): boolean =>
  changed === chats ? isNew : changed !== messages && changed !== chatReadStates;

const nameOf = (wanted: DocumentQuery): string => JSON.stringify(wanted);

/** Returns a function that runs writes to the same document one after the other, and all others in parallel. */
function queueByPath() {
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

/** Rejects open requests and ends listeners when the connection closes: Firestore would leave them pending. */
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

/** Retries a request that failed because the app resumed and reconnected meanwhile. */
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

/** The most documents that `isStored` reads. Callers with more writes check for themselves whether they are stored. */
const mostChecked = 50;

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

/** Maps a document that Firestore has returned. Pending server timestamps are null. */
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
  return isMap(value) ? sdkFields(value) : value;
}
