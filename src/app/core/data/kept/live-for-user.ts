import { effect, inject, untracked, type WritableSignal } from '@angular/core';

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
  /** It may still answer, when the connection is back. */
  hasFailed: boolean;
}

/** What a service follows live. When its user leaves, the listeners stop and no late answer arrives. */
export function liveForUser() {
  const store = inject(DocumentStore);
  const followers = cellOfUser(() => new Map<string, Follower>());
  effect((onCleanup) => {
    const ofUser = followers();
    onCleanup(() => ofUser.forEach(({ stop }) => stop()));
  });

  return {
    follows: (key: string): boolean => untracked(followers).get(key)?.hasFailed === false,
    hasAnswered: (key: string): boolean => untracked(followers).get(key)?.hasAnswered === true,

    /** What a source has brought into a cell. After a failure, what came before still counts. */
    answerOf<T>(key: string, held: readonly T[], error: string | null): Answer<readonly T[]> {
      if (held.length > 0 || untracked(followers).get(key)?.hasAnswered) return held;
      return error === null ? undefined : new Unread(error);
    },

    /** Starts the source, unless it runs already. After a failure the next call starts it again. */
    follow<Answer extends readonly unknown[]>(
      key: string,
      source: Source<Answer>,
      found: (...answer: Answer) => void,
      failed: (error: Error) => void = () => undefined,
    ): void {
      const ofUser = untracked(followers);
      const last = ofUser.get(key);
      if (last?.hasFailed === false) return;
      last?.stop();
      const follower: Follower = { stop: () => undefined, hasAnswered: false, hasFailed: false };
      const isWanted = () => untracked(followers).get(key) === follower;
      ofUser.set(key, follower);
      follower.stop = source(
        (...answer) => {
          if (!isWanted()) return;
          follower.hasAnswered = true;
          follower.hasFailed = false;
          found(...answer);
        },
        (error) => {
          if (!isWanted()) return;
          follower.hasAnswered = false;
          follower.hasFailed = true;
          failed(error);
        },
      );
    },

    unfollow(key: string): void {
      const ofUser = untracked(followers);
      ofUser.get(key)?.stop();
      ofUser.delete(key);
    },

    /** The records that a query finds, without the documents that are none. */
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

/** Values by key, which leave with their user. */
export const keyedCell = <T>(): KeyedCell<T> => cellOfUser<ReadonlyMap<string, T>>(() => new Map());

export const setKey = <T>(cell: KeyedCell<T>, key: string, value: T): void =>
  cell.update((held) => new Map(held).set(key, value));

/** Puts the found records in the place of those held of the same part. */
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
