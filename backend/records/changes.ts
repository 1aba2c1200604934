import type { DocumentChange, Draft } from '../documents/documents';
import { isSame, type Fields } from '../documents/values';

/** The collection's names without the ids between them: "users/pushTokens". */
export const kindOf = (path: string): string => {
  const parts = path.split('/');
  return parts.filter((_, index) => index % 2 === 0).join('/');
};

/** Whether a document came, went, or changed in one of these fields. */
export const touches = ({ before, after }: DocumentChange, ...names: readonly string[]): boolean =>
  !before || !after || names.some((name) => !isSame(before.fields[name], after.fields[name]));

/** What the document said before and what it says now. */
export const versionsOf = ({ before, after }: DocumentChange): Fields[] =>
  [before, after].flatMap((document) => (document ? [document.fields] : []));

/** Replaces a kept record, unless it says the same already: listeners should hear of real changes only. */
export function keep(draft: Draft, path: string, fields: Fields): void {
  const { updatedAt: _, ...stored } = draft.get(path)?.fields ?? {};
  if (!isSame(stored, fields)) draft.set(path, { ...fields, updatedAt: draft.now.toISOString() });
}
