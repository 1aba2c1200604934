import type { FollowIds } from '../app/core/data/record-reader';
import { DocumentStore } from '../app/core/data/document-store';

/** Returns a fake live query, which calls `read` for each id at once, and again on each `renew`. */
export function answeredBy<T>(read: (id: string) => Promise<readonly T[]>) {
  const open = new Set<() => void>();
  const follow: FollowIds<T> = (ids, found, failed) => {
    const ask = () => void Promise.all(ids.map(read)).then((lists) => found(lists.flat()), failed);
    open.add(ask);
    ask();
    return () => void open.delete(ask);
  };
  return { follow, renew: () => open.forEach((ask) => ask()) };
}

const { listen } = DocumentStore.prototype;

/** Makes all further live queries of this collection fail with `reason`. Without a reason, they get no answer. */
export function refuseReads(collection: string, reason?: Error) {
  return vi.spyOn(DocumentStore.prototype, 'listen').mockImplementation(function (
    this: DocumentStore,
    query,
    ...heard
  ) {
    if (query.collection !== collection) return listen.call(this, query, ...heard);
    if (reason) heard[1](reason);
    return () => undefined;
  });
}
