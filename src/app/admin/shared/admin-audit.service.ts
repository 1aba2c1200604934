import { inject, Injectable } from '@angular/core';

import type { AdminAuditEntry } from '../../core/data/people/user.writes';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { nowText } from '../../core/tools/time';

/** What an admin did; in which league, by whom and when is known here. */
export type AdminAction = Omit<AdminAuditEntry, 'leagueId' | 'actorUserId' | 'actorName' | 'createdAt'>;

/** Leaves a trail of what admins do in the selected league. */
@Injectable({ providedIn: 'root' })
export class AdminAuditService {
  private readonly auth = inject(FirebaseAuthService);
  private readonly leagues = inject(LeagueContextService);
  private readonly users = inject(CurrentUserService);

  /** The entry to store together with what it tells. */
  entryOf(action: AdminAction): AdminAuditEntry | undefined {
    const league = this.leagues.selectedLeague();
    const user = this.users.currentUser();
    const actorUserId = this.auth.getCurrentFirebaseUser()?.uid || user?.id;
    if (!league || !user || !actorUserId || !this.auth.isConfigured()) return undefined;
    return { ...action, leagueId: league.id, actorUserId, actorName: user.name, createdAt: nowText() };
  }
}
