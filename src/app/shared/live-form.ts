import { computed, linkedSignal } from '@angular/core';

import type { KeptInput } from '../core/session/kept-input';
import { changedFields, sameContent, sameFields, withOwnEdits } from '../core/tools/lists';
import { uniqueId } from '../core/tools/unique-id';

/** Only the edited fields: those that the user hasn't edited follow the record. */
export interface Edit<T> {
  /** Stays the same until the edits are saved or discarded. */
  readonly id: string;
  readonly before: Partial<T>;
  readonly after: Partial<T>;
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
 * them, because a refused write is taken back: only `save` and `discard` end them. If they should survive a restart of
 * the app, use `keptForm`.
 */
export function liveForm<T extends object>(fields: () => T, subject: () => unknown = () => undefined) {
  const edit = linkedSignal<unknown, Edit<T> | undefined>({ source: subject, computation: () => undefined });
  return liveFormIn(fields, () => edit);
}

/** A `liveForm` whose edits are in the given place. */
export function liveFormIn<T extends object>(fields: () => T, place: () => KeptInput<Edit<T>>) {
  const stored = computed(fields, { equal: sameFields });
  const last = computed(() => place()());
  const value = computed((): T => {
    const edit = last();
    return edit ? withOwnEdits(stored(), edit.before as T, edit.after as T) : stored();
  });
  const edits = computed(() => changedFields(stored(), value()));
  const hasEdits = computed(() => Object.keys(edits()).length > 0);
  let nextId = uniqueId();
  const id = (): string => last()?.id ?? nextId;
  function end(own: KeptInput<Edit<T>>): void {
    nextId = uniqueId();
    own.set(undefined);
  }
  const discard = (): void => end(place());

  return {
    value,
    /** The fields without the edits. */
    stored,
    /** The fields that differ from the record. */
    edits,
    hasEdits,
    /** Identifies a new record in all attempts to store it, also after a restart. */
    id,
    edit(changes: Partial<T>): void {
      const before = stored();
      const next = { ...value(), ...changes };
      const after = changedFields(before, next);
      const seen: Partial<T> = last()?.seen ?? {};
      for (const name of Object.keys(changes) as (keyof T)[]) if (!(name in edits())) seen[name] = before[name];
      const isEdited = Object.keys(after).length > 0;
      place().set(isEdited ? { id: id(), before: fieldsIn(after, before), after, seen } : undefined);
      nextId = uniqueId();
    },
    discard,
    /** Stores the edits, and ends them. Lock the form meanwhile. */
    async save<Result>(store: (edits: Partial<T>) => Promise<Result>): Promise<Result> {
      const own = place();
      const sentId = own()?.id;
      const result = await store(edits());
      // Otherwise the form was discarded, or shows another record.
      if (own()?.id === sentId) end(own);
      return result;
    },
    /** The same for all edited fields. */
    isAnyOvertaken(): boolean {
      const names = Object.keys(edits()) as (keyof T)[];
      return names.filter((name) => this.isOvertaken(name, stored()[name])).length > 0;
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

/** Returns the fields of `record` that `wanted` has, too. */
const fieldsIn = <T extends object>(wanted: Partial<T>, record: Partial<T>): Partial<T> =>
  Object.fromEntries(Object.keys(wanted).map((name) => [name, record[name as keyof T]])) as Partial<T>;
