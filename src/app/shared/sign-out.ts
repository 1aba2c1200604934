import { inject } from '@angular/core';
import { Router } from '@angular/router';

import { CurrentUserService } from '../core/session/current-user.service';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { LeagueContextService } from '../core/selection/league-context.service';
import { PushNotificationService } from '../domain/push/push-notification.service';

/**
 * Returns a function that signs the user out. The order of the steps matters: the push token can only be removed while
 * the user is signed in.
 */
export function signOutOperation(): () => Promise<void> {
  const push = inject(PushNotificationService);
  const auth = inject(FirebaseAuthService);
  const users = inject(CurrentUserService);
  const leagues = inject(LeagueContextService);
  const router = inject(Router);

  return async () => {
    await push.prepareForSignOut();
    await auth.signOutCurrentUser();
    users.clearCurrentUser();
    leagues.clearSelectedLeague();
    await router.navigateByUrl('/auth/login');
  };
}
