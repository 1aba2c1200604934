import { computed, signal } from '@angular/core';

import { judgeFailure } from '../connection/failure.rules';
import { isConnectionLost } from '../connection/until-connected';
import { lastAnswers, type LastAnswer } from './last-answers';

/** How long a live query waits for the server before it shows the last answer. */
const patience = 1000;

const unconfirmed = signal(0);
/** Whether the page shows answers of the device because the server has not answered. */
export const showsLastAnswers = computed(() => unconfirmed() > 0);

/**
 * Calls `found` with the last answer of the device while the server has none: at once on the first page of the app, and
 * later only if the server is slow. After that, a lost connection is no error. Report each answer of the server to
 * `answered`, and call `end` when the live query ends.
 */
export function untilAnswered(name: string, found: (last: LastAnswer) => void, failed: (error: Error) => void) {
  let state: 'waiting' | 'shown' | 'over' = 'waiting';
  let timer: ReturnType<typeof setTimeout> | undefined;

  function show(last: LastAnswer | undefined): void {
    if (state !== 'waiting' || !last) return;
    state = 'shown';
    unconfirmed.update((count) => count + 1);
    found(last);
  }
  function end(): void {
    clearTimeout(timer);
    if (state === 'shown') unconfirmed.update((count) => count - 1);
    state = 'over';
  }

  show(lastAnswers.forFirstPage(name));
  void lastAnswers.whenPainted().then(() => {
    if (state === 'waiting') timer = setTimeout(() => show(lastAnswers.latest(name)), navigator.onLine ? patience : 0);
  });
  return {
    answered(answer: LastAnswer): void {
      end();
      lastAnswers.write(name, answer);
    },
    failed(error: Error): void {
      if (isConnectionLost(error)) show(lastAnswers.latest(name));
      else end();
      if (judgeFailure(error).kind === 'rights') lastAnswers.write(name, undefined);
      if (state !== 'shown') failed(error);
    },
    end,
  };
}
