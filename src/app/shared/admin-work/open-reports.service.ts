import { inject, Injectable, signal } from '@angular/core';

import { FirebaseReadService } from '../../core/data/firebase-read.service';

/** The number of open reports of each league, as of the last count. */
@Injectable({ providedIn: 'root' })
export class OpenReportsService {
  private readonly read = inject(FirebaseReadService);
  private readonly counts = signal<ReadonlyMap<string, number>>(new Map());
  readonly countByLeague = this.counts.asReadonly();

  tell(leagueId: string, count: number): void {
    this.counts.update((counts) => new Map(counts).set(leagueId, count));
  }

  async count(leagueId: string): Promise<void> {
    this.tell(leagueId, (await this.read.getOpenChatMessageReportsForLeague(leagueId)).length);
  }
}
