import { computed, DestroyRef, effect, inject, untracked, type Signal } from '@angular/core';

import { waitingFiles } from '../files/waiting-files';
import { sameItems } from '../tools/lists';
import { mapCell } from '../tools/map-cell';
import { pause } from '../tools/time';
import { uniqueId } from '../tools/unique-id';
import { CurrentUserService } from './current-user.service';
import { keptTextOf } from './kept-records';

interface HeldFile {
  readonly file: File;
  /** A local address, to show the file. */
  readonly url: string;
  /** Whether it survives a restart. */
  readonly isKept: boolean;
}

/** The time in which another tab stores a file after its record, and this tab hears of both. */
const storingMs = 2000;

/**
 * Deletes the files to which no record of the user refers any more, see `keptRecords`. A busy tab can see a new file of
 * another tab before its record, so it looks again after `doubtMs`.
 */
export async function removeUnusedFiles(userId: string, doubtMs = storingMs): Promise<void> {
  async function unused(): Promise<readonly string[]> {
    const ids = await waitingFiles.idsOf(userId);
    const text = ids.length > 0 ? keptTextOf(userId) : '';
    return ids.filter((id) => !text.includes(id));
  }
  const before = userId ? await unused() : [];
  if (before.length === 0) return;
  await pause(doubtMs);
  for (const id of await unused()) if (before.includes(id)) await waitingFiles.remove(userId, id);
}

/** The files with these ids, which are in kept records of the user. */
export function keptFiles(userId: () => string, ids: () => readonly string[]) {
  /** Undefined if the device has lost the file. */
  const held = mapCell<HeldFile | undefined>();
  const owner = computed(userId);
  const needed = computed(ids, { equal: sameItems });
  /** The user whose files are held. */
  let holder = '';

  function hold(id: string, file: File | undefined, isKept: boolean): void {
    held.set(id, file && { file, url: URL.createObjectURL(file), isKept });
  }

  async function load(user: string, id: string): Promise<void> {
    const file =
      (await waitingFiles.read(user, id)) ?? (await pause(storingMs).then(() => waitingFiles.read(user, id)));
    if (user === holder && untracked(needed).includes(id) && !held.all().has(id)) hold(id, file, true);
  }

  function release(isDropped: (id: string) => boolean): void {
    for (const [id, file] of held.all()) if (file && isDropped(id)) URL.revokeObjectURL(file.url);
    held.keepKeys((id) => !isDropped(id));
  }

  effect(() => {
    const [user, wanted] = [owner(), needed()];
    untracked(() => {
      release((id) => user !== holder || !wanted.includes(id));
      holder = user;
      void removeUnusedFiles(user);
      for (const id of user ? wanted : []) if (!held.all().has(id)) void load(user, id);
    });
  });
  inject(DestroyRef).onDestroy(() => release(() => true));

  return {
    /** Call this after a record refers to the file. */
    async add(id: string, file: File): Promise<Awaited<ReturnType<typeof waitingFiles.write>>> {
      hold(id, file, false);
      const outcome = await waitingFiles.write(untracked(owner), id, file);
      const now = untracked(held.all).get(id);
      if (now && outcome === 'kept') held.set(id, { ...now, isKept: true });
      return outcome;
    },
    of: (id: string): HeldFile | undefined => held.get(id),
    /** Reads the file again, because another tab may have stored it. */
    read: async (id: string): Promise<File | undefined> =>
      untracked(held.all).get(id)?.file ?? waitingFiles.read(untracked(owner), id),
    isLoading: (id: string): boolean => needed().includes(id) && !held.all().has(id),
    isLost: (id: string): boolean => held.all().has(id) && held.get(id) === undefined,
    /** Whether a restart would lose a file. */
    areLoose: computed(() => [...held.all().values()].some((file) => file?.isKept === false)),
  };
}

/** A picture in a long form, see `keptInput`. The form's input contains only its id. */
export function keptFile(id: Signal<string>) {
  const { currentUser } = inject(CurrentUserService);
  const files = keptFiles(
    () => currentUser()?.id ?? '',
    () => (id() ? [id()] : []),
  );
  return {
    file: computed(() => files.of(id())?.file),
    /** A local address, to show the picture. */
    url: computed(() => files.of(id())?.url ?? ''),
    /** Returns the id for the form. */
    add(chosen: File): string {
      const next = uniqueId();
      void files.add(next, chosen);
      return next;
    },
  };
}
