import { writeClubPeople, type ClubPeople } from '../records/club-people';
import type { Work } from './replay';

interface Batch {
  readonly userIds: Set<string>;
  readonly stored: Promise<void>;
}

/**
 * Combines the changes of many events in one write per document, because a document allows only about one write a
 * second.
 */
export class PeopleWriter {
  /** The next write of each document, by path. */
  private readonly next = new Map<string, Batch>();
  private readonly last = new Map<string, Promise<void>>();

  /** `pause` is the time to wait for more events, in milliseconds. */
  constructor(
    private readonly serve: (work: Work<void>) => Promise<unknown>,
    private readonly pause = 500,
  ) {}

  readonly write = async (people: ClubPeople): Promise<void> => {
    await Promise.all([...people].map(([path, userIds]) => this.add(path, userIds)));
  };

  private add(path: string, userIds: ReadonlySet<string>): Promise<void> {
    const batch = this.next.get(path) ?? this.begin(path);
    for (const id of userIds) batch.userIds.add(id);
    return batch.stored;
  }

  private begin(path: string): Batch {
    const userIds = new Set<string>();
    const before = this.last.get(path);
    const store = async () => {
      await Promise.all([before?.catch(() => undefined), new Promise((resolve) => setTimeout(resolve, this.pause))]);
      // From here on, new changes need another write.
      this.next.delete(path);
      // The people's data is read only now, so that an old entry can't replace a newer one.
      await this.serve((_, draft) => writeClubPeople(draft, path, userIds));
    };
    const batch = { userIds, stored: store() };
    this.next.set(path, batch);
    this.last.set(path, batch.stored);
    return batch;
  }
}
