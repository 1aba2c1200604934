import { randomUUID } from 'node:crypto';

import type { KnownAccount } from '../accounts/account-world';
import { collectionOf, type DocumentSource, type StoredDocument } from '../documents/documents';
import { Beginning, byId, Having, isHopeless, search, type Wanted } from '../documents/search';

export interface Search {
  readonly collection: string;
  readonly wanted: Wanted;
}

/**
 * The documents, searches and accounts that a function has tried to read, but that the cache doesn't contain yet. See
 * `Known`.
 */
export class Questions {
  readonly paths = new Set<string>();
  readonly searches = new Map<string, Search>();
  /** Searches for which only the number of results is needed. */
  readonly counts = new Map<string, Search>();
  /** The keys of accounts: user ids, or "mailto:" with an email address. */
  readonly accounts = new Set<string>();

  get size(): number {
    return this.paths.size + this.searches.size + this.counts.size + this.accounts.size;
  }
}

/**
 * The cache of a hosted transaction, for work that reads synchronously. A missing document is returned as undefined and
 * recorded as a question. After the questions are answered, the work runs again. The result of a run without new
 * questions is valid.
 */
export class Known implements DocumentSource {
  readonly version = 0;
  questions = new Questions();
  /** Calls of other services, for example to create a token. They run after all reads are complete. */
  externalCalls = new Set<string>();
  private readonly documents = new Map<string, StoredDocument | undefined>();
  private readonly found = new Map<string, readonly StoredDocument[]>();
  private readonly counted = new Map<string, number>();
  private readonly accounts = new Map<string, KnownAccount | undefined>();
  private readonly made = new Map<string, string>();
  private readonly ids: string[] = [];
  private idsGiven = 0;

  begin(): void {
    this.questions = new Questions();
    this.externalCalls = new Set();
    this.idsGiven = 0;
  }

  get isSettled(): boolean {
    return this.questions.size + this.externalCalls.size === 0;
  }

  get(path: string): StoredDocument | undefined {
    if (this.documents.has(path)) return this.documents.get(path);
    // Paths with an empty id don't exist, and neither do documents with an id that was created in this run.
    const isNowhere = path.split('/').includes('') || this.ids.some((id) => path.includes(id));
    if (!isNowhere && !this.found.has(keyOf({ collection: collectionOf(path), wanted: {} }))) {
      this.questions.paths.add(path);
    }
    return undefined;
  }

  list(collection: string): readonly StoredDocument[] {
    return this.find(collection, {});
  }

  find(collection: string, wanted: Wanted): readonly StoredDocument[] {
    if (collection.split('/').includes('') || isHopeless(wanted)) return [];
    const key = keyOf({ collection, wanted });
    const all = this.found.get(keyOf({ collection, wanted: {} }));
    const found = this.found.get(key) ?? (all && search(all, wanted));
    if (!found) this.questions.searches.set(key, { collection, wanted });
    return found ?? [];
  }

  count(collection: string, wanted: Wanted): number {
    if (isHopeless(wanted)) return 0;
    const key = keyOf({ collection, wanted });
    const count = this.found.get(key)?.length ?? this.counted.get(key);
    if (count === undefined) this.questions.counts.set(key, { collection, wanted });
    return count ?? 0;
  }

  /** Returns a new id. When the work runs again, it gets the same ids in the same order. */
  newId(): string {
    return (this.ids[this.idsGiven++] ??= randomUUID());
  }

  account(key: string): KnownAccount | undefined {
    if (key !== '' && !this.accounts.has(key)) this.questions.accounts.add(key);
    return this.accounts.get(key);
  }

  callExternal(call: string): string {
    if (!this.made.has(call)) this.externalCalls.add(call);
    return this.made.get(call) ?? '';
  }

  noteMissing(path: string): void {
    if (!this.documents.has(path)) this.documents.set(path, undefined);
  }

  learnDocument(path: string, document: StoredDocument | undefined): void {
    this.documents.set(path, document);
  }

  learnFound(asked: Search, documents: readonly StoredDocument[]): void {
    const found = new Map(documents.map((one) => [one.path, this.documents.get(one.path) ?? one]));
    for (const [path, document] of found) this.documents.set(path, document);
    this.found.set(keyOf(asked), search([...found.values()].sort(byId), asked.wanted));
  }

  learnCount(asked: Search, count: number): void {
    this.counted.set(keyOf(asked), count);
  }

  learnAccount(key: string, account: KnownAccount | undefined): void {
    this.accounts.set(key, account);
  }

  learnExternal(call: string, made: string): void {
    this.made.set(call, made);
  }
}

const valueOf = (value: Wanted[string]): unknown => {
  if (value instanceof Set) return ['one of', ...value];
  if (value instanceof Having) return ['having', ...value.any];
  if (value instanceof Beginning) return ['beginning', value.start];
  return value;
};

const keyOf = ({ collection, wanted }: Search): string =>
  JSON.stringify([collection, ...Object.entries(wanted).map(([name, value]) => [name, valueOf(value)])]);
