import { BackendError } from '../errors';
import { mergeFields, type Fields } from './values';

export interface StoredDocument {
  /** Slash-separated, without a leading slash: "matches/m-1". */
  readonly path: string;
  readonly id: string;
  readonly fields: Fields;
  /** Counts the commits of its world: a later write always has the higher number. */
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
  /** The documents directly in a collection, ordered by id. */
  list(collection: string): StoredDocument[];
}

export const collectionOf = (path: string): string => path.slice(0, path.lastIndexOf('/'));
export const idOf = (path: string): string => path.slice(path.lastIndexOf('/') + 1);

const byId = (a: StoredDocument, b: StoredDocument) => (a.id < b.id ? -1 : a.id > b.id ? 1 : 0);

/** All documents of one world, in memory. Everything that changes them goes through a `Draft`. */
export class Documents implements DocumentReader {
  private readonly collections = new Map<string, Map<string, StoredDocument>>();
  private readonly followers = new Set<(changes: readonly DocumentChange[]) => void>();
  version = 0;

  get(path: string): StoredDocument | undefined {
    return this.collections.get(collectionOf(path))?.get(path);
  }

  list(collection: string): StoredDocument[] {
    return [...(this.collections.get(collection)?.values() ?? [])].sort(byId);
  }

  /** Stores a whole draft at once, then tells every follower. */
  apply(draft: Draft): readonly DocumentChange[] {
    const changes = draft.changes();
    this.version = draft.version;
    for (const { path, after } of changes) {
      const collection = collectionOf(path);
      const documents = this.collections.get(collection) ?? new Map<string, StoredDocument>();
      this.collections.set(collection, documents);
      if (after) documents.set(path, after);
      else documents.delete(path);
    }
    for (const follow of [...this.followers]) follow(changes);
    return changes;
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

  constructor(
    private readonly documents: Documents,
    readonly now = new Date(),
  ) {
    this.version = documents.version + 1;
  }

  get(path: string): StoredDocument | undefined {
    return this.written.has(path) ? this.written.get(path) : this.documents.get(path);
  }

  list(collection: string): StoredDocument[] {
    const found = this.documents.list(collection).filter(({ path }) => !this.written.has(path));
    for (const [path, document] of this.written) {
      if (document && collectionOf(path) === collection) found.push(document);
    }
    return found.sort(byId);
  }

  /** As it was before this draft. */
  before(path: string): StoredDocument | undefined {
    return this.documents.get(path);
  }

  set(path: string, fields: Fields): void {
    this.written.set(path, {
      path,
      id: idOf(path),
      fields,
      version: this.version,
      createdAt: this.get(path)?.createdAt ?? this.now,
      updatedAt: this.now,
    });
  }

  merge(path: string, fields: Fields): void {
    this.set(path, mergeFields(this.get(path)?.fields ?? {}, fields));
  }

  /** Changes top-level fields of a document that must exist. */
  update(path: string, fields: Fields): void {
    const stored = this.get(path);
    if (!stored) throw new BackendError('not-found', `No document to update: ${path}`);
    this.set(path, { ...stored.fields, ...fields });
  }

  remove(path: string): void {
    this.written.set(path, undefined);
  }

  changes(): DocumentChange[] {
    return [...this.written]
      .map(([path, after]) => ({ path, before: this.documents.get(path), after }))
      .filter(({ before, after }) => before !== after);
  }
}
