import { computed, inject, type Signal } from '@angular/core';

import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { adminRights } from '../../core/rights/admin-rights';
import { followRights } from '../../core/rights/live-rights';
import type { League } from '../../core/data/leagues/league.record';
import type { AdminChatPermissions } from '../shared/admin-dashboard-context';
import { mayOpenSection, mayPerformAction, type ActionPermissionKey } from '../../core/rights/admin-permissions.rules';

/** The appearance of the dashboard can't be chosen yet. */
export const visualSettingsEnabled = false as boolean;

/** What the signed-in user may open and do here. The backend's rules decide in the end; this is what is offered. */
export function rightsTopic(selectedLeague: Signal<League | null>, availableLeagues: Signal<readonly League[]>) {
  const access = inject(GlobalAdminAccessService);
  // The service loads them with each club; here they are asked for again in case that was refused.
  access.loadSettings().catch(() => undefined);
  followRights();

  const rights = adminRights(availableLeagues);
  const hasLeague = computed(() => selectedLeague() !== null || availableLeagues().length > 0);

  const canAccessAdminSection = (key: string): boolean =>
    mayOpenSection(key, rights(), { hasLeague: hasLeague(), visualSettingsEnabled });
  const canPerformDashboardAction = (action: string): boolean => mayPerformAction(action, rights());
  const may = (action: ActionPermissionKey) => () => canPerformDashboardAction(action);

  return {
    currentDashboardRole: access.role,
    canAccessAdminSection,
    canCreatePlayers: may('createPlayers'),
    canImportPlayers: may('importPlayers'),
    canEditPlayers: may('editPlayers'),
    canMovePlayers: may('movePlayers'),
    canManageDisabledPlayers: may('disablePlayers'),
    canPermanentlyDeletePlayers: may('deletePlayersPermanently'),
    canViewLeagueRanking: may('viewLeagueRanking'),
    adminChatPermissions: computed((): AdminChatPermissions => ({
      canCreateChannels: canPerformDashboardAction('createChatChannels'),
      canEditChannels: canPerformDashboardAction('editChatChannels'),
      canArchiveChannels: canPerformDashboardAction('archiveChatChannels'),
      canManageWritePermissions: canPerformDashboardAction('manageChatWritePermissions'),
      canDeleteChannels: canPerformDashboardAction('deleteChatChannels'),
    })),
  };
}
