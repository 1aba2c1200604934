import { Injectable } from '@angular/core';

import { openedAuth } from '../connection/backend-connection';
import { loadAccounts } from '../connection/load-accounts';
import { changeMarks, type ChangeMark } from '../names/change-marks.rules';
import {
  documentId,
  type DocumentQuery,
  type DocumentTransaction,
  type DocumentWrite,
  type StoredDocument,
  type StoredFields,
  type Unsubscribe,
} from './document';
import type { DocumentGateway } from './document-gateway';
import { LastChanges } from './last-changes';
import { ownChanges } from './own-changes';
import { isServed, rememberedAnswers } from './remembered-answers';

interface Connection {
  readonly userId: string | undefined;
  readonly gateway: Promise<DocumentGateway>;
}

/**
 * The document database as the app uses it. The database's part of the SDK is large and no sign-in screen
 * needs it, so it loads with the first call.
 */
@Injectable({ providedIn: 'root' })
export class DocumentStore {
  private current: Connection | undefined;
  private readonly lastChanges = new LastChanges((path, found, failed) => this.listenToDocument(path, found, failed));

  /** Fetches the database's part of the SDK ahead of the first call. */
  prepare(): void {
    import('./document-gateway').catch(() => undefined);
  }

  async read(path: string): Promise<StoredDocument | undefined> {
    const ask = async () => [await (await this.open()).read(path)].filter((document) => document !== undefined);
    const first = async () => (await this.open()).readAll([path]);
    const marks = changeMarks(path, () => undefined);
    const question = { path, key: path, ...this.marked(marks) };
    const answer = () => rememberedAnswers.answer(question, ask, { first, next: ask });
    return (await ownChanges.seen([path], answer))[0];
  }

  /** Those of the documents that are there, in any order. Many of them cost no more time than one. */
  async readAll(paths: readonly string[]): Promise<readonly StoredDocument[]> {
    return paths.length > 0 ? ownChanges.seen(paths, async () => (await this.open()).readAll(paths)) : [];
  }

  async find(query: DocumentQuery): Promise<readonly StoredDocument[]> {
    const ask = async () => (await this.open()).find(query);
    const key = JSON.stringify({ ...query, uncached: undefined });
    const question = { path: query.collection, key, ...this.marked(marksOf(query)) };
    const withoutCopy = {
      first: async () => (await this.open()).find({ ...query, uncached: true }),
      next: async () => (await this.open()).findOnServer(query),
    };
    const mayLackCopy = !query.uncached && isPlain(query);
    return ownChanges.seen([query.collection], () =>
      rememberedAnswers.answer(question, ask, mayLackCopy ? withoutCopy : undefined),
    );
  }

  /** How many documents `find` would answer, for the price of one. */
  async count(query: DocumentQuery): Promise<number> {
    return ownChanges.seen([query.collection], async () => (await this.open()).count(query));
  }

  /** Calls `changed` now, and whenever the server has marked that the answer may be another. */
  watch(query: DocumentQuery, changed: () => Promise<void>): Unsubscribe {
    return this.lastChanges.watch(marksOf(query), changed);
  }

  /** Calls `found` with the whole answer, now and at every change, until it fails or is stopped. */
  listen(
    query: DocumentQuery,
    found: (documents: StoredDocument[], isConfirmed: boolean) => void,
    failed: (error: Error) => void,
  ): Unsubscribe {
    return this.followServed(
      query.collection,
      marksOf(query),
      () => this.find(query),
      (documents) => found([...documents], true),
      () => this.follow((gateway) => gateway.listen(query, found, failed), failed),
    );
  }

  /** Follows one document; `fromCache` tells that the server has not confirmed the answer yet. */
  listenToDocument(
    path: string,
    found: (document: StoredDocument | undefined, fromCache: boolean) => void,
    failed: (error: Error) => void,
  ): Unsubscribe {
    return this.followServed(
      path,
      changeMarks(path, () => undefined),
      () => this.read(path),
      (document) => found(document, false),
      () => this.follow((gateway) => gateway.listenToDocument(path, found, failed), failed),
    );
  }

