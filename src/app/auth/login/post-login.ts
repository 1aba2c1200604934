import { inject } from '@angular/core';
import { Router } from '@angular/router';

import { ClubContextService } from '../../core/selection/club-context.service';
import { ClubJoinRequestService } from '../../core/joining/club-join-request.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { League } from '../../core/data/leagues/league.record';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { pickPreferredLeague } from '../../core/start/club-and-league-context';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { resolvePostLoginTarget } from './login.rules';

/** Where the app goes once somebody is signed in. It loads only then: the form comes up without it. */
export function postLogin(returnUrl: string) {
  const router = inject(Router);
  const joinRequests = inject(ClubJoinRequestService);
  const read = inject(FirebaseReadService);
  const currentUser = inject(CurrentUserService).currentUser;
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const canStartClubOnboarding = inject(GlobalAdminAccessService).canAccessAdmin;
  const leagueData = inject(LeagueDataSyncService);

  async function navigateAfterLogin(preferredLeagueId = ''): Promise<void> {
    await claimExistingClubProfilesAfterLogin();
    if (returnUrl) {
      await router.navigateByUrl(returnUrl, { replaceUrl: true });
      return;
    }
    await refreshAccessibleClubsAfterLogin();
    const league = await ensureLeagueSelectedAfterLogin(preferredLeagueId);
    const target = resolvePostLoginTarget({
      hasSelectedLeague: league !== null,
      hasAccessibleClub: clubs.availableClubs().length > 0,
      canStartClubOnboarding: canStartClubOnboarding(),
    });
    const arrived = await router.navigateByUrl(target, { replaceUrl: true });
    if (!arrived) await router.navigateByUrl(target, { replaceUrl: true });
    if (league) {
      leagueData
        .ensureLeagueFresh(league.id, { maxAgeMs: 180_000 })
        .catch((error: unknown) => console.error('Failed to refresh league after login:', error));
    }
  }

  async function claimExistingClubProfilesAfterLogin(): Promise<void> {
    try {
      await joinRequests.refreshMyClubAccess();
    } catch (error) {
      console.error('Failed to refresh club access after login:', error);
    }
    try {
      const { conflicts } = await joinRequests.claimExistingClubProfiles();
      // The cards hold personal data: their number is enough to know that an admin must look.
      if (conflicts?.length) console.warn('Existing club profiles require manual duplicate review:', conflicts.length);
    } catch (error) {
      console.error('Failed to claim existing club profiles after login:', error);
    }
  }

  async function refreshAccessibleClubsAfterLogin(): Promise<void> {
    const userId = currentUser()?.id;
    if (!userId) {
      clubs.clear();
      return;
    }
    try {
      clubs.setAvailableClubs(await read.getAccessibleClubAccounts(userId));
    } catch (error) {
      console.error('Failed to refresh clubs after login:', error);
      clubs.clear();
    }
  }

  async function ensureLeagueSelectedAfterLogin(preferredLeagueId = ''): Promise<League | null> {
    // What was listed before still serves when this fails.
    const found = await read.getAccessibleLeagues(currentUser()?.id ?? '').catch(() => undefined);
    if (found) leagues.setAvailableLeagues(found);
    const available = leagues.availableLeagues();
    const selected = leagues.selectedLeague();
    const stays =
      selected !== null &&
      available.some(({ id }) => id === selected.id) &&
      (!preferredLeagueId || preferredLeagueId === selected.id);
    const picked = stays ? selected : pickPreferredLeague(available, preferredLeagueId || selected?.id);
    if (!picked) {
      leagues.clearSelectedLeague();
      return null;
    }
    if (!stays) leagues.selectLeague(picked);
    clubs.selectClubForLeague(picked);
    return picked;
  }

  return { navigateAfterLogin };
}
