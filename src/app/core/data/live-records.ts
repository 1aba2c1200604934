import {
  computed,
  DestroyRef,
  effect,
  EnvironmentInjector,
  inject,
  signal,
  untracked,
  type Signal,
} from '@angular/core';

import { failureText } from '../connection/failure-text';
import type { Unsubscribe } from './document';

/** Starts one listener of the read layer and answers how to stop it. */
export type LiveSource<T, Failure = string> = (
  found: (records: T) => void,
  failed: (failure: Failure) => void,
) => Unsubscribe;

/** Why a live query has no answer, in words for people. */
export class Unread {
  constructor(readonly reason: string) {}
}

/** Undefined until the first answer; an empty list says that there is nothing. */
export type Answer<T> = T | Unread | undefined;

export const known = <T>(answer: Answer<T>): T | undefined => (answer instanceof Unread ? undefined : answer);

/** Known once each of them is. */
export function allOf<T>(answers: readonly Answer<T>[]): Answer<readonly T[]> {
  const known: T[] = [];
  for (const answer of answers) {
    if (answer instanceof Unread) return answer;
    if (answer !== undefined) known.push(answer);
  }
  return known.length === answers.length ? known : undefined;
}

/** Follows `source` with one listener, or none while it returns undefined. A lost connection keeps the last answer. */
export function liveAnswer<T>(source: () => LiveSource<T, Error> | undefined): Signal<Answer<T>> {
  const answer = signal<Answer<T>>(undefined);
  // Ionic puts a hidden page's own effects to sleep; the app's injector keeps this one awake.
  const follower = effect(
    (onCleanup) => {
      const start = source();
      answer.set(undefined);
      const failed = (error: Error) => answer.update((last) => known(last) ?? new Unread(failureText(error)));
      if (start) onCleanup(untracked(() => start((found) => answer.set(found), failed)));
    },
    { injector: inject(EnvironmentInjector), manualCleanup: true },
  );
  inject(DestroyRef).onDestroy(() => follower.destroy());
  return answer.asReadonly();
}

/** What can't be followed is read when the answer is asked for. */
export const readOnce =
  <T>(read: () => Promise<T>): LiveSource<T, Error> =>
  (found, failed) => {
    let isWanted = true;
    read().then(
      (records) => isWanted && found(records),
      (error: Error) => isWanted && failed(error),
    );
    return () => (isWanted = false);
  };

/** The same where a failure is told apart from the records. */
export function liveRecords<T>(
  source: () => LiveSource<T> | undefined,
  failed: (message: string) => void = (message) => console.error('A live listener failed:', message),
): Signal<T | undefined> {
  const answer = liveAnswer<T>(() => {
    const start = source();
    return start && ((found) => start(found, failed));
  });
  return computed(() => known(answer()));
}
