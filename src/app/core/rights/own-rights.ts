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
 * The user's rights in any match of the selected league, as in the access rules. In their own matches users also have
 * the rights of a player.
 */
export function matchRights(): Signal<MatchRights> {
  const rights = rightsHere();
  return computed(() => matchRightsOf(rights()));
}

/** What the user may do in the chats of the selected league besides writing. */
export function chatRights(): Signal<ChatRights> {
  const rights = rightsHere();
  const { isLeagueAdmin } = inject(GlobalAdminAccessService);
  return computed(() => chatRightsOf(rights(), isLeagueAdmin()));
}
