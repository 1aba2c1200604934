import { computed, DestroyRef, effect, inject, linkedSignal, signal, untracked } from '@angular/core';

import { failureText } from '../connection/failure-text';
import { clock } from '../tools/clock';
import { safeLocalStorage } from '../tools/storage';

export type Unsent<T> = T & {
  readonly key: string;
  /** Sorts the entries, and tells an entry from the one that replaces it. */
  readonly place: number;
  /** Why the server has refused it. The user can then change it or send it again. */
  readonly refusal?: string;
};

/** After this time, a tab also sends what another one has not sent: that tab may be closed. */
const otherTabTakes = 8000;

export type Outbox<T extends object> = ReturnType<typeof outbox<T>>;

/**
 * What the user has sent and the server has not confirmed yet, oldest first. It is stored on the device for each user,
 * survives a restart, and is then sent again: see `resend`.
 */
export function outbox<T extends object>(
  name: string,
  user: () => string,
  isSignedIn: (userId: string | undefined) => boolean,
) {
  // Changes only with the id. An update of the profile must not send running entries again.
  const userId = computed(user);
  /** Start of the user's storage keys. Each entry has its own, because other tabs store theirs at the same time. */
  const keysOf = (owner: string): string => `${name} ${owner} `;
  const ownerOf = ({ key }: Unsent<T>): string => key.slice(name.length + 1).split(' ', 1)[0]!;
  const held = linkedSignal({ source: userId, computation: storedFor });
  const running = new Set<Unsent<T>>();
  let last = 0;

  function readEntry(key: string): Unsent<T> | undefined {
    try {
      const entry = JSON.parse(safeLocalStorage.read(key) ?? 'null') as Unsent<T> | null;
      return entry ? { ...entry, key } : undefined;
    } catch {
      return undefined;
    }
  }

  function storedFor(owner: string): readonly Unsent<T>[] {
    if (!owner) return [];
    return safeLocalStorage
      .keys()
      .filter((key) => key.startsWith(keysOf(owner)))
      .map(readEntry)
      .filter((entry) => entry !== undefined)
      .sort((a, b) => a.place - b.place);
  }

  const isOwn = (entry: Unsent<T>): boolean => ownerOf(entry) === untracked(userId);
  const isStored = (entry: Unsent<T>): boolean => readEntry(entry.key)?.place === entry.place;
  /** False once the user has withdrawn or replaced the entry, also in another tab, or signed out. */
  const isCurrent = (entry: Unsent<T>): boolean => isOwn(entry) && isStored(entry);
  const takeovers = signal(0);
  function syncFromOtherTab({ key }: StorageEvent): void {
    if (!key?.startsWith(keysOf(untracked(userId)))) return;
    const entry = readEntry(key);
    held.update((all) => {
      const left = all.filter(isStored);
      const isKnown = left.some((one) => one.key === key && running.has(one));
      return entry && !isKnown ? [...left.filter((one) => one.key !== key), entry] : left;
    });
    if (entry) setTimeout(() => takeovers.update((count) => count + 1), otherTabTakes);
  }
  window.addEventListener('storage', syncFromOtherTab);
  inject(DestroyRef).onDestroy(() => window.removeEventListener('storage', syncFromOtherTab));

  /** Returns false if the device can't store the entry. */
  function put(entry: Unsent<T>): boolean {
    safeLocalStorage.write(entry.key, JSON.stringify(entry));
    if (!isStored(entry)) return false;
    if (isOwn(entry)) held.update((all) => [...all.filter(({ key }) => key !== entry.key), entry]);
    return true;
  }
  function remove(key: string): void {
    safeLocalStorage.remove(key);
    held.update((all) => all.filter((entry) => entry.key !== key));
  }
  function forget(entry: Unsent<T>): void {
    if (isStored(entry)) remove(entry.key);
  }

  /**
   * Forgets the entry once `send` has stored it. If it is refused, keeps it with the reason, or drops it if the caller
   * shows the error. After a sign-out, the entry waits for the user's next visit.
   */
  async function deliver<R>(
    entry: Unsent<T>,
    send: (entry: Unsent<T>) => Promise<R>,
    showsError = () => false,
  ): Promise<R> {
    running.add(entry);
    try {
      const stored = await send(entry);
      forget(entry);
      return stored;
    } catch (error) {
      if (isCurrent(entry) && isSignedIn(ownerOf(entry))) {
        if (showsError()) forget(entry);
        else put({ ...entry, refusal: failureText(error) });
      }
      throw error;
    } finally {
      running.delete(entry);
    }
  }

  return {
    all: held.asReadonly(),
    isCurrent,
    /** Replaces an entry with the same id. Returns undefined if the device can't store it, so it would not be resent. */
    add(id: string, content: T): Unsent<T> | undefined {
      last = Math.max(last + 1, untracked(clock.now).getTime());
      const entry = { ...content, key: keysOf(untracked(userId)) + id, place: last };
      // A failed write would leave the replaced entry.
      remove(entry.key);
      return put(entry) ? entry : undefined;
    },
    forget,
    deliver,
    /**
     * Sends the entries that were unsent when the app was closed. They may be stored already, so `send` must be
     * idempotent. Returns a function that also sends those of other tabs now, and not only after a while.
     */
    resend(
      send: (entry: Unsent<T>) => Promise<unknown>,
      isReady: (entry: Unsent<T>) => boolean = () => true,
    ): () => void {
      function sendAll(): void {
        for (const entry of untracked(held)) {
          if (entry.refusal !== undefined || running.has(entry) || !isCurrent(entry) || !isReady(entry)) continue;
          untracked(() => deliver(entry, send)).catch(() => undefined);
        }
      }
      effect(() => {
        takeovers();
        if (userId()) sendAll();
      });
      return sendAll;
    },
  };
}
