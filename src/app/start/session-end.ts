import { inject } from '@angular/core';
import { Router } from '@angular/router';

import { LeagueContextService } from '../core/selection/league-context.service';
import { CurrentUserService } from '../core/session/current-user.service';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { whenOpen } from '../core/start/when-open';

/** Leaves the pages of a signed-out user: they show private data, and their requests would fail. */
export function leaveWithUser(): void {
  const users = inject(CurrentUserService);
  const leagues = inject(LeagueContextService);
  const router = inject(Router);
  const auth = inject(FirebaseAuthService);
  const left = () => {
    if (!/^\/(app|select-league)\b/.test(router.url)) return;
    users.clearCurrentUser();
    leagues.clearSelectedLeague();
    // If another user has signed in meanwhile, the sign-in page redirects them.
    void router.navigateByUrl('/auth/login?session=ended', { replaceUrl: true });
  };
  // Wait until the first page is open, because restoring the sign-in is slow on phones.
  void whenOpen(router).then(() => auth.whenUserLeaves(left));
}
