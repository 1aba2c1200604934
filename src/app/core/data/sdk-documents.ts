/*
 * Translates the app's own queries and writes into Firestore SDK calls, and the snapshots that
 * come back into plain stored documents. A query is built by `sdkQuery` and a write is queued by
 * `applyWrite`, which converts its values recursively on the way. The markers from './document'
 * are swapped for the SDK's own sentinels here. No state is kept between calls.
 */
import {
  collection,
  deleteField,
  doc,
  documentId as idField,
  getDocsFromServer,
  limit,
  orderBy,
  query,
  runTransaction,
  serverTimestamp,
  startAfter,
  where,
  type DocumentData,
  type DocumentReference,
  type DocumentSnapshot,
  type Firestore,
  type FirestoreError,
  type QueryConstraint,
  type Transaction,
} from 'firebase/firestore';

import {
  documentId,
  fieldDeletion,
  isMap,
  serverTime,
  type DocumentQuery,
  type DocumentWrite,
  type StoredDocument,
  type StoredFields,
} from './document';

/** A query limit that no result reaches. */
const noRealLimit = 9999;

/** Runs a query on the server. */
export async function searchServer(
  database: Firestore,
  wanted: DocumentQuery,
  cursor?: DocumentSnapshot,
): Promise<readonly StoredDocument[]> {
  // If the same query has an open listener, Firestore answers from it, and the answer may be stale. The limit makes
  // this a different query.
  const asked = sdkQuery(database, { ...wanted, limit: wanted.limit ?? noRealLimit }, cursor);
  // Unlike `getDocs`, this call fails when the server can't be reached, instead of falling back to
  // the local cache.
  return (await getDocsFromServer(asked)).docs.map(foundDocument);
}

/** Reads the documents from the server; undefined where access is denied. */
export async function readServer(
  database: Firestore,
  wanted: readonly DocumentReference[],
): Promise<readonly (DocumentSnapshot | undefined)[]> {
  // Set from inside the transaction, because the transaction itself ends in an error and so
  // returns no value.
  let found: readonly (DocumentSnapshot | undefined)[] | undefined;
  // A denied document becomes undefined in its own position. Any other error rejects the whole
  // read.
  const orClosed = (error: FirestoreError) => (error.code === 'permission-denied' ? undefined : Promise.reject(error));
  const look = async (running: Transaction) => {
    found = await Promise.all(wanted.map((reference) => running.get(reference).catch(orClosed)));
    // Throwing ends the transaction without a commit. By now `found` holds the snapshots, in the
    // order of `wanted`.
    throw new TypeError('There is nothing to store.');
  };
  // For an empty list no transaction is started, and the result is an empty list.
  if (wanted.length > 0) {
    // If `found` is set, the error is the deliberate one above and is dropped. Otherwise a read
    // has failed, and its error reaches the caller.
    await runTransaction(database, look, { maxAttempts: 1 }).catch((error) => found ?? Promise.reject(error));
  }
  return found ?? [];
}

export function sdkQuery(database: Firestore, wanted: DocumentQuery, cursor?: DocumentSnapshot) {
  const constraints: QueryConstraint[] = [
    ...(wanted.where ?? []).map(([field, operator, value]) =>
      where(field === documentId ? idField() : field, operator, value),
    ),
    ...(wanted.orderBy ?? []).map(([field, direction]) => orderBy(field, direction)),
  ];
  // The cursor must follow the sort orders, since the SDK rejects an `orderBy` that comes after
  // `startAfter`.
  if (cursor) constraints.push(startAfter(cursor));
  if (wanted.limit !== undefined) constraints.push(limit(wanted.limit));
  return query(collection(database, wanted.collection), ...constraints);
}

/** Maps a document that Firestore has returned. Pending server timestamps are null. */
export const foundDocument = (snapshot: DocumentSnapshot): StoredDocument => ({
  id: snapshot.id,
  fields: snapshot.data() ?? {},
});

/**
 * Returns undefined for a missing document, where `foundDocument` would give one with empty
 * fields.
 */
export const storedDocument = (snapshot: DocumentSnapshot): StoredDocument | undefined =>
  snapshot.exists() ? foundDocument(snapshot) : undefined;

/**
 * Only queues the write: nothing is stored until the caller's transaction commits.
 */
export function applyWrite(database: Firestore, batch: Transaction, write: DocumentWrite): void {
  const reference = doc(database, write.path);
  switch (write.kind) {
    case 'merge':
      batch.set(reference, sdkFields(write.fields), { merge: true });
      break;
    case 'replace':
      batch.set(reference, sdkFields(write.fields));
      break;
    // Fails the transaction if the document is missing, whereas both forms of `set` create it. A
    // map sent here replaces the stored map: sending { meta: { by: 'ana' } } drops `meta.steps`,
    // which a merge would keep.
    case 'update':
      batch.update(reference, sdkFields(write.fields));
      break;
    case 'remove':
      batch.delete(reference);
      break;
  }
}

/**
 * Leaves out undefined fields, which Firestore rejects by default: { a: undefined, b: 1 } becomes
 * { b: 1 }. Builds a new object, so the caller's fields stay unchanged.
 */
const sdkFields = (fields: StoredFields): DocumentData => {
  const ready: DocumentData = {};
  for (const [name, value] of Object.entries(fields)) {
    if (value !== undefined) ready[name] = sdkValue(value);
  }
  return ready;
};

function sdkValue(value: unknown): unknown {
  // The markers are matched by identity, so a copy of one would be stored as an ordinary value.
  if (value === serverTime) return serverTimestamp();
  if (value === fieldDeletion) return deleteField();
  // Later items move up when an undefined one is dropped: ['a', undefined, 'b'] is stored as ['a',
  // 'b'].
  if (Array.isArray(value)) return value.filter((item) => item !== undefined).map(sdkValue);
  return isMap(value) ? sdkFields(value) : value;
}
