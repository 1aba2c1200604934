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
import { userKeep } from '../tools/user-keep';

const keptAs = 'what admins may do';

/** What the signed-in user may do in the selected club and league, and what the club lets its admins do. */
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
  /** Whose settings these are: what one user may read says nothing about the next. */
  private readonly place = computed(() => (this.clubId() ? `${this.currentUser()?.id ?? ''} ${this.clubId()}` : ''));

  readonly role = computed<AdminRole>(() => {
    const user = this.currentUser();
    const leagueClubId = getLeagueClubId(this.selectedLeague());
    if (!user || !isLeagueInSelectedClub(this.clubId(), leagueClubId)) return 'player';
    if (this.support.isActiveForClub(this.clubId())) return 'super_admin';
    // A row that was read before its league has closed says nothing any more.
    const isOpen = (id: string) => id === this.selectedLeague()?.id || this.leagues.getLeagueById(id) !== null;
    const open = this.members.memberships().filter(({ leagueId }) => isOpen(leagueId));
    return mapClubRoleToAdminRole(
      this.selectedClub()?.currentUserRole,
      resolveRoleFromLeagueMemberships(user.id, user.adminRole, open),
    );
  });
  readonly canAccessAdmin = computed(() => this.role() !== 'player');
  /** A support session runs the club, but speaks for nobody: it reads all conversations and changes none. */
  readonly mayWriteInChats = computed(() => !this.support.isActiveForClub(this.clubId()));
  /**
   * Whether the user runs the selected league, also if this league alone has made them an admin. The club may have closed
   * to them what admins do: `matchRights` and `chatRights` tell.
   */
  readonly isLeagueAdmin = computed(() => {
    const [user, league] = [this.currentUser(), this.selectedLeague()];
    const membership = user && league ? this.members.getMembershipForLeague(league.id, user.id) : null;
    return canOpenAdminFromMembership(this.canAccessAdmin(), membership);
  });

  /** The settings last read or stored, with the user and the club that they belong to. */
  private readonly loaded = signal<ClubSettings | undefined>(undefined);
  private loading: { readonly place: string; readonly settings: Promise<ClubSettings['settings']> } | undefined;
  /** As of the last visit, until they have been read: sections that are closed don't show first and then go. */
  private readonly remembered = computed(() => userKeep.read<ClubSettings>(keptAs));
  readonly settings = computed(() => {
    const known = this.loadedFor(this.place()) ?? this.remembered();
    return known?.place === this.place() ? known.settings : null;
  });
  /** Whether the club has said what its admins may do, be it nothing. */
  readonly areSettingsKnown = computed(() => this.loadedFor(this.place()) !== undefined);

  constructor() {
    effect(() => {
      // Players have no use for them; whoever else needs the settings asks again and sees why they don't come.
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

  /** Together with the entry that tells of it. */
  async saveSettings(settings: LeagueAdminDashboardSettings, entry?: AdminAuditEntry): Promise<void> {
    const clubId = this.clubId();
    const place = this.place();
    if (!clubId) throw new Refusal(leagueRefusals, 'clubNotChosen');
    const data = await this.data();
    const { sections, actions, updatedAt = nowText(), updatedByUserId = '' } = settings;
    await data.updateClubAdminDashboardSettings(clubId, { sections, actions, updatedAt, updatedByUserId }, entry);
    this.keep({ place, settings });
  }

  /** What the backend tells of the selected club while somebody follows it. */
  takeSettings(settings: LeagueAdminDashboardSettings | null): void {
    this.keep({ place: this.place(), settings });
  }

  private async readSettings(place: string): Promise<ClubSettings['settings']> {
    try {
      const settings = (await this.read.getClubAdminDashboardSettings(this.clubId())) ?? null;
      // What has been told or stored while this answer was on its way is newer.
      const newer = this.loadedFor(place);
      if (newer) return newer.settings;
      this.keep({ place, settings });
      return settings;
    } finally {
      if (this.loading?.place === place) this.loading = undefined;
    }
  }

  private loadedFor(place: string): ClubSettings | undefined {
    const loaded = this.loaded();
    return loaded?.place === place ? loaded : undefined;
  }

  /** An answer for a user or a club that was left meanwhile is dropped. */
  private keep(answer: ClubSettings): void {
    if (answer.place !== this.place()) return;
    this.loaded.set(answer);
    userKeep.keep(keptAs, answer);
  }
}

interface ClubSettings {
  readonly place: string;
  readonly settings: LeagueAdminDashboardSettings | null;
}
