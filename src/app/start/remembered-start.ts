import { ApplicationRef, effect, inject, Injector, untracked } from '@angular/core';
import { NavigationEnd, Router, type UrlTree } from '@angular/router';
import { filter, firstValueFrom } from 'rxjs';

import { untilConnected } from '../core/connection/retries';
import { DocumentStore } from '../core/data/document-store';
import type { LeagueDataSyncService } from '../domain/league-sync/league-data-sync.service';
import { lastAnswers } from '../core/data/last-answers';
import { GlobalAdminAccessService } from '../core/rights/global-admin-access.service';
import { LeagueContextService } from '../core/selection/league-context.service';
import { CurrentUserService } from '../core/session/current-user.service';
import { SupportSessionService } from '../core/session/support-session.service';
import { pause } from '../core/tools/time';
import { showLastVisit } from '../core/start/last-visit';
import { StartupSplashService } from '../core/start/startup-splash.service';

/** Requests to the backend wait until the page shows, but not longer than this. */
const longestStart = 4000;
/** The longest wait for an animation frame: hidden windows have none. */
const longestFrame = 500;

/**
 * Opens the first page with cached data of the user's league. The backend is asked when the page shows. Its answers
 * update the page, and a user who may no longer open it is sent to the URL that `check` returns.
 */
export function rememberedStart(): (url: string, check: () => Promise<true | UrlTree>) => Promise<boolean> {
  const injector = inject(Injector);
  const app = inject(ApplicationRef);
  const router = inject(Router);
  const documents = inject(DocumentStore);
  const splash = inject(StartupSplashService);
  const user = inject(CurrentUserService).currentUser();
  const leagues = inject(LeagueContextService);
  const support = inject(SupportSessionService);
  const access = inject(GlobalAdminAccessService);

  async function confirm(check: () => Promise<true | UrlTree>): Promise<void> {
    // Hide the splash in the same frame in which the page shows. Requests to the backend start after that frame.
    const shown = pageShows().then(() => {
      splash.dismissImmediately();
      app.tick();
    });
    await atMost(longestStart, shown);
    await atMost(longestFrame, nextFrame());
    // The league page also shows the other divisions, so read them from the cache, too.
    if (router.url.startsWith('/app/league'))
      await fromMemory((sync, leagueId) => sync.ensureActiveSeasonOverviewFresh(leagueId));
    lastAnswers.close();
    documents.prepare();
    // Load current data while `check` runs: on a slow connection, one after the other would take twice as long.
    refresh().catch(() => undefined);
    const verdict = await check();
    if (verdict !== true) {
      await router.navigateByUrl(verdict);
      return;
    }
    if (leagues.selectedLeague()) {
      // While offline, the user continues with cached data.
      await untilConnected(() =>
        refresh().catch((failure: unknown) => {
          showLastVisit(false);
          throw failure;
        }),
      );
      if (!access.isLeagueAdmin()) await leaveDashboard();
    }
  }

  const leaveDashboard = async () => {
    if (router.url.startsWith('/app/admin')) await router.navigateByUrl('/app/home');
  };

  async function pageShows(): Promise<void> {
    await firstValueFrom(router.events.pipe(filter((event) => event instanceof NavigationEnd)));
    await unveiled();
  }

  const hasAllDivisions = () => /^\/app\/(league|admin)\b/.test(router.url);

  async function withLeague(read: (sync: LeagueDataSyncService, leagueId: string) => Promise<void>): Promise<void> {
    const { LeagueDataSyncService } = await import('../domain/league-sync/league-data-sync.service');
    await read(injector.get(LeagueDataSyncService), leagues.selectedLeague()?.id ?? '');
  }

  /** Reads cached data. Errors are ignored: `check` sends away a user who may no longer read the league. */
  const fromMemory = (read: Parameters<typeof withLeague>[0]) =>
    Promise.race([withLeague(read).catch(() => undefined), lastAnswers.whenPainted(), pause(longestStart)]);

  const refresh = () =>
    withLeague((sync, leagueId) =>
      hasAllDivisions()
        ? sync.ensureActiveSeasonOverviewFresh(leagueId, { silent: true })
        : sync.ensureLeagueFresh(leagueId, { silent: true }),
    );

  return async (url, check) => {
    const isFirstPage = !router.navigated && url.startsWith('/app/');
    const isSettled = user !== null && !user.emailVerificationRequired && !support.session();
    if (!isFirstPage || !isSettled || !lastAnswers.open(user.id)) return false;
    // Starts the live query of the user's clubs and leagues, which begins with the cached answer.
    app.tick();
    if (!leagues.selectedLeague()) {
      lastAnswers.close();
      return false;
    }
    // Read the cached league before the page opens, so that it renders only once. The dashboard needs all divisions,
    // other pages just one.
    await fromMemory((sync, leagueId) =>
      url.startsWith('/app/admin') ? sync.ensureActiveSeasonOverviewFresh(leagueId) : sync.ensureLeagueFresh(leagueId),
    );
    showLastVisit(true);
    const confirmed = confirm(check)
      .catch((error: unknown) => console.error('Failed to bring the first page up to date:', error))
      .finally(() => {
        lastAnswers.close();
        showLastVisit(false);
      });
    let wasAdmin = false;
    const watch = effect(
      () => {
        const isAdmin = access.isLeagueAdmin();
        wasAdmin ||= isAdmin;
        // Without a league, the page would offer to create one. Hide it until the user's leagues are known.
        if (leagues.availableLeagues().length === 0) untracked(() => void splash.comeBackFor(confirmed));
        // Leave the dashboard at once: loading the whole league can take seconds.
        else if (wasAdmin && !isAdmin) void untracked(leaveDashboard);
      },
      { injector },
    );
    void confirmed.then(() => watch.destroy());
    return true;
  };
}

/** Resolves when Ionic shows the page: it hides a new page until just before its first frame. */
function unveiled(): Promise<void> {
  const isVeiled = () => document.querySelector('.ion-page-invisible') !== null;
  return new Promise((resolve) => {
    const observer = new MutationObserver(() => {
      if (isVeiled()) return;
      observer.disconnect();
      resolve();
    });
    if (isVeiled()) observer.observe(document.body, { subtree: true, attributeFilter: ['class'] });
    else resolve();
  });
}

const atMost = (milliseconds: number, work: Promise<unknown>) => Promise.race([work, pause(milliseconds)]);

const nextFrame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
