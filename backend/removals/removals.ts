import { idOf, type DocumentChange, type Draft } from '../documents/documents';
import { text, type FieldValue } from '../documents/values';

/** Clubs and leagues that change for everybody who has to do with them. */
export interface Surroundings {
  readonly clubIds: readonly string[];
  readonly leagueIds: readonly string[];
}

/** Channels whose rows of some people are still to be written. */
export interface ChannelsLeft {
  readonly people: readonly string[];
  readonly channelIds: readonly string[];
}

/**
 * What a commit leaves to be done behind it, in pieces: rows of many people, and documents to be cleared away. As much as
 * there may be, it is closed or out of sight within seconds.
 */
export const removals = 'removals';

export interface Removal {
  /** Whoever has to do with these gets their rows anew, before anything else. */
  readonly near?: Surroundings;
  readonly rows?: ChannelsLeft;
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

/** A document holds a million bytes. */
const longestText = 300_000;

/** Where the rest stands of what is too long for one document. */
export const restOf = (removalPath: string): string => `${removalPath}/rest`;

export function removeLater(draft: Draft, id: string, removal: Removal): void {
  const path = `${removals}/${id}`;
  // As a text: the database would make an index of each value.
  const whole = JSON.stringify(removal);
  draft.set(path, { removal: whole.slice(0, longestText), askedAt: draft.now.toISOString() });
  for (let at = longestText; at < whole.length; at += longestText) {
    draft.set(`${restOf(path)}/${String(at).padStart(9, '0')}`, { removal: whole.slice(at, at + longestText) });
  }
}

interface Part {
  readonly id: string;
  readonly fields: Readonly<Record<string, unknown>>;
}

export const removalIn = (first: Part, rest: readonly Part[]): Removal =>
  JSON.parse(
    [first, ...[...rest].sort((a, b) => (a.id < b.id ? -1 : 1))]
      .map(({ fields }) => text(fields['removal'] as FieldValue))
      .join(''),
  ) as Removal;

export function removeNamed(draft: Draft, { documents }: Pick<Removal, 'documents'>): void {
  for (const { collection, field, values } of documents) {
    for (const { path } of draft.find(collection, { [field]: new Set(values) })) draft.remove(path);
  }
}

export const newRemovals = (changes: readonly DocumentChange[]): readonly DocumentChange[] =>
  changes.filter(({ path, before, after }) => !before && after && path === `${removals}/${idOf(path)}`);
