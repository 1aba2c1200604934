import { computed, inject, type Signal } from '@angular/core';

import { chatRightsOf, matchRightsOf, type ChatRights, type MatchRights } from './admin-permissions.rules';
import { adminRights } from './admin-rights';
import { GlobalAdminAccessService } from './global-admin-access.service';

/**
 * The user's rights in any match of the selected league, as in the access rules. In their own matches users also have
 * the rights of a player.
 */
export function matchRights(): Signal<MatchRights> {
  const rights = adminRights();
  return computed(() => matchRightsOf(rights()));
}

/** What the user may do in the chats of the selected league besides writing. */
export function chatRights(): Signal<ChatRights> {
  const rights = adminRights();
  const { isLeagueAdmin } = inject(GlobalAdminAccessService);
  return computed(() => chatRightsOf(rights(), isLeagueAdmin()));
}
