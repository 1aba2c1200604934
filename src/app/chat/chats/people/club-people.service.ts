import { effect, inject, Injectable, untracked } from '@angular/core';

import type { ClubPeople } from '../../../core/data/clubs/club-person.record';
import type { Unsubscribe } from '../../../core/data/document';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { cellOfUser } from '../../../core/session/cell-of-user';

const noPeople: ClubPeople = new Map();

/** The people of a club, from one document. It is live from the first time that a page needs it until the sign-out. */
@Injectable({ providedIn: 'root' })
export class ClubPeopleService {
  private readonly read = inject(FirebaseReadService);
  private readonly known = cellOfUser<ReadonlyMap<string, ClubPeople>>(() => new Map());
  private readonly followed = cellOfUser(() => new Map<string, { stop?: Unsubscribe; load: Promise<void> }>());

  constructor() {
    effect((onCleanup) => {
      const followed = this.followed();
      onCleanup(() => followed.forEach(({ stop }) => stop?.()));
    });
  }

  readonly getPeople = (clubId: string): ClubPeople => this.known().get(clubId) ?? noPeople;

  /** Loads the people of the club. Returns undefined if that isn't necessary. */
  ensurePeople(clubId: string): Promise<void> | undefined {
    return untracked(() => {
      const followed = this.followed();
      const running = followed.get(clubId);
      if (!clubId || (running && this.known().has(clubId))) return undefined;
      if (running) return running.load;
      let stop: Unsubscribe | undefined;
      const load = new Promise<void>((loaded, failed) => {
        stop = this.read.followClubPeople(clubId)(
          (people = noPeople) => {
            if (untracked(this.followed) === followed) this.known.update((all) => new Map(all).set(clubId, people));
            loaded();
          },
          (error) => {
            // The next call starts again.
            stop?.();
            followed.delete(clubId);
            failed(error);
          },
        );
      });
      followed.set(clubId, { stop, load });
      return load;
    });
  }
}
