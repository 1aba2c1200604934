import { failureText } from '../connection/failure-text';
import { dictionaryOrder } from '../language/text-order';
import { inParts, sameContent } from '../tools/lists';
import type { DocumentQuery, Filter, StoredDocument, StoredFields, Unsubscribe } from './document';
import type { DocumentStore } from './document-store';
import type { LiveSource } from './live-records';

type Mapper<T> = (id: string, stored: StoredFields) => T;
type Order<T> = (a: T, b: T) => number;

/** Several queries whose results form one list, read once or live. */
export interface RecordView<T> {
  readonly queries: readonly DocumentQuery[];
  readonly map: Mapper<T>;
  readonly shape?: (records: T[]) => T[];
}

/** Callbacks for the complete result at each change, and for a failure. */
export type ResultCallbacks<T> = readonly [found: (records: readonly T[]) => void, failed: (error: Error) => void];
export type FollowIds<T> = (ids: readonly string[], ...callbacks: ResultCallbacks<T>) => Unsubscribe;

type LiveAnswer<T> = (records: T[]) => void;

export type RecordReader = ReturnType<typeof recordReader>;

/** Reads documents and maps them to records. Without an `order`, they come as the database returns them. */
export function recordReader(store: DocumentStore) {
  const all = async <T>(query: DocumentQuery, map: Mapper<T>, order?: Order<T>): Promise<T[]> => {
    const records = (await store.find(query)).map(({ id, fields }) => map(id, fields));
    return order ? records.sort(order) : records;
  };

  /** Returns a source that follows several queries as one. It emits only when all have answered, never a part. */
  const followAll =
    <T>({ queries, map, shape = asFound }: RecordView<T>): LiveSource<T[], Error> =>
    (found, failed) => {
      const answers = new Map<DocumentQuery, readonly T[]>();
      const emit = () => found(shape(queries.flatMap((query) => answers.get(query) ?? [])));
      if (queries.length === 0) emit();
      const stops = queries.map((query) =>
        store.listen(
          query,
          (documents) => {
            const records = documents.map(({ id, fields }) => map(id, fields));
            answers.set(query, records);
            if (answers.size === queries.length) emit();
          },
          failed,
        ),
      );
      return () => stops.forEach((stop) => stop());
    };

  return {
    all,
    count: (query: DocumentQuery): Promise<number> => store.count(query),

    followAll,
    restartRefused: (): void => store.restartRefused(),

    /** Returns a function that follows all records with one of the given ids in `field`. */
    follow:
      <T>(collection: string, field: string, map: Mapper<T>, order?: Order<T>, ...more: Filter[]): FollowIds<T> =>
      (ids, found, failed) => {
        // Firestore limits the values of an `in` filter.
        const groups = inParts([...ids].sort(dictionaryOrder), mostFieldValues);
        const queries = groups.map((group): DocumentQuery => ({
          collection,
          where: [group.length > 1 ? [field, 'in', group] : [field, '==', group[0]], ...more],
        }));
        const shape = order && ((records: T[]) => records.sort(order));
        return followAll<T>({ queries, map, shape })(found, failed);
      },

    /** Returns a source that follows one document. It emits undefined while the document doesn't exist. */
    followOne:
      <T>(collection: string, id: string, map: Mapper<T>): LiveSource<T | undefined, Error> =>
      (found, failed) =>
        store.listenToDocument(
          `${collection}/${id}`,
          (document, fromCache) => {
            // A cached document can be shown at once, but only the server can confirm that there is none.
            if (document || !fromCache) found(document && map(document.id, document.fields));
          },
          failed,
        ),

    /** Calls `changed` when the results are first known, and when their content changes. */
    onChange(queries: readonly DocumentQuery[], changed: () => void): Unsubscribe {
      const stops = queries.map((query) => {
        let known: readonly StoredDocument[] | undefined;
        const found = (documents: readonly StoredDocument[]) => {
          // A live query can start with a cached result and then confirm it.
          if (known && sameContent(known, documents)) return;
          known = documents;
          changed();
        };
        return store.listen(query, found, (error) => console.error('A live query failed:', error));
      });
      return () => stops.forEach((stop) => stop());
    },

    async one<T>(collection: string, id: string, map: Mapper<T>): Promise<T | undefined> {
      // Ids can come from links: a slash in one would address another document.
      const document = id === '' || id.includes('/') ? undefined : await store.read(`${collection}/${id}`);
      return document && map(document.id, document.fields);
    },

    /** The existing records with these ids, in the order of the ids. */
    async each<T>(collection: string, ids: readonly string[], map: Mapper<T>): Promise<T[]> {
      const paths = ids.filter((id) => id !== '' && !id.includes('/')).map((id) => `${collection}/${id}`);
      const found = new Map((await store.readAll(paths)).map((document) => [document.id, document]));
      return ids.flatMap((id) => found.get(id) ?? []).map(({ id, fields }) => map(id, fields));
    },

    once:
      <Wanted extends unknown[], T>(viewOf: (...wanted: Wanted) => RecordView<T>) =>
      async (...wanted: Wanted): Promise<T[]> => {
        const { queries, map, shape = asFound } = viewOf(...wanted);
        return shape((await Promise.all(queries.map((query) => all(query, map)))).flat());
      },

    /** Returns a function that follows a view, and emits the complete list at every change. */
    live:
      <Wanted extends unknown[], T>(viewOf: (...wanted: Wanted) => RecordView<T>) =>
      (...call: [...wanted: Wanted, found: LiveAnswer<T>, failed: (message: string) => void]): Unsubscribe => {
        const [found, failed] = call.slice(-2) as [LiveAnswer<T>, (message: string) => void];
        const view = viewOf(...(call.slice(0, -2) as Wanted));
        return followAll(view)(found, (error) => failed(failureText(error)));
      },
  };
}

const asFound = <T>(records: T[]): T[] => records;

export const matching = (collection: string, fields: StoredFields, ...more: readonly Filter[]): DocumentQuery => ({
  collection,
  where: [...Object.entries(fields).map(([name, value]): Filter => [name, '==', value]), ...more],
});

/** Wraps `read` in a function that trims the id, and returns an empty list for a blank one. */
export const forId =
  <T>(read: (id: string) => Promise<T[]>) =>
  async (id: string): Promise<T[]> =>
    id.trim() ? read(id.trim()) : [];

/** Trims ids and drops duplicates; the order stays. */
export const distinctIds = (ids: readonly string[]): string[] => [
  ...new Set(ids.map((id) => id.trim()).filter(Boolean)),
];

/**
 * For each id, the access rules read up to two documents, and once the user's `rights`: nine for four ids. Firestore
 * allows ten a query.
 */
const mostLookedUpIds = 4;
/** Firestore's limit for the values of an `in` filter. */
export const mostFieldValues = 30;

/** Splits ids into groups for one filter each. They are sorted, so that the same ids always give the same queries. */
export const idGroups = (ids: readonly string[], most = mostLookedUpIds): string[][] =>
  inParts(distinctIds(ids).sort(dictionaryOrder), most);
