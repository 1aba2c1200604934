import { doc, getCountFromServer, getDoc, type DocumentSnapshot, type Firestore } from 'firebase/firestore';

import { caughtUp } from '../connection/caught-up';
import { askForNothing, onOneConnection, openDatabaseFor } from '../connection/database-connection';
import { CodedError, codeOf } from '../connection/failure.rules';
import { forgetAccess, noteNewData, onceReadable } from '../connection/late-rows';
import { untilConnected } from '../connection/retries';
import { nameOf, type DocumentQuery, type DocumentWrite, type StoredDocument, type Unsubscribe } from './document';
import { documentListeners } from './document-listeners';
import { documentWrites } from './document-writes';
import { lastAnswers } from './last-answers';
import { lateWrites } from './late-writes';
import { readServer, sdkQuery, searchServer, storedDocument } from './sdk-documents';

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

  const ask = <T>(name: string, question: () => Promise<T>): Promise<T> =>
    answer(() => onceReadable(name, () => onOneConnection(question), lastAnswers.of(name) !== undefined));

  /** Reads a document. If only Firestore's listen stream is down, `getDoc` fails, but a transaction can still read. */
  const look = async (path: string): Promise<DocumentSnapshot> => {
    const reference = doc(database, path);
    try {
      return await getDoc(reference);
    } catch (error) {
      const [found] =
        navigator.onLine && codeOf(error) === 'unavailable' ? await readServer(database, [reference]) : [];
      if (found) return found;
      throw error;
    }
  };

  const find = async (wanted: DocumentQuery): Promise<readonly StoredDocument[]> => {
    const cursor = wanted.after === undefined ? undefined : await getDoc(doc(database, wanted.after));
    return cursor && !cursor.exists() ? [] : searchServer(database, wanted, cursor);
  };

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

    ...documentListeners(database, late, catchUp, follow),
    ...documentWrites(database, answer, catchUp),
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
