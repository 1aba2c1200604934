import { inject } from '@angular/core';
import { Router } from '@angular/router';

import { LeagueContextService } from '../core/selection/league-context.service';
import { CurrentUserService } from '../core/session/current-user.service';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { whenOpen } from '../core/start/when-open';

/** A page of somebody who has left shows what is not theirs any more, and all that it sends is refused. */
export function leaveWithUser(): void {
  const users = inject(CurrentUserService);
  const leagues = inject(LeagueContextService);
  const router = inject(Router);
  const auth = inject(FirebaseAuthService);
  const left = () => {
    if (!/^\/(app|select-league)\b/.test(router.url)) return;
    users.clearCurrentUser();
    leagues.clearSelectedLeague();
    // Whoever has signed in elsewhere meanwhile is led on from there.
    void router.navigateByUrl('/auth/login?session=ended', { replaceUrl: true });
  };
  // This restores the sign-in, which takes its share of a slow phone.
  void whenOpen(router).then(() => auth.whenUserLeaves(left));
}
