import { computed, DestroyRef, effect, inject, Injector, linkedSignal, untracked } from '@angular/core';

import { caughtUp } from '../connection/caught-up';
import { codeOf, CodedError, judgeFailure } from '../connection/failure.rules';
import { failureText } from '../connection/failure-text';
import { retried } from '../connection/retries';
import { clock } from '../tools/clock';
import { safeLocalStorage } from '../tools/storage';
import { FirebaseAuthService } from './firebase-auth.service';
import { inOneTab } from './in-one-tab';

interface Entry {
  readonly id: string;
  readonly userId: string;
  /** When the user sent it, in milliseconds. Undefined for a draft. */
  readonly place?: number;
  /** Why the server has refused it. The user can then change it or send it again. */
  readonly refusal?: string;
  /** The code of the error that refused it. */
  readonly code?: string;
  /** Whether the user has read about the refusal. */
  readonly isRead?: boolean;
  /** The device could not store it, so it is lost with this page. */
  readonly isLoose?: boolean;
}
export type Unsent<T> = T & Entry & { readonly place: number };

/** Stores the entry on the server. It may be stored already. Must fail once `isWithdrawn` returns true. */
type Send<T, R> = (entry: Unsent<T>, isWithdrawn: () => boolean) => Promise<R>;

/**
 * What the user has typed or sent, and the server has not stored yet, by id. The device keeps it for each user, and all
 * tabs share it. It is sent when there is a connection, also after a restart.
 */
