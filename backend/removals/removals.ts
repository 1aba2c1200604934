import type { DocumentChange, Draft } from '../documents/documents';
import { text } from '../documents/values';

/** What a commit leaves to be cleared away behind it, in pieces: as much as there may be, it is out of sight by then. */
export const removals = 'removals';

export interface Removal {
  /** In this order: what stands in a collection and has one of these values in a field. */
  readonly documents: readonly {
    readonly collection: string;
    readonly field: string;
    readonly values: readonly string[];
  }[];
  readonly folders: readonly EmptiedFolder[];
}

/** Files that go, all below the folder but for those below others. */
export interface EmptiedFolder {
  readonly folder: string;
  readonly except?: readonly string[];
}

export function removeLater(draft: Draft, id: string, removal: Removal): void {
  // As a text: the database would make an index of each value.
  draft.set(`${removals}/${id}`, { removal: JSON.stringify(removal), askedAt: draft.now.toISOString() });
}

export const removalIn = (fields: Readonly<Record<string, unknown>>): Removal =>
  JSON.parse(text(fields['removal'] as string)) as Removal;

export const newRemovals = (changes: readonly DocumentChange[]): readonly DocumentChange[] =>
  changes.filter(({ path, before, after }) => !before && after && path.startsWith(`${removals}/`));
