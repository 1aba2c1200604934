import { computed, effect, inject, InjectionToken, signal, untracked } from '@angular/core';

import { mapUserClubAccess, type ClubMemberRole } from '../data/clubs/club-account.record';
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

const { clubAccounts, leagueMemberAccess, userClubAccess } = collectionNames;
const failed = "Failed to follow the user's rights:";

/**
 * The user's role in the selected club, as last sent by the server. All callers of `followRights` share it, because one
 * of them could otherwise restore an old role.
 */
const lastTold = new InjectionToken('the role in the open club', {
  factory: () => signal<{ readonly of: string; readonly role: ClubMemberRole } | undefined>(undefined),
});

/**
 * Applies changes of the user's role and rights in the open club and league as soon as the server sends them. Calls
 * `closed` when the platform suspends the club or the club disables the user.
 */
export function followRights(isTooEarly = () => false, closed: () => void = () => undefined): void {
  const rights = inject(GlobalAdminAccessService);
  const clubs = inject(ClubContextService);
  const { selectedLeague } = inject(LeagueContextService);
  const members = inject(LeagueMembershipService);
  const support = inject(SupportSessionService);
  const user = inject(CurrentUserService).currentUser;

  const userId = computed(() => (!support.active() && !isTooEarly() ? (user()?.id ?? '') : ''));
  const clubId = computed(() => clubs.selectedClub()?.id ?? '');
  const leagueId = computed(() => selectedLeague()?.id ?? '');
  const told = inject(lastTold);

  followDocument(
    () => (clubId() && userId() ? `${userClubAccess}/${userId()}/clubs/${clubId()}` : ''),
    (stored) => {
      const club = clubs.selectedClub();
      if (!club || club.id !== clubId()) return;
      const access = stored && mapUserClubAccess(club.id, userId(), stored);
      if (access && access.status !== 'active') closed();
      else told.set({ of: `${userId()} ${club.id}`, role: access?.role ?? 'member' });
    },
    failed,
  );
  // A list of clubs that was read before the change can arrive after it, with the old role. So apply the new one again.
  effect(() => {
    const [club, { of, role } = {}] = [clubs.selectedClub(), told()];
    if (!club || of !== `${userId()} ${club.id}` || role === club.currentUserRole) return;
    untracked(() => clubs.updateClub({ ...club, currentUserRole: role }));
  });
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