export function outbox<T extends object, Withdrawn extends object = T>({
  name,
  user,
  isOpen,
  queueOf = ({ id }) => id,
  draftOf = () => undefined,
}: {
  readonly name: string;
  readonly user: () => string;
  /** Whether the club of the entry is open to the user. While it is closed, the entry waits. */
  readonly isOpen: (entry: T) => boolean;
  /** Entries of the same queue are sent one after the other. */
  readonly queueOf?: (entry: Unsent<T>) => string;
  /** What stays of an entry that was withdrawn. */
  readonly draftOf?: (entry: Unsent<T>) => Withdrawn | undefined;
}) {
  type Kept = (T | Withdrawn) & Entry;
  const auth = inject(FirebaseAuthService);
  const injector = inject(Injector);
  /** Asks for the account, because the profile of the user is cleared a moment after a sign-out. */
  const isSignedIn = (owner: string) => !auth.isConfigured() || auth.getCurrentFirebaseUser()?.uid === owner;
  const userId = computed(user);
  const held = linkedSignal({ source: userId, computation: storedFor });
  const isSent = (entry: Kept): entry is Unsent<T> => entry.place !== undefined;
  const sent = computed(() => [...held().values()].filter(isSent).sort((a, b) => a.place - b.place));
  let last = 0;

  /** Each entry has its own key, because other tabs store theirs at the same time. */
  const keyOf = (owner: string, id: string): string => `${name} ${owner} ${id}`;
  function idOf(owner: string, key: string): string | undefined {
    const start = keyOf(owner, '');
    return owner && key.startsWith(start) ? key.slice(start.length) : undefined;
  }
  function read(owner: string, id: string): Kept | undefined {
    try {
      const stored = JSON.parse(safeLocalStorage.read(keyOf(owner, id)) ?? 'null');
      return stored ? { ...stored, id, userId: owner } : undefined;
    } catch {
      return undefined;
    }
  }
  function storedFor(owner: string): ReadonlyMap<string, Kept> {
    const ids = new Set(safeLocalStorage.keys().map((key) => idOf(owner, key)));
    const stored = [...ids].map((id) => id && read(owner, id)).filter((entry) => !!entry);
    return new Map(stored.map((entry) => [entry.id, entry]));
  }
  function show(id: string, entry?: Kept): void {
    held.update((all) => new Map([...all].filter(([other]) => other !== id).concat(entry ? [[id, entry]] : [])));
  }

  const removeStored = (owner: string, id: string): void => safeLocalStorage.remove(keyOf(owner, id));
  function forget(id: string, owner = untracked(userId)): void {
    removeStored(owner, id);
    if (owner === untracked(userId)) show(id);
  }
  /** Returns false if the device can't store the entry. What it has stored before stays. */
  function put(entry: Kept): boolean {
    const key = keyOf(entry.userId, entry.id);
    const text = JSON.stringify(entry);
    if (entry.userId) safeLocalStorage.write(key, text);
    show(entry.id, entry);
    return safeLocalStorage.read(key) === text;
  }
  /** Returns false if the device can't store the entry: it is then lost with this page. */
  function replace(entry: Kept): boolean {
    removeStored(entry.userId, entry.id);
    return put(entry);
  }
  const keep = (id: string, draft: Withdrawn): boolean => replace({ ...draft, id, userId: untracked(userId) });
  function withdraw(entry: Unsent<T>): void {
    const draft = draftOf(entry);
    if (draft) keep(entry.id, draft);
    else forget(entry.id);
  }

  function syncFromOtherTab({ key }: StorageEvent): void {
    const owner = untracked(userId);
    const id = idOf(owner, key ?? '');
    if (id) show(id, read(owner, id));
  }
  window.addEventListener('storage', syncFromOtherTab);
  inject(DestroyRef).onDestroy(() => window.removeEventListener('storage', syncFromOtherTab));

  /** False once the entry was stored, refused, changed or withdrawn, also in another tab, or its author signed out. */
  function isWaiting({ userId: owner, id, place, isLoose }: Unsent<T>): boolean {
    const current = isLoose ? untracked(held).get(id) : read(owner, id);
    return owner === untracked(userId) && current?.place === place && current.refusal === undefined;
  }

  /** Resolves when the club of the entry is open, or the entry need not be sent any more. */
  const untilOpen = (entry: Unsent<T>): Promise<void> =>
    new Promise((resolve) => {
      const waiting = effect(
        () => {
          // Changes with the storage and the user.
          held();
          if (isWaiting(entry) && !isOpen(entry)) return;
          waiting.destroy();
          resolve();
        },
        { injector, manualCleanup: true },
      );
    });

  /** Sends the entry when there is a connection and its club is open. */
  async function sendWhenOpen<R>(entry: Unsent<T>, send: () => Promise<R>): Promise<R> {
    // A refusal takes a while, and the club may be open again by then.
    let wasClosed = false;
    const watching = effect(() => void (wasClosed ||= !isOpen(entry)), { injector, manualCleanup: true });
    try {
      for (;;) {
        if (!untracked(() => isOpen(entry))) await untilOpen(entry);
        wasClosed = false;
        try {
          return await retried('sent', send);
        } catch (error) {
          if (judgeFailure(error).kind !== 'rights') throw error;
          // The refusal can arrive before the news that the club is closed.
          await caughtUp();
          if (!wasClosed && untracked(() => isOpen(entry))) throw error;
        }
      }
    } finally {
      watching.destroy();
    }
  }

  /**
   * Sends the entry as soon as possible, and forgets it once it is stored. Returns undefined if another tab has sent it.
   * If it is refused, keeps it with the reason, or withdraws it if the caller shows the error.
   */
  const deliver = <R>(entry: Unsent<T>, send: Send<T, R>, showsError = () => false): Promise<R | undefined> =>
    inOneTab(keyOf(entry.userId, queueOf(entry)), async (isMine) => {
      const isWithdrawn = () => !isMine() || !isWaiting(entry);
      if (isWithdrawn()) return undefined;
      try {
        const stored = await sendWhenOpen(entry, async () => {
          if (isWithdrawn()) throw new CodedError('withdrawn');
          return send(entry, isWithdrawn);
        });
        // Before the lock is released: the next tab would send it again.
        if (!isWithdrawn()) forget(entry.id);
        return stored;
      } catch (error) {
        if (!isWithdrawn() && isSignedIn(entry.userId)) {
          if (showsError()) withdraw(entry);
          else put({ ...entry, refusal: failureText(error), code: codeOf(error) });
        }
        throw error;
      }
    });

  return {
    all: held.asReadonly(),
    /** The entries that were sent, oldest first. */
    sent,
    /** Stores a draft. It replaces what was sent with the same id. */
    keep,
    forget: (id: string): void => forget(id),
    /** The next start doesn't restore the draft or the refused entry. What is being sent stays. */
    forgetOnDevice(id: string): void {
      const entry = untracked(held).get(id);
      if (!entry || (isSent(entry) && entry.refusal === undefined)) return;
      if (isSent(entry)) withdraw(entry);
      removeStored(entry.userId, id);
    },
    markAsRead(entry: Unsent<T>): void {
      if (read(entry.userId, entry.id)?.place === entry.place) put({ ...entry, isRead: true });
    },
    withdraw,
    add(id: string, content: T): Unsent<T> {
      last = Math.max(last + 1, untracked(clock.now).getTime());
      const entry = { ...content, id, userId: untracked(userId), place: last };
      if (replace(entry)) return entry;
      const loose = { ...entry, isLoose: true };
      show(id, loose);
      return loose;
    },
    deliver,
    /** Sends what was unsent when the app or another tab was closed. */
    sendWith(send: Send<T, unknown>): void {
      // After another sign-in, all are sent again.
      const begun = linkedSignal({ source: userId, computation: () => new Set<number>() });
      effect(() => {
        for (const entry of sent()) {
          if (entry.refusal !== undefined || begun().has(entry.place)) continue;
          begun().add(entry.place);
          // If this page or another tab is already sending it, nothing is left to do when its turn comes.
          untracked(() => deliver(entry, send)).catch(() => undefined);
        }
      });
    },
  };
}
