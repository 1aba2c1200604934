import { computed, signal, untracked, type WritableSignal } from '@angular/core';

import { actionOfLastTap } from '../tools/second-tap';
import { departure, sameUser, whereabouts } from '../tools/whereabouts';
import { failureText } from './failure-text';

const late = signal<{ readonly text: string } | undefined>(undefined);
/** The error of an action whose user has left its page since. */
export const lateError = late.asReadonly();

/** Shows an error, or removes the last one if there is none. */
type ShowError = (error: string | null) => void;

/** What failed, for `failureText`. Or a function that explains the error to users; null shows none. */
export type Explanation = string | ((failure: unknown) => string | null | Promise<string | null>);

/**
 * Runs one action at a time, and shows its error:
 *
 *     const saving = oneAtATime(error);
 *     await saving.run(async (isHere) => {
 *       await store(form());
 *       if (isHere()) close();
 *     }, texts().notSaved);
 *
 * `isHere` is false once the user has opened another page or dialog, or `subject` has changed. Lock a dialog with `busy`:
 * then nothing in it can change meanwhile. If the user has left the page, a toast shows the error, too. If `subject` has
 * changed, the error is dropped.
 */
export function oneAtATime(error: WritableSignal<string | null> | ShowError, subject?: () => unknown) {
  const showError: ShowError = 'set' in error ? (text) => error.set(text) : error;
  const running = signal('');

  return {
    busy: computed(() => running() !== ''),
    /** The id that was passed to `run`, or "". */
    busyWith: running.asReadonly(),

    /** Returns whether the action succeeded. Does nothing during another one. */
    async run(
      action: (isHere: () => boolean) => Promise<unknown>,
      explanation: Explanation,
      id = 'action',
    ): Promise<boolean> {
      if (untracked(running)) return false;
      const before = subject && untracked(subject);
      const isSame = () => !subject || untracked(subject) === before;
      const isStaying = whereabouts();
      const hasLeft = departure();
      const isSameUser = sameUser();
      const finish = actionOfLastTap();
      running.set(id);
      showError(null);
      try {
        await action(() => isSame() && isStaying());
        finish();
        return true;
      } catch (failure) {
        const text = typeof explanation === 'string' ? failureText(failure, explanation) : await explanation(failure);
        if (isSame()) showError(text);
        if (isSame() && text && hasLeft() && isSameUser()) late.set({ text });
        return false;
      } finally {
        running.set('');
      }
    },
  };
}
