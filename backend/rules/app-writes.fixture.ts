import {
  fieldDeletion,
  serverTime,
  type DocumentQuery,
  type DocumentTransaction,
  type DocumentWrite,
  type StoredDocument,
  type StoredFields,
} from '../../src/app/core/data/document';
import type { DocumentStore } from '../../src/app/core/data/document-store';
import type { DocumentReader, Draft } from '../documents/documents';
import { isFields, Timestamp, type Fields, type FieldValue } from '../documents/values';

/** Writes of the app that are committed together. */
export type Step = readonly DocumentWrite[];

/** Runs a function of the app and returns its writes, without storing them. */
export async function stepsOf(
  documents: DocumentReader,
  act: (store: DocumentStore) => Promise<unknown>,
): Promise<readonly Step[]> {
  const steps: Step[] = [];
  const plain = ({ id, fields }: { id: string; fields: Fields }): StoredDocument => ({ id, fields });
  const read = async (path: string) => {
    const found = documents.get(path);
    return found && plain(found);
  };
  const find = async ({ collection, where = [] }: DocumentQuery) =>
    documents
      .find(collection, Object.fromEntries(where.map(([name, sign, value]) => [name, wanted(sign, value)])))
      .map(plain);
  const commit = async (writes: Step) => {
    steps.push(writes);
  };
  const store: Partial<DocumentStore> = {
    read,
    find,
    commit,
    readAll: async (paths) => (await Promise.all(paths.map(read))).filter((document) => document !== undefined),
    write: (path, fields) => commit([{ kind: 'merge', path, fields }]),
    remove: (path) => commit([{ kind: 'remove', path }]),
    async transaction<T>(work: (transaction: DocumentTransaction) => Promise<T>): Promise<T> {
      const writes: DocumentWrite[] = [];
      const answer = await work({ read, find, apply: (write) => writes.push(write) });
      await commit(writes);
      return answer;
    },
  };
  await act(store as DocumentStore);
  return steps;
}

const wanted = (sign: string, value: unknown) => (sign === 'in' ? new Set(value as string[]) : (value as string));

/** Applies a write like the SDK. */
export function put(draft: Draft, write: DocumentWrite): void {
  if (write.kind === 'remove') return draft.remove(write.path);
  const stored = draft.get(write.path)?.fields ?? {};
  if (write.kind === 'replace') return draft.set(write.path, merged({}, write.fields, draft.now));
  if (write.kind === 'merge') return draft.set(write.path, merged(stored, write.fields, draft.now));
  const kept = Object.fromEntries(Object.entries(stored).filter(([name]) => write.fields[name] === undefined));
  draft.set(write.path, { ...kept, ...merged({}, write.fields, draft.now) });
}

/** Nested maps are merged key by key; lists and empty maps replace what is stored. */
function merged(stored: Fields, changes: StoredFields, now: Date): Fields {
  const fields: Record<string, FieldValue> = { ...stored };
  for (const [name, value] of Object.entries(changes)) {
    if (value === fieldDeletion) delete fields[name];
    else if (value !== undefined) fields[name] = written(value, fields[name], now);
  }
  return fields;
}

function written(value: unknown, stored: FieldValue | undefined, now: Date): FieldValue {
  if (value === serverTime) return Timestamp.at(now);
  if (Array.isArray(value)) {
    return value.filter((item) => item !== undefined).map((item) => written(item, undefined, now));
  }
  if (!isFields(value as FieldValue)) return value as FieldValue;
  const isEmpty = Object.keys(value as Fields).length === 0;
  return merged(isFields(stored) && !isEmpty ? stored : {}, value as Fields, now);
}
