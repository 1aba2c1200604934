import { missingPermission, toldError } from '../errors';
import type { Channel, Conversation } from '../http/channel';
import { mayFind, mayGet } from '../rules/rules';
import type { Caller } from '../accounts/account-world';
import type { World } from '../world';
import { requireIndex } from './indexes';
import type { AnswerChange } from './live-queries';
import { documentQuery, readQuery, type Query } from './query';
import { invalid, isJson, listIn, partOf, timeOf, type Json, type Names } from './wire';

/** The gRPC status codes. The wire format uses the index in this list. */
const causes = [
  'ok',
  'cancelled',
  'unknown',
  'invalid-argument',
  'deadline-exceeded',
  'not-found',
  'already-exists',
  'permission-denied',
  'resource-exhausted',
  'failed-precondition',
  'aborted',
  'out-of-range',
  'unimplemented',
  'internal',
  'unavailable',
  'data-loss',
  'unauthenticated',
];

/** Throws if the hosted database would refuse a new query of the app. */
export function checkNewQuery(world: World, caller: Caller | undefined, query: Query): void {
  checkQuery(world, caller, query);
  if (query.kind && query.collection !== world.playground) requireIndex(query.kind);
}

/** Throws if the access rules deny a query. Rules check the query, not its results. */
export function checkQuery(
  { documents, usage }: Pick<World, 'documents'> & Partial<Pick<World, 'usage'>>,
  caller: Caller | undefined,
  query: Query,
): void {
  const isAllowed =
    query.path === undefined ? mayFind(caller, documents, query, usage) : mayGet(caller, documents, query.path, usage);
  if (!isAllowed) throw missingPermission();
}

/** All listeners of a client. */
export class Listening implements Conversation {
  private readonly stops = new Map<number, () => void>();
  private isSnapshotPending = false;
  private skipsSnapshot = false;

  constructor(
    private readonly channel: Channel,
    private readonly world: World,
    private readonly names: Names,
    private readonly caller: Caller | undefined,
  ) {}

  receive(message: unknown): void {
    if (!isJson(message)) throw invalid('Invalid message.');
    if (typeof message['removeTarget'] === 'number') this.remove(message['removeTarget']);
    else this.add(partOf(message, 'addTarget'));
  }

  end(): void {
    for (const stop of this.stops.values()) stop();
    this.stops.clear();
  }

  private add(target: Json): void {
    const id = Number(target['targetId']);
    try {
      this.world.attempt('listen');
      const query = this.queryOf(target);
      this.world.attempt(`listen ${query.collection}`);
      checkNewQuery(this.world, this.caller, query);
      const live = this.world.liveQueries.get(query);
      this.stops.get(id)?.();
      this.stops.set(
        id,
        live.listen((changes) => this.sendChanges(id, query, changes)),
      );
      const current = live.current();

      this.endSnapshot();
      const since = target['resumeToken'] ?? target['readTime'];
      const missed = since === undefined ? undefined : live.changesSince(versionOf(since));
      this.sendTargetChange('ADD', id);
      // The last known result is too old: the client gets the whole result again.
      if (since !== undefined && !missed) this.sendTargetChange('RESET', id);
      const documents = missed ?? current.map((document) => ({ path: document.path, document }));
      // A query without results costs one read.
      if (documents.length === 0) this.world.usage.read += 1;
      this.sendDocuments(id, documents);
      this.sendTargetChange('CURRENT', id);
    } catch (error) {
      this.refuse(id, error);
    }
  }

  private queryOf(target: Json): Query {
    if (!isJson(target['query'])) {
      return documentQuery(this.names.pathOf(listIn(partOf(target, 'documents'), 'documents')[0]));
    }
    const parent = this.names.parentPath(target['query']['parent']);
    return readQuery(this.names, parent, partOf(target['query'], 'structuredQuery'));
  }

  private remove(id: number): void {
    this.stops.get(id)?.();
    this.stops.delete(id);
    this.sendTargetChange('REMOVE', id);
  }

  private refuse(id: number, error: unknown): void {
    this.stops.get(id)?.();
    this.stops.delete(id);
    const { code, message } = toldError(error);
    this.channel.send({
      targetChange: {
        targetChangeType: 'REMOVE',
        targetIds: [id],
        cause: { code: causes.indexOf(code), message },
      },
    });
  }

  private sendChanges(id: number, query: Query, changes: readonly AnswerChange[]): void {
    try {
      // Rights may have changed since the last update. The service bills the documents that rules read for each check.
      if (changes.some(({ document }) => document)) checkQuery(this.world, this.caller, query);
      this.endSnapshot();
      this.sendDocuments(id, changes);
    } catch (error) {
      this.refuse(id, error);
      // When a listener is denied, the hosted service skips the end of this snapshot: all other listeners wait for the
      // next one.
      this.skipsSnapshot = true;
      this.endSnapshot();
    }
  }

  private sendDocuments(id: number, changes: readonly AnswerChange[]): void {
    for (const { path, document, isPushedOut } of changes) {
      const stored = document ?? this.world.documents.get(path);
      const name = this.names.nameOf(path);
      if (!stored) {
        this.channel.send({ documentDelete: { document: name, readTime: this.now(), removedTargetIds: [id] } });
      } else if (document || mayGet(this.caller, this.world.documents, path)) {
        // The service bills a removal from the result only if the document has changed.
        if (!isPushedOut) this.world.usage.read += 1;
        const targets = document ? { targetIds: [id] } : { removedTargetIds: [id] };
        this.channel.send({ documentChange: { document: this.names.written(stored), ...targets } });
      } else {
        this.channel.send({ documentRemove: { document: name, readTime: this.now(), removedTargetIds: [id] } });
      }
    }
  }

  private sendTargetChange(targetChangeType: string, id: number): void {
    this.channel.send({ targetChange: { targetChangeType, targetIds: [id] } });
  }

  /** Completes a snapshot. The SDK calls its listeners only after a final message for all targets. */
  private endSnapshot(): void {
    if (this.isSnapshotPending) return;
    this.isSnapshotPending = true;
    queueMicrotask(() => {
      this.isSnapshotPending = false;
      if (this.skipsSnapshot) {
        this.skipsSnapshot = false;
        return;
      }
      const { version } = this.world.documents;
      this.channel.send({ targetChange: { readTime: timeOf(version), resumeToken: tokenOf(version) } });
    });
  }

  private now(): string {
    return timeOf(this.world.documents.version);
  }
}

export const tokenOf = (version: number): string => Buffer.from(String(version)).toString('base64');

/**
 * Returns the version in a resume token. Returns zero for a timestamp or the token of another server: the client then
 * gets the whole result.
 */
const versionOf = (token: unknown): number => Number(Buffer.from(String(token), 'base64').toString('utf8')) || 0;
