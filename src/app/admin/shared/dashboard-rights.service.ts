import { computed, inject, Injectable } from '@angular/core';

import { mayOpenSection, mayPerformAction, type ActionPermissionKey } from '../../core/rights/admin-permissions.rules';
import { adminRights } from '../../core/rights/admin-rights';
import { injectClubLeagues } from '../../core/selection/club-leagues';
import { LeagueContextService } from '../../core/selection/league-context.service';

/** The appearance settings aren't available yet. */
export const visualSettingsEnabled = false as boolean;

/** What the dashboard offers to the user. The backend enforces the access rules. */
@Injectable({ providedIn: 'root' })
export class DashboardRightsService {
  private readonly rights = adminRights();
  private readonly clubLeagues = injectClubLeagues();
  private readonly selectedLeague = inject(LeagueContextService).selectedLeague;
  private readonly hasLeague = computed(() => this.selectedLeague() !== null || this.clubLeagues().length > 0);

  readonly canAccessAdminSection = (key: string): boolean =>
    mayOpenSection(key, this.rights(), { hasLeague: this.hasLeague(), visualSettingsEnabled });
  readonly canPerformDashboardAction = (action: ActionPermissionKey): boolean =>
    mayPerformAction(action, this.rights());

  readonly canCreatePlayers = () => this.canPerformDashboardAction('createPlayers');
  readonly canImportPlayers = () => this.canPerformDashboardAction('importPlayers');
  readonly canEditPlayers = () => this.canPerformDashboardAction('editPlayers');
  readonly canMovePlayers = () => this.canPerformDashboardAction('movePlayers');
  readonly canManageDisabledPlayers = () => this.canPerformDashboardAction('disablePlayers');
  readonly canPermanentlyDeletePlayers = () => this.canPerformDashboardAction('deletePlayersPermanently');
  readonly canViewLeagueRanking = () => this.canPerformDashboardAction('viewLeagueRanking');

  readonly adminChatPermissions = computed(() => ({
    canCreateChannels: this.canPerformDashboardAction('createChatChannels'),
    canEditChannels: this.canPerformDashboardAction('editChatChannels'),
    canArchiveChannels: this.canPerformDashboardAction('archiveChatChannels'),
    canManageWritePermissions: this.canPerformDashboardAction('manageChatWritePermissions'),
    canDeleteChannels: this.canPerformDashboardAction('deleteChatChannels'),
  }));
}

export type AdminChatPermissions = Readonly<ReturnType<DashboardRightsService['adminChatPermissions']>>;
