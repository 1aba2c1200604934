import { randomUUID } from 'node:crypto';

import type { Fields } from '../documents/values';
import { kindOf } from '../records/changes';
import { clubPeople, writeClubPeople } from '../records/club-people';
import { markedAnew, type Marks } from '../records/marked-changes';
import type { Work } from './replay';

interface Batch {
  readonly names: Set<string>;
  readonly stored: Promise<void>;
}

interface Store {
  readonly layOver: (path: string, fields: Fields) => Promise<unknown>;
  readonly serve: (work: Work<void>) => Promise<unknown>;
}

/** Stores the marks of many events at once, and their people: a document takes about one write a second. */
export class Marker {
  /** By path: what the next write will say. */
  private readonly next = new Map<string, Batch>();
  private readonly last = new Map<string, Promise<void>>();

  /** `pause` is long enough for the rest of a batch to arrive. */
  constructor(
    private readonly database: Store,
    private readonly pause = 500,
  ) {}

  readonly mark = async (marks: Marks): Promise<void> => {
    await Promise.all([...marks].map(([path, names]) => this.markIn(path, names)));
  };

  private markIn(path: string, names: ReadonlySet<string>): Promise<void> {
    const batch = this.next.get(path) ?? this.begin(path);
    for (const name of names) batch.names.add(name);
    return batch.stored;
  }

  private begin(path: string): Batch {
    const names = new Set<string>();
    const before = this.last.get(path);
    const store = async () => {
      await Promise.all([before?.catch(() => undefined), new Promise((resolve) => setTimeout(resolve, this.pause))]);
      // From here on a change needs another mark.
      this.next.delete(path);
      // People are looked up as late as that: nobody's older entry comes behind a newer one.
      if (kindOf(path) === clubPeople) await this.database.serve((_, draft) => writeClubPeople(draft, path, names));
      else await this.database.layOver(path, markedAnew(names, randomUUID()));
    };
    const batch = { names, stored: store() };
    this.next.set(path, batch);
    this.last.set(path, batch.stored);
    return batch;
  }
}
