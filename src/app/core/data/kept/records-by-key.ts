import { computed, untracked } from '@angular/core';

import { areLiveQueriesBehind } from '../../connection/caught-up';
import { failureText } from '../../connection/failure-text';
import { isConnectionLost } from '../../connection/until-connected';
import { cellOfUser } from '../../session/cell-of-user';
import { groupedBy, uniqueById } from '../../tools/lists';
import { pause } from '../../tools/time';
import { Unread, type Answer } from '../live-records';
import type { FollowIds } from '../record-reader';
import { derivedByKey } from './derived-by-key';

export type RecordSource = 'firestore' | 'mock';

interface Shelf<T> {
  readonly records: readonly T[];
  readonly source: RecordSource;
  readonly unread?: Unread;
}

/** A live query, and the promise of its next answer or failure. */
interface LiveQuery {
  readonly keys: string[];
  answered: Promise<void>;
  settle: () => void;
  isLost: boolean;
}
/** How long a retry waits for a lost connection. */
const retryTakes = 5000;

/** Records by league, season or division. Each key that was loaded is followed by a live query until its user leaves. */
export class RecordsByKey<T extends { readonly id: string }> {
  private readonly shelves = cellOfUser<ReadonlyMap<string, Shelf<T>>>(() => new Map());
  private readonly queries = cellOfUser(() => new Map<string, LiveQuery>());
  private readonly none: readonly T[] = [];
  private next: LiveQuery | undefined;

  /** `what` is kept, in the words of a failure text. */
  constructor(
    private readonly what: string,
    private readonly keyOf: (record: T) => string,
    private readonly follow: FollowIds<T>,
  ) {}

  readonly all = computed(() => [...this.shelves().values()].flatMap(({ records }) => records));
  readonly of = derivedByKey((key) => this.shelves().get(key)?.records ?? this.none);
  readonly sourceOf = (key: string): RecordSource => this.shelves().get(key)?.source ?? 'mock';
  readonly errorOf = (key: string): string | undefined => this.shelves().get(key)?.unread?.reason;
  /** Undefined until the first answer: only an empty list says that there are none. */
  readonly answerOf = (key: string): Answer<readonly T[]> => {
    const shelf = this.shelves().get(key);
    return shelf?.unread ?? (shelf?.source === 'firestore' ? shelf.records : undefined);
  };
  readonly isRead = (key: string): boolean => this.sourceOf(key) === 'firestore' && this.errorOf(key) === undefined;
  readonly has = (key: string): boolean => this.shelves().has(key);
  readonly keys = (): string[] => [...this.shelves().keys()];

  /**
   * A live answer stays: it has what this device stored, and what others have changed since. What could not be read stays
   * unread.
   */
  put(key: string, records: readonly T[], source = untracked(() => this.sourceOf(key))): void {
    const isLive = untracked(() => this.queries().has(key) && this.isRead(key));
    if (isLive && !areLiveQueriesBehind()) return;
    this.keep([[key, { ...untracked(this.shelves).get(key), records, source }]]);
  }

  upsert(record: T): void {
    const key = this.keyOf(record);
    const [records, source] = untracked(() => [uniqueById([...this.of(key), record]), this.sourceOf(key)]);
    this.keep([[key, { ...untracked(this.shelves).get(key), records, source }]]);
  }

  /** `change` returns the same record where nothing changes. */
  changeEach(change: (record: T) => T): void {
    for (const [key, shelf] of untracked(this.shelves)) {
      const records = shelf.records.map(change);
      if (records.some((record, index) => record !== shelf.records[index])) this.keep([[key, { ...shelf, records }]]);
    }
  }

  /** The next `load` reads the key again. */
  forget(key: string): void {
    untracked(this.queries).delete(key);
    this.shelves.update((kept) => new Map([...kept].filter(([known]) => known !== key)));
  }

  clear(): void {
    untracked(this.queries).clear();
    this.shelves.set(new Map());
  }

  /** Replaces all records that match `isOld`, under any key. */
  replace(isOld: (record: T) => boolean, records: readonly T[], source?: RecordSource): void {
    const shelves = new Map(untracked(this.shelves));
    for (const [key, shelf] of shelves) {
      const kept = shelf.records.filter((record) => !isOld(record));
      if (kept.length < shelf.records.length) shelves.set(key, { ...shelf, records: kept });
    }
    for (const key of new Set(records.map(this.keyOf))) {
      const shelf = shelves.get(key);
      const added = records.filter((record) => this.keyOf(record) === key);
      const all = [...(shelf?.records ?? []), ...added];
      shelves.set(key, { ...shelf, records: all, source: source ?? shelf?.source ?? 'mock' });
    }
    this.shelves.set(shelves);
  }

  /**
   * Follows the records of a key and resolves with the first answer. It never fails: the reason is in `errorOf`. Keys that
   * are loaded in the same moment share one query.
   */
  load(key: string): Promise<void> {
    const queries = untracked(this.queries);
    const known = queries.get(key);
    if (known) return known.isLost ? Promise.race([known.answered, pause(retryTakes)]) : known.answered;
    if (!this.next) {
      const query = (this.next = { keys: [], isLost: false, ...unanswered() });
      queueMicrotask(() => {
        this.next = undefined;
        this.start(query, queries);
      });
    }
    this.next.keys.push(key);
    queries.set(key, this.next);
    return this.next.answered;
  }

  private start(query: LiveQuery, queries: Map<string, LiveQuery>): void {
    const { keys } = query;
    /** Without those that were forgotten. */
    const keysOfQuery = () => keys.filter((key) => queries.get(key) === query);
    const isReader = () => untracked(this.queries) === queries;
    if (!isReader() || keysOfQuery().length === 0) return query.settle();
    const found = (records: readonly T[]) => {
      const wanted = keysOfQuery();
      if (!isReader() || wanted.length === 0) return stop();
      const of = groupedBy(records, this.keyOf);
      this.keep(wanted.map((key) => [key, { records: of.get(key) ?? [], source: 'firestore' }]));
      query.isLost = false;
      query.settle();
    };
    const failed = (error: Error) => {
      query.settle();
      const wanted = keysOfQuery();
      if (!isReader() || wanted.length === 0) return;
      const isOver = !isConnectionLost(error);
      // The next `load` starts a new query, or waits a little for the connection.
      if (isOver) for (const key of wanted) queries.delete(key);
      else Object.assign(query, unanswered(), { isLost: true });
      const shelves = untracked(this.shelves);
      const reason = new Unread(
        error instanceof Error
          ? `Falha ao carregar ${this.what}: ${failureText(error)}`
          : `Erro ao carregar ${this.what}.`,
      );
      const unread = wanted.filter((key) => isOver || !shelves.has(key));
      this.keep(unread.map((key) => [key, { records: [], source: 'firestore', unread: reason }]));
    };
    const stop = this.follow(keys, found, failed);
  }

  private keep(shelves: Iterable<readonly [string, Shelf<T>]>): void {
    this.shelves.update((kept) => new Map([...kept, ...shelves]));
  }
}

function unanswered(): Pick<LiveQuery, 'answered' | 'settle'> {
  let settle = (): void => undefined;
  const answered = new Promise<void>((resolve) => (settle = resolve));
  return { answered, settle };
}
