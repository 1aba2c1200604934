import { inject } from '@angular/core';

import type { League } from '../data/leagues/league.record';
import { ClubContextService } from './club-context.service';
import { filterLeaguesByClub, leagueBelongsToClub, pickActiveOrFirstLeague } from './league-club.rules';
import { LeagueContextService } from './league-context.service';

/** Returns functions that select a league together with its club. */
export function injectContextChoice() {
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);

  function openLeague(league: League): void {
    clubs.selectClubForLeague(league);
    leagues.selectLeague(league);
  }

  return {
    openLeague,

    /** Opens another league of the user. Does nothing if it is open already, or closed to the user. */
    openLeagueById(leagueId: string): void {
      const league = leagues.getLeagueById(leagueId);
      if (league && league.id !== leagues.selectedLeague()?.id) openLeague(league);
    },

    /** Opens a club, and one of its leagues if it has any. Returns false if the club cannot be opened. */
    openClub(clubId: string): boolean {
      const id = clubId.trim();
      if (!id || !clubs.selectClubById(id)) return false;
      const selected = leagues.selectedLeague();
      if (selected && leagueBelongsToClub(selected, id)) return true;
      const league = pickActiveOrFirstLeague(filterLeaguesByClub(leagues.availableLeagues(), id));
      if (league) leagues.selectLeague(league);
      else leagues.clearSelectedLeague();
      return true;
    },
  };
}
