import { randomUUID } from 'node:crypto';

import type { Fields } from '../documents/values';
import { markedAnew, markedPath, type Marks } from '../records/marked-changes';

/** Long enough for the rest of a batch to arrive. */
const pause = 500;

interface Batch {
  readonly names: Set<string>;
  readonly stored: Promise<void>;
}

/** Stores the marks of many events at once: a document takes about one write a second. */
export class Marker {
  /** By path: what the next write will say. */
  private readonly next = new Map<string, Batch>();
  private readonly last = new Map<string, Promise<void>>();

  constructor(private readonly layOver: (path: string, fields: Fields) => Promise<unknown>) {}

  readonly mark = async (marks: Marks): Promise<void> => {
    await Promise.all([...marks].map(([home, names]) => this.markIn(markedPath(home), names)));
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
      await Promise.all([before?.catch(() => undefined), new Promise((resolve) => setTimeout(resolve, pause))]);
      // From here on a change needs another mark.
      this.next.delete(path);
      await this.layOver(path, markedAnew(names, randomUUID()));
    };
    const batch = { names, stored: store() };
    this.next.set(path, batch);
    this.last.set(path, batch.stored);
    return batch;
  }
}