  /**
   * What the server alone writes needs no listener of its own: it is asked for again when its mark changes. Where marks
   * or questions are not answered, `followItself` takes over.
   */
  private followServed<Answer>(
    path: string,
    [mark]: readonly ChangeMark[],
    ask: () => Promise<Answer>,
    found: (answer: Answer) => void,
    followItself: () => Unsubscribe,
  ): Unsubscribe {
    if (!mark || !isServed(path) || !rememberedAnswers.isKept()) return followItself();
    let told: { readonly answer: Answer } | undefined;
    let turn = 0;
    const giveUp = () => {
      stop();
      stop = followItself();
    };
    const look = async () => {
      const own = ++turn;
      const news = await ask().then(
        (answer) => ({ answer }),
        () => undefined,
      );
      if (own !== turn) return;
      if (!news) return giveUp();
      if (!told || told.answer !== news.answer) found(news.answer);
      told = news;
    };
    let stop = this.lastChanges.follow(mark, () => void look(), giveUp);
    return () => {
      turn += 1;
      stop();
    };
  }

  /** Creates the document or changes the named fields; nested maps are merged key by key. */
  write(path: string, fields: StoredFields): Promise<void> {
    return this.commit([{ kind: 'merge', path, fields }]);
  }

  remove(path: string): Promise<void> {
    return this.commit([{ kind: 'remove', path }]);
  }

  /** Stores all of the writes, at most 500, or none of them. */
  async commit(writes: readonly DocumentWrite[]): Promise<void> {
    return (await this.open()).commit(writes);
  }

  /** Runs `work` again when a document that it read has changed before it could be stored. */
  async transaction<T>(work: (transaction: DocumentTransaction) => Promise<T>): Promise<T> {
    return (await this.open()).transaction(work);
  }

  private marked(marks: readonly ChangeMark[]) {
    const lastChange = (isWorthWaiting: boolean) => this.lastChanges.textOf(marks, isWorthWaiting);
    const after = (mark: string, changed: () => void) => this.lastChanges.after(mark, marks, changed);
    return { isMarked: marks.length > 0, lastChange, after };
  }

  protected async open(): Promise<DocumentGateway> {
    await rememberedAnswers.whenClosed();
    const auth = openedAuth() ?? (await loadAccounts()).requireAuth();
    return auth.authStateReady().then(() => {
      const userId = auth.currentUser?.uid;
      // After a sign-out the server refuses what is asked; the next user to come gets a new connection.
      if (!this.current || (userId && userId !== this.current.userId)) this.current = this.connect(userId);
      return this.current.gateway;
    });
  }

  /** Each user has a connection of their own: what the last one asked for ends with theirs. */
  private connect(userId: string | undefined): Connection {
    const last = this.current?.gateway.catch(() => undefined);
    const gateway = import('./document-gateway').then(async ({ openDocumentGatewayFor }) => {
      (await last)?.close();
      return openDocumentGatewayFor(userId);
    });
    gateway.catch(() => {
      if (this.current?.gateway === gateway) this.current = undefined;
    });
    return { userId, gateway };
  }

  private follow(start: (gateway: DocumentGateway) => Unsubscribe, failed: (error: Error) => void): Unsubscribe {
    let stop: Unsubscribe | undefined;
    let wanted = true;
    this.open().then(
      (gateway) => {
        if (wanted) stop = start(gateway);
      },
      (error: Error) => {
        if (wanted) failed(error);
      },
    );
    return () => {
      wanted = false;
      stop?.();
    };
  }
}

const marksOf = ({ collection, where = [] }: DocumentQuery): readonly ChangeMark[] =>
  changeMarks(collection, (name) => where.find(([field]) => field === name)?.[2]);

/** Asks for everything that has these texts in these fields. */
const isPlain = ({ where = [], orderBy, limit, after }: DocumentQuery): boolean =>
  !orderBy &&
  limit === undefined &&
  after === undefined &&
  where.every(
    ([field, operator, value]) =>
      field !== documentId && operator !== 'array-contains' && [value].flat().every((one) => typeof one === 'string'),
  );
