import { computed, signal, untracked, type WritableSignal } from '@angular/core';

import { actionOfLastTap } from '../tools/second-tap';
import { failureText } from './failure-text';

/** Shows an error, or removes the last one if there is none. */
type ShowError = (error: string | null) => void;

/** What failed, for `failureText`. Or a function that explains the error to users; null shows none. */
export type Explanation = string | ((failure: unknown) => string | null | Promise<string | null>);

/**
 * Runs one action at a time, and shows its error:
 *
 *     const saving = oneAtATime(error);
 *     await saving.run(() => store(form()), texts().notSaved);
 *
 * If `subject` has changed meanwhile, the page shows something else, and the error is dropped.
 */
export function oneAtATime(error: WritableSignal<string | null> | ShowError, subject?: () => unknown) {
  const showError: ShowError = 'set' in error ? (text) => error.set(text) : error;
  const running = signal('');

  return {
    busy: computed(() => running() !== ''),
    /** The id that was passed to `run`, or "". */
    busyWith: running.asReadonly(),

    /** Returns whether the action succeeded. Does nothing during another one. */
    async run(action: () => Promise<unknown>, explanation: Explanation, id = 'action'): Promise<boolean> {
      if (untracked(running)) return false;
      const before = subject && untracked(subject);
      const finish = actionOfLastTap();
      running.set(id);
      showError(null);
      try {
        await action();
        finish();
        return true;
      } catch (failure) {
        const text = typeof explanation === 'string' ? failureText(failure, explanation) : await explanation(failure);
        if (!subject || untracked(subject) === before) showError(text);
        return false;
      } finally {
        running.set('');
      }
    },
  };
}
