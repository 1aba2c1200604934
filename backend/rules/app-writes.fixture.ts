import type {
  DocumentQuery,
  DocumentTransaction,
  DocumentWrite,
  StoredDocument,
} from '../../src/app/core/data/document';
import type { DocumentStore } from '../../src/app/core/data/document-store';
import type { DocumentReader } from '../documents/documents';
import type { Fields } from '../documents/values';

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
  // The list of conditions becomes one object keyed by field name, so a second condition on the
  // same field would replace the first.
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
    // Missing documents drop out, so the result can be shorter than the list of paths.
    readAll: async (paths) => (await Promise.all(paths.map(read))).filter((document) => document !== undefined),
    write: (path, fields) => commit([{ kind: 'merge', path, fields }]),
    remove: (path) => commit([{ kind: 'remove', path }]),
    async transaction<T>(work: (transaction: DocumentTransaction) => Promise<T>): Promise<T> {
      const writes: DocumentWrite[] = [];
      // Writes are gathered first and become one step after the work succeeds. If it throws, no
      // step is recorded.
      const answer = await work({ read, find, apply: (write) => writes.push(write) });
      await commit(writes);
      return answer;
    },
  };
  await act(store as DocumentStore);
  return steps;
}

const wanted = (sign: string, value: unknown) => (sign === 'in' ? new Set(value as string[]) : (value as string));
