import type { DocumentQuery, StoredDocument } from './document';
import { DocumentStore } from './document-store';
import { idGroups, matching, recordReader } from './record-reader';

interface Listener {
  readonly query: DocumentQuery;
  readonly answer: (...ids: string[]) => void;
  readonly fail: (error: Error) => void;
  stopped: boolean;
}

/** A store whose answers the test triggers. */
function slowStore() {
  const listeners: Listener[] = [];
  const listen: DocumentStore['listen'] = (query, found, fail) => {
    const answer = (...ids: string[]) => found(ids.map((id): StoredDocument => ({ id, fields: {} })));
    const listener: Listener = { query, answer, fail, stopped: false };
    listeners.push(listener);
    return () => (listener.stopped = true);
  };
  return { listeners, store: { listen } as DocumentStore };
}

describe('a live view of several queries', () => {
  const ids = Array.from({ length: 25 }, (_, index) => `c${index + 10}`);
  const follow = () => {
    const { listeners, store } = slowStore();
    const found = vi.fn<(records: string[]) => void>();
    const failed = vi.fn<(message: string) => void>();
    const listenToChannels = recordReader(store).live((channelIds: readonly string[]) => ({
      queries: idGroups(channelIds, 10).map((group) => matching('chats', {}, ['id', 'in', group])),
      map: (id) => id,
    }));
    return { listeners, found, failed, start: (wanted: readonly string[]) => listenToChannels(wanted, found, failed) };
  };

  it('emits once all queries have answered, then at every change, in the order of the queries', () => {
    const { listeners, found, start } = follow();
    start([...ids, ' c10 ', '']);
    expect(listeners.map(({ query }) => (query.where?.[0]?.[2] as string[]).length)).toEqual([10, 10, 5]);

    listeners[2]?.answer('c');
    listeners[0]?.answer('a');
    listeners[0]?.answer('a', 'a2');
    expect(found).not.toHaveBeenCalled();
    listeners[1]?.answer();
    listeners[1]?.answer('b');
    expect(found.mock.calls).toEqual([[['a', 'a2', 'c']], [['a', 'a2', 'b', 'c']]]);
  });

  it('keeps all queries open when one fails, and stops them together', () => {
    const { listeners, failed, start } = follow();
    const stop = start(ids);
    listeners[0]?.fail(new Error('Sem acesso ao canal.'));
    expect(failed).toHaveBeenCalledWith('Sem acesso ao canal.');
    expect(listeners.some(({ stopped }) => stopped)).toBe(false);
    stop();
    expect(listeners.every(({ stopped }) => stopped)).toBe(true);
  });

  it('emits an empty list at once without queries', () => {
    const { listeners, found, start } = follow();
    start([' '])();
    expect(found).toHaveBeenCalledExactlyOnceWith([]);
    expect(listeners).toEqual([]);
  });
});
