import { createHash } from 'node:crypto';

import type { Draft } from '../documents/documents';
import { inDays, isFields, text, type FieldValue } from '../documents/values';

export interface Limit {
  readonly most: number;
  readonly minutes: number;
}

interface Use {
  /** Minutes until all limits allow the next use; 0 if they allow it now. */
  readonly wait: number;
  /** Minutes until one of the limits allows the next use. */
  readonly shortestWait: number;
  readonly count: () => void;
}

/**
 * Checks whether the limits allow one more use, such as a call or a push. The use is stored only when the caller runs
 * `count`. The key `by` should belong to one user: with a shared key, all users wait for the same document.
 */
export function nextUse(draft: Draft, by: string, limits: readonly Limit[]): Use {
  const path = `useCounts/${createHash('sha256').update(by).digest('hex')}`;
  const stored = draft.get(path)?.fields['spans'];
  const now = draft.now.getTime();
  const spans = limits.map(({ minutes }, index) =>
    spanAt(Array.isArray(stored) ? stored[index] : undefined, now, minutes * minute),
  );
  const waits = limits.map(({ most, minutes }, index) => {
    const { since, count } = spans[index]!;
    return count > most ? Math.ceil((Date.parse(since) - now) / minute + minutes) : 0;
  });
  return {
    wait: Math.max(...waits),
    shortestWait: Math.min(...waits),
    count: () => draft.set(path, { spans, forgetAt: inDays(draft, 1) }),
  };
}

/** Returns true if one more use would exceed a limit. Otherwise counts the use. */
export function isOverLimit(draft: Draft, by: string, limits: readonly Limit[]): boolean {
  const { wait, count } = nextUse(draft, by, limits);
  if (wait === 0) count();
  return wait > 0;
}

const minute = 60_000;

function spanAt(stored: FieldValue | undefined, now: number, length: number) {
  const { since, count } = isFields(stored) ? stored : {};
  return Date.parse(text(since)) + length > now
    ? { since: text(since), count: Number(count) + 1 }
    : { since: new Date(now).toISOString(), count: 1 };
}
