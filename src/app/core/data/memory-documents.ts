import { CodedError } from '../connection/failure.rules';
import { inTurn } from '../tools/in-turn';
import { nowText } from '../tools/time';
import {
  documentId,
  fieldDeletion,
  isMap,
  serverTime,
  type DocumentQuery,
  type DocumentWrite,
  type Filter,
  type StoredDocument,
  type StoredFields,
} from './document';
import type { DocumentGateway } from './document-gateway';

/** The written documents by path; undefined if a document was deleted. */
export type WrittenDocuments = ReadonlyMap<string, StoredFields | undefined>;

const collectionOf = (path: string): string => path.slice(0, path.lastIndexOf('/'));
const idOf = (path: string): string => path.slice(path.lastIndexOf('/') + 1);
const documentAt = (path: string, fields: StoredFields): StoredDocument => ({ id: idOf(path), fields });

const fieldAt = ({ id, fields }: StoredDocument, name: string): unknown =>
  name === documentId
    ? id
    : name.split('.').reduce((value: unknown, part) => (isMap(value) ? value[part] : undefined), fields);

const operators: Readonly<Record<Filter[1], (found: unknown, wanted: unknown) => boolean>> = {
  '==': (found, wanted) => found === wanted,
  in: (found, wanted) => (wanted as readonly unknown[]).includes(found),
  'array-contains': (found, wanted) => Array.isArray(found) && found.includes(wanted),
  '>': (found, wanted) => typeof found === typeof wanted && (found as string) > (wanted as string),
  '<=': (found, wanted) => typeof found === typeof wanted && (found as string) <= (wanted as string),
};

function search(documents: ReadonlyMap<string, StoredFields>, query: DocumentQuery): StoredDocument[] {
  const { collection, where = [], orderBy = [], limit = Infinity, after } = query;
  const found = [...documents]
    .filter(([path]) => collectionOf(path) === collection)
    .map(([path, fields]) => documentAt(path, fields))
    .filter((document) =>
      where.every(([field, operator, value]) => operators[operator](fieldAt(document, field), value)),
    )
    .filter((document) => orderBy.every(([field]) => fieldAt(document, field) !== undefined));
  const order = [...orderBy, [documentId, orderBy.at(-1)?.[1] ?? 'asc'] as const];
  found.sort((a, b) => {
    for (const [field, direction] of order) {
      const [first, second] = [fieldAt(a, field) as string, fieldAt(b, field) as string];
      if (first !== second) return first < second === (direction === 'asc') ? -1 : 1;
    }
    return 0;
  });
  const start = after === undefined ? 0 : found.findIndex(({ id }) => id === idOf(after)) + 1;
  return after !== undefined && start === 0 ? [] : found.slice(start, start + limit);
}

/** Returns the stored fields with the changes. Nested maps are merged, lists and empty maps replace the old value. */
function merged(stored: StoredFields, changes: StoredFields): StoredFields {
  const fields: Record<string, unknown> = { ...stored };
  for (const [name, value] of Object.entries(changes)) {
    if (value === undefined) continue;
    const before = fields[name];
    if (value === fieldDeletion) delete fields[name];
    else if (isMap(value)) fields[name] = merged(isMap(before) && Object.keys(value).length > 0 ? before : {}, value);
    else fields[name] = valueOf(value);
  }
  return fields;
}

function valueOf(value: unknown): unknown {
  if (value === serverTime) return nowText();
  if (Array.isArray(value)) return value.filter((item) => item !== undefined).map(valueOf);
  return isMap(value) ? merged({}, value) : value;
}

function fieldsAfter(stored: StoredFields | undefined, write: DocumentWrite): StoredFields | undefined {
  switch (write.kind) {
    case 'remove':
      return undefined;
    case 'replace':
      return merged({}, write.fields);
    case 'merge':
      return merged(stored ?? {}, write.fields);
    case 'update': {
      if (!stored) throw new CodedError('not-found');
      const kept = Object.entries(stored).filter(([name]) => write.fields[name] === undefined);
      return { ...Object.fromEntries(kept), ...merged({}, write.fields) };
    }
  }
}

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
