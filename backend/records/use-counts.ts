import { createHash } from 'node:crypto';

import type { Draft } from '../documents/documents';
import { inDays, isFields, text, type FieldValue } from '../documents/values';

/** So many uses in so many minutes. */
export interface Limit {
  readonly most: number;
  readonly minutes: number;
}

interface Use {
  /** In how many minutes there is room for it; 0 if there is now. */
  readonly wait: number;
  readonly count: () => void;
}

/**
 * One more use, which counts once the caller says so. Count by whoever does something, never by what many people do it to:
 * they would all wait for the same document.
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
  return { wait: Math.max(...waits), count: () => draft.set(path, { spans, forgetAt: inDays(draft, 1) }) };
}

/** Counts a use, unless it is one too many. */
export function isTooMuch(draft: Draft, by: string, limits: readonly Limit[]): boolean {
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
