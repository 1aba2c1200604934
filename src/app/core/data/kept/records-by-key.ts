import { computed, DestroyRef, inject, untracked } from '@angular/core';

import { failureText } from '../../connection/failure-text';
import { cellOfUser } from '../../session/cell-of-user';
import { CurrentUserService } from '../../session/current-user.service';
import { uniqueById } from '../../tools/lists';
import { rememberedAnswers } from '../remembered-answers';
import { derivedByKey } from './derived-by-key';

export type RecordSource = 'firestore' | 'mock';

interface Shelf<T> {
  readonly records: readonly T[];
  readonly source: RecordSource;
  readonly error?: string;
}

/** Records kept by league, season or division, each with where they came from and why they last failed to load. */
export class RecordsByKey<T extends { readonly id: string }> {
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly shelves = cellOfUser<ReadonlyMap<string, Shelf<T>>>(() => new Map());
  private readonly none: readonly T[] = [];
  /** Counts questions and changes, so that of two the later one is known. */
  private now = 0;
  /** When each key was last asked for, when what stands there was, and when something else was put there. */
  private readonly askedAt = new Map<string, number>();
  private readonly answeredAt = new Map<string, number>();
  private readonly changedAt = new Map<string, number>();
  private readonly askAgain = new Map<string, () => void>();

  /** `what` is kept, in the words of a failure text. */
  constructor(
    private readonly what: string,
    private readonly keyOf: (record: T) => string,
  ) {
    const stop = rememberedAnswers.whenOutdated((keys) => keys.forEach((key) => this.askAgain.get(key)?.()));
    inject(DestroyRef).onDestroy(stop);
  }

  readonly all = computed(() => [...this.shelves().values()].flatMap(({ records }) => records));
  readonly of = derivedByKey((key) => this.shelves().get(key)?.records ?? this.none);
  readonly sourceOf = (key: string): RecordSource => this.shelves().get(key)?.source ?? 'mock';
  readonly errorOf = (key: string): string | undefined => this.shelves().get(key)?.error;
  /** What could not be read comes from the backend, too, and looks empty. */
  readonly isRead = (key: string): boolean => this.sourceOf(key) === 'firestore' && this.errorOf(key) === undefined;

  /** Whether something was put or loaded here, be it nothing. */
  readonly has = (key: string): boolean => this.shelves().has(key);
  readonly keys = (): string[] => [...this.shelves().keys()];

  put(key: string, records: readonly T[], source = untracked(() => this.sourceOf(key))): void {
    this.changedAt.set(key, ++this.now);
    this.keep([[key, { records, source }]]);
  }

  upsert(record: T): void {
    const key = this.keyOf(record);
    this.put(key, uniqueById([...untracked(() => this.of(key)), record]));
  }

  /** `change` answers the same record where nothing changes. */
  changeEach(change: (record: T) => T): void {
    for (const [key, { records }] of untracked(this.shelves)) {
      const changed = records.map(change);
      if (changed.some((record, place) => record !== records[place])) this.put(key, changed);
    }
  }

  forget(key: string): void {
    this.shelves.update((kept) => new Map([...kept].filter(([known]) => known !== key)));
  }

  clear(): void {
    this.shelves.set(new Map());
  }

  /** Puts `records` in place of all that `isOld`, whatever their keys. */
  replace(isOld: (record: T) => boolean, records: readonly T[], source?: RecordSource): void {
    const before = untracked(this.shelves);
    this.layOver(isOld, records, source);
    for (const [key, shelf] of untracked(this.shelves)) {
      if (shelf !== before.get(key)) this.changedAt.set(key, ++this.now);
    }
  }

  /** The same with what the backend has answered to another question. */
  layOver(isOld: (record: T) => boolean, records: readonly T[], source?: RecordSource): void {
    const shelves = new Map(untracked(this.shelves));
    for (const [key, shelf] of shelves) {
      const kept = shelf.records.filter((record) => !isOld(record));
      if (kept.length < shelf.records.length) shelves.set(key, { ...shelf, records: kept });
    }
    for (const key of new Set(records.map(this.keyOf))) {
      const shelf = shelves.get(key);
      const added = records.filter((record) => this.keyOf(record) === key);
      shelves.set(key, { records: [...(shelf?.records ?? []), ...added], source: source ?? shelf?.source ?? 'mock' });
    }
    this.shelves.set(shelves);
  }

  /**
   * Never fails: what could not be read is empty, and the reason stands beside it. An answer may lack what was changed
   * here while it was on its way: then it is asked for again. It gives way to that of a later question, and one that the
   * device remembered for the start is asked for again after it, unless somebody has, and once it turns out to be old.
   */
  async load(key: string, read: () => Promise<readonly T[]>, failedSource: RecordSource = 'firestore'): Promise<void> {
    const reader = untracked(this.currentUser)?.id;
    const isReader = () => untracked(this.currentUser)?.id === reader;
    const asked = ++this.now;
    this.askedAt.set(key, asked);
    this.askAgain.set(key, () => {
      if (isReader()) void this.load(key, read, failedSource);
    });
    if (rememberedAnswers.isOpen()) {
      void rememberedAnswers.whenConfirmed().then(() => {
        if (isReader() && this.askedAt.get(key) === asked) void this.load(key, read, failedSource);
      });
    }
    const shelf = await read().then(
      (records): Shelf<T> => ({ records, source: 'firestore' }),
      (error): Shelf<T> => ({ records: [], source: failedSource, error: this.errorText(error) }),
    );
    if (!isReader()) return;
    if ((this.changedAt.get(key) ?? 0) > asked) return this.load(key, read, failedSource);
    if ((this.answeredAt.get(key) ?? 0) > asked) return;
    if (shelf.error === undefined) this.answeredAt.set(key, asked);
    this.keep(this.withoutTwins(key, shelf, asked));
  }

  /** A document stands in one place: where an earlier answer still has it, it has moved since. */
  private withoutTwins(key: string, shelf: Shelf<T>, asked: number): Map<string, Shelf<T>> {
    const shelves = new Map<string, Shelf<T>>();
    const without = (records: readonly T[], others: readonly T[]) => {
      const ids = new Set(others.map(({ id }) => id));
      return records.filter(({ id }) => !ids.has(id));
    };
    let { records } = shelf;
    for (const [other, known] of untracked(this.shelves)) {
      if (other === key) continue;
      const isLater = Math.max(this.answeredAt.get(other) ?? 0, this.changedAt.get(other) ?? 0) > asked;
      if (isLater) records = without(records, known.records);
      const left = isLater ? known.records : without(known.records, records);
      if (left.length < known.records.length) shelves.set(other, { ...known, records: left });
    }
    return shelves.set(key, { ...shelf, records });
  }

  private errorText(error: unknown): string {
    return error instanceof Error
      ? `Falha ao carregar ${this.what}: ${failureText(error)}`
      : `Erro ao carregar ${this.what}.`;
  }

  private keep(shelves: Iterable<readonly [string, Shelf<T>]>): void {
    this.shelves.update((kept) => new Map([...kept, ...shelves]));
  }
}
