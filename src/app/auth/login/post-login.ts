import { inject } from '@angular/core';
import { Router } from '@angular/router';

import { ClubContextService } from '../../core/selection/club-context.service';
import { ClubJoinRequestService } from '../../core/joining/club-join-request.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { isSelectableClub } from '../../core/selection/league-club.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { SupportSessionService } from '../../core/session/support-session.service';
import { arriveAs } from '../../core/start/arrival';
import { takeAskedAddress } from '../../core/start/asked-address';
import { refreshClubAndLeagueContext } from '../../core/start/club-and-league-context';
import { LiveContextService } from '../../core/start/live-context';
import { LeagueDataSyncService } from '../../domain/league-sync/league-data-sync.service';
import { resolvePostLoginTarget } from './login.rules';

export type PostLogin = ReturnType<typeof postLogin>;

/** Opens the first page after the sign-in. Loaded lazily, to show the form sooner. */
export function postLogin(returnUrl: string) {
  const router = inject(Router);
  const joinRequests = inject(ClubJoinRequestService);
  const live = inject(LiveContextService);
  const currentUser = inject(CurrentUserService).currentUser;
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const support = inject(SupportSessionService);
  const canStartClubOnboarding = inject(GlobalAdminAccessService).canAccessAdmin;
  const leagueData = inject(LeagueDataSyncService);
  let claimed: Promise<void> | undefined;

  /** Lets the server update the user's clubs and cards while the profile is read. */
  function claimAhead(): void {
    claimed = joinRequests.bringClubsUpToDate();
  }

  async function navigateAfterLogin(preferredLeagueId = ''): Promise<void> {
    // An invitation was accepted after `claimAhead`.
    await ((!preferredLeagueId && claimed) || joinRequests.bringClubsUpToDate());
    claimed = undefined;
    const asked = takeAskedAddress();
    if (returnUrl) {
      await router.navigateByUrl(returnUrl, { replaceUrl: true });
      return;
    }
    const userId = currentUser()?.id ?? '';
    const isKnown = await refreshClubAndLeagueContext(userId, live, leagues, clubs, support, joinRequests).then(
      () => true,
      () => false,
    );
    leagues.context.openOnceListed(preferredLeagueId);
    const league = leagues.selectedLeague();
    const known = resolvePostLoginTarget({
      hasSelectedLeague: league !== null,
      hasAccessibleClub: clubs.availableClubs().some(isSelectableClub),
      canStartClubOnboarding: canStartClubOnboarding(),
    });
    // If the connection is lost, the guards of home try again, and then open the right page.
    const usual = isKnown ? known : '/app/home';
    // An accepted invitation opens its league.
    const target = preferredLeagueId ? usual : (asked ?? usual);
    if (league) {
      // Read the league while the page renders.
      leagueData
        .ensureLeagueFresh(league.id)
        .catch((error: unknown) => console.error('Failed to refresh league after login:', error));
    }
    const navigate = () => router.navigateByUrl(target, { replaceUrl: true });
    const arrived = await (league && !support.session() ? arriveAs(userId, navigate) : navigate());
    if (!arrived) await navigate();
  }

  return { claimAhead, navigateAfterLogin };
}
