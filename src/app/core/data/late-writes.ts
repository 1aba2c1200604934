import type { DocumentQuery, DocumentWrite, StoredDocument, StoredFields } from './document';
import { collectionOf, fieldsAfter, search } from './documents.rules';

export type LateWrites = ReturnType<typeof lateWrites>;

/** Committed writes that the listeners lack, because the connection is slow. Live queries show them until then. */
export function lateWrites() {
  let late: readonly (readonly DocumentWrite[])[] = [];
  const followers = new Set<(changed: readonly DocumentWrite[]) => void>();

  function replace(next: typeof late, changed: readonly DocumentWrite[]): void {
    late = next;
    for (const tell of [...followers]) tell(changed);
  }

  return {
    /** Returns a function that removes the writes again. */
    add(writes: readonly DocumentWrite[]): () => void {
      replace([...late, writes], writes);
      return () =>
        replace(
          late.filter((others) => others !== writes),
          writes,
        );
    },

    /** Calls `show` with the documents that the listener of a query reports, as they are after the late writes. */
    follow(query: DocumentQuery, show: (documents: readonly StoredDocument[]) => void) {
      let reported: readonly StoredDocument[] | undefined;
      const isOfQuery = ({ path }: DocumentWrite) => collectionOf(path) === query.collection;
      const update = () => {
        const writes = late.flat().filter(isOfQuery);
        if (reported) show(writes.length > 0 ? search(documentsAfter(writes, reported, query), query) : reported);
      };
      const tell = (changed: readonly DocumentWrite[]) => changed.some(isOfQuery) && update();
      followers.add(tell);
      return {
        report(documents: readonly StoredDocument[]): void {
          reported = documents;
          update();
        },
        stop: (): void => void followers.delete(tell),
      };
    },
  };
}

function documentsAfter(
  writes: readonly DocumentWrite[],
  reported: readonly StoredDocument[],
  { collection }: DocumentQuery,
): ReadonlyMap<string, StoredFields> {
  const documents = new Map(reported.map(({ id, fields }) => [`${collection}/${id}`, fields]));
  for (const write of writes) {
    const before = documents.get(write.path);
    // An update needs the earlier fields. Without them, the query did not find the document.
    const after = write.kind === 'update' && !before ? undefined : fieldsAfter(before, write);
    if (after) documents.set(write.path, after);
    else documents.delete(write.path);
  }
  return documents;
}
