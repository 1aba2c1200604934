import { computed, untracked } from '@angular/core';

import { failureText } from '../../connection/failure-text';
import { isConnectionLost } from '../../connection/retries';
import { cellOfUser } from '../../session/cell-of-user';
import { groupedBy, uniqueById } from '../../tools/lists';
import { pause } from '../../tools/time';
import type { Unsubscribe } from '../document';
import { LoadFailure, type Answer } from '../live-records';
import type { FollowIds } from '../record-reader';
import { derivedByKey } from './derived-by-key';

export type RecordSource = 'firestore' | 'mock';

interface Entry<T> {
  readonly records: readonly T[];
  /** Whether these are all records of the key, and not only some that were added before the first answer. */
  readonly isWhole?: boolean;
  readonly failure?: LoadFailure;
}

/** A live query, and the promise of its next answer or failure. */
interface LiveQuery {
  readonly keys: string[];
  answered: Promise<void>;
  settle: () => void;
  isLost: boolean;
  /** The server has refused the query, or it has failed. It may still answer when the rights of the user change. */
  hasFailed?: boolean;
  stop?: Unsubscribe;
}
/** How long `load` waits for an answer while the connection is lost. */
const retryTakes = 5000;

/** Records by league, season or division. Each key that is loaded has a live query until the user signs out. */
export class RecordsByKey<T extends { readonly id: string }> {
  private readonly entries = cellOfUser<ReadonlyMap<string, Entry<T>>>(() => new Map());
  private readonly queries = cellOfUser(() => new Map<string, LiveQuery>());
  private readonly none: readonly T[] = [];
  private next: LiveQuery | undefined;

  /** `what` names the records in error texts. */
  constructor(
    private readonly what: string,
    private readonly keyOf: (record: T) => string,
    private readonly follow: FollowIds<T>,
  ) {}

  readonly all = computed(() => [...this.entries().values()].flatMap(({ records }) => records));
  readonly of = derivedByKey((key) => this.entries().get(key)?.records ?? this.none);
  /** The records of a key. Undefined until the first answer; an empty list means that there are none. */
  readonly answerOf = (key: string): Answer<readonly T[]> => {
    const entry = this.entries().get(key);
    return entry?.failure ?? (entry?.isWhole ? entry.records : undefined);
  };
  /** 'mock' until the first answer. */
  readonly sourceOf = (key: string): RecordSource => (this.answerOf(key) === undefined ? 'mock' : 'firestore');
  /** The error text of a key in Portuguese, with the name of its records. Pages show that of `answerOf`. */
  readonly errorOf = (key: string): string | undefined => {
    const failure = this.entries().get(key)?.failure;
    if (!failure) return undefined;
    return failure.cause ? `Falha ao carregar ${this.what}: ${failure.reason}` : `Erro ao carregar ${this.what}.`;
  };
  readonly has = (key: string): boolean => this.entries().has(key);
  readonly keys = (): string[] => [...this.entries().keys()];

  /** Sets the records of a key on this device, until its live query answers again. Keeps the key's error. */
  put(key: string, records: readonly T[], isWhole = untracked(this.entries).get(key)?.isWhole): void {
    this.putEntries([[key, { ...untracked(this.entries).get(key), records, isWhole }]]);
  }

  upsert(record: T): void {
    const key = this.keyOf(record);
    const records = uniqueById([...untracked(() => this.of(key)), record]);
    this.putEntries([[key, { ...untracked(this.entries).get(key), records }]]);
  }

  /** Applies `change` to each record. It must return the same object if nothing changes. */
  changeEach(change: (record: T) => T): void {
    for (const [key, entry] of untracked(this.entries)) {
      const records = entry.records.map(change);
      if (records.some((record, index) => record !== entry.records[index]))
        this.putEntries([[key, { ...entry, records }]]);
    }
  }

  /** Drops the records of a key. The next `load` reads them again. */
  forget(key: string): void {
    untracked(this.queries).delete(key);
    this.entries.update((kept) => new Map([...kept].filter(([known]) => known !== key)));
  }

  clear(): void {
    untracked(this.queries).clear();
    this.entries.set(new Map());
  }

  /** Removes all records that match `isOld`, and adds `records`, each under its own key. */
  replace(isOld: (record: T) => boolean, records: readonly T[], isWhole?: boolean): void {
    const entries = new Map(untracked(this.entries));
    for (const [key, entry] of entries) {
      const kept = entry.records.filter((record) => !isOld(record));
      if (kept.length < entry.records.length) entries.set(key, { ...entry, records: kept });
    }
    for (const key of new Set(records.map(this.keyOf))) {
      const entry = entries.get(key);
      const added = records.filter((record) => this.keyOf(record) === key);
      const all = [...(entry?.records ?? []), ...added];
      entries.set(key, { ...entry, records: all, isWhole: isWhole ?? entry?.isWhole });
    }
    this.entries.set(entries);
  }

  /** Resolves after the first answer or failure. Keys that load at the same time share one query. */
  load(key: string): Promise<void> {
    const queries = untracked(this.queries);
    const known = queries.get(key);
    if (known && !known.hasFailed)
      return known.isLost ? Promise.race([known.answered, pause(retryTakes)]) : known.answered;
    if (!this.next) {
      const query = (this.next = { keys: [], isLost: false, ...unanswered() });
      queueMicrotask(() => {
        this.next = undefined;
        this.start(query, queries);
      });
    }
    this.next.keys.push(key);
    queries.set(key, this.next);
    if (known && !known.keys.some((other) => queries.get(other) === known)) known.stop?.();
    return this.next.answered;
  }

  private start(query: LiveQuery, queries: Map<string, LiveQuery>): void {
    const { keys } = query;
    /** The keys of this query, without those that were forgotten since. */
    const keysOfQuery = () => keys.filter((key) => queries.get(key) === query);
    const isReader = () => untracked(this.queries) === queries;
    if (!isReader() || keysOfQuery().length === 0) return query.settle();
    const found = (records: readonly T[]) => {
      const wanted = keysOfQuery();
      if (!isReader() || wanted.length === 0) return query.stop?.();
      const of = groupedBy(records, this.keyOf);
      this.putEntries(wanted.map((key) => [key, { records: of.get(key) ?? [], isWhole: true }]));
      Object.assign(query, { isLost: false, hasFailed: false });
      query.settle();
    };
    const failed = (error: Error) => {
      query.settle();
      const wanted = keysOfQuery();
      if (!isReader() || wanted.length === 0) return;
      const isOver = !isConnectionLost(error);
      // The next `load` starts a new query, or waits a little for the connection.
      if (isOver) query.hasFailed = true;
      else Object.assign(query, unanswered(), { isLost: true });
      const entries = untracked(this.entries);
      const failure = new LoadFailure(failureText(error), error);
      const missing = wanted.filter((key) => isOver || !entries.has(key));
      this.putEntries(missing.map((key) => [key, { records: [], failure }]));
    };
    query.stop = this.follow(keys, found, failed);
  }

  private putEntries(entries: Iterable<readonly [string, Entry<T>]>): void {
    this.entries.update((kept) => new Map([...kept, ...entries]));
  }
}

function unanswered(): Pick<LiveQuery, 'answered' | 'settle'> {
  let settle = (): void => undefined;
  const answered = new Promise<void>((resolve) => (settle = resolve));
  return { answered, settle };
}
