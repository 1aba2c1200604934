import { Injectable } from '@angular/core';
import type { Auth } from 'firebase/auth';

import { cacheOwnerKey, openedAuth } from '../connection/backend-connection';
import { forgetRefusals } from '../connection/late-rows';
import { loadAccounts } from '../connection/load-accounts';
import { nextConnection } from '../connection/retries';
import { safeLocalStorage } from '../tools/storage';
import type {
  DocumentQuery,
  DocumentTransaction,
  DocumentWrite,
  StoredDocument,
  StoredFields,
  Unsubscribe,
} from './document';
import type { DocumentGateway } from './document-gateway';
import { lastAnswers } from './last-answers';
import { LiveQueries } from './live-queries';
import { untilAnswered } from './until-answered';

/** The database connection of one user, with their live queries. */
export class Connection {
  readonly queries = new LiveQueries<[documents: readonly StoredDocument[]]>();
  readonly documents = new LiveQueries<[document: StoredDocument | undefined, fromCache: boolean]>();

  constructor(
    readonly userId: string | undefined,
    readonly gateway: Promise<DocumentGateway>,
  ) {}
}

/**
 * The app's access to Firestore. Loads the large Firestore module with the first call: sign-in screens don't need it.
 */
@Injectable({ providedIn: 'root' })
export class DocumentStore {
  /** Demo mode: the user id of visitors without an account. */
  declare readonly visitorId?: string;
  private current: Connection | undefined;
  private isWatching = false;

  /** Loads the Firestore module ahead of the first call. */
  prepare(): void {
    import('./document-gateway').catch(() => undefined);
  }

  async read(path: string): Promise<StoredDocument | undefined> {
    const read = async () => [await (await this.open()).read(path)].filter((document) => document !== undefined);
    return (await lastAnswers.orElse(path, read))[0];
  }

  /** Returns the documents that exist, in any order. */
  async readAll(paths: readonly string[]): Promise<readonly StoredDocument[]> {
    return paths.length > 0 ? (await this.open()).readAll(paths) : [];
  }

  /**
   * Asks the server. While the first page of the app renders, the cached result of the previous visit is returned
   * instead, if there is one.
   */
  async find(query: DocumentQuery): Promise<readonly StoredDocument[]> {
    return lastAnswers.orElse(JSON.stringify(query), async () => (await this.open()).find(query));
  }

  /** Counts the documents that `find` would return, for the price of one read. */
  async count(query: DocumentQuery): Promise<number> {
    return (await this.open()).count(query);
  }

  /**
   * Calls `found` with the complete result, now and at every change. The first result may be cached from the previous
   * visit. If there is no connection, `failed` is called, but the listener stays open. After a refusal it starts again when
   * the user's rights change. Any other failure ends it.
   */
  listen(
    query: DocumentQuery,
    found: (documents: readonly StoredDocument[]) => void,
    failed: (error: Error) => void,
  ): Unsubscribe {
    const name = JSON.stringify(query);
    const last = untilAnswered(name, found, failed);
    const follower = {
      found(documents: readonly StoredDocument[]): void {
        last.answered(documents);
        found(documents);
      },
      failed: last.failed,
    };
    const stop = this.follow(last.failed, ({ queries, gateway }) =>
      queries.follow(name, follower, (shared) =>
        startOn(gateway, shared.failed, (opened) => opened.listen(query, shared.found, shared.failed)),
      ),
    );
    return () => {
      last.end();
      stop();
    };
  }

  /**
   * Follows one document. `fromCache` is true until the server has confirmed the answer. The first one may be cached from
   * the previous visit.
   */
  listenToDocument(
    path: string,
    found: (document: StoredDocument | undefined, fromCache: boolean) => void,
    failed: (error: Error) => void,
  ): Unsubscribe {
    const last = untilAnswered(path, ([document]) => found(document, true), failed);
    const follower = {
      found(document: StoredDocument | undefined, fromCache: boolean): void {
        if (!fromCache) last.answered(document ? [document] : []);
        found(document, fromCache);
      },
      failed: last.failed,
    };
    const stop = this.follow(last.failed, ({ documents, gateway }) =>
      documents.follow(path, follower, (shared) =>
        startOn(gateway, shared.failed, (opened) => opened.listenToDocument(path, shared.found, shared.failed)),
      ),
    );
    return () => {
      last.end();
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

  /** Runs `work` in a transaction, and again if a document that it has read changes before the commit. */
  async transaction<T>(work: (transaction: DocumentTransaction) => Promise<T>): Promise<T> {
    return (await this.open()).transaction(work);
  }

  /** Restarts the live queries that were refused. Call this when the user's rights have changed. */
  restartRefused(): void {
    forgetRefusals();
    this.current?.queries.restartRefused();
    this.current?.documents.restartRefused();
  }

  /** Deletes documents that a signed-out user or a support session has left on this device. */
  async deleteLeftCache(): Promise<void> {
    if (safeLocalStorage.read(cacheOwnerKey) === undefined) return;
    const auth = openedAuth() ?? (await loadAccounts()).requireAuth();
    await auth.authStateReady();
    // A new connection deletes what is not of its user.
    if (safeLocalStorage.read(cacheOwnerKey) !== auth.currentUser?.uid) await this.open();
  }

  private async open(): Promise<DocumentGateway> {
    return (await this.connected()).gateway;
  }

  protected async connected(): Promise<Connection> {
    await lastAnswers.whenPainted();
    const auth = openedAuth() ?? (await loadAccounts()).requireAuth();
    await auth.authStateReady();
    this.watch(auth);
    const userId = auth.currentUser?.uid;
    if (!this.current || (userId && userId !== this.current.userId)) this.current = this.connect(userId);
    return this.current;
  }

  private watch(auth: Auth): void {
    if (this.isWatching) return;
    this.isWatching = true;
    auth.onAuthStateChanged((user) => {
      const left = this.current;
      if (!left || user?.uid === left.userId) return;
      left.queries.end();
      left.documents.end();
      this.current = undefined;
      left.gateway.then((gateway) => gateway.close()).catch(() => undefined);
      // A new connection deletes the documents that Firestore has cached on the device.
      if (!user) this.connected().catch(() => undefined);
    });
  }

  private connect(userId: string | undefined): Connection {
    const last = this.current?.gateway.catch(() => undefined);
    const load = () => import('./document-gateway');
    const gateway = load()
      // Live queries start again as soon as they fail, so wait before the next request.
      .catch(() => nextConnection().then(load))
      .then(async ({ openDocumentGatewayFor }) => {
        (await last)?.close();
        return openDocumentGatewayFor(userId);
      });
    gateway.catch(() => {
      if (this.current?.gateway === gateway) this.current = undefined;
    });
    return new Connection(userId, gateway);
  }

  private follow(failed: (error: Error) => void, start: (connection: Connection) => Unsubscribe): Unsubscribe {
    const userId = openedAuth()?.currentUser?.uid;
    // Start synchronously: if the live query is open already, the caller gets its answer at once.
    if (userId && userId === this.current?.userId && !lastAnswers.isOpen()) return start(this.current);
    return startOn(this.connected(), failed, start);
  }
}

function startOn<T>(
  opening: Promise<T>,
  failed: (error: Error) => void,
  start: (opened: T) => Unsubscribe,
): Unsubscribe {
  let stop: Unsubscribe | undefined;
  let wanted = true;
  opening.then(
    (opened) => {
      if (wanted) stop = start(opened);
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
