import { collectionOf, sortedIndexOf, type DocumentChange, type Documents, type StoredDocument } from './documents';
import type { Query } from './query';

/** A document that was added to the result or changed in it; without `document`, it was removed from the result. */
export interface AnswerChange {
  readonly path: string;
  readonly document: StoredDocument | undefined;
  /** The document has not changed: others have pushed it out of a result with a limit. */
  readonly isPushedOut?: boolean;
}

type Listener = (changes: readonly AnswerChange[]) => void;

/** How long a client can be disconnected and then get only the changes, in milliseconds. */
const resumeTime = 30 * 60_000;

export function queryDocuments(documents: Documents, query: Query): StoredDocument[] {
  if (query.path !== undefined) return [documents.get(query.path) ?? []].flat();
  const found = documents.list(query.collection).filter(query.matches);
  return query.limit === undefined ? found : found.sort(query.compare);
}

/** The result of a query, updated with each change and shared by all clients with the same query. */
export class LiveQuery {
  private readonly listeners = new Set<Listener>();
  private readonly answer = new Map<string, { readonly document: StoredDocument; readonly since: number }>();
  private readonly gone = new Map<string, number>();
  /** All matching documents in order, for queries with a limit: if one is removed, the next one moves up. */
  private matching: StoredDocument[] = [];
  private readonly begun: number;
  private leftAt = 0;

  constructor(
    private readonly query: Query,
    private readonly documents: Documents,
  ) {
    this.begun = documents.version;
  }

  get clients(): number {
    return this.listeners.size;
  }

  get isActive(): boolean {
    return this.listeners.size > 0;
  }

  get isExpired(): boolean {
    return !this.isActive && Date.now() - this.leftAt > resumeTime;
  }

  listen(listener: Listener): () => void {
    if (!this.isActive) {
      const found = queryDocuments(this.documents, this.query);
      this.matching = this.query.limit === undefined ? [] : found;
      this.replaceAnswer(found);
    }
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
      this.leftAt = Date.now();
    };
  }

  current(): StoredDocument[] {
    return [...this.answer.values()].map(({ document }) => document);
  }

  /** Returns the changes after `version`, or undefined if that was too long ago. */
  changesSince(version: number): AnswerChange[] | undefined {
    if (version < this.begun) return undefined;
    const changed = [...this.answer.values()].filter(({ since }) => since > version);
    const gone = [...this.gone].filter(([, since]) => since > version);
    return [
      ...changed.map(({ document }) => ({ path: document.path, document })),
      ...gone.map(([path]) => ({ path, document: undefined })),
    ];
  }

  follow(changes: readonly DocumentChange[]): void {
    const { limit, matches, compare } = this.query;
    const touching = changes.filter(({ before, after }) => (before && matches(before)) || (after && matches(after)));
    if (touching.length === 0) return;
    let news: AnswerChange[];
    if (limit === undefined) {
      news = this.record(
        touching.map(({ path, after }) => ({ path, document: after && matches(after) ? after : undefined })),
      );
    } else {
      for (const { before, after } of touching) {
        if (before && matches(before)) this.matching.splice(sortedIndexOf(this.matching, before, compare), 1);
        if (after && matches(after)) this.matching.splice(sortedIndexOf(this.matching, after, compare), 0, after);
      }
      const changed = new Set(touching.map(({ path }) => path));
      news = this.replaceAnswer(this.matching).map((change) =>
        change.document || changed.has(change.path) ? change : { ...change, isPushedOut: true },
      );
    }
    if (news.length > 0) for (const listener of [...this.listeners]) listener(news);
  }

  private replaceAnswer(found: readonly StoredDocument[]): AnswerChange[] {
    const documents = found.slice(0, this.query.limit);
    const paths = new Set(documents.map(({ path }) => path));
    const gone = [...this.answer.keys()].filter((path) => !paths.has(path));
    return this.record([
      ...gone.map((path) => ({ path, document: undefined })),
      ...documents.map((document) => ({ path: document.path, document })),
    ]);
  }

  /** Updates the result, and returns the actual changes. */
  private record(changes: readonly AnswerChange[]): AnswerChange[] {
    const { version } = this.documents;
    const news = changes.filter(({ path, document }) => this.answer.get(path)?.document !== document);
    for (const { path, document } of news) {
      if (document) {
        this.answer.set(path, { document, since: version });
        this.gone.delete(path);
      } else {
        this.answer.delete(path);
        this.gone.set(path, version);
      }
    }
    return news;
  }
}

export class LiveQueries {
  private readonly byCollection = new Map<string, Map<string, LiveQuery>>();

  constructor(private readonly documents: Documents) {
    documents.follow((changes) => this.follow(changes));
  }

  get(query: Query): LiveQuery {
    const queries = this.byCollection.get(query.collection) ?? new Map<string, LiveQuery>();
    this.byCollection.set(query.collection, queries);
    for (const [key, known] of queries) if (known.isExpired) queries.delete(key);
    const live = queries.get(query.key) ?? new LiveQuery(query, this.documents);
    queries.set(query.key, live);
    return live;
  }

  /** Simulates that hours have passed: clients that reconnect get whole results. */
  expireInactive(): void {
    for (const queries of this.byCollection.values()) {
      for (const [key, live] of queries) if (!live.isActive) queries.delete(key);
    }
    this.documents.version += 1;
  }

  /** The number of listeners by collection. */
  counts(): Readonly<Record<string, number>> {
    const counted = [...this.byCollection].map(([collection, queries]): [string, number] => [
      collection,
      [...queries.values()].reduce((sum, { clients }) => sum + clients, 0),
    ]);
    return Object.fromEntries(counted.filter(([, count]) => count > 0));
  }

  private follow(changes: readonly DocumentChange[]): void {
    const touched = new Map<string, DocumentChange[]>();
    for (const change of changes) {
      const collection = collectionOf(change.path);
      const ofCollection = touched.get(collection);
      if (ofCollection) ofCollection.push(change);
      else touched.set(collection, [change]);
    }
    for (const [collection, ofCollection] of touched) {
      for (const live of this.byCollection.get(collection)?.values() ?? []) {
        if (live.isActive) live.follow(ofCollection);
      }
    }
  }
}
