import { computed, effect, inject, Injectable, Injector, signal, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';

import { CodedError } from '../connection/failure.rules';
import { awaitsRows } from '../connection/late-rows';
import { untilConnected } from '../connection/retries';
import { FirebaseReadService } from '../data/firebase-read.service';
import { lastAnswers } from '../data/last-answers';
import type { UserAccess } from '../data/leagues/user-access';
import { failureOf, fromServer, liveAnswer, LoadFailure, type LiveSource } from '../data/live-records';
import { awaitsAnswers, showsLastAnswers } from '../data/until-answered';
import { GlobalAdminAccessService } from '../rights/global-admin-access.service';
import { isSelectableClub } from '../selection/league-club.rules';
import { pageFor, type OpenContext } from '../selection/open-context.rules';
import { OpenContextService } from '../selection/open-context.service';
import { CurrentUserService } from '../session/current-user.service';
import { SupportSessionService } from '../session/support-session.service';
import { whenTrue } from '../tools/when-true';

/** Follows what the signed-in user may open, and leaves pages that are closed to them. */
@Injectable({ providedIn: 'root' })
export class LiveContextService {
  private readonly injector = inject(Injector);
  private readonly context = inject(OpenContextService);
  private readonly rights = inject(GlobalAdminAccessService);
  private readonly router = inject(Router);
  private readonly pages = inject(NavController);
  /** How often the user has asked for the clubs and leagues again. */
  private readonly repeats = signal(0);
  private last: OpenContext = {};
  /**
   * Whether the user has lost their last club, or their clubs could not be read. They return to the app as soon as a club
   * is open to them.
   */
  private wasShutOut = false;

  /** Why the clubs and leagues of the user could not be read, or undefined. */
  readonly failure: () => string | undefined;
  /** Whether the clubs and leagues of the user are being read. */
  readonly isReading: () => boolean;
  /**
   * Resolves when the clubs and leagues of the user are known. Fails if they can't be read, or if the user has left. Calls
   * `refused` once, if a refused read is retried.
   */
  readonly whenRead: (refused?: () => void) => Promise<UserAccess>;

  constructor() {
    const read = inject(FirebaseReadService);
    const support = inject(SupportSessionService);
    const { currentUser } = inject(CurrentUserService);
    const userId = computed(() => currentUser()?.id);
    const sourceFor = (id?: string) => {
      if (!read.isConfigured()) return read.followDemoAccess();
      if (id) lastAnswers.cacheFor(id);
      const session = support.active() ? support.session() : null;
      if (session) return read.followSupportedClub(session.clubId);
      return id ? read.followUserAccess(id) : undefined;
    };
    const answer = liveAnswer<UserAccess>(() => {
      const isRepeated = this.repeats() > 0;
      const id = userId();
      const start = sourceFor(id);
      if (!start) return undefined;
      const take = (access: UserAccess) => userId() === id && this.context.take(access);
      const source: LiveSource<UserAccess, Error> = (found, failed) =>
        start((access) => (take(access), found(access)), failed);
      return isRepeated ? fromServer(source) : source;
    });
    this.failure = () => failureOf(answer());
    this.isReading = () => answer() === undefined;
    this.whenRead = (refused) =>
      new Promise((resolve, reject) => {
        let isRefusalTold = false;
        // Effects run in the order of their creation, so this one never sees the answer for an earlier user.
        const watch = effect(
          () => {
            const access = answer();
            if (access === undefined && userId()) {
              if (!isRefusalTold && awaitsRows()) {
                isRefusalTold = true;
                untracked(() => refused?.());
              }
              return;
            }
            if (access && !(access instanceof LoadFailure)) resolve(access);
            else reject(access?.cause ?? new CodedError('user-mismatch'));
            watch.destroy();
          },
          { injector: this.injector },
        );
      });
    effect(() => {
      const open = this.context.open();
      if (!this.context.isKnown()) [this.last, this.wasShutOut] = [{}, false];
      // The club may open again before the navigation that leaves it ends.
      else if (this.router.currentNavigation()) this.wasShutOut ||= untracked(() => this.isShutOut(open));
      else untracked(() => this.leaveClosedPage(open));
    });
  }

  /** Asks the server for the clubs and leagues again, and restarts what has failed. */
  readonly readAgain = (): void => this.repeats.update((count) => count + 1);

  /**
   * Whether a club or a league is open to the user, as `isOpen` sees it in the context. Asks the server before it returns
   * false: the context can be that of an earlier run, or from before the phone slept.
   */
  async confirms(isOpen: () => boolean): Promise<boolean> {
    await whenTrue(() => isOpen() || !(awaitsAnswers() || showsLastAnswers()), this.injector);
    if (!untracked(isOpen)) {
      this.readAgain();
      await untilConnected(() => this.whenRead());
    }
    return untracked(isOpen);
  }

  private leaveClosedPage(open: OpenContext): void {
    const isClosed = this.isClosed(this.last);
    this.last = open;
    const isOut = !open.club && !open.league;
    const { url } = this.router;
    let page = url;
    if (url.startsWith('/app')) {
      const isAdmin = this.rights.canAccessAdmin();
      // The open page may show the closed league.
      page = pageFor(open, isClosed && !(isAdmin && url.startsWith('/app/admin')) ? '/app/home' : url, isAdmin);
    } else if (this.wasShutOut && !isOut && url.startsWith('/select-league')) {
      page = '/app/home';
    }
    // New users are also without a club, but look for one themselves.
    this.wasShutOut = isOut && (this.wasShutOut || page !== url || this.isShutOut(open));
    if (page !== url) void this.pages.navigateRoot(page, { animated: false });
  }

  private isShutOut({ club, league }: OpenContext): boolean {
    return !club && !league && (this.context.access().clubs.length > 0 || this.failure() !== undefined);
  }

  private isClosed({ club, league }: OpenContext): boolean {
    const { clubs, leagues, former = [] } = this.context.access();
    if (league) return ![...leagues, ...former].some(({ id }) => id === league.id);
    return club !== undefined && !clubs.some((known) => known.id === club.id && isSelectableClub(known));
  }
}
