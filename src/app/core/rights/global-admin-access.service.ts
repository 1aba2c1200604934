import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';

import { isLeagueInSelectedClub, mapClubRoleToAdminRole, resolveRoleFromLeagueMemberships } from './admin-role.rules';
import { ClubContextService } from '../selection/club-context.service';
import { CurrentUserService } from '../session/current-user.service';
import { FirebaseReadService } from '../data/firebase-read.service';
import { injectDataService } from '../data/lazy-data-service';
import type { LeagueAdminDashboardSettings } from '../data/leagues/league-admin-dashboard-settings.record';
import type { AdminRole } from '../data/people/user-profile.record';
import { getLeagueClubId } from '../selection/league-club.rules';
import { LeagueContextService } from '../selection/league-context.service';
import { LeagueMembershipService } from './league-membership.service';
import { SupportSessionService } from '../session/support-session.service';
import { nowText } from '../tools/time';

/** What the signed-in user may do in the selected club and league, and what the club lets its admins do. */
@Injectable({ providedIn: 'root' })
export class GlobalAdminAccessService {
  private readonly read = inject(FirebaseReadService);
  private readonly data = injectDataService();
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly selectedClub = inject(ClubContextService).selectedClub;
  private readonly selectedLeague = inject(LeagueContextService).selectedLeague;
  private readonly support = inject(SupportSessionService);
  private readonly memberships = inject(LeagueMembershipService).memberships;
  private readonly clubId = computed(() => this.selectedClub()?.id ?? '');

  readonly role = computed<AdminRole>(() => {
    const user = this.currentUser();
    const leagueClubId = getLeagueClubId(this.selectedLeague());
    if (!user || !isLeagueInSelectedClub(this.clubId(), leagueClubId)) return 'player';
    if (this.support.isActiveForClub(this.clubId())) return 'super_admin';
    return mapClubRoleToAdminRole(
      this.selectedClub()?.currentUserRole,
      resolveRoleFromLeagueMemberships(user.id, user.adminRole, this.memberships()),
    );
  });
  readonly canAccessAdmin = computed(() => this.role() !== 'player');

  /** The settings last read or stored, with the club that they belong to. */
  private readonly loaded = signal<ClubSettings | undefined>(undefined);
  private loading: { readonly clubId: string; readonly settings: Promise<ClubSettings['settings']> } | undefined;
  readonly settings = computed(() => this.loadedFor(this.clubId())?.settings ?? null);

  constructor() {
    effect(() => {
      // Refused to players; whoever needs the settings asks again and sees why.
      if (this.clubId()) untracked(() => this.loadSettings().catch(() => undefined));
    });
  }

  async loadSettings(): Promise<LeagueAdminDashboardSettings | null> {
    const clubId = this.clubId();
    if (!clubId) return null;
    const loaded = this.loadedFor(clubId);
    if (loaded) return loaded.settings;
    if (this.loading?.clubId !== clubId) this.loading = { clubId, settings: this.readSettings(clubId) };
    return this.loading.settings;
  }

  async saveSettings(settings: LeagueAdminDashboardSettings): Promise<void> {
    const clubId = this.clubId();
    if (!clubId) throw new Error('Seleciona um clube antes de guardar as permissões.');
    const data = await this.data();
    await data.updateClubAdminDashboardSettings(clubId, {
      sections: settings.sections,
      actions: settings.actions,
      updatedAt: settings.updatedAt ?? nowText(),
      updatedByUserId: settings.updatedByUserId ?? '',
    });
    this.keep({ clubId, settings });
  }

  private async readSettings(clubId: string): Promise<ClubSettings['settings']> {
    try {
      const settings = (await this.read.getClubAdminDashboardSettings(clubId)) ?? null;
      this.keep({ clubId, settings });
      return settings;
    } finally {
      if (this.loading?.clubId === clubId) this.loading = undefined;
    }
  }

  private loadedFor(clubId: string): ClubSettings | undefined {
    const loaded = this.loaded();
    return loaded?.clubId === clubId ? loaded : undefined;
  }

  /** An answer for a club that was left meanwhile is dropped. */
  private keep(answer: ClubSettings): void {
    if (answer.clubId === this.clubId()) this.loaded.set(answer);
  }
}

interface ClubSettings {
  readonly clubId: string;
  readonly settings: LeagueAdminDashboardSettings | null;
}
