import { computed, effect, inject, Injector, linkedSignal, untracked } from '@angular/core';

import { caughtUp } from '../connection/caught-up';
import { codeOf, CodedError, isAccessRefused } from '../connection/failure.rules';
import { failureText } from '../connection/failure-text';
import { retried } from '../connection/retries';
import { clock } from '../tools/clock';
import { whenTrue } from '../tools/when-true';
import { FirebaseAuthService } from './firebase-auth.service';
import { inOneTab } from './in-one-tab';
import { keptRecords } from './kept-records';

interface Entry {
  readonly id: string;
  readonly userId: string;
  /** When the user sent it, in milliseconds. */
  readonly place: number;
  /** Why the server has refused it. The user can then change it or send it again. */
  readonly refusal?: string;
  /** The code of the error that refused it. */
  readonly code?: string;
  /** Whether the user has read about the refusal. */
  readonly isRead?: boolean;
  /** The device could not store it, so it is lost with this page. */
  readonly isLoose?: boolean;
}
export type Unsent<T> = T & Entry;

/** Stores the entry on the server. It may be stored already. Must fail once `isWithdrawn` returns true. */
type Send<T, R> = (entry: Unsent<T>, isWithdrawn: () => boolean) => Promise<R>;

/**
 * What the user has sent, and the server has not stored yet, see `keptRecords`. It is sent when there is a connection,
 * also after a restart.
 */
export function outbox<T extends object>({
  name,
  user,
  isOpen,
  queueOf = ({ id }) => id,
  withdrawn = () => undefined,
}: {
  readonly name: string;
  readonly user: () => string;
  /** Whether the club of the entry is open to the user. While it is closed, the entry waits. */
  readonly isOpen: (entry: T) => boolean;
  /** Entries of the same queue are sent one after the other. */
  readonly queueOf?: (entry: Unsent<T>) => string;
  /** Called with an entry that the user can change and send again. */
  readonly withdrawn?: (entry: Unsent<T>) => void;
}) {
  const auth = inject(FirebaseAuthService);
  const injector = inject(Injector);
  /** Asks for the account, because the profile of the user is cleared a moment after a sign-out. */
  const isSignedIn = (owner: string) => !auth.isConfigured() || auth.getCurrentFirebaseUser()?.uid === owner;
  const userId = computed(user);
  const records = keptRecords<Unsent<T>>(name, userId, (entry, id, owner) =>
    // A tab with an earlier release also keeps drafts here.
    'place' in entry ? { ...entry, id, userId: owner } : undefined,
  );
  const { all, read, put } = records;
  const sent = computed(() => [...all().values()].sort((a, b) => a.place - b.place));
  let last = 0;

  const forget = (id: string): unknown => put(id, undefined);
  function withdraw(entry: Unsent<T>): void {
    forget(entry.id);
    withdrawn(entry);
  }

  /** False once the entry was stored, refused, changed or withdrawn, also in another tab, or its author signed out. */
  function isWaiting({ userId: owner, id, place, isLoose }: Unsent<T>): boolean {
    const current = isLoose ? untracked(all).get(id) : read(id);
    return owner === untracked(userId) && current?.place === place && current.refusal === undefined;
  }

  /** Resolves when the club of the entry is open, or the entry need not be sent any more. */
  const untilOpen = (entry: Unsent<T>): Promise<void> =>
    whenTrue(() => {
      // Changes with the storage and the user.
      all();
      return !isWaiting(entry) || isOpen(entry);
    }, injector);

  /** Sends the entry once its club is open. A refusal while the club was closed counts as a conflict: it is sent again. */
  async function sendWhenOpen<R>(entry: Unsent<T>, send: () => Promise<R>): Promise<R> {
    if (!untracked(() => isOpen(entry))) await untilOpen(entry);
    // A refusal takes a while, and the club may be open again by then.
    let wasClosed = false;
    const watching = effect(() => void (wasClosed ||= !isOpen(entry)), { injector, manualCleanup: true });
    try {
      return await send();
    } catch (error) {
      if (!isAccessRefused(error)) throw error;
      // The refusal can arrive before the news that the club is closed.
      await caughtUp();
      throw wasClosed || !untracked(() => isOpen(entry)) ? new CodedError('aborted') : error;
    } finally {
      watching.destroy();
    }
  }

  /**
   * Sends the entry as soon as possible, and forgets it once it is stored. Returns undefined if another tab has sent it.
   * If it is refused, keeps it with the reason, or withdraws it if the caller shows the error.
   */
  const deliver = <R>(entry: Unsent<T>, send: Send<T, R>, showsError = () => false): Promise<R | undefined> =>
    inOneTab(`${name} ${entry.userId} ${queueOf(entry)}`, async (isMine) => {
      const isWithdrawn = () => !isMine() || !isWaiting(entry);
      if (isWithdrawn()) return undefined;
      try {
        const attempt = async () => {
          if (isWithdrawn()) throw new CodedError('withdrawn');
          return send(entry, isWithdrawn);
        };
        const stored = await retried('sent', () => sendWhenOpen(entry, attempt));
        // Before the lock is released: the next tab would send it again.
        if (!isWithdrawn()) forget(entry.id);
        return stored;
      } catch (error) {
        if (!isWithdrawn() && isSignedIn(entry.userId)) {
          if (showsError()) withdraw(entry);
          else put(entry.id, { ...entry, refusal: failureText(error), code: codeOf(error) });
        }
        throw error;
      }
    });

  return {
    /** The entries, oldest first. */
    sent,
    forget,
    markAsRead(entry: Unsent<T>): void {
      if (read(entry.id)?.place === entry.place) put(entry.id, { ...entry, isRead: true });
    },
    withdraw,
    /** Replaces an entry with the same id. */
    add(id: string, content: T): Unsent<T> {
      last = Math.max(last + 1, untracked(clock.now).getTime());
      const entry = { ...content, id, userId: untracked(userId), place: last };
      records.forgetOnDevice(id);
      if (put(id, entry)) return entry;
      const loose = { ...entry, isLoose: true };
      records.show(id, loose);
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
