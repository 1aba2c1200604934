import { BackendError } from '../errors';
import { byId, forgetSearches, search, type Wanted } from './search';
import { mergeFields, type Fields } from './values';

export interface StoredDocument {
  /** Slash-separated, without a leading slash: "matches/m-1". */
  readonly path: string;
  readonly id: string;
  readonly fields: Fields;
  /** Microseconds of the clock: a later commit always has the higher number, also after the backend has started anew. */
  readonly version: number;
  readonly createdAt: Date;
  readonly updatedAt: Date;
}

export interface DocumentChange {
  readonly path: string;
  readonly before: StoredDocument | undefined;
  readonly after: StoredDocument | undefined;
}

export interface DocumentReader {
  get(path: string): StoredDocument | undefined;
  /** The documents directly in a collection, ordered by id; the list holds until the next commit. */
  list(collection: string): readonly StoredDocument[];
  /** Those of them that say just this: what a hosted database finds without reading the rest. */
  find(collection: string, wanted: Wanted): readonly StoredDocument[];
  /** How many there are, for a thousandth of the price. To be told, and not to decide by: more may come meanwhile. */
  count(collection: string, wanted: Wanted): number;
}

/** What a draft stands on: the documents here, or what a hosted transaction has read so far. */
export interface DocumentSource extends DocumentReader {
  readonly version: number;
  /** False while something that was asked for is still to be read: what follows from it would be a guess. */
  readonly isSettled: boolean;
  /** An id that no document has yet. */
  newId(): string;
  /** A search has shown that there is no such document: nobody needs to ask for it again. */
  noteMissing(path: string): void;
}

export const collectionOf = (path: string): string => path.slice(0, path.lastIndexOf('/'));
export const idOf = (path: string): string => path.slice(path.lastIndexOf('/') + 1);

/** Where `document` stands in a sorted list, or where it would have to be put. */
export function placeOf<T>(sorted: readonly T[], document: T, compare: (a: T, b: T) => number): number {
  let low = 0;
  let high = sorted.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (compare(sorted[middle] as T, document) < 0) low = middle + 1;
    else high = middle;
  }
  return low;
}

/** All documents of one world, in memory. Everything that changes them goes through a `Draft`. */
export class Documents implements DocumentSource {
  private readonly byPath = new Map<string, StoredDocument>();
  private readonly collections = new Map<string, StoredDocument[]>();
  private readonly followers = new Set<(changes: readonly DocumentChange[]) => void>();
  version = Date.now() * 1000;
  /** Hears of a commit before anybody else. Where it throws, nothing has happened. */
  beforeCommit: (changes: readonly DocumentChange[]) => void = () => undefined;
  readonly isSettled = true;

  get(path: string): StoredDocument | undefined {
    return this.byPath.get(path);
  }

  list(collection: string): readonly StoredDocument[] {
    return this.collections.get(collection) ?? [];
  }

  find(collection: string, wanted: Wanted): readonly StoredDocument[] {
    return search(this.list(collection), wanted);
  }

  count(collection: string, wanted: Wanted): number {
    return this.find(collection, wanted).length;
  }

  newId(): string {
    return crypto.randomUUID();
  }

  noteMissing(): void {
    // Here a question costs nothing.
  }

  all(): StoredDocument[] {
    return [...this.byPath.values()];
  }

  /** The paths of all documents. */
  paths(): string[] {
    return [...this.byPath.keys()];
  }

  /** Stores a whole draft at once, then tells every follower. */
  apply(draft: Draft): readonly DocumentChange[] {
    for (const [path, fields] of draft.laidOver) draft.set(path, { ...draft.get(path)?.fields, ...fields });
    const changes = draft.changes();
    this.beforeCommit(changes);
    this.version = draft.version;
    for (const change of changes) this.put(change);
    for (const follow of [...this.followers]) follow(changes);
    return changes;
  }

  /** Puts back a document that was stored before the backend started anew. */
  restore(document: StoredDocument): void {
    this.put({ path: document.path, before: undefined, after: document });
    this.version = Math.max(this.version, document.version);
  }

