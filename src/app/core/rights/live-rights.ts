import { computed, DestroyRef, effect, EnvironmentInjector, inject, untracked } from '@angular/core';

import { mapUserClubAccess } from '../data/clubs/club-account.record';
import { collectionNames, documentIds } from '../data/collections';
import type { StoredFields } from '../data/document';
import { DocumentStore } from '../data/document-store';
import { FirebaseReadService } from '../data/firebase-read.service';
import { mapLeagueAdminDashboardSettings } from '../data/leagues/league-admin-dashboard-settings.record';
import { ClubContextService } from '../selection/club-context.service';
import { CurrentUserService } from '../session/current-user.service';
import { SupportSessionService } from '../session/support-session.service';
import { GlobalAdminAccessService } from './global-admin-access.service';

const { clubAccounts, userClubAccess } = collectionNames;

/** As long as the caller lives, what the club's owner grants or takes away elsewhere counts here at once. */
export function followRights(): void {
  const store = inject(DocumentStore);
  const access = inject(GlobalAdminAccessService);
  const clubs = inject(ClubContextService);
  const support = inject(SupportSessionService);
  const user = inject(CurrentUserService).currentUser;
  const isConfigured = inject(FirebaseReadService).isConfigured();
  // Ionic puts a hidden page's own effects to sleep; the app's injector keeps these awake.
  const injector = inject(EnvironmentInjector);
  const life = inject(DestroyRef);

  const clubId = computed(() => (isConfigured && !support.active() ? (clubs.selectedClub()?.id ?? '') : ''));
  const userId = computed(() => user()?.id ?? '');

  function follow(place: () => string, found: (stored: StoredFields | undefined) => void): void {
    const path = computed(place);
    const follower = effect(
      (onCleanup) => {
        const followed = path();
        if (!followed) return;
        const stop = untracked(() =>
          store.listenToDocument(
            followed,
            (document, fromCache) => {
              if (!fromCache) found(document?.fields);
            },
            (error) => console.error('Failed to follow what the user may do:', error),
          ),
        );
        onCleanup(stop);
      },
      { injector, manualCleanup: true },
    );
    life.onDestroy(() => follower.destroy());
  }

  follow(
    () => (clubId() && userId() ? `${userClubAccess}/${userId()}/clubs/${clubId()}` : ''),
    (stored) => {
      const club = clubs.selectedClub();
      if (!club || club.id !== clubId()) return;
      const role = stored ? mapUserClubAccess(club.id, userId(), stored).role : 'member';
      if (role !== club.currentUserRole) clubs.updateClub({ ...club, currentUserRole: role });
    },
  );
  follow(
    () =>
      clubId() && access.canAccessAdmin()
        ? `${clubAccounts}/${clubId()}/settings/${documentIds.globalAdminSettings()}`
        : '',
    (stored) => access.takeSettings((stored && mapLeagueAdminDashboardSettings(stored)) ?? null),
  );
}
