import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { leagueRefusals } from '../data/leagues/league-refusals.texts';
import { Refusal } from '../connection/refusal';

import {
  canOpenAdminFromMembership,
  isLeagueInSelectedClub,
  mapClubRoleToAdminRole,
  resolveRoleFromLeagueMemberships,
} from './admin-role.rules';
import { ClubContextService } from '../selection/club-context.service';
import { CurrentUserService } from '../session/current-user.service';
import { FirebaseReadService } from '../data/firebase-read.service';
import { injectDataService } from '../data/lazy-data-service';
import type { LeagueAdminDashboardSettings } from '../data/leagues/league-admin-dashboard-settings.record';
import type { AdminRole } from '../data/people/user-profile.record';
import type { AdminAuditEntry } from '../data/people/user.writes';
import { getLeagueClubId } from '../selection/league-club.rules';
import { LeagueContextService } from '../selection/league-context.service';
import { LeagueMembershipService } from './league-membership.service';
import { SupportSessionService } from '../session/support-session.service';
import { nowText } from '../tools/time';
import { userCache } from '../tools/user-cache';

const cacheKey = 'what admins may do';

/** The role of the user in the selected club and league, and what the club allows its admins. */
@Injectable({ providedIn: 'root' })
export class GlobalAdminAccessService {
  private readonly read = inject(FirebaseReadService);
  private readonly data = injectDataService();
  private readonly currentUser = inject(CurrentUserService).currentUser;
  private readonly selectedClub = inject(ClubContextService).selectedClub;
  private readonly leagues = inject(LeagueContextService);
  private readonly selectedLeague = this.leagues.selectedLeague;
  private readonly support = inject(SupportSessionService);
  private readonly members = inject(LeagueMembershipService);
  private readonly clubId = computed(() => this.selectedClub()?.id ?? '');
  /** The key of the settings: the user and the club, because another user may not be allowed to read them. */
  private readonly place = computed(() => (this.clubId() ? `${this.currentUser()?.id ?? ''} ${this.clubId()}` : ''));

  readonly role = computed<AdminRole>(() => {
    const user = this.currentUser();
    const leagueClubId = getLeagueClubId(this.selectedLeague());
    if (!user || !isLeagueInSelectedClub(this.clubId(), leagueClubId)) return 'player';
    if (this.support.isActiveForClub(this.clubId())) return 'super_admin';
    // Ignores memberships of leagues that the user can no longer open.
    const isOpen = (id: string) => id === this.selectedLeague()?.id || this.leagues.getLeagueById(id) !== null;
    const open = this.members.memberships().filter(({ leagueId }) => isOpen(leagueId));
    return mapClubRoleToAdminRole(
      this.selectedClub()?.currentUserRole,
      resolveRoleFromLeagueMemberships(user.id, user.adminRole, open),
    );
  });
  readonly canAccessAdmin = computed(() => this.role() !== 'player');
  /** A support session can read all chats, but not write in them. */
  readonly mayWriteInChats = computed(() => !this.support.isActiveForClub(this.clubId()));
  /**
   * Whether the user is an admin of the selected league or of its club. The club can restrict what its admins may do:
   * see `matchRights` and `chatRights`.
   */
  readonly isLeagueAdmin = computed(() => {
    const [user, league] = [this.currentUser(), this.selectedLeague()];
    const membership = user && league ? this.members.getMembershipForLeague(league.id, user.id) : null;
    return canOpenAdminFromMembership(this.canAccessAdmin(), membership);
  });

  /** The settings that were last read or stored. */
  private readonly loaded = signal<ClubSettings | undefined>(undefined);
  private loading: { readonly place: string; readonly settings: Promise<ClubSettings['settings']> } | undefined;
  /** Cached from the last visit, so that closed sections do not appear while the settings are loading. */
  private readonly remembered = computed(() => userCache.read<ClubSettings>(cacheKey));
  readonly settings = computed(() => {
    const known = this.loadedFor(this.place()) ?? this.remembered();
    return known?.place === this.place() ? known.settings : null;
  });
  /** True after the settings were read, even if the club has none. */
  readonly areSettingsKnown = computed(() => this.loadedFor(this.place()) !== undefined);

  constructor() {
    effect(() => {
      // Only admins need the settings. Pages that need them call `loadSettings` again and show the error.
      if (this.place() && this.isLeagueAdmin()) void untracked(() => this.loadSettings().catch(() => undefined));
    });
  }

  async loadSettings(): Promise<LeagueAdminDashboardSettings | null> {
    const place = this.place();
    if (!place) return null;
    const loaded = this.loadedFor(place);
    if (loaded) return loaded.settings;
    if (this.loading?.place !== place) this.loading = { place, settings: this.readSettings(place) };
    return this.loading.settings;
  }

  /** Stores the settings and their audit entry in one transaction. */
  async saveSettings(settings: LeagueAdminDashboardSettings, entry?: AdminAuditEntry): Promise<void> {
    const clubId = this.clubId();
    const place = this.place();
    if (!clubId) throw new Refusal(leagueRefusals, 'clubNotChosen');
    const data = await this.data();
    const { sections, actions, updatedAt = nowText(), updatedByUserId = '' } = settings;
    await data.updateClubAdminDashboardSettings(clubId, { sections, actions, updatedAt, updatedByUserId }, entry);
    this.apply({ place, settings });
  }

  /** Applies a live update of the settings of the selected club. */
  takeSettings(settings: LeagueAdminDashboardSettings | null): void {
    this.apply({ place: this.place(), settings });
  }

  private async readSettings(place: string): Promise<ClubSettings['settings']> {
    try {
      const settings = (await this.read.getClubAdminDashboardSettings(this.clubId())) ?? null;
      // A live update or a write during this read is newer than its answer.
      const newer = this.loadedFor(place);
      if (newer) return newer.settings;
      this.apply({ place, settings });
      return settings;
    } finally {
      if (this.loading?.place === place) this.loading = undefined;
    }
  }

  private loadedFor(place: string): ClubSettings | undefined {
    const loaded = this.loaded();
    return loaded?.place === place ? loaded : undefined;
  }

  /** Applies and caches the settings. Ignores them if the user or the club has changed since the request. */
  private apply(answer: ClubSettings): void {
    if (answer.place !== this.place()) return;
    this.loaded.set(answer);
    userCache.write(cacheKey, answer);
  }
}

interface ClubSettings {
  readonly place: string;
  readonly settings: LeagueAdminDashboardSettings | null;
}
