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

/** The time in which another tab stores a file after it has announced it. */
const storingMs = 2000;

/** An earlier release stored the pictures of forms for an owner of their own. */
const ownersOf = (userId: string): readonly string[] => [userId, `${userId} forms`];

async function readFile(userId: string, id: string): Promise<File | undefined> {
  const [own, earlier] = ownersOf(userId).map((owner) => () => waitingFiles.read(owner, id));
  return (await own!()) ?? earlier!();
}

/** Deletes the files to which no record of the user refers any more, see `keptRecords`. */
export async function removeUnusedFiles(userId: string): Promise<void> {
  for (const owner of userId ? ownersOf(userId) : []) {
    const ids = await waitingFiles.idsOf(owner);
    const text = ids.length > 0 ? keptTextOf(userId) : '';
    for (const id of ids) if (!text.includes(id)) await waitingFiles.remove(owner, id);
  }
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
    const file = (await readFile(user, id)) ?? (await pause(storingMs).then(() => readFile(user, id)));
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
      untracked(held.all).get(id)?.file ?? readFile(untracked(owner), id),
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
