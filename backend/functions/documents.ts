import type { Draft, StoredDocument } from '../documents/documents';
import { Timestamp, withField, type Fields } from '../documents/values';

/** Removes every document of a collection that matches, and says how many there were. */
export function removeWhere(
  draft: Draft,
  collection: string,
  matches: (fields: Fields, id: string) => boolean,
): number {
  const found = draft.list(collection).filter(({ fields, id }) => matches(fields, id));
  for (const { path } of found) draft.remove(path);
  return found.length;
}

export const withoutFields = (fields: Fields, ...names: readonly string[]): Fields =>
  names.reduce((rest, name) => withField(rest, [name], undefined), fields);

/** Both forms in which records of people and clubs say when they were last written. */
export const stampOf = ({ now }: Draft) => ({ updatedAt: now.toISOString(), firestoreUpdatedAt: Timestamp.at(now) });

export const byTime =
  (field: string) =>
  (a: StoredDocument, b: StoredDocument): number =>
    String(b.fields[field] ?? '').localeCompare(String(a.fields[field] ?? ''));
