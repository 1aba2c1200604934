import { inject } from '@angular/core';
import { Router, type CanActivateFn } from '@angular/router';

import { canOpenAdminFromMembership } from '../core/rights/admin-role.rules';
import { CurrentUserService } from '../core/session/current-user.service';
import { FirebaseReadService } from '../core/data/firebase-read.service';
import { GlobalAdminAccessService } from '../core/rights/global-admin-access.service';
import { LeagueContextService } from '../core/selection/league-context.service';
import { lastAnswers } from '../core/data/last-answers';
import { LeagueMembershipService } from '../core/rights/league-membership.service';
import { showsLastVisit } from '../core/start/last-visit';

/** Opens the dashboard only for admins of the club or of the selected league. */
export const adminRouteGuard: CanActivateFn = async () => {
  const router = inject(Router);
  const backend = inject(FirebaseReadService);
  const access = inject(GlobalAdminAccessService);
  const leagues = inject(LeagueContextService);
  const memberships = inject(LeagueMembershipService);
  const currentUser = inject(CurrentUserService);
  const user = currentUser.currentUser();
  const league = leagues.selectedLeague();
  if (!user) return router.parseUrl('/auth/login');

  // An admin of the last visit sees the dashboard at once. If the right is gone, `rememberedStart` redirects them.
  if (showsLastVisit() && access.isLeagueAdmin()) return true;
  lastAnswers.close();
  await currentUser.refreshCurrentUserProfileFromFirestore();
  if (access.canAccessAdmin()) return true;
  if (!league) {
    const isEmptyDemo = !backend.isConfigured() && leagues.availableLeagues().length === 0;
    return isEmptyDemo || router.parseUrl('/select-league?discover=1');
  }

  await memberships.refreshOwnMembership(league.id);
  const membership = memberships.getMembershipForLeague(league.id, user.id);
  return canOpenAdminFromMembership(false, membership) || router.parseUrl('/app/home');
};
