import { inject } from '@angular/core';

import { rememberedAnswers } from '../core/data/remembered-answers';
import { followRole } from '../core/rights/live-rights';
import { ClubContextService } from '../core/selection/club-context.service';
import { LeagueContextService } from '../core/selection/league-context.service';
import type { PlayerTopic } from '../shared/player/player.topic';

/**
 * What the user may do changes under an open app. When the platform suspends the open club, or the club disables the
 * person, its pages close at once: the app begins anew with what is left to its user.
 */
export function followOpenClub(player: PlayerTopic, loadPage: (address: string) => void): void {
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);

  followRole(player.isLeagueOnItsWay, () => {
    rememberedAnswers.forget();
    leagues.clearSelectedLeague();
    clubs.clear();
    loadPage('/app/home');
  });
}
