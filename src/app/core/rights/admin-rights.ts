import { computed, inject, type Signal } from '@angular/core';

import { injectClubLeagues } from '../selection/club-leagues';
import {
  normalizeLeagueAdminActionPermissionRecord,
  normalizeLeagueAdminSectionPermissionRecord,
  type AdminRights,
} from './admin-permissions.rules';
import { GlobalAdminAccessService } from './global-admin-access.service';
import { olderAdminSettings } from './older-admin-settings';

/** What the signed-in user may do in the dashboard of the selected club. */
export function adminRights(): Signal<AdminRights> {
  const leagues = injectClubLeagues();
  const access = inject(GlobalAdminAccessService);
  const settings = computed(() => access.settings() ?? olderAdminSettings(leagues()));
  return computed(() => {
    const sections = normalizeLeagueAdminSectionPermissionRecord(settings()?.sections);
    const actions = normalizeLeagueAdminActionPermissionRecord(settings()?.actions, sections);
    return { role: access.role(), sections, actions, readsChatsOnly: !access.mayWriteInChats() };
  });
}
