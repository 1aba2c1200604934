import { inject } from '@angular/core';

import type { AccessibleClubAccount } from '../data/clubs/club-account.record';
import { FirebaseReadService } from '../data/firebase-read.service';
import type { League } from '../data/leagues/league.record';
import { ClubContextService } from '../selection/club-context.service';
import { filterLeaguesByClub, pickActiveOrFirstLeague } from '../selection/league-club.rules';
import { LeagueContextService } from '../selection/league-context.service';
import { CurrentUserService } from '../session/current-user.service';
import { SupportSessionService } from '../session/support-session.service';

/** Returns a function that reads the lists of clubs and leagues again while the app is open. */
export function injectLeagueLists(): () => Promise<void> {
  const read = inject(FirebaseReadService);
  const { currentUser } = inject(CurrentUserService);
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const support = inject(SupportSessionService);

  /** New lists can change the selection. This keeps the club and league of the user if they still exist. */
  function listWithoutMoving(foundClubs: readonly AccessibleClubAccount[], foundLeagues: readonly League[]): void {
    const [club, league] = [clubs.selectedClub(), leagues.selectedLeague()];
    clubs.setAvailableClubs(foundClubs);
    leagues.setAvailableLeagues(foundLeagues);
    if (!club) return;
    if (leagues.selectedLeague()?.id === league?.id) {
      // The list does not contain a club that the user knows only through a league.
      if (league && !foundClubs.some(({ id }) => id === club.id)) clubs.selectClub(club);
      return;
    }
    const another = league && pickActiveOrFirstLeague(filterLeaguesByClub(foundLeagues, club.id));
    if (another) leagues.selectLeague(another);
    else leagues.clearSelectedLeague();
  }

  return async () => {
    // During a support session, the list contains only the supported club.
    if (support.active()) return;
    const userId = currentUser()?.id ?? '';
    const [foundClubs, foundLeagues] = await Promise.all([
      read.getAccessibleClubAccounts(userId),
      read.getAccessibleLeagues(userId),
    ]);
    if (currentUser()?.id === userId && !support.active()) listWithoutMoving(foundClubs, foundLeagues);
  };
}
