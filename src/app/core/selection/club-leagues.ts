import { computed, inject, type Signal } from '@angular/core';

import type { League } from '../data/leagues/league.record';
import { ClubContextService } from './club-context.service';
import { filterLeaguesByClub } from './league-club.rules';
import { LeagueContextService } from './league-context.service';

/** The leagues of the selected club, inactive ones included. */
export function injectClubLeagues(): Signal<readonly League[]> {
  const { availableLeagues } = inject(LeagueContextService);
  const { selectedClub } = inject(ClubContextService);
  return computed(() => filterLeaguesByClub(availableLeagues(), selectedClub()?.id ?? ''));
}
