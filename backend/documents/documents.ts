import { BackendError } from '../errors';
import { applyWrite } from './app-writes';
import { byId, forgetSearches, search, type Wanted } from './search';
import type { Fields } from './values';

export interface StoredDocument {
  /** The path without a leading slash, such as "matches/m-1". */
  readonly path: string;
  readonly id: string;
  readonly fields: Fields;
  /** The time of the last write, in microseconds since 1970. It increases with every commit, also after a restart. */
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
  /** The documents of a collection, ordered by id. The list is valid until the next commit. */
  list(collection: string): readonly StoredDocument[];
  /** The documents with these field values. The hosted database uses an index for this query. */
  find(collection: string, wanted: Wanted): readonly StoredDocument[];
  /**
   * The number of documents that `find` would return, for a thousandth of its cost. May be outdated at the commit:
   * transactions don't notice when the number changes.
   */
  count(collection: string, wanted: Wanted): number;
}

/** The source of a draft: the documents in memory, or those that a hosted transaction has read so far. */
export interface DocumentSource extends DocumentReader {
  readonly version: number;
  /** False while requested documents are still missing: results are not reliable yet. */
  readonly isSettled: boolean;
  newId(): string;
  /** Records that a document doesn't exist, so that it needn't be read. */
  noteMissing(path: string): void;
}

export const collectionOf = (path: string): string => path.slice(0, path.lastIndexOf('/'));
export const idOf = (path: string): string => path.slice(path.lastIndexOf('/') + 1);

/** Binary search: the index of `document` in a sorted list, or the index at which to insert it. */
export function sortedIndexOf<T>(sorted: readonly T[], document: T, compare: (a: T, b: T) => number): number {
  let low = 0;
  let high = sorted.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (compare(sorted[middle] as T, document) < 0) low = middle + 1;
    else high = middle;
  }
  return low;
}

/** All documents of a world, in memory. They only change by a `Draft`. */
export class Documents implements DocumentSource {
  private readonly byPath = new Map<string, StoredDocument>();
  private readonly collections = new Map<string, StoredDocument[]>();
  private readonly followers = new Set<(changes: readonly DocumentChange[]) => void>();
  version = Date.now() * 1000;
  /** Runs before a commit takes effect. If it throws, the commit is cancelled. */
  beforeCommit: (changes: readonly DocumentChange[]) => void = () => undefined;
  /** Runs before each search. If it throws, the search fails. */
  beforeSearch: (collection: string, wanted: Wanted) => void = () => undefined;
  readonly isSettled = true;

  get(path: string): StoredDocument | undefined {
    return this.byPath.get(path);
  }

  list(collection: string): readonly StoredDocument[] {
    return this.collections.get(collection) ?? [];
  }

  find(collection: string, wanted: Wanted): readonly StoredDocument[] {
    this.beforeSearch(collection, wanted);
    return search(this.list(collection), wanted);
  }

  count(collection: string, wanted: Wanted): number {
    return this.find(collection, wanted).length;
  }

  newId(): string {
    return crypto.randomUUID();
  }

  noteMissing(): void {
    // Nothing to record: reads from memory are free.
  }

  all(): StoredDocument[] {
    return [...this.byPath.values()];
  }

  paths(): string[] {
    return [...this.byPath.keys()];
  }

  /** Commits a draft, then notifies all followers. */
  apply(draft: Draft): readonly DocumentChange[] {
    draft.writeLaidOver();
    const changes = draft.changes();
    this.beforeCommit(changes);
    this.version = draft.version;
    for (const change of changes) this.put(change);
    for (const follow of [...this.followers]) follow(changes);
    return changes;
  }

  /** Adds a document that was loaded from the disk. */
  restore(document: StoredDocument): void {
    this.put({ path: document.path, before: undefined, after: document });
    this.version = Math.max(this.version, document.version);
  }

  private put({ path, before, after }: DocumentChange): void {
    const collection = this.collections.get(collectionOf(path)) ?? [];
    this.collections.set(collectionOf(path), collection);
    forgetSearches(collection);
    const document = after ?? before;
    if (document)
      collection.splice(sortedIndexOf(collection, document, byId), before ? 1 : 0, ...(after ? [after] : []));
    if (after) this.byPath.set(path, after);
    else this.byPath.delete(path);
  }

  follow(follower: (changes: readonly DocumentChange[]) => void): () => void {
    this.followers.add(follower);
    return () => this.followers.delete(follower);
  }
}

/** Uncommitted writes. Reads include them, so rules and triggers check the state after the whole batch. */
export class Draft implements DocumentReader {
  readonly version: number;
  private readonly written = new Map<string, StoredDocument | undefined>();
  /** The documents of `written` by collection, because triggers read many lists. */
  private readonly writtenIn = new Map<string, Map<string, StoredDocument | undefined>>();
  private readonly writtenLists = new Map<string, readonly StoredDocument[]>();
  /** Fields to set without reading the documents, so that transactions don't conflict on them. */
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

  /** The documents as they are without this draft. */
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
    applyWrite(this, { kind: 'merge', path, fields });
  }

  /** Sets top-level fields and creates the document if necessary. Reads of this draft don't include them. */
  layOver(path: string, fields: Fields): void {
    this.laidOver.set(path, { ...this.laidOver.get(path), ...fields });
  }

  /** Writes the fields of `layOver`, if all documents are in memory. */
  writeLaidOver(): void {
    for (const [path, fields] of this.laidOver) this.set(path, { ...this.get(path)?.fields, ...fields });
    this.laidOver.clear();
  }

  /** Sets top-level fields. Throws if the document doesn't exist. */
  update(path: string, fields: Fields): void {
    const stored = this.get(path);
    if (!stored) throw new BackendError('not-found', `No document to update: ${path}`);
    this.set(path, { ...stored.fields, ...fields });
  }

  remove(path: string): void {
    this.write(path, undefined);
  }

  /**
   * All writes of this draft. Includes removals of missing documents: they change nothing, but the access rules check
   * them too.
   */
  asked(): DocumentChange[] {
    return [...this.written].map(([path, after]) => ({ path, before: this.documents.get(path), after }));
  }

  changes(): DocumentChange[] {
    return this.asked().filter(({ before, after }) => before !== after);
  }
}
