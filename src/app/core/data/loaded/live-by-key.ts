import { effect, inject, signal, untracked, type WritableSignal } from '@angular/core';

import { failureText } from '../../connection/failure-text';
import { isConnectionLost } from '../../connection/retries';
import { cellOfUser } from '../../session/cell-of-user';
import type { DocumentQuery, StoredDocument, StoredFields, Unsubscribe } from '../document';
import { DocumentStore } from '../document-store';
import { known, LoadFailure, type Answer } from '../live-records';

export type ClubFeatureLoadState = 'idle' | 'loading' | 'loaded' | 'error';

interface Followed<T> {
  readonly answer: WritableSignal<Answer<readonly T[]>>;
  stop: Unsubscribe;
  /** The query has ended. The next `start` runs it again. */
  hasEnded: boolean;
  /** Failures since the last answer. */
  failures: number;
  retry?: ReturnType<typeof setTimeout>;
}

interface Options {
  /** Returns the error text of a failure, or undefined if the failure counts as an empty answer. */
  readonly textOf?: (error: Error) => string | undefined;
  /** The pause before each retry of a query that has ended. It stays open while the connection is lost. */
  readonly pauses?: readonly number[];
}

/**
 * The live records of each key. Their query starts when the key is first read, and ends when the user signs out. Instead
 * of a query, `sourceOf` can return the path of one document.
 */
export function liveByKey<T>(
  sourceOf: (key: string) => DocumentQuery | string,
  map: (id: string, stored: StoredFields) => T | undefined,
  { textOf = failureText, pauses = [] }: Options = {},
) {
  const store = inject(DocumentStore);
  const followed = cellOfUser(() => new Map<string, Followed<T>>());
  const keys = signal(0);
  effect((onCleanup) => {
    const ofUser = followed();
    onCleanup(() => ofUser.forEach(({ stop }) => stop()));
  });

  function listen(key: string, one: Followed<T>): void {
    const found = (documents: readonly StoredDocument[]) => {
      Object.assign(one, { hasEnded: false, failures: 0 });
      one.answer.set(documents.flatMap(({ id, fields }) => map(id, fields) ?? []));
    };
    const failed = (error: Error) => {
      const [isOver, text] = [!isConnectionLost(error), textOf(error)];
      const failure = text === undefined ? [] : new LoadFailure(text, error);
      one.answer.update((held) => (isOver ? undefined : known(held)) ?? failure);
      const pause = isOver ? pauses[one.failures++] : undefined;
      one.hasEnded = isOver && pause === undefined;
      if (pause !== undefined) one.retry = setTimeout(() => listen(key, one), pause);
    };
    one.stop();
    const source = sourceOf(key);
    const stop =
      typeof source === 'string'
        ? store.listenToDocument(
            source,
            // Only the server can confirm that there is no document.
            (document, fromCache) => (document || !fromCache) && found(document ? [document] : []),
            failed,
          )
        : store.listen(source, found, failed);
    one.stop = () => {
      clearTimeout(one.retry);
      stop();
    };
  }

  function start(key: string, insteadOf = key): Followed<T> {
    const ofUser = untracked(followed);
    const last = ofUser.get(key);
    if (last?.hasEnded === false) return last;
    const left = ofUser.get(insteadOf) ?? last;
    left?.stop();
    ofUser.delete(insteadOf);
    const answer = left?.answer ?? signal<Answer<readonly T[]>>(undefined);
    answer.update(known);
    const one: Followed<T> = { answer, stop: () => undefined, hasEnded: false, failures: 0 };
    ofUser.set(key, one);
    listen(key, one);
    keys.update((count) => count + 1);
    return one;
  }

  return {
    /** Starts the query unless it runs. It can replace that of another key, whose answer stays until the first of its own. */
    start: (key: string, insteadOf?: string): void => void untracked(() => start(key, insteadOf)),
    restart: (key: string): void => {
      const one = untracked(followed).get(key);
      if (one) one.hasEnded = true;
      untracked(() => start(key));
    },
    of: (key: string): Answer<readonly T[]> => {
      const one = followed().get(key);
      if (one) return one.answer();
      return key ? untracked(() => start(key)).answer() : undefined;
    },
    isStarted: (key: string): boolean => (keys(), followed().has(key)),
    /** As `of`, but doesn't start a query. */
    held: (key: string): Answer<readonly T[]> => (keys(), followed().get(key)?.answer()),
    /** The records of all keys that were read. */
    all: (): T[] => (keys(), [...followed().values()].flatMap(({ answer }) => known(answer()) ?? [])),
  };
}

export function loadStateOf(answer: Answer<unknown>): Exclude<ClubFeatureLoadState, 'idle'> {
  if (answer instanceof LoadFailure) return 'error';
  return answer === undefined ? 'loading' : 'loaded';
}
