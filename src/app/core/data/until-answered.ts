import { computed, signal } from '@angular/core';

import { judgeFailure } from '../connection/failure.rules';
import { needsNoRows } from '../connection/late-rows';
import { isConnectionLost } from '../connection/retries';
import { lastAnswers, type LastAnswer } from './last-answers';

/** How long a live query waits for the server before it shows the last answer. */
const patience = 1000;

/** The number of live queries that show a cached answer. */
const counts = { shown: signal(0), disconnected: signal(0) };
/** Whether the page shows cached answers because the connection is lost, and not only slow. */
export const showsLastAnswers = computed(() => counts.disconnected() > 0);
/** Whether the page shows cached answers that the server will soon replace. What they lack may exist by now. */
export const awaitsAnswers = computed(() => counts.shown() > 0 && !showsLastAnswers());

/**
 * Calls `found` with the cached answer while the server has not responded: at once for the data of the first page and the
 * list of chats, and for other data only if the server is slow. After that, a lost connection is no error. Report each
 * answer of the server to `answered`, and call `end` when the live query ends.
 */
export function untilAnswered(name: string, found: (last: LastAnswer) => void, failed: (error: Error) => void) {
  let state: 'waiting' | 'shown' | 'disconnected' | 'over' = 'waiting';
  let timer: ReturnType<typeof setTimeout> | undefined;

  function enter(next: typeof state): void {
    if (state === 'shown' || state === 'disconnected') counts[state].update((count) => count - 1);
    if (next === 'shown' || next === 'disconnected') counts[next].update((count) => count + 1);
    state = next;
  }
  function show(last: LastAnswer | undefined): void {
    if (state !== 'waiting' || !last) return;
    enter(navigator.onLine ? 'shown' : 'disconnected');
    found(last);
  }
  function end(): void {
    clearTimeout(timer);
    enter('over');
  }

  show(lastAnswers.forLiveQuery(name));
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
      if (judgeFailure(error).kind === 'rights' && !needsNoRows(name)) lastAnswers.write(name, undefined);
      if (state === 'shown') enter('disconnected');
      if (state !== 'disconnected') failed(error);
    },
    end,
  };
}
