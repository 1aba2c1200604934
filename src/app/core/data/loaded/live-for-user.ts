import { effect, inject, untracked, type WritableSignal } from '@angular/core';

import { failureText } from '../../connection/failure-text';
import { cellOfUser } from '../../session/cell-of-user';
import type { DocumentQuery, StoredFields, Unsubscribe } from '../document';
import { DocumentStore } from '../document-store';
import { Unread, type Answer } from '../live-records';

type KeyedCell<T> = WritableSignal<ReadonlyMap<string, T>>;

type Source<Answer extends readonly unknown[]> = (
  found: (...answer: Answer) => void,
  failed: (error: Error) => void,
) => Unsubscribe;

interface Follower {
  stop: Unsubscribe;
  hasAnswered: boolean;
  /** The last error. After a lost connection, the source may still answer. */
  failure?: Error;
}

/** The live queries of a service. They stop when their user signs out, and late answers are dropped. */
export function liveForUser() {
  const store = inject(DocumentStore);
  const followers = cellOfUser(() => new Map<string, Follower>());
  effect((onCleanup) => {
    const ofUser = followers();
    onCleanup(() => ofUser.forEach(({ stop }) => stop()));
  });

  return {
    follows: (key: string): boolean => {
      const follower = untracked(followers).get(key);
      return follower !== undefined && !follower.failure;
    },
    hasAnswered: (key: string): boolean => untracked(followers).get(key)?.hasAnswered === true,

    /**
     * Returns `held`, the records that the service has from this source. Without records, returns undefined before the
     * first answer, and `Unread` after a failure. `error` is the service's own text for the failure, if it has one.
     */
    answerOf<T>(key: string, held: readonly T[], error: string | null): Answer<readonly T[]> {
      const follower = untracked(followers).get(key);
      if (held.length > 0 || follower?.hasAnswered) return held;
      return follower?.failure && new Unread(error ?? failureText(follower.failure));
    },

    /** Starts the source unless it is running. After a failure, the next call restarts it. */
    follow<Answer extends readonly unknown[]>(
      key: string,
      source: Source<Answer>,
      found: (...answer: Answer) => void,
      failed: (error: Error) => void = () => undefined,
    ): void {
      const ofUser = untracked(followers);
      const last = ofUser.get(key);
      if (last && !last.failure) return;
      last?.stop();
      const follower: Follower = { stop: () => undefined, hasAnswered: false };
      const isWanted = () => untracked(followers).get(key) === follower;
      ofUser.set(key, follower);
      follower.stop = source(
        (...answer) => {
          if (!isWanted()) return;
          follower.hasAnswered = true;
          follower.failure = undefined;
          found(...answer);
        },
        (error) => {
          if (!isWanted()) return;
          follower.hasAnswered = false;
          follower.failure = error;
          failed(error);
        },
      );
    },

    unfollow(key: string): void {
      const ofUser = untracked(followers);
      ofUser.get(key)?.stop();
      ofUser.delete(key);
    },

    /** Returns a source that follows a query, and drops documents for which `map` returns undefined. */
    records:
      <T>(query: DocumentQuery, map: (id: string, stored: StoredFields) => T | undefined): Source<[records: T[]]> =>
      (found, failed) =>
        store.listen(
          query,
          (documents) =>
            found(documents.map(({ id, fields }) => map(id, fields)).filter((record) => record !== undefined)),
          failed,
        ),
  };
}

/** A signal with values by key, cleared when the user signs out. */
export const keyedCell = <T>(): KeyedCell<T> => cellOfUser<ReadonlyMap<string, T>>(() => new Map());

export const setKey = <T>(cell: KeyedCell<T>, key: string, value: T): void =>
  cell.update((held) => new Map(held).set(key, value));

/** Replaces the records for which `isOfPart` returns true with `found`. */
export function replacePart<T extends { readonly id: string }>(
  cell: KeyedCell<T>,
  isOfPart: (record: T) => boolean,
  found: readonly T[],
): void {
  cell.update((held) => {
    const others = [...held.values()].filter((record) => !isOfPart(record));
    return new Map([...others, ...found].map((record) => [record.id, record]));
  });
}
