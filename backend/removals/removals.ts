import { idOf, type DocumentChange, type Draft } from '../documents/documents';
import { text, type FieldValue } from '../documents/values';

/** Changed clubs and leagues. The server must update the rights of all people in them. */
export interface Surroundings {
  readonly clubIds: readonly string[];
  readonly leagueIds: readonly string[];
}

/**
 * The collection of work that doesn't fit into one commit and is done in batches: rewriting rows, and deleting
 * documents and files.
 */
export const removals = 'removals';

export interface Removal {
  /** Clubs and leagues whose people need new rows. The server updates these rows first. */
  readonly near?: Surroundings;
  /** Documents to delete, in this order: all documents of `collection` with one of `values` in `field`. */
  readonly documents: readonly {
    readonly collection: string;
    readonly field: string;
    readonly values: readonly string[];
  }[];
  readonly folders: readonly EmptiedFolder[];
}

/** A folder whose files are deleted, or a single file. `except` names files and folders that stay. */
export interface EmptiedFolder {
  readonly folder: string;
  readonly except?: readonly string[];
}

/** The maximum length of the text in each document, so that a document stays below 1 MB. */
const longestText = 300_000;

/** The collection for the rest of a text that is too long for one document. */
export const restOf = (removalPath: string): string => `${removalPath}/rest`;

export const isKept = (path: string, { except = [] }: EmptiedFolder): boolean =>
  except.some((kept) => path === kept || path.startsWith(`${kept}/`));

export function removeLater(draft: Draft, id: string, removal: Removal): void {
  const path = `${removals}/${id}`;
  // Several collections can have the same list of channels, which is long after some years. So each is stored once.
  const lists = [...new Set(removal.documents.map(({ values }) => values))];
  const documents = removal.documents.map((one) => ({ ...one, values: lists.indexOf(one.values) }));
  // Stored as a text, because the database would index each value of an object.
  const whole = JSON.stringify({ ...removal, documents, lists });
  draft.set(path, { removal: whole.slice(0, longestText), askedAt: draft.now.toISOString() });
  for (let at = longestText; at < whole.length; at += longestText) {
    draft.set(`${restOf(path)}/${String(at).padStart(9, '0')}`, { removal: whole.slice(at, at + longestText) });
  }
}

interface Part {
  readonly id: string;
  readonly fields: Readonly<Record<string, unknown>>;
}

interface StoredRemoval extends Omit<Removal, 'documents'> {
  /** `values` is an index of `lists`. Earlier releases stored the values themselves. */
  readonly documents: readonly {
    readonly collection: string;
    readonly field: string;
    readonly values: number | readonly string[];
  }[];
  readonly lists?: readonly (readonly string[])[];
}

export function removalIn(first: Part, rest: readonly Part[]): Removal {
  const parts = [first, ...[...rest].sort((a, b) => (a.id < b.id ? -1 : 1))];
  const whole = parts.map(({ fields }) => text(fields['removal'] as FieldValue)).join('');
  const { lists = [], documents, ...removal } = JSON.parse(whole) as StoredRemoval;
  const valuesOf = (values: number | readonly string[]) => (typeof values === 'number' ? lists[values]! : values);
  return { ...removal, documents: documents.map((one) => ({ ...one, values: valuesOf(one.values) })) };
}

export function removeNamed(draft: Draft, { documents }: Pick<Removal, 'documents'>): void {
  for (const { collection, field, values } of documents) {
    for (const { path } of draft.find(collection, { [field]: new Set(values) })) draft.remove(path);
  }
}

export const newRemovals = (changes: readonly DocumentChange[]): readonly DocumentChange[] =>
  changes.filter(({ path, before, after }) => !before && after && path === `${removals}/${idOf(path)}`);
