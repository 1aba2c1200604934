import { inTurn } from '../tools/in-turn';
import type { DocumentWrite, StoredDocument, StoredFields } from './document';
import type { DocumentGateway } from './document-gateway';
import { documentAt, fieldsAfter, search } from './documents.rules';

/** The written documents by path; undefined if a document was deleted. */
export type WrittenDocuments = ReadonlyMap<string, StoredFields | undefined>;

export interface MemoryDocuments extends DocumentGateway {
  /** The current documents by path. */
  readonly all: () => ReadonlyMap<string, StoredFields>;
  /** Call this when `original` returns other documents than before. */
  readonly refresh: () => void;
  /** Discards the writes at these paths. */
  readonly forget: (isForgotten: (path: string, fields: StoredFields | undefined) => boolean) => void;
}

/**
 * A database in memory. `original` generates the documents that no user has written, and can depend on the written
 * ones. `beforeCommit` is called before each commit and can change what is written.
 */
export function memoryDocuments(
  original: (written: WrittenDocuments) => ReadonlyMap<string, StoredFields>,
  beforeCommit: (
    written: Map<string, StoredFields | undefined>,
    stored: ReadonlyMap<string, StoredFields>,
  ) => void = () => undefined,
): MemoryDocuments {
  let written: WrittenDocuments = new Map();
  let known: ReadonlyMap<string, StoredFields> | undefined;
  const listeners = new Set<() => void>();
  const takeTurn = inTurn();

  const documents = (): ReadonlyMap<string, StoredFields> => {
    if (known) return known;
    const all = new Map(original(written));
    for (const [path, fields] of written) {
      if (fields) all.set(path, fields);
      else all.delete(path);
    }
    return (known = all);
  };
  const read = (path: string): StoredDocument | undefined => {
    const fields = documents().get(path);
    return fields && documentAt(path, fields);
  };
  const refresh = (): void => {
    known = undefined;
    for (const tell of [...listeners]) tell();
  };
  const commit = (writes: readonly DocumentWrite[]): void => {
    if (writes.length === 0) return;
    const stored = documents();
    const changes = new Map<string, StoredFields | undefined>();
    for (const write of writes) {
      const before = changes.has(write.path) ? changes.get(write.path) : stored.get(write.path);
      changes.set(write.path, fieldsAfter(before, write));
    }
    beforeCommit(changes, stored);
    written = new Map([...written, ...changes]);
    refresh();
  };
  /** Calls `found` with the result of `answer`, now and after each change. */
  const follow = <T>(answer: () => T, found: (answer: T) => void): (() => void) => {
    let last: string | undefined;
    const tell = () => {
      const now = answer();
      const text = JSON.stringify(now) ?? '';
      if (text === last) return;
      last = text;
      found(now);
    };
    listeners.add(tell);
    tell();
    return () => void listeners.delete(tell);
  };

  return {
    all: documents,
    refresh,
    forget(isForgotten): void {
      written = new Map([...written].filter(([path, fields]) => !isForgotten(path, fields)));
      refresh();
    },
    close: () => listeners.clear(),
    read: async (path) => read(path),
    readAll: async (paths) => paths.map(read).filter((document) => document !== undefined),
    find: async (query) => search(documents(), query),
    count: async (query) => search(documents(), query).length,
    listen: (query, found) => follow(() => search(documents(), query), found),
    listenToDocument: (path, found) =>
      follow(
        () => read(path),
        (answer) => found(answer, false),
      ),
    commit: (writes) => takeTurn('commit', async () => commit(writes)),
    transaction: (work) =>
      takeTurn('commit', async () => {
        const writes: DocumentWrite[] = [];
        const answer = await work({
          read: async (path) => read(path),
          find: async (query) => search(documents(), query),
          apply: (write) => void writes.push(write),
        });
        commit(writes);
        return answer;
      }),
  };
}
