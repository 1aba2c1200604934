import { computed, effect, untracked, type Signal } from '@angular/core';

import { waitingFiles } from '../../../core/files/waiting-files';
import { sameItems } from '../../../core/tools/lists';
import { pause } from '../../../core/tools/time';
import { mapCell } from '../map-cell';

interface HeldFile {
  readonly file: File;
  /** A local address, to show the file. */
  readonly url: string;
  /** Whether it survives a restart. */
  readonly isKept: boolean;
}

/** The time in which another tab stores a file after it has announced it. */
const storingMs = 2000;

/** The files of the user's drafts and unsent messages, by id. All others of this user are deleted from the device. */
export function unsentFilesTopic(userId: () => string, ids: Signal<readonly string[]>) {
  /** Undefined if the device has lost the file. */
  const held = mapCell<HeldFile | undefined>();
  const owner = computed(userId);
  const needed = computed(ids, { equal: sameItems });
  const isNeeded = (id: string): boolean => untracked(needed).includes(id);
  /** The user whose files are held. */
  let holder = '';

  function hold(id: string, file: File | undefined, isKept: boolean): void {
    held.set(id, file && { file, url: URL.createObjectURL(file), isKept });
  }

  async function load(user: string, id: string): Promise<void> {
    const read = () => waitingFiles.read(user, id);
    const file = (await read()) ?? (await pause(storingMs).then(read));
    if (user === holder && isNeeded(id) && !held.all().has(id)) hold(id, file, true);
  }

  function follow(user: string, wanted: readonly string[]): void {
    const isSameUser = user === holder;
    holder = user;
    const dropped = [...held.all()].filter(([id]) => !isSameUser || !wanted.includes(id));
    for (const [id, file] of dropped) {
      if (file) URL.revokeObjectURL(file.url);
      // The files of a user who has left wait for their return.
      if (isSameUser) void waitingFiles.remove(user, id);
    }
    const gone = new Set(dropped.map(([id]) => id));
    held.keepKeys((id) => !gone.has(id));
    if (!user) return;
    if (!isSameUser) void removeLeftOver(user);
    for (const id of wanted) if (!held.all().has(id)) void load(user, id);
  }

  /** Deletes what the app could not delete before it was ended. */
  async function removeLeftOver(user: string): Promise<void> {
    const stored = await waitingFiles.idsOf(user);
    if (user === holder) for (const id of stored) if (!isNeeded(id)) void waitingFiles.remove(user, id);
  }
  effect(() => {
    const [user, wanted] = [owner(), needed()];
    untracked(() => follow(user, wanted));
  });

  return {
    /** Call this after the draft refers to the file. */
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
