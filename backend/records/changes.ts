import type { DocumentChange, Draft, StoredDocument } from '../documents/documents';
import { isSame, type Fields } from '../documents/values';

/** The collection path without document ids, such as "users/pushTokens". */
export const collectionNameOf = (path: string): string => {
  const parts = path.split('/');
  return parts.filter((_, index) => index % 2 === 0).join('/');
};

/** Whether the document was created or deleted, or one of these fields changed. */
export const touches = ({ before, after }: DocumentChange, ...names: readonly string[]): boolean =>
  !before || !after || names.some((name) => !isSame(before.fields[name], after.fields[name]));

/** The changes in a collection, such as "users/pushTokens". With `names`, only those that touch one of these fields. */
export const changesOf = (
  changes: readonly DocumentChange[],
  collection: string,
  ...names: readonly string[]
): readonly DocumentChange[] =>
  changes.filter(
    (change) => collectionNameOf(change.path) === collection && (names.length === 0 || touches(change, ...names)),
  );

/** The new documents in a collection. */
export const createdIn = (changes: readonly DocumentChange[], collection: string): StoredDocument[] =>
  changesOf(changes, collection).flatMap(({ before, after }) => (before || !after ? [] : after));

/** The document's fields before and after the change: only one version if it was created or deleted. */
export const versionsOf = ({ before, after }: DocumentChange): Fields[] =>
  [before, after].flatMap((document) => (document ? [document.fields] : []));

/** Writes a row unless it is unchanged, so that listeners don't fire without reason. */
export function keep(draft: Draft, path: string, fields: Fields): void {
  const { updatedAt: _, ...stored } = draft.get(path)?.fields ?? {};
  if (!isSame(stored, fields)) draft.set(path, { ...fields, updatedAt: draft.now.toISOString() });
}
