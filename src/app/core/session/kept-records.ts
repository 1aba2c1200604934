import { computed, DestroyRef, inject, linkedSignal, untracked } from '@angular/core';

import { safeLocalStorage } from '../tools/storage';
import { fromStoredText, toStoredText } from '../tools/stored-text';

/**
 * What the user has typed or sent, and the server does not have yet, by id. The device keeps it for each user, and all
 * tabs share it. Each record has its own key, because other tabs store theirs at the same time. `restored` completes a
 * record from an earlier run, or drops it. Data that can be read again belongs in `userCache`.
 */
export function keptRecords<T>(
  name: string,
  user: () => string,
  restored = (record: T, _id: string, _userId: string): T | undefined => record,
) {
  const owner = computed(user);
  const held = linkedSignal<string, ReadonlyMap<string, T>>({ source: owner, computation: readAll });
  const keyOf = (id: string): string => `${name} ${untracked(owner)} ${id}`;

  function read(id: string): T | undefined {
    try {
      const record = fromStoredText(safeLocalStorage.read(keyOf(id)) ?? 'null') as T | null;
      return record === null ? undefined : restored(record, id, untracked(owner));
    } catch {
      return undefined;
    }
  }
  function idsIn(keys: readonly string[]): readonly string[] {
    const start = keyOf('');
    return untracked(owner) ? keys.filter((key) => key.startsWith(start)).map((key) => key.slice(start.length)) : [];
  }
  function readAll(): ReadonlyMap<string, T> {
    const records = idsIn(safeLocalStorage.keys()).map((id) => [id, read(id)] as const);
    return new Map(records.filter((entry): entry is [string, T] => entry[1] !== undefined));
  }
  function show(id: string, record: T | undefined): void {
    held.update((all) => {
      const next = new Map(all);
      if (record === undefined) next.delete(id);
      else next.set(id, record);
      return next;
    });
  }

  const syncFromOtherTab = ({ key }: StorageEvent): void => idsIn([key ?? '']).forEach((id) => show(id, read(id)));
  window.addEventListener('storage', syncFromOtherTab);
  const stopSync = (): void => window.removeEventListener('storage', syncFromOtherTab);
  const forgetStop = inject(DestroyRef).onDestroy(stopSync);

  return {
    all: held.asReadonly(),
    /** The record as the device has it. Another tab may just have changed it. */
    read,
    /** What the device has. A suspended tab may have missed what others have stored. */
    ids: (): readonly string[] => idsIn(safeLocalStorage.keys()),
    /** Undefined removes the record. Returns false if the device can't store it: what it has stored before stays. */
    put(id: string, record: T | undefined): boolean {
      const text = record === undefined ? undefined : toStoredText(record);
      if (untracked(owner)) safeLocalStorage.write(keyOf(id), text);
      show(id, record);
      return safeLocalStorage.read(keyOf(id)) === text;
    },
    /** Changes the record in this tab only, until it is closed. */
    show,
    /** Keeps the record in this tab only, until it is closed. One that another tab has just stored stays. */
    forgetOnDevice(id: string): void {
      if (untracked(held).has(id)) safeLocalStorage.remove(keyOf(id));
    },
    /** Call this if the records are no longer needed, but their injector lives on. */
    stop(): void {
      forgetStop();
      stopSync();
    },
  };
}

/** All that the device keeps for the user, as one text. */
export const keptTextOf = (userId: string): string =>
  safeLocalStorage
    .keys()
    .flatMap((key) => (key.includes(` ${userId} `) ? [safeLocalStorage.read(key)] : []))
    .join('\n');
