import { writeClubPeople, type ClubPeople } from '../records/club-people';
import type { Work } from './replay';

interface Batch {
  readonly userIds: Set<string>;
  readonly stored: Promise<void>;
}

/** Writes what many events change in a club's list of people with one write: a document takes about one a second. */
export class PeopleWriter {
  /** By path: what the next write will store. */
  private readonly next = new Map<string, Batch>();
  private readonly last = new Map<string, Promise<void>>();

  /** `pause` is long enough for the rest of a batch to arrive. */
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
      // From here on a change needs another write.
      this.next.delete(path);
      // Accounts are read this late so that an older entry never replaces a newer one.
      await this.serve((_, draft) => writeClubPeople(draft, path, userIds));
    };
    const batch = { userIds, stored: store() };
    this.next.set(path, batch);
    this.last.set(path, batch.stored);
    return batch;
  }
}
