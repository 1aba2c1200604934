import { computed, linkedSignal } from '@angular/core';

import { changedFields, sameContent, sameFields, withOwnEdits } from '../core/tools/lists';

interface Edit<T> {
  readonly before: T;
  readonly after: T;
}

/**
 * A form for a stored record that other people may change meanwhile. What the user hasn't edited follows the record:
 *
 *     const form = liveForm(() => fieldsOf(coach()), coachId);
 *     form.edit({ name: 'Rui' });
 *     if (await saving.run(() => store(form.value()), texts().notSaved)) form.discard();
 *
 * The edits are lost when `subject`, such as the id of the record, changes. They are not lost when the record shows
 * them, because a refused write is taken back: call `discard` after a save.
 */
export function liveForm<T extends object>(fields: () => T, subject: () => unknown = () => undefined) {
  const stored = computed(fields, { equal: sameFields });
  const last = linkedSignal<unknown, Edit<T> | undefined>({ source: subject, computation: () => undefined });
  const value = computed((): T => {
    const edit = last();
    return edit ? withOwnEdits(stored(), edit.before, edit.after) : stored();
  });
  const edits = computed(() => changedFields(stored(), value()));
  /** The stored values of the edited fields when the user began to edit them. */
  const seen: Partial<T> = {};

  return {
    value,
    /** The fields without the edits. */
    stored,
    /** The fields that differ from the record. */
    edits,
    hasEdits: computed(() => Object.keys(edits()).length > 0),
    edit(changes: Partial<T>): void {
      const before = stored();
      for (const name of Object.keys(changes) as (keyof T)[]) if (!(name in edits())) seen[name] = before[name];
      last.set({ before, after: { ...value(), ...changes } });
    },
    discard: (): void => last.set(undefined),
    /**
     * Whether other people have changed a field since the user edited it. `now` is its stored value. The next time, it
     * returns false, because the user has been told.
     */
    isOvertaken<Name extends keyof T>(name: Name, now: T[Name]): boolean {
      const isOvertaken = name in edits() && !sameContent(seen[name], now) && !sameContent(value()[name], now);
      if (isOvertaken) seen[name] = now;
      return isOvertaken;
    },
  };
}
