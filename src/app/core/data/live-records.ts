import { computed, signal, untracked, type Signal } from '@angular/core';

import { afterFunction, caughtUp } from '../connection/caught-up';
import { failureText } from '../connection/failure-text';
import { CodedError } from '../connection/failure.rules';
import { isConnectionLost, nextConnection } from '../connection/retries';
import { lastingEffect } from '../tools/lasting-effect';
import type { Unsubscribe } from './document';

export type LiveSource<T, Failure = string> = (
  found: (records: T) => void,
  failed: (failure: Failure) => void,
) => Unsubscribe;

/** The error text, for users, of a live query without an answer. */
export class LoadFailure {
  constructor(
    readonly reason: string,
    readonly cause?: Error,
  ) {}
}

/** The answer of a live query: undefined until it arrives, and `LoadFailure` after a failure. */
export type Answer<T> = T | LoadFailure | undefined;

export const known = <T>(answer: Answer<T>): T | undefined => (answer instanceof LoadFailure ? undefined : answer);

export const isKnown = (answer: unknown): boolean => answer !== undefined && !(answer instanceof LoadFailure);

/** The error text of a failure. */
export const failureOf = (answer: unknown): string | undefined =>
  answer instanceof LoadFailure ? answer.reason : undefined;

/** The error behind a failure. */
export const causeOf = (answer: unknown): Error | undefined =>
  answer instanceof LoadFailure ? answer.cause : undefined;

/** Applies `use` to the data of an answer, once it is known. */
export function whenKnown<T, Result>(answer: Answer<T>, use: (data: T) => Answer<Result>): Answer<Result> {
  if (answer instanceof LoadFailure) return answer;
  return answer === undefined ? undefined : use(answer);
}

/** All answers in one list. Undefined until all are known, and `LoadFailure` if one of them failed. */
export function allOf<T>(answers: readonly Answer<T>[]): Answer<readonly T[]> {
  const known: T[] = [];
  for (const answer of answers) {
    if (answer instanceof LoadFailure) return answer;
    if (answer !== undefined) known.push(answer);
  }
  return known.length === answers.length ? known : undefined;
}

/** The latest answer of the source that `source` returns, if any. After a failure, the last answer stays. */
export function liveAnswer<T>(source: () => LiveSource<T, Error> | undefined): Signal<Answer<T>> {
  const answer = signal<Answer<T>>(undefined);
  lastingEffect((onCleanup) => {
    const start = source();
    answer.set(undefined);
    const failed = (error: Error) => answer.update((last) => known(last) ?? new LoadFailure(failureText(error), error));
    if (start) onCleanup(untracked(() => start((found) => answer.set(found), failed)));
  });
  return answer.asReadonly();
}

/** Resolves with the first answer of a source. */
export async function firstAnswer<T>(source: LiveSource<T, Error>): Promise<T> {
  let stop: Unsubscribe | undefined;
  try {
    return await new Promise<T>((resolve, reject) => (stop = source(resolve, reject)));
  } finally {
    stop?.();
  }
}

/** Returns a source that reads only once, for data that has no live query. */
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

/**
 * Returns a source that starts when the server has answered, so that its first answer is not an old one. If there is no
 * connection, `failed` is called, but the source still starts as soon as there is one.
 */
export const fromServer =
  <T>(source: LiveSource<T, Error>): LiveSource<T, Error> =>
  (found, failed) => {
    let isWanted = true;
    let stop: Unsubscribe | undefined;
    const start = async () => {
      while (!(await caughtUp(undefined, afterFunction)) && isWanted) {
        failed(new CodedError('unavailable'));
        await nextConnection();
      }
      if (isWanted) stop = source(found, failed);
    };
    void start();
    return () => {
      isWanted = false;
      stop?.();
    };
  };

/** Returns a source that starts again after each failure, apart from a lost connection: then the source goes on itself. */
export const startedAgain =
  <T>(source: LiveSource<T, Error>, pauses: readonly number[]): LiveSource<T, Error> =>
  (found, failed) => {
    let stop: Unsubscribe | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let failures = 0;
    const start = () => {
      stop?.();
      stop = source(found, (error) => {
        clearTimeout(timer);
        if (!isConnectionLost(error)) timer = setTimeout(start, pauses[failures++] ?? pauses.at(-1));
        failed(error);
      });
    };
    start();
    return () => {
      clearTimeout(timer);
      stop?.();
    };
  };

/** As `liveAnswer`, but calls `failed` after a failure instead of returning `LoadFailure`. */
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
