import { computed, inject } from '@angular/core';

import type { League } from '../../core/data/leagues/league.record';
import { failureOf } from '../../core/data/live-records';
import { getLeagueClubId, leagueBelongsToClub } from '../../core/selection/league-club.rules';
import { LeagueContextService } from '../../core/selection/league-context.service';
import { DivisionMembershipService } from '../../domain/divisions/division-membership.service';
import { SeasonContextService } from '../../domain/seasons/season-context.service';
import type { PlayerTopic } from '../../shared/player/player.topic';

/** Detects that the user no longer plays in the selected league, and lists the other leagues of its club. */
export function formerLeagueTopic(player: PlayerTopic) {
  const leagues = inject(LeagueContextService);
  const seasons = inject(SeasonContextService);
  const memberships = inject(DivisionMembershipService);

  /** Whether the user no longer plays in the selected league. False until the season's players are loaded. */
  const isFormer = computed(() => {
    // Visitors of the demo have no account, so they have never played in the league.
    if (!player.userId()) return false;
    const season = seasons.getActiveSeasonForLeague(player.leagueId());
    if (!season || failureOf(seasons.answerForLeague(player.leagueId())) || player.isLeagueOnItsWay()) return false;
    const plays = player.currentDivisionMembership() !== null || player.ownMatches().length > 0;
    return !plays && !player.canAccessAdmin() && !memberships.isGeneralSubstitute(player.userId(), season.id);
  });

  return {
    isFormer,
    others: computed((): readonly League[] => {
      const open = player.selectedLeague();
      return leagues
        .availableLeagues()
        .filter(({ id, active }) => id !== open?.id && active !== false)
        .filter((league) => leagueBelongsToClub(league, getLeagueClubId(open)));
    }),
    openLeague: (league: League): void => leagues.selectLeague(league),
  };
}
