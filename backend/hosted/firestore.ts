import {
  FieldPath,
  Timestamp as HostedTime,
  type DocumentSnapshot,
  type Firestore,
  type Query,
  type Transaction,
} from 'firebase-admin/firestore';

import type { KnownAccount } from '../accounts/account-world';
import { idOf, type StoredDocument } from '../documents/documents';
import { Beginning, Having } from '../documents/search';
import { isFields, Timestamp, type Fields, type FieldValue } from '../documents/values';
import { Known, type Questions, type Search } from './known';
import { replay, type Outcome, type Sources, type Work } from './replay';

/** Access to accounts, which are not part of the transaction. */
export interface Accounts {
  /** The keys are uids, or "mailto:" with an address. */
  read(keys: readonly string[]): Promise<ReadonlyMap<string, KnownAccount>>;
  make: Sources['make'];
}

/**
 * Options for `set` that replace whole fields. The option `merge` would keep nested values that are missing in the new
 * ones.
 */
export const over = (fields: Fields) => ({ mergeFields: Object.keys(fields).map((name) => new FieldPath(name)) });

export const transact = <T>(database: Firestore, accounts: Accounts, work: Work<T>) =>
  database.runTransaction(async (transaction): Promise<Outcome<T>> => {
    const known = new Known();
    const sources: Sources = {
      read: (questions) => answer(database, transaction, accounts, known, questions),
      make: accounts.make,
    };
    const outcome = await replay(known, sources, work);
    for (const { path, after } of outcome.changes) {
      const reference = database.doc(path);
      if (after) transaction.set(reference, toHosted(after.fields) as Record<string, unknown>);
      else transaction.delete(reference);
    }
    for (const [path, fields] of outcome.laidOver) {
      transaction.set(database.doc(path), toHosted(fields) as object, over(fields));
    }
    return outcome;
  });

async function answer(
  database: Firestore,
  transaction: Transaction,
  accounts: Accounts,
  known: Known,
  questions: Questions,
): Promise<void> {
  const paths = [...questions.paths];
  const searches = [...questions.searches.values()];
  const counts = [...questions.counts.values()];
  const keys = [...questions.accounts];
  // Counts needn't be exact, so they run outside of the transaction and don't lock documents.
  const [documents, people, found, counted] = await Promise.all([
    paths.length > 0 ? transaction.getAll(...paths.map((path) => database.doc(path))) : [],
    keys.length > 0 ? accounts.read(keys) : new Map<string, KnownAccount>(),
    Promise.all(
      searches.map((search) => Promise.all(queriesOf(database, search).map((query) => transaction.get(query)))),
    ),
    Promise.all(counts.map((search) => Promise.all(queriesOf(database, search).map((query) => query.count().get())))),
  ]);
  for (const [index, path] of paths.entries()) known.learnDocument(path, storedOf(documents[index]!));
  for (const key of keys) known.learnAccount(key, people.get(key));
  for (const [index, search] of searches.entries()) {
    const answers = found[index]!;
    known.learnFound(
      search,
      answers.flatMap(({ docs }) => docs.flatMap((one) => storedOf(one) ?? [])),
    );
  }
  for (const [index, search] of counts.entries()) {
    const sizes = counted[index]!.map((answer) => answer.data().count);
    known.learnCount(
      search,
      sizes.reduce((sum, size) => sum + size, 0),
    );
  }
}

/** Returns a function that reads the ids of the next documents in a collection, at most `count`. */
export const idsIn =
  (database: Firestore) =>
  async (collection: string, id: string, count: number): Promise<string[]> => {
    const all = database.collection(collection).orderBy(FieldPath.documentId()).select().limit(count);
    return (await (id ? all.startAfter(id) : all).get()).docs.map((document) => document.id);
  };

/** The maximum number of values in a query. Longer lists are split into several queries. */
const mostChoices = 30;

export const inGroups = (choices: Iterable<string>): string[][] => {
  const all = [...choices];
  return Array.from({ length: Math.ceil(all.length / mostChoices) }, (_, index) =>
    all.slice(index * mostChoices, (index + 1) * mostChoices),
  );
};

/**
 * Returns the queries for a search. They may find too many documents, since a prefix can't be combined with other
 * conditions, nor two lists with each other. `Known` then filters the results. Tests check that the project has the
 * necessary indexes.
 */
function queriesOf(database: Firestore, { collection, wanted }: Search): Query[] {
  const all: Query = database.collection(collection);
  const fields = Object.entries(wanted);
  const beginning = fields.find(([, value]) => value instanceof Beginning);
  if (beginning) {
    const [name, { start }] = beginning as [string, Beginning];
    return [all.where(name, '>=', start).where(name, '<', `${start}\uf8ff`)];
  }
  const exact = fields.reduce(
    (query, [name, value]) => (typeof value === 'object' ? query : query.where(name, '==', value)),
    all,
  );
  const lists = fields.filter(([, value]) => typeof value === 'object');
  const [name, choices] = lists.find(([, value]) => value instanceof Having) ?? lists[0] ?? [];
  if (name === undefined) return [exact];
  return choices instanceof Having
    ? inGroups(choices.any).map((any) => exact.where(name, 'array-contains-any', any))
    : inGroups(choices as ReadonlySet<string>).map((some) => exact.where(name, 'in', some));
}

export const storedOf = (snapshot: DocumentSnapshot): StoredDocument | undefined =>
  snapshot.exists
    ? {
        path: snapshot.ref.path,
        id: idOf(snapshot.ref.path),
        fields: fromHosted(snapshot.data()) as Fields,
        version: 0,
        createdAt: snapshot.createTime!.toDate(),
        updatedAt: snapshot.updateTime!.toDate(),
      }
    : undefined;

export function fromHosted(value: unknown): FieldValue {
  if (value instanceof HostedTime) return new Timestamp(value.seconds, value.nanoseconds);
  if (Array.isArray(value)) return value.map(fromHosted);
  if (typeof value !== 'object' || value === null) return value as FieldValue;
  return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, fromHosted(inner)]));
}

export function toHosted(value: FieldValue): unknown {
  if (value instanceof Timestamp) return new HostedTime(value.seconds, value.nanos);
  if (Array.isArray(value)) return value.map(toHosted);
  if (!isFields(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, inner]) => [name, toHosted(inner)]));
}
