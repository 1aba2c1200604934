import { computed, inject, type Signal } from '@angular/core';

import { GlobalAdminAccessService } from '../../core/rights/global-admin-access.service';
import { adminRights } from '../../core/rights/admin-rights';
import { followRights } from '../../core/rights/live-rights';
import type { League } from '../../core/data/leagues/league.record';
import type { AdminChatPermissions } from '../shared/admin-dashboard-context';
import { mayOpenSection, mayPerformAction, type ActionPermissionKey } from '../../core/rights/admin-permissions.rules';

/** The appearance settings aren't available yet. */
export const visualSettingsEnabled = false as boolean;

/** What the interface offers to the user. The backend enforces the access rules. */
export function rightsTopic(selectedLeague: Signal<League | null>, availableLeagues: Signal<readonly League[]>) {
  const access = inject(GlobalAdminAccessService);
  // The service loads these settings when the club is selected. Try again here, in case that has failed.
  access.loadSettings().catch(() => undefined);
  followRights();

  const rights = adminRights();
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
