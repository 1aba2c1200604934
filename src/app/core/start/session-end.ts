import { inject } from '@angular/core';
import { Router } from '@angular/router';

import { rememberedAnswers } from '../data/remembered-answers';
import { LeagueContextService } from '../selection/league-context.service';
import { CurrentUserService } from '../session/current-user.service';
import { FirebaseAuthService } from '../session/firebase-auth.service';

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
  // The sign-in is restored once the first page stands: it takes its share of a slow phone.
  setTimeout(() => void rememberedAnswers.whenClosed().then(() => auth.whenUserLeaves(left)));
}
