import type { DocumentChange, Draft } from '../documents/documents';
import type { FieldValue } from '../documents/values';
import { collectionNameOf } from './changes';

/** The largest document per collection, in characters of JSON: more than the app ever writes. */
const largest: Readonly<Record<string, number>> = {
  chatMessageReports: 10_000,
  chats: 95_000,
  leagues: 95_000,
  /** A season transition lists every player of the league. */
  seasonTransitions: 250_000,
  users: 20_000,
};
const usualSize = 30_000;

/**
 * Reverts the largest fields of a document that exceeds its limit, because access rules can't check the size. If the old
 * value of such a field was too large as well, the field is removed, so that a document can't grow over many writes.
 */
export function limitDocumentSize(draft: Draft, changes: readonly DocumentChange[]): void {
  for (const { path, before, after } of changes) {
    const most = largest[collectionNameOf(path)] ?? usualSize;
    if (!after || JSON.stringify(after.fields).length <= most) continue;
    const sizeOf = ([name, value]: readonly [string, FieldValue]) => JSON.stringify([name, value]).length;
    let room = most;
    const kept = Object.entries(draft.get(path)?.fields ?? {})
      .sort((a, b) => sizeOf(a) - sizeOf(b))
      .filter((field) => (room -= sizeOf(field)) > 0);
    const earlier = Object.entries(before?.fields ?? {}).filter((field) => sizeOf(field) <= most / 2);
    draft.set(path, { ...Object.fromEntries(earlier), ...Object.fromEntries(kept) });
  }
}
