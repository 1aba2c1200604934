import { computed, effect, untracked, type Signal } from '@angular/core';

import { waitingFiles } from '../../../core/files/waiting-files';
import { sameItems } from '../../../core/tools/lists';
import { mapCell } from '../map-cell';

interface HeldFile {
  readonly file: File;
  /** A local address, to show the file. */
  readonly url: string;
  /** Whether it survives a restart. */
  readonly isStored: boolean;
}

/**
 * The files that the given entries of the user's outbox need, by entry. All others are deleted from the device, also
 * those of other users.
 */
export function unsentFilesTopic(userId: () => string, ids: Signal<readonly string[]>) {
  /** Undefined if the device has lost the file. */
  const held = mapCell<HeldFile | undefined>();
  const owner = computed(userId);
  const needed = computed(ids, { equal: sameItems });
  const isNeeded = (id: unknown): boolean => untracked(needed).some((other) => other === id);

  function hold(id: string, file: File | undefined, isStored: boolean): void {
    held.set(id, file && { file, url: URL.createObjectURL(file), isStored });
  }

  async function follow(): Promise<void> {
    for (const [id, file] of held.all()) if (file && !isNeeded(id)) URL.revokeObjectURL(file.url);
    held.keepKeys(isNeeded);
    // After a sign-out, the files wait until their author or another user signs in.
    if (!untracked(owner)) return;
    for (const key of await waitingFiles.keys()) if (!isNeeded(key)) void waitingFiles.remove(key);
    for (const id of untracked(needed)) {
      if (held.all().has(id)) continue;
      const file = await waitingFiles.read(id);
      if (isNeeded(id) && !held.all().has(id)) hold(id, file, true);
    }
  }
  effect(() => {
    owner();
    needed();
    untracked(() => void follow());
  });

  return {
    add(id: string, file: File): void {
      hold(id, file, false);
      void waitingFiles.write(id, file).then((isStored) => {
        const now = held.get(id);
        if (now) held.set(id, { ...now, isStored });
      });
    },
    of: (id: string): HeldFile | undefined => held.get(id),
    /** Reads the file again, because another tab may have stored it. */
    read: async (id: string): Promise<File | undefined> => held.get(id)?.file ?? waitingFiles.read(id),
    isLoading: (id: string): boolean => needed().includes(id) && !held.all().has(id),
    /** Whether a restart would lose a file. */
    areLoose: computed(() => [...held.all().values()].some((file) => file?.isStored === false)),
  };
}
