import { computed, linkedSignal, signal, untracked, type WritableSignal } from '@angular/core';

import { actionOfLastTap } from '../tools/second-tap';
import { departure, sameUser, whereabouts } from '../tools/whereabouts';
import { failureText } from './failure-text';

const late = signal<{ readonly text: string } | undefined>(undefined);
/** The error of an action whose user has gone on since. */
export const lateError = late.asReadonly();

/** Shows an error, or removes the last one if there is none. */
type ShowError = (error: string | null) => void;

/** What failed, for `failureText`. Or a function that explains the error to users; null shows none. */
export type Explanation = string | ((failure: unknown) => string | null | Promise<string | null>);

type Outcome<T> = false | (T extends void ? true : T);

/**
 * Runs one action at a time, and shows its error:
 *
 *     const saving = oneAtATime(error);
 *     if (await saving.run(() => store(form()), texts().notSaved)) close();
 *
 * Lock a dialog with `busy`: then nothing in it can change meanwhile. It stays locked until the action ends, so all that
 * the action waits for must end by itself: see `beforeWrite` for reads.
 *
 * Pass a `subject` if the page shows one record after the other, such as chats: each has its own action. `isHere` is
 * false once the user has opened another page or dialog, or `subject` has changed. If the user has left the page or
 * `subject`, even if they have returned, a toast shows the error, too.
 */
export function oneAtATime(error: WritableSignal<string | null> | ShowError, subject: () => unknown = () => '') {
  const showError: ShowError = 'set' in error ? (text) => error.set(text) : error;
  const running = linkedSignal<unknown, { readonly id: string } | undefined>({
    source: computed(subject),
    computation: () => undefined,
  });

  return {
    busy: computed(() => running() !== undefined),
    /** The id that was passed to `run`, or "". */
    busyWith: computed(() => running()?.id ?? ''),

    /**
     * Returns the result of the action, or true if it has none. Returns false if the action failed, `subject` has changed,
     * or another action is running.
     */
    async run<T>(
      action: (isHere: () => boolean) => Promise<T>,
      explanation: Explanation,
      id = 'action',
    ): Promise<Outcome<T>> {
      if (untracked(running)) return false;
      const started = { id };
      const isSame = () => untracked(running) === started;
      const isStaying = whereabouts();
      const hasLeft = departure();
      const isSameUser = sameUser();
      const finish = actionOfLastTap();
      running.set(started);
      showError(null);
      try {
        const result = await action(() => isSame() && isStaying());
        finish();
        return isSame() && ((result ?? true) as Outcome<T>);
      } catch (failure) {
        const text = typeof explanation === 'string' ? failureText(failure, explanation) : await explanation(failure);
        if (isSame()) showError(text);
        if (text && isSameUser() && (hasLeft() || !isSame())) late.set({ text });
        return false;
      } finally {
        if (isSame()) running.set(undefined);
      }
    },
  };
}
