import {
  collection,
  doc,
  onSnapshot,
  type Firestore,
  type FirestoreError,
  type QuerySnapshot,
} from 'firebase/firestore';

import { askForNothing, onOneConnection } from '../connection/database-connection';
import { CodedError } from '../connection/failure.rules';
import { noteNewData, onceReadable } from '../connection/late-rows';
import { withPatience } from '../connection/patience';
import { pause } from '../tools/time';
import { collectionNames } from './collections';
import { documentId, nameOf, type DocumentQuery, type StoredDocument, type Unsubscribe } from './document';
import { collectionOf, idOf } from './documents.rules';
import type { LateWrites } from './late-writes';
import { foundDocument, readServer, sdkQuery } from './sdk-documents';

/** How long a listener waits for its first answer before it checks the connection. Doubled after each check. */
const firstPatience = 2000;
/** After these times without an answer, the connection is dead, and not only slow. */
const readTakesAtMost = 15_000;
const listenerTakesAtMost = 30_000;

/**
 * Follows documents. `late` has writes that the listeners lack, `catchUp` sends a new request, and `follow` ends a
 * listener when the connection closes.
 */
export function documentListeners(
  database: Firestore,
  late: LateWrites,
  catchUp: () => Promise<void>,
  follow: (start: (fail: (error: Error) => void) => Unsubscribe, failed: (error: Error) => void) => Unsubscribe,
) {
  let checking: Promise<boolean> | undefined;
  /**
   * Whether the server can be reached, also by live queries. The ordinary read comes first: on a slow phone or connection,
   * the SDK counts as offline until its first answer arrives.
   */
  const isConnected = (): Promise<boolean> =>
    (checking ??= onOneConnection(async () => {
      await withPatience(readServer(database, [doc(collection(database, 'chats'))]), readTakesAtMost);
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

  return {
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
  };
}

const { chats, chatReadStates, messages } = collectionNames;
/**
 * Whether the server may still derive rows from a change that this device has just received. Messages need none, and
 * update their channel.
 */
const mayNeedRows = (changed: string, isNew: boolean): boolean =>
  changed === chats ? isNew : changed !== messages && changed !== chatReadStates;
