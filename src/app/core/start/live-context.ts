import { computed, DestroyRef, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';

import { discardCache } from '../connection/backend-connection';
import { areLiveQueriesBehind } from '../connection/caught-up';
import { FirebaseReadService } from '../data/firebase-read.service';
import { lastAnswers } from '../data/last-answers';
import type { UserAccess } from '../data/leagues/user-access';
import { known, liveAnswer, Unread } from '../data/live-records';
import { GlobalAdminAccessService } from '../rights/global-admin-access.service';
import { ClubContextService } from '../selection/club-context.service';
import { LeagueContextService } from '../selection/league-context.service';
import { isSelectableClub } from '../selection/league-club.rules';
import { closedSince, pageFor } from '../selection/open-context.rules';
import { cellOfUser } from '../session/cell-of-user';
import { CurrentUserService } from '../session/current-user.service';
import { SupportSessionService } from '../session/support-session.service';
import { sameContent } from '../tools/lists';
import { applyAccess } from './club-and-league-context';

/** Follows what the signed-in user may open, and opens another club or league if the selected one is closed. */
@Injectable({ providedIn: 'root' })
export class LiveContextService {
  private readonly clubs = inject(ClubContextService);
  private readonly leagues = inject(LeagueContextService);
  private readonly rights = inject(GlobalAdminAccessService);
  private readonly support = inject(SupportSessionService);
  private readonly router = inject(Router);
  private readonly pages = inject(NavController);
  private readonly attempt = signal(0);
  private readonly lastAccess = cellOfUser<UserAccess | undefined>(() => undefined);
  /** Whether the user has lost their last club. They return to the app as soon as a club is open to them. */
  private readonly wasShutOut = cellOfUser(() => false);

  private readonly holds = signal<() => boolean>(() => false);
  /** Whether the clubs and leagues of the user could not be read. */
  readonly hasFailed: () => boolean;
  /** Starts again after a failure. */
  readonly retry = (): void => this.attempt.update((count) => count + 1);

  /** While `isOpen` returns true, a new league does not open: the dashboard is creating the first one. */
  holdWhile(isOpen: () => boolean): void {
    this.holds.set(isOpen);
    inject(DestroyRef).onDestroy(() => this.holds.set(() => false));
  }

  constructor() {
    const read = inject(FirebaseReadService);
    const { currentUser } = inject(CurrentUserService);
    const userId = computed(() => currentUser()?.id);
    const access = liveAnswer(() => {
      this.attempt();
      if (!read.isConfigured()) return read.followDemoAccess();
      const session = this.support.active() ? this.support.session() : null;
      if (session) return read.followSupportedClub(session.clubId);
      const id = userId();
      return id ? read.followUserAccess(id) : undefined;
    });
    this.hasFailed = () => access() instanceof Unread;
    // Pages choose a league or club, and store copies of them that can be older than the answer. `apply` can select a
    // club and then the previous one again, so the effect must not read the selection itself.
    const selected = computed(() => [this.clubs.selectedClub(), this.leagues.selectedLeague()] as const, {
      equal: sameContent,
    });
    let applied: UserAccess | undefined;
    effect(() => {
      const found = known(access());
      const [club] = selected();
      if (found) untracked(() => this.forgetClosed(found));
      if (this.router.currentNavigation() || (found && this.isHeld(found, club?.id))) return;
      // On a slow connection, the last answer can be older than what this device has saved.
      if (!found || (found === applied && areLiveQueriesBehind())) return;
      applied = found;
      untracked(() => this.apply(found));
    });
  }

  private isHeld({ clubs }: UserAccess, clubId: string | undefined): boolean {
    const isClubOpen = clubs.some((club) => club.id === clubId && isSelectableClub(club));
    return isClubOpen && this.router.url.startsWith('/app/admin') && this.holds()();
  }

  /** Deletes the data on this device when a club or league is closed to the user. */
  private forgetClosed(access: UserAccess): void {
    const last = this.lastAccess();
    if (last === access || this.support.active()) return;
    this.lastAccess.set(access);
    const closed = last ? closedSince(last, access) : [];
    for (const id of closed) lastAnswers.forgetAbout(id);
    if (closed.length > 0) discardCache();
  }

  private apply(access: UserAccess): void {
    const [clubId, leagueId] = [this.clubs.selectedClub()?.id, this.leagues.selectedLeague()?.id];
    const open = applyAccess(access, this.clubs, this.leagues);
    const isClosed = leagueId ? leagueId !== open.league?.id : clubId && clubId !== open.club?.id;
    const isOut = open.without !== undefined && open.without !== 'place';
    const { url } = this.router;
    let page = url;
    if (url.startsWith('/app')) {
      const isAdmin = this.rights.canAccessAdmin();
      // The open page may show the closed league.
      page = pageFor(open, isClosed && !(isAdmin && url.startsWith('/app/admin')) ? '/app/home' : url, isAdmin);
    } else if (this.wasShutOut() && !isOut && url.startsWith('/select-league')) {
      page = '/app/home';
    }
    // New users are also without a club, but look for one themselves.
    this.wasShutOut.update((was) => isOut && (was || page !== url || open.without !== 'club'));
    if (page !== url) void this.pages.navigateRoot(page, { animated: false });
  }
}
