import {
  doc,
  runTransaction,
  snapshotEqual,
  type DocumentSnapshot,
  type Firestore,
  type Transaction,
} from 'firebase/firestore';

import { whileStored } from '../connection/being-stored';
import { CodedError, codeOf, mayHaveHappened } from '../connection/failure.rules';
import { onceWritable } from '../connection/late-rows';
import { withPatience } from '../connection/patience';
import { retried } from '../connection/retries';
import type { DocumentTransaction, DocumentWrite, StoredDocument } from './document';
import { applyWrite, readServer, searchServer, storedDocument } from './sdk-documents';
import { isAsSent } from './sent-writes.rules';

export type Work<T> = (transaction: DocumentTransaction) => Promise<T>;

/** The writes of an attempt, and the value that it returns once they are stored. */
interface Sent<T> {
  readonly value: T;
  readonly writes: readonly DocumentWrite[];
  /** The response was lost, so the writes may have been stored. */
  readonly isUncertain?: boolean;
}

/** The most documents that `isStored` reads. Callers with more writes check for themselves whether they are stored. */
const mostChecked = 50;

/**
 * Writes documents. A write passes through these steps, the outermost first:
 *
 * 1. `withPatience` reports a timeout to the user. The write goes on.
 * 2. `onceWritable` repeats a refused write while the server may still derive the rows that the access rules read.
 * 3. `retried` repeats it after a conflict or a lost connection.
 * 4. `tryOnce` runs one transaction. After a lost response, it first looks whether the last attempt was stored.
 *
 * `answer` ends the wait when the connection closes. `catchUp` waits until the live queries show the writes.
 */
export function documentWrites(
  database: Firestore,
  answer: <T>(ask: () => Promise<T>) => Promise<T>,
  catchUp: (writes: readonly DocumentWrite[]) => Promise<void>,
) {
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
          find: (wanted) => searchServer(database, wanted),
          apply: (write) => {
            applyWrite(database, running, write);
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
    const found = await readServer(
      database,
      paths.map((path) => doc(database, path)),
    );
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
    const now = await readServer(
      database,
      seen.map(({ ref }) => ref),
    ).catch(() => []);
    return now.some((document, index) => document && !snapshotEqual(document, seen[index]!));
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

  return { commit, transaction: <T>(work: Work<T>): Promise<T> => store(work) };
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
