import { effect, inject, signal, untracked, type WritableSignal } from '@angular/core';

import { failureText } from '../../connection/failure-text';
import { isConnectionLost } from '../../connection/retries';
import { cellOfUser } from '../../session/cell-of-user';
import type { DocumentQuery, StoredFields, Unsubscribe } from '../document';
import { DocumentStore } from '../document-store';
import { known, Unread, type Answer } from '../live-records';

interface Followed<T> {
  readonly answer: WritableSignal<Answer<readonly T[]>>;
  stop: Unsubscribe;
  /** The query has ended. The next `start` runs it again. */
  hasEnded: boolean;
}

/** The live records of each key. Their query starts when the key is first read, and ends when the user signs out. */
export function liveByKey<T>(
  queryOf: (key: string) => DocumentQuery,
  map: (id: string, stored: StoredFields) => T | undefined,
  textOf: (error: Error) => string = failureText,
) {
  const store = inject(DocumentStore);
  const followed = cellOfUser(() => new Map<string, Followed<T>>());
  const keys = signal(0);
  effect((onCleanup) => {
    const ofUser = followed();
    onCleanup(() => ofUser.forEach(({ stop }) => stop()));
  });

  function start(key: string): Followed<T> {
    const ofUser = untracked(followed);
    const last = ofUser.get(key);
    if (last?.hasEnded === false) return last;
    const one = last ?? { answer: signal<Answer<readonly T[]>>(undefined), stop: () => undefined, hasEnded: false };
    one.hasEnded = false;
    ofUser.set(key, one);
    one.stop = store.listen(
      queryOf(key),
      (documents) => one.answer.set(documents.flatMap(({ id, fields }) => map(id, fields) ?? [])),
      (error) => {
        one.hasEnded = !isConnectionLost(error);
        one.answer.update((held) => (one.hasEnded ? undefined : known(held)) ?? new Unread(textOf(error)));
      },
    );
    if (!last) keys.update((count) => count + 1);
    return one;
  }

  return {
    start: (key: string): void => void untracked(() => start(key)),
    of: (key: string): Answer<readonly T[]> => (followed().get(key) ?? untracked(() => start(key))).answer(),
    isStarted: (key: string): boolean => (keys(), followed().has(key)),
    /** As `of`, but doesn't start a query. */
    held: (key: string): Answer<readonly T[]> => (keys(), followed().get(key)?.answer()),
    /** The records of all keys that were read. */
    all: (): T[] => (keys(), [...followed().values()].flatMap(({ answer }) => known(answer()) ?? [])),
  };
}
