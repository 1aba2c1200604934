import { computed, linkedSignal } from '@angular/core';

import { changedFields, sameContent, sameFields, withOwnEdits } from '../core/tools/lists';

interface Edit<T> {
  readonly before: T;
  readonly after: T;
  /** The stored values of the edited fields when the user began to edit them. */
  readonly seen: Partial<T>;
}

/**
 * A form for a stored record that other people may change meanwhile. What the user hasn't edited follows the record:
 *
 *     const form = liveForm(() => fieldsOf(coach()), coachId);
 *     form.edit({ name: 'Rui' });
 *     await saving.run(() => form.save((edits) => store(edits)), texts().notSaved);
 *
 * The edits are lost when `subject`, such as the id of the record, changes. They are not lost when the record shows
 * them, because a refused write is taken back: only `save` and `discard` end them.
 */
export function liveForm<T extends object>(fields: () => T, subject: () => unknown = () => undefined) {
  const stored = computed(fields, { equal: sameFields });
  const last = linkedSignal<unknown, Edit<T> | undefined>({ source: subject, computation: () => undefined });
  const value = computed((): T => {
    const edit = last();
    return edit ? withOwnEdits(stored(), edit.before, edit.after) : stored();
  });
  const edits = computed(() => changedFields(stored(), value()));

  return {
    value,
    /** The fields without the edits. */
    stored,
    /** The fields that differ from the record. */
    edits,
    hasEdits: computed(() => Object.keys(edits()).length > 0),
    edit(changes: Partial<T>): void {
      const before = stored();
      const seen: Partial<T> = last()?.seen ?? {};
      for (const name of Object.keys(changes) as (keyof T)[]) if (!(name in edits())) seen[name] = before[name];
      last.set({ before, after: { ...value(), ...changes }, seen });
    },
    discard: (): void => last.set(undefined),
    /** Stores the edits. Those that the user makes meanwhile remain, in this record or the next one. */
    async save<Result>(store: (edits: Partial<T>) => Promise<Result>): Promise<Result> {
      const sent = last();
      const result = await store(edits());
      const now = last();
      // Otherwise the form was discarded, or shows another record.
      if (sent && now?.seen === sent.seen) {
        const before = withOwnEdits(now.before, sent.before, sent.after);
        last.set({ before, after: now.after, seen: { ...before } });
      }
      return result;
    },
    /**
     * Whether other people have changed a field since the user edited it. `now` is its stored value. The next time, it
     * returns false, because the user has been told.
     */
    isOvertaken<Name extends keyof T>(name: Name, now: T[Name]): boolean {
      const seen = last()?.seen;
      if (!seen || !(name in edits()) || sameContent(seen[name], now) || sameContent(value()[name], now)) return false;
      seen[name] = now;
      return true;
    },
  };
}
