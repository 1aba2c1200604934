import { inject, Injectable, untracked } from '@angular/core';

import type { ClubPeople } from '../../../core/data/clubs/club-person.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { cellOfUser } from '../../../core/session/cell-of-user';
import { clock } from '../../../core/tools/clock';

interface Known {
  readonly people: ClubPeople;
  /** The ids for which the people were read. Those of people who have left the club don't cause another read. */
  readonly askedFor: ReadonlySet<string>;
  readonly readAt: number;
}

const freshFor = 300_000;
const noPeople: ClubPeople = new Map();

/** The people of a club, from one document. It is read again after five minutes, or when an unknown person appears. */
@Injectable({ providedIn: 'root' })
export class ClubPeopleService {
  private readonly read = inject(FirebaseReadService);
  private readonly known = cellOfUser<ReadonlyMap<string, Known>>(() => new Map());
  private readonly loads = cellOfUser(() => new Map<string, Promise<void>>());

  readonly getPeople = (clubId: string): ClubPeople => this.known().get(clubId)?.people ?? noPeople;

  /** Loads the people of the club. Returns undefined if that isn't necessary. */
  ensurePeople(clubId: string, userIds: readonly string[] = []): Promise<void> | undefined {
    return untracked(() => {
      const known = this.known().get(clubId);
      const isKnown =
        known !== undefined &&
        clock.now().getTime() - known.readAt < freshFor &&
        userIds.every((id) => known.people.has(id) || known.askedFor.has(id));
      if (!clubId || isKnown) return undefined;
      const loads = this.loads();
      const askedFor = new Set([...(known?.askedFor ?? []), ...userIds]);
      const load = loads.get(clubId) ?? this.load(clubId, askedFor).finally(() => loads.delete(clubId));
      loads.set(clubId, load);
      return load;
    });
  }

  private async load(clubId: string, askedFor: ReadonlySet<string>): Promise<void> {
    const loads = this.loads();
    const people = await this.read.getClubPeople(clubId);
    if (untracked(this.loads) !== loads) return;
    this.known.update((held) => new Map(held).set(clubId, { people, askedFor, readAt: clock.now().getTime() }));
  }
}
