import { computed, inject, type Signal } from '@angular/core';

import { ClubContextService } from '../selection/club-context.service';
import { LeagueContextService } from '../selection/league-context.service';
import { filterLeaguesByClub } from '../selection/league-club.rules';
import { chatRightsOf, matchRightsOf, type ChatRights, type MatchRights } from './admin-permissions.rules';
import { adminRights } from './admin-rights';
import { GlobalAdminAccessService } from './global-admin-access.service';

/** What the signed-in user may do in the dashboard of the selected club. */
function rightsHere() {
  const leagues = inject(LeagueContextService).availableLeagues;
  const { selectedClub } = inject(ClubContextService);
  return adminRights(computed(() => filterLeaguesByClub(leagues(), selectedClub()?.id ?? '')));
}

/**
 * What the signed-in user may do with any match of the selected league, as the access rules see it. Whoever plays may do
 * there what players do, whatever this says: an admin to whom the owner has closed the matches is a player like others.
 */
export function matchRights(): Signal<MatchRights> {
  const rights = rightsHere();
  return computed(() => matchRightsOf(rights()));
}

/** The same for the conversations of others. */
export function chatRights(): Signal<ChatRights> {
  const rights = rightsHere();
  const { isLeagueAdmin } = inject(GlobalAdminAccessService);
  return computed(() => chatRightsOf(rights(), isLeagueAdmin()));
}
