import { computed, inject, type Signal } from '@angular/core';

import {
  normalizeLeagueAdminActionPermissionRecord,
  normalizeLeagueAdminSectionPermissionRecord,
  type AdminRights,
} from './admin-permissions.rules';
import { GlobalAdminAccessService } from './global-admin-access.service';

/** What the signed-in user may do in the dashboard of the selected club. */
export function adminRights(): Signal<AdminRights> {
  const access = inject(GlobalAdminAccessService);
  return computed(() => {
    const settings = access.settings();
    const sections = normalizeLeagueAdminSectionPermissionRecord(settings?.sections);
    const actions = normalizeLeagueAdminActionPermissionRecord(settings?.actions, sections);
    return { role: access.role(), sections, actions, readsChatsOnly: !access.mayWriteInChats() };
  });
}
