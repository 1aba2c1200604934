import {
  documentId,
  type DocumentQuery,
  type DocumentTransaction,
  type DocumentWrite,
  type Filter,
  type StoredDocument,
  type StoredFields,
} from '../app/core/data/document';
import { DocumentStore } from '../app/core/data/document-store';

const isMet = (stored: unknown, operator: Filter[1], value: unknown): boolean =>
  operator === 'in' ? (value as readonly unknown[]).includes(stored) : stored === value;

/** An in-memory store that records writes, one list per batch, without applying them. */
export class FakeDocuments extends DocumentStore {
  readonly batches: (readonly DocumentWrite[])[] = [];

  constructor(private readonly stored: Readonly<Record<string, StoredFields>> = {}) {
    super();
  }

  /** The fields of the last write to a document. */
  written(path: string): StoredFields | undefined {
    const write = this.batches
      .flat()
      .filter((candidate) => candidate.path === path)
      .at(-1);
    return write && 'fields' in write ? write.fields : undefined;
  }

  get log(): string[] {
    return this.batches.flat().map(({ kind, path }) => `${kind} ${path}`);
  }

  override async read(path: string): Promise<StoredDocument | undefined> {
    const fields = this.stored[path];
    return fields && { id: path.slice(path.lastIndexOf('/') + 1), fields };
  }

  override async readAll(paths: readonly string[]): Promise<StoredDocument[]> {
    return (await Promise.all(paths.map((path) => this.read(path)))).filter((document) => document !== undefined);
  }

  override async find({ collection, where = [] }: DocumentQuery): Promise<StoredDocument[]> {
    return Object.entries(this.stored)
      .filter(([path]) => path.slice(0, path.lastIndexOf('/')) === collection)
      .map(([path, fields]) => ({ id: path.slice(path.lastIndexOf('/') + 1), fields }))
      .filter(({ id, fields }) =>
        where.every(([field, operator, value]) => isMet(field === documentId ? id : fields[field], operator, value)),
      );
  }

  override async commit(writes: readonly DocumentWrite[]): Promise<void> {
    this.batches.push(writes);
  }

  override async transaction<T>(work: (transaction: DocumentTransaction) => Promise<T>): Promise<T> {
    const writes: DocumentWrite[] = [];
    const done = await work({
      read: (path) => this.read(path),
      find: (query) => this.find(query),
      apply: (write) => writes.push(write),
    });
    await this.commit(writes);
    return done;
  }
}