  private put({ path, before, after }: DocumentChange): void {
    const collection = this.collections.get(collectionOf(path)) ?? [];
    this.collections.set(collectionOf(path), collection);
    forgetSearches(collection);
    const document = after ?? before;
    if (document) collection.splice(placeOf(collection, document, byId), before ? 1 : 0, ...(after ? [after] : []));
    if (after) this.byPath.set(path, after);
    else this.byPath.delete(path);
  }

  follow(follower: (changes: readonly DocumentChange[]) => void): () => void {
    this.followers.add(follower);
    return () => this.followers.delete(follower);
  }
}

/** Writes that are not stored yet. Reads see them, so rules and kept records judge the state after the whole batch. */
export class Draft implements DocumentReader {
  readonly version: number;
  private readonly written = new Map<string, StoredDocument | undefined>();
  /** The same by collection: kept records ask for many lists. */
  private readonly writtenIn = new Map<string, Map<string, StoredDocument | undefined>>();
  private readonly writtenLists = new Map<string, readonly StoredDocument[]>();
  /** Fields that are laid over documents whatever these say: nobody has to read them, or to wait for whoever has. */
  readonly laidOver = new Map<string, Fields>();

  constructor(
    private readonly documents: DocumentSource,
    readonly now = new Date(),
  ) {
    this.version = Math.max(documents.version + 1, now.getTime() * 1000);
  }

  get isSettled(): boolean {
    return this.documents.isSettled;
  }

  newId(): string {
    return this.documents.newId();
  }

  noteMissing(path: string): void {
    this.documents.noteMissing(path);
  }

  get(path: string): StoredDocument | undefined {
    return this.written.has(path) ? this.written.get(path) : this.documents.get(path);
  }

  list(collection: string): readonly StoredDocument[] {
    return this.withWritten(collection, this.documents.list(collection), {});
  }

  find(collection: string, wanted: Wanted): readonly StoredDocument[] {
    return this.withWritten(collection, this.documents.find(collection, wanted), wanted);
  }

  count(collection: string, wanted: Wanted): number {
    const source = this.writtenIn.has(collection) ? undefined : this.documents;
    return source ? source.count(collection, wanted) : this.find(collection, wanted).length;
  }

  private withWritten(
    collection: string,
    stored: readonly StoredDocument[],
    wanted: Wanted,
  ): readonly StoredDocument[] {
    const written = this.writtenIn.get(collection);
    if (!written) return stored;
    const kept = stored.filter(({ path }) => !written.has(path));
    const all = this.writtenLists.get(collection) ?? [...written.values()].filter((document) => document !== undefined);
    this.writtenLists.set(collection, all);
    return [...kept, ...search(all, wanted)].sort(byId);
  }

  /** All documents as they were before this draft. */
  get stored(): DocumentReader {
    return this.documents;
  }

  set(path: string, fields: Fields): void {
    this.write(path, {
      path,
      id: idOf(path),
      fields,
      version: this.version,
      createdAt: this.get(path)?.createdAt ?? this.now,
      updatedAt: this.now,
    });
  }

  private write(path: string, document: StoredDocument | undefined): void {
    this.written.set(path, document);
    const collection = collectionOf(path);
    this.writtenLists.delete(collection);
    const written = this.writtenIn.get(collection) ?? new Map<string, StoredDocument | undefined>();
    this.writtenIn.set(collection, written.set(path, document));
  }

  merge(path: string, fields: Fields): void {
    this.set(path, mergeFields(this.get(path)?.fields ?? {}, fields));
  }

  /** Sets top-level fields, also where there is no document yet. This draft itself doesn't see them. */
  layOver(path: string, fields: Fields): void {
    this.laidOver.set(path, { ...this.laidOver.get(path), ...fields });
  }

  /** Changes top-level fields of a document that must exist. */
  update(path: string, fields: Fields): void {
    const stored = this.get(path);
    if (!stored) throw new BackendError('not-found', `No document to update: ${path}`);
    this.set(path, { ...stored.fields, ...fields });
  }

  remove(path: string): void {
    this.write(path, undefined);
  }

  /** All that was asked for, also to remove what is not there: nothing changes by that, but not everybody may. */
  asked(): DocumentChange[] {
    return [...this.written].map(([path, after]) => ({ path, before: this.documents.get(path), after }));
  }

  changes(): DocumentChange[] {
    return this.asked().filter(({ before, after }) => before !== after);
  }
}
