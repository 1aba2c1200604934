import { inject } from '@angular/core';

import type { AccessibleClubAccount } from '../data/clubs/club-account.record';
import { FirebaseReadService } from '../data/firebase-read.service';
import type { League } from '../data/leagues/league.record';
import { ClubContextService } from '../selection/club-context.service';
import { filterLeaguesByClub, pickActiveOrFirstLeague } from '../selection/league-club.rules';
import { LeagueContextService } from '../selection/league-context.service';
import { CurrentUserService } from '../session/current-user.service';
import { SupportSessionService } from '../session/support-session.service';

/** Lists anew which clubs and leagues the user may open, under an open app. */
export function injectLeagueLists(): () => Promise<void> {
  const read = inject(FirebaseReadService);
  const { currentUser } = inject(CurrentUserService);
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const support = inject(SupportSessionService);

  /** New lists may select something of their own accord; the user stays where they are while that still exists. */
  function listWithoutMoving(foundClubs: readonly AccessibleClubAccount[], foundLeagues: readonly League[]): void {
    const [club, league] = [clubs.selectedClub(), leagues.selectedLeague()];
    clubs.setAvailableClubs(foundClubs);
    leagues.setAvailableLeagues(foundLeagues);
    if (!club) return;
    if (leagues.selectedLeague()?.id === league?.id) {
      // A club that is only known by its league is never listed.
      if (league && !foundClubs.some(({ id }) => id === club.id)) clubs.selectClub(club);
      return;
    }
    const another = league && pickActiveOrFirstLeague(filterLeaguesByClub(foundLeagues, club.id));
    if (another) leagues.selectLeague(another);
    else leagues.clearSelectedLeague();
  }

  return async () => {
    // A support session lists the supported club, which is none of the user's own.
    if (support.active()) return;
    const userId = currentUser()?.id ?? '';
    const [foundClubs, foundLeagues] = await Promise.all([
      read.getAccessibleClubAccounts(userId),
      read.getAccessibleLeagues(userId),
    ]);
    if (currentUser()?.id === userId && !support.active()) listWithoutMoving(foundClubs, foundLeagues);
  };
}
