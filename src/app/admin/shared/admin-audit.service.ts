import { inject, Injectable } from '@angular/core';

import type { AdminAuditEntry } from '../../core/data/people/user.writes';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { FirebaseAuthService } from '../../core/session/firebase-auth.service';
import { nowText } from '../../core/tools/time';

/** An audit entry without the fields that `entryOf` adds. */
export type AdminAction = Omit<AdminAuditEntry, 'leagueId' | 'actorUserId' | 'actorName' | 'createdAt'>;

/** Builds audit entries for the selected league. */
@Injectable({ providedIn: 'root' })
export class AdminAuditService {
  private readonly auth = inject(FirebaseAuthService);
  private readonly leagues = inject(LeagueContextService);
  private readonly users = inject(CurrentUserService);

  /** Returns the audit entry of an action. Store the entry in the same write as the change that it describes. */
  entryOf(action: AdminAction): AdminAuditEntry | undefined {
    const league = this.leagues.selectedLeague();
    const user = this.users.currentUser();
    const actorUserId = this.auth.getCurrentFirebaseUser()?.uid || user?.id;
    if (!league || !user || !actorUserId || !this.auth.isConfigured()) return undefined;
    return { ...action, leagueId: league.id, actorUserId, actorName: user.name, createdAt: nowText() };
  }
}
