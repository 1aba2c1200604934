import { computed, inject } from '@angular/core';

import { collectionNames, documentIds } from '../data/collections';
import { mapLeagueMemberAccess } from '../data/competition/league-member.record';
import { followDocument } from '../data/follow-document';
import { mapLeagueAdminDashboardSettings } from '../data/leagues/league-admin-dashboard-settings.record';
import { ClubContextService } from '../selection/club-context.service';
import { LeagueContextService } from '../selection/league-context.service';
import { CurrentUserService } from '../session/current-user.service';
import { SupportSessionService } from '../session/support-session.service';
import { GlobalAdminAccessService } from './global-admin-access.service';
import { LeagueMembershipService } from './league-membership.service';

const { clubAccounts, leagueMemberAccess } = collectionNames;
const failed = "Failed to follow the user's rights:";

/** Applies changes of the user's rights in the open league and club as soon as the server sends them. */
export function followRights(isTooEarly = () => false): void {
  const rights = inject(GlobalAdminAccessService);
  const clubs = inject(ClubContextService);
  const { selectedLeague } = inject(LeagueContextService);
  const members = inject(LeagueMembershipService);
  const support = inject(SupportSessionService);
  const user = inject(CurrentUserService).currentUser;

  const userId = computed(() => (!support.active() && !isTooEarly() ? (user()?.id ?? '') : ''));
  const clubId = computed(() => clubs.selectedClub()?.id ?? '');
  const leagueId = computed(() => selectedLeague()?.id ?? '');

  followDocument(
    () => (leagueId() && userId() ? `${leagueMemberAccess}/${leagueId()}/members/${userId()}` : ''),
    (stored) => {
      const told = stored && mapLeagueMemberAccess(leagueId(), userId(), stored);
      const role = told?.status === 'active' ? told.role : undefined;
      if (role === members.getMembershipForLeague(leagueId(), userId())?.role) return;
      void members.refreshOwnMembership(leagueId());
    },
    failed,
  );
  // Follow the settings in which the club's owner restricts what the other admins may do.
  followDocument(
    () =>
      clubId() && userId() && rights.canAccessAdmin()
        ? `${clubAccounts}/${clubId()}/settings/${documentIds.globalAdminSettings()}`
        : '',
    (stored) => rights.takeSettings((stored && mapLeagueAdminDashboardSettings(stored)) ?? null),
    failed,
  );
}
