import { computed, inject } from '@angular/core';

import { mapUserClubAccess } from '../data/clubs/club-account.record';
import { collectionNames, documentIds } from '../data/collections';
import { FirebaseReadService } from '../data/firebase-read.service';
import { followDocument } from '../data/follow-document';
import { mapLeagueAdminDashboardSettings } from '../data/leagues/league-admin-dashboard-settings.record';
import { ClubContextService } from '../selection/club-context.service';
import { CurrentUserService } from '../session/current-user.service';
import { SupportSessionService } from '../session/support-session.service';
import { GlobalAdminAccessService } from './global-admin-access.service';

const { clubAccounts, userClubAccess } = collectionNames;
const failed = 'Failed to follow what the user may do:';

/** As long as the caller lives, what the club's owner grants or takes away elsewhere counts here at once. */
export function followRights(): void {
  const access = inject(GlobalAdminAccessService);
  const clubs = inject(ClubContextService);
  const support = inject(SupportSessionService);
  const user = inject(CurrentUserService).currentUser;
  const isConfigured = inject(FirebaseReadService).isConfigured();

  const clubId = computed(() => (isConfigured && !support.active() ? (clubs.selectedClub()?.id ?? '') : ''));
  const userId = computed(() => user()?.id ?? '');

  followDocument(
    () => (clubId() && userId() ? `${userClubAccess}/${userId()}/clubs/${clubId()}` : ''),
    (stored) => {
      const club = clubs.selectedClub();
      if (!club || club.id !== clubId()) return;
      const role = stored ? mapUserClubAccess(club.id, userId(), stored).role : 'member';
      if (role !== club.currentUserRole) clubs.updateClub({ ...club, currentUserRole: role });
    },
    failed,
  );
  followDocument(
    () =>
      clubId() && access.canAccessAdmin()
        ? `${clubAccounts}/${clubId()}/settings/${documentIds.globalAdminSettings()}`
        : '',
    (stored) => access.takeSettings((stored && mapLeagueAdminDashboardSettings(stored)) ?? null),
    failed,
  );
}
