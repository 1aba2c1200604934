import { untracked } from '@angular/core';

import { judgeFailure } from '../../connection/failure.rules';
import { failureOf, Unread, type Answer } from '../live-records';
import { keyedCell, setKey } from './live-for-user';

export type ClubFeatureLoadState = 'idle' | 'loading' | 'loaded' | 'error';

/** Whether the data of each club or league is loaded. While it loads again, the last answer stays. */
export function loadStates(textOf: (error: Error) => string) {
  const loads = keyedCell<{ readonly state: ClubFeatureLoadState; readonly answer: Answer<true> }>();
  const answerOf = (key: string): Answer<true> => loads().get(key)?.answer;
  return {
    answerOf,
    stateOf: (key: string): ClubFeatureLoadState => loads().get(key)?.state ?? 'idle',
    errorOf: (key: string): string | null => failureOf(answerOf(key)) ?? null,
    started: (key: string): void => setKey(loads, key, { state: 'loading', answer: untracked(() => answerOf(key)) }),
    loaded: (key: string): void => setKey(loads, key, { state: 'loaded', answer: true }),
    failed: (key: string, error: Error): void =>
      setKey(loads, key, { state: 'error', answer: new Unread(textOf(error)) }),
  };
}

export const isAccessRefused = (error: Error): boolean => judgeFailure(error).kind === 'rights';
