import type { Unsubscribe } from '../app/core/data/document';
import type { DocumentStore } from '../app/core/data/document-store';

/** The query listeners of `store` that are open, among those added after this call. */
export function watchOpenListeners(store: DocumentStore): ReadonlySet<Unsubscribe> {
  const open = new Set<Unsubscribe>();
  const listen = store.listen.bind(store);
  store.listen = (query, found, failed) => {
    const stopListening = listen(query, found, (error) => {
      open.delete(stop);
      failed(error);
    });
    const stop = () => {
      open.delete(stop);
      stopListening();
    };
    open.add(stop);
    return stop;
  };
  return open;
}
