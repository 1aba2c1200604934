import {
  addDoc,
  collection,
  deleteField,
  doc,
  documentId as idField,
  getDoc,
  getDocs,
  limit,
  onSnapshot,
  orderBy,
  query,
  runTransaction,
  serverTimestamp,
  startAfter,
  where,
  writeBatch,
  type DocumentData,
  type DocumentSnapshot,
  type Firestore,
  type QueryConstraint,
  type Transaction,
  type WriteBatch,
} from 'firebase/firestore';

import { openDatabaseFor } from '../connection/database-connection';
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

export type DocumentGateway = ReturnType<typeof openDocumentGateway>;

export const openDocumentGatewayFor = async (userId: string | undefined): Promise<DocumentGateway> =>
  openDocumentGateway(await openDatabaseFor(userId));

/** The only place that calls the SDK's document functions. */
export function openDocumentGateway(database: Firestore) {
  const { answer, follow, close } = untilClosed();
  return {
    close,

    read: (path: string) => answer(async () => storedDocument(await getDoc(doc(database, path)))),

    find: (wanted: DocumentQuery): Promise<StoredDocument[]> =>
      answer(async () => {
        const cursor = wanted.after === undefined ? undefined : await getDoc(doc(database, wanted.after));
        if (cursor && !cursor.exists()) return [];
        const found = await getDocs(sdkQuery(database, wanted, cursor));
        return found.docs.map(foundDocument);
      }),

    listen: (
      wanted: DocumentQuery,
      found: (documents: StoredDocument[]) => void,
      failed: (error: Error) => void,
    ): Unsubscribe =>
      follow(
        (fail) => onSnapshot(sdkQuery(database, wanted), (snapshot) => found(snapshot.docs.map(foundDocument)), fail),
        failed,
      ),

    listenToDocument: (
      path: string,
      found: (document: StoredDocument | undefined, fromCache: boolean) => void,
      failed: (error: Error) => void,
    ): Unsubscribe =>
      follow(
        (fail) =>
          onSnapshot(
            doc(database, path),
            { includeMetadataChanges: true },
            (snapshot) => found(storedDocument(snapshot), snapshot.metadata.fromCache),
            fail,
          ),
        failed,
      ),

    add: (path: string, fields: StoredFields) =>
      answer(async () => (await addDoc(collection(database, path), sdkFields(fields))).id),

    commit: (writes: readonly DocumentWrite[]): Promise<void> =>
      answer(async () => {
        const batch = writeBatch(database);
        for (const write of writes) apply(database, batch, write);
        await batch.commit();
      }),

    transaction: <T>(work: (transaction: DocumentTransaction) => Promise<T>): Promise<T> =>
      answer(() =>
        insist(() =>
          runTransaction(
            database,
            (transaction) =>
              work({
                read: async (path) => storedDocument(await transaction.get(doc(database, path))),
                apply: (write) => apply(database, transaction, write),
              }),
            { maxAttempts: 1 },
          ),
        ),
      ),
  };
}

/** The SDK leaves open what it was asked when a connection closes: those who wait are told here. */
function untilClosed() {
  const closing = new AbortController();
  const { signal } = closing;
  const userLeft = () => new Error('The user who asked has left.');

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

/** Somebody else was faster: trying again soon helps. */
const race = { longestPause: 200, patience: 20_000 };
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
      if (!failure || Date.now() - begun > failure.patience) throw error;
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

function apply(database: Firestore, target: WriteBatch | Transaction, write: DocumentWrite): void {
  // Both targets offer the same operations, but no type that names them.
  const batch = target as WriteBatch;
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
