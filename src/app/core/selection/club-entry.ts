import { inject } from '@angular/core';

import { ClubContextService } from './club-context.service';
import { leagueBelongsToClub } from './league-club.rules';
import { LeagueContextService } from './league-context.service';

/** Selects a club and one of its leagues, or none. Returns false if the club cannot be selected. */
export function injectClubEntry(): (clubId: string) => boolean {
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);

  return (clubId) => {
    const id = clubId.trim();
    if (!id || !clubs.selectClubById(id)) return false;
    const selected = leagues.selectedLeague();
    if (selected && leagueBelongsToClub(selected, id)) return true;
    const league = leagues.availableLeagues().find((known) => known.active !== false && leagueBelongsToClub(known, id));
    if (league) leagues.selectLeague(league);
    else leagues.clearSelectedLeague();
    return true;
  };
}
