import { computed, signal, type WritableSignal } from '@angular/core';

import { pause } from '../tools/time';
import { localBackend, openedAuth } from './backend-connection';
import { codeOf } from './failure.rules';
import { reasonOf } from './refusal';

// The access rules and the server functions check rows that the server derives a moment after each write, such as the
// players of a new match. So a fast user can be refused because a row is still missing. Reads and writes are therefore
// retried, and a refusal counts only after `longestWait`. For writes, this time starts when the device last received new
// data: users change what they see, and older data have their rows by now.

/**
 * How long refused requests are retried: long enough for a cold start of the functions, and shorter than
 * `usualPatience`. Otherwise the user would see a timeout instead of the refusal.
 */
const longestWait = () => localBackend?.rowsTake ?? 12_000;
const pauseBetween = 700;
/** The app tells the user about a wait only if it takes longer than this. */
const shownAfter = 1000;
/** After a final refusal, the same request is not retried for this time if it is refused again. */
const refusalCachedFor = 10_000;

interface Waiting {
  readonly count: WritableSignal<number>;
  /** Until when refusals of a request are not retried, by the name of the request. */
  readonly refusedUntil: Map<string, number>;
}
const reading: Waiting = { count: signal(0), refusedUntil: new Map() };
const storing: Waiting = { count: signal(0), refusedUntil: new Map() };

let lastNewData = Date.now();
/** Call this when the device receives new data: the server may still be deriving their rows. */
export const noteNewData = (): void => void (lastNewData = Date.now());

/** Whether a read or a write waits for rows that the server has not derived yet. */
export const awaitsRows = computed(() => reading.count() + storing.count() > 0);
/** Whether a write waits for rows that the server has not derived yet. */
export const isChangeLate = computed(() => storing.count() > 0);

/**
 * The names of requests that have succeeded before. If one is refused now, a right was removed, and a retry does not
 * help.
 */
const readable = new Set<string>();

/**
 * Forgets which requests succeeded or were refused. Call this when the user changes: the next user has other rights.
 */
export function forgetAccess(): void {
  readable.clear();
  forgetRefusals();
}

/** Call this when the user's rights have changed: the next refusal is retried again. */
export function forgetRefusals(): void {
  for (const { refusedUntil } of [reading, storing]) refusedUntil.clear();
}

/**
 * Whether access depends only on the account and its email address, and not on rows: to invites, and to the lists of the
 * user's own clubs and leagues. So waiting for rows does not help.
 */
export const needsNoRows = (name: string): boolean =>
  /^(\{"collection":")?(clubInvites|clubInviteCodes|playerInvites|userClubAccess)\b/.test(name) ||
  /^\{"collection":"(clubPlayerLeagueMemberships|leagueMembers)","where":\[\["userId"/.test(name);

/** Refusals of the requests with these names are not retried, because the user probably has no access. */
export function expectRefusals(names: readonly string[]): void {
  for (const name of names) reading.refusedUntil.set(name, Date.now() + refusalCachedFor);
}

/**
 * Runs the read `ask`, and retries it if it is refused because rows may be missing. `name` identifies the request: the
 * path of a document, a query as JSON, or a function with its arguments. `wasReadable` is true if the same request
 * succeeded in an earlier run of the app.
 */
export async function onceReadable<T>(name: string, ask: () => Promise<T>, wasReadable = false): Promise<T> {
  if (needsNoRows(name)) return ask();
  if (wasReadable) readable.add(name);
  return onceAllowed([name], reading, async () => {
    const answer = await ask();
    readable.add(name);
    return answer;
  });
}

/**
 * Runs the write `work`, and retries it if it is refused because rows may be missing. `names` identify what `work`
 * changes, such as paths of documents. `work` may add names while it runs.
 */
export const onceWritable = <T>(names: readonly string[], work: () => Promise<T>): Promise<T> =>
  onceAllowed(names, storing, work);

/** Waits until `hasCome` returns true. Gives up after `longestWait`, unless `willCome` returns true. */
export async function rowsHaveCome(hasCome: () => boolean, willCome: () => boolean): Promise<void> {
  const begun = Date.now();
  reading.count.update((count) => count + 1);
  while (!hasCome() && (willCome() || Date.now() - begun < longestWait())) await pause(pauseBetween);
  reading.count.update((count) => count - 1);
}

async function onceAllowed<T>(names: readonly string[], waiting: Waiting, work: () => Promise<T>): Promise<T> {
  // Measured from the first attempt: otherwise slow answers would end in a timeout, which hides the refusal.
  const begun = Date.now();
  const waitsSince = waiting === storing ? Math.min(begun, lastNewData) : begun;
  let isShown = false;
  try {
    for (;;) {
      try {
        return await work();
      } catch (error) {
        if (!mayNeedRows(error) || isFinal(names, waitsSince, waiting)) throw error;
      }
      if (!isShown && Date.now() - begun >= shownAfter) {
        isShown = true;
        waiting.count.update((count) => count + 1);
      }
      await pause(pauseBetween);
    }
  } finally {
    if (isShown) waiting.count.update((count) => count - 1);
  }
}

function isFinal(names: readonly string[], since: number, waiting: Waiting): boolean {
  const now = Date.now();
  const isRightRemoved = waiting === reading && names.some((name) => readable.delete(name));
  const isCached = names.some((name) => (waiting.refusedUntil.get(name) ?? 0) > now);
  if (!isRightRemoved && !isCached && now - since < longestWait()) return false;
  for (const name of names) waiting.refusedUntil.set(name, now + refusalCachedFor);
  return true;
}

/**
 * The reasons of refusals that can depend on rows. Only server functions give a reason: it is undefined for refusals of
 * the database and the file storage.
 */
const reasonsThatNeedRows: readonly (string | undefined)[] = [undefined, 'noRight', 'mayNotPublish', 'classForMembers'];

/** Whether the request may succeed once the rows exist. A signed-out user is refused for another reason. */
const mayNeedRows = (error: unknown): boolean =>
  /^(.+\/)?(permission-denied|unauthorized)$/.test(codeOf(error)) &&
  reasonsThatNeedRows.includes(reasonOf(error)) &&
  Boolean(openedAuth()?.currentUser);
