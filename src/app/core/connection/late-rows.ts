import { computed, signal, type WritableSignal } from '@angular/core';

import { pause } from '../tools/time';
import { localBackend, openedAuth } from './backend-connection';
import { codeOf } from './failure.rules';
import { reasonOf } from './refusal';

// The access rules and the server functions judge by rows, which the server adds a moment after each write of the app: who
// plays in a match that has just been made, what somebody may do who has just come to the club. So whoever is quick is
// refused for what is still on its way. All that goes to the server passes here: it is asked for again, and a refusal
// counts only once the rows must be there.

/** The server's functions may have to wake up first. It ends before `usualPatience`, so that people read why. */
const longestWait = () => localBackend?.rowsTake ?? 12_000;
const pauseBetween = 700;
/** Nobody hears of a wait that is hardly one. */
const quietFor = 1000;
/** What has been waited for in vain is refused at once when it is tried in another way, or tapped again. */
const refusalHolds = 10_000;

interface Waiting {
  readonly count: WritableSignal<number>;
  /** Until when a refusal is believed, by what it was about. */
  readonly refusedUntil: Map<string, number>;
}
const reading: Waiting = { count: signal(0), refusedUntil: new Map() };
const storing: Waiting = { count: signal(0), refusedUntil: new Map() };

/** Whether something that was asked for waits for the server's rows. */
export const awaitsRows = computed(() => reading.count() + storing.count() > 0);
/** Whether somebody's own change waits for them. */
export const isChangeLate = computed(() => storing.count() > 0);

/** What the user could read: if that can't be read any more, a right has gone, and none is on its way. */
const opened = new Set<string>();

/** Invites are open to an address, and no row of the server says to which. */
const isInvite = (name: string): boolean =>
  /^(\{"collection":")?(clubInvites|clubInviteCodes|playerInvites)\b/.test(name);

/** Of what may well be closed: whoever looks there all the same hears it at once. */
export function expectRefusals(names: readonly string[]): void {
  for (const name of names) reading.refusedUntil.set(name, Date.now() + refusalHolds);
}

/**
 * Answers what is asked for under this name: the path of a document, or a query as JSON. `wasReadable` where an earlier run
 * of the app has read it.
 */
export async function onceReadable<T>(name: string, ask: () => Promise<T>, wasReadable = false): Promise<T> {
  if (isInvite(name)) return ask();
  if (wasReadable) opened.add(name);
  return onceAllowed([name], reading, async () => {
    const answer = await ask();
    opened.add(name);
    return answer;
  });
}

/** Does what changes the things of these names, which may become known on the way. */
export const onceWritable = <T>(names: readonly string[], work: () => Promise<T>): Promise<T> =>
  onceAllowed(names, storing, work);

/** What comes by itself with the server's rows: it ends when that has come, or can't be on its way any more. */
export async function rowsHaveCome(hasCome: () => boolean): Promise<void> {
  const begun = Date.now();
  reading.count.update((count) => count + 1);
  while (!hasCome() && Date.now() - begun < longestWait()) await pause(pauseBetween);
  reading.count.update((count) => count - 1);
}

async function onceAllowed<T>(names: readonly string[], waiting: Waiting, work: () => Promise<T>): Promise<T> {
  // From the first question on: a slow answer must not take the place of the reason.
  const begun = Date.now();
  let isTold = false;
  try {
    for (;;) {
      try {
        return await work();
      } catch (error) {
        if (!isByRows(error) || isTrue(names, begun, waiting)) throw error;
      }
      if (!isTold && Date.now() - begun >= quietFor) {
        isTold = true;
        waiting.count.update((count) => count + 1);
      }
      await pause(pauseBetween);
    }
  } finally {
    if (isTold) waiting.count.update((count) => count - 1);
  }
}

function isTrue(names: readonly string[], begun: number, waiting: Waiting): boolean {
  const now = Date.now();
  const hasGone = waiting === reading && names.some((name) => opened.delete(name));
  const isKnown = names.some((name) => (waiting.refusedUntil.get(name) ?? 0) > now);
  if (!hasGone && !isKnown && now - begun < longestWait()) return false;
  for (const name of names) waiting.refusedUntil.set(name, now + refusalHolds);
  return true;
}

/** Of what the server functions refuse, only this rests on rows. */
const reasonsOfRows: readonly (string | undefined)[] = [undefined, 'noRight', 'mayNotPublish', 'classForMembers'];

/** Whoever has signed out is refused as well, and nothing will change that. */
const isByRows = (error: unknown): boolean =>
  /^(.+\/)?(permission-denied|unauthorized)$/.test(codeOf(Object(error))) &&
  reasonsOfRows.includes(reasonOf(error)) &&
  Boolean(openedAuth()?.currentUser);
