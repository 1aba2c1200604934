import { computed, inject, type Signal } from '@angular/core';

import type { League } from '../data/leagues/league.record';
import { ClubContextService } from './club-context.service';
import { filterLeaguesByClub } from './league-club.rules';
import { LeagueContextService } from './league-context.service';
import { OpenContextService } from './open-context.service';

/** The leagues of the selected club, inactive ones included. */
export const injectClubLeagues = (): Signal<readonly League[]> =>
  leaguesOfSelectedClub(inject(LeagueContextService).availableLeagues);

/** The name of the selected league, or "" if the club has only one. */
export function injectLeagueName(): Signal<string> {
  const leagues = injectClubLeagues();
  const { selectedLeague } = inject(LeagueContextService);
  return computed(() => (leagues().length > 1 ? (selectedLeague()?.name ?? '') : ''));
}

/** Leagues of the selected club that an earlier release has stored only in part. They can only be deleted. */
export const injectHalfStoredLeagues = (): Signal<readonly League[]> =>
  leaguesOfSelectedClub(inject(OpenContextService).halfStored);

function leaguesOfSelectedClub(leagues: Signal<readonly League[]>): Signal<readonly League[]> {
  const { selectedClub } = inject(ClubContextService);
  return computed(() => filterLeaguesByClub(leagues(), selectedClub()?.id ?? ''));
}
