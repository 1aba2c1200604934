import { Draft, type StoredDocument } from '../documents/documents';
import type { Fields } from '../documents/values';
import { Known, type Search } from '../hosted/known';
import { replay, type Outcome, type Sources, type Work } from '../hosted/replay';
import type { World } from '../world';

const answerTime = 50;
/** The hosted database accepts one write a second for each document. */
const pauseOfDocument = 1000;
const mostAttempts = 5;

export const pause = (time: number) => new Promise<void>((resolve) => setTimeout(resolve, time));

/** The reads of a transaction, which can only commit while they are up to date. */
class Reads {
  private readonly documents = new Map<string, number | undefined>();
  private readonly found: (readonly [Search, readonly StoredDocument[]])[] = [];

  constructor(private readonly world: World) {}

  read(path: string): StoredDocument | undefined {
    const document = this.world.documents.get(path);
    this.documents.set(path, document?.version);
    return document;
  }

  find(search: Search): readonly StoredDocument[] {
    const found = [...this.world.documents.find(search.collection, search.wanted)];
    this.found.push([search, found]);
    return found;
  }

  areCurrent(): boolean {
    const { documents } = this.world;
    return (
      [...this.documents].every(([path, version]) => documents.get(path)?.version === version) &&
      this.found.every(([{ collection, wanted }, found]) => {
        const now = documents.find(collection, wanted);
        return now.length === found.length && now.every((one, index) => one === found[index]);
      })
    );
  }
}

/**
 * A world's documents with the delays that the vendor describes: reads take time, a document takes one write a second,
 * and conflicting transactions are retried with a growing delay.
 */
export class BusyDatabase {
  /** The number of writes by document path. */
  readonly writes = new Map<string, number>();
  private readonly free = new Map<string, number>();

  constructor(private readonly world: World) {}

  readonly transact = async <T>(work: Work<T>): Promise<Outcome<T>> => {
    for (let attempt = 0; ; attempt += 1) {
      const reads = new Reads(this.world);
      const known = new Known();
      const outcome = await replay(known, this.sources(known, reads), work);
      if (await this.store(outcome, () => reads.areCurrent())) return outcome;
      if (attempt + 1 === mostAttempts) throw new Error('Too much contention on these documents.');
      await pause(attempt === 0 ? 0 : 1000 * 1.5 ** (attempt - 1) * (0.5 + this.nextFraction()));
    }
  };

  /** A fixed sequence in place of random numbers, so that each run measures the same. */
  private nextFraction(): number {
    this.fraction = (this.fraction + 0.618034) % 1;
    return this.fraction;
  }
  private fraction = 0;

  /** Writes without a transaction: there are no reads that could conflict. */
  readonly layOver = async (path: string, fields: Fields): Promise<void> => {
    await this.store({ changes: [], laidOver: new Map([[path, fields]]) }, () => true);
  };

  private sources(known: Known, reads: Reads): Sources {
    return {
      read: async ({ paths, searches, counts, accounts }) => {
        await pause(answerTime);
        for (const path of paths) known.learnDocument(path, reads.read(path));
        for (const search of searches.values()) known.learnFound(search, reads.find(search));
        for (const search of counts.values()) known.learnCount(search, reads.find(search).length);
        for (const key of accounts) known.learnAccount(key, this.world.accounts.get(key));
      },
      make: () => Promise.resolve('made-here'),
    };
  }

  /** Waits until all documents accept a write. Returns false if a read is outdated by then. */
  private async store(
    { changes, laidOver }: Pick<Outcome<unknown>, 'changes' | 'laidOver'>,
    areCurrent: () => boolean,
  ): Promise<boolean> {
    await pause(answerTime);
    const paths = [...changes.map(({ path }) => path), ...laidOver.keys()];
    for (;;) {
      if (!areCurrent()) return false;
      const wait = Math.max(0, ...paths.map((path) => (this.free.get(path) ?? 0) - Date.now()));
      if (wait === 0) break;
      await pause(wait);
    }
    for (const path of paths) {
      this.free.set(path, Date.now() + pauseOfDocument);
      this.writes.set(path, (this.writes.get(path) ?? 0) + 1);
    }
    const draft = new Draft(this.world.documents);
    for (const { path, after } of changes) {
      if (after) draft.set(path, after.fields);
      else draft.remove(path);
    }
    for (const [path, fields] of laidOver) draft.layOver(path, fields);
    this.world.documents.apply(draft);
    return true;
  }
}
