import type { Draft, StoredDocument } from '../documents/documents';
import type { Wanted } from '../documents/search';
import { Timestamp } from '../documents/values';

export function removeFound(draft: Draft, collection: string, wanted: Wanted): number {
  const found = draft.find(collection, wanted);
  for (const { path } of found) draft.remove(path);
  return found.length;
}

/** The two fields in which records of people and clubs store the time of the last write. */
export const stampOf = ({ now }: Draft) => ({ updatedAt: now.toISOString(), firestoreUpdatedAt: Timestamp.at(now) });

export const byTime =
  (field: string) =>
  (a: StoredDocument, b: StoredDocument): number =>
    String(b.fields[field] ?? '').localeCompare(String(a.fields[field] ?? ''));
