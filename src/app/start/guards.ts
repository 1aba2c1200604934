import { inject, Injector, runInInjectionContext } from '@angular/core';
import { Router, type CanActivateFn, type UrlTree } from '@angular/router';

import { judgeFailure } from '../core/connection/failure.rules';
import { untilConnected } from '../core/connection/until-connected';
import { ClubContextService } from '../core/selection/club-context.service';
import { ClubJoinRequestService } from '../core/joining/club-join-request.service';
import { CurrentUserService } from '../core/session/current-user.service';
import { DocumentStore } from '../core/data/document-store';
import { FirebaseReadService } from '../core/data/firebase-read.service';
import { lastAnswers } from '../core/data/last-answers';
import { requiresEmailVerification } from '../core/session/email-verification.rules';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { GlobalAdminAccessService } from '../core/rights/global-admin-access.service';
import { getLeagueClubId } from '../core/selection/league-club.rules';
import { LeagueContextService } from '../core/selection/league-context.service';
import { SupportSessionService } from '../core/session/support-session.service';
import { UserProfileBootstrapService } from '../core/session/user-profile-bootstrap.service';
import { isArriving } from '../core/start/arrival';
import { keepAskedAddress } from '../core/start/asked-address';
import {
  ensureAccessibleClubsLoaded,
  refreshClubAndLeagueContext,
  resolveAccessibleLeague,
} from '../core/start/club-and-league-context';
import { runWithProfileBootstrapRetry } from '../core/start/profile-bootstrap-retry';
import { rememberedStart } from './remembered-start';
import { StartupSplashService } from '../core/start/startup-splash.service';

// Inject services before the first `await`: afterwards there is no injection context.

export const platformSuperAdminGuard: CanActivateFn = async () => {
  const auth = inject(FirebaseAuthService);
  const router = inject(Router);
  const splash = inject(StartupSplashService);
  const readToken = async () => {
    const user = await auth.waitForInitialAuthUser();
    return user && untilConnected(() => user.getIdTokenResult(true));
  };
  try {
    const token = await splash.stayFor(readToken());
    if (token?.claims['platformRole'] === 'platform_super_admin') return true;
    return router.parseUrl(token ? '/platform/login?denied=1' : '/platform/login');
  } catch (error) {
    // If a script did not load, the user may still have access: show the error instead of the sign-in page.
    if (judgeFailure(error).kind === 'download') throw error;
    return router.parseUrl('/platform/login');
  }
};

/** Admits signed-in users, after loading their profile, clubs and leagues. */
export const signedInGuard: CanActivateFn = async (_route, { url }) => {
  const auth = inject(FirebaseAuthService);
  const bootstrap = inject(UserProfileBootstrapService);
  const currentUser = inject(CurrentUserService);
  const router = inject(Router);
  const documents = inject(DocumentStore);
  const context = [
    inject(FirebaseReadService),
    inject(LeagueContextService),
    inject(ClubContextService),
    inject(SupportSessionService),
    inject(ClubJoinRequestService),
  ] as const;
  const openRemembered = rememberedStart();
  const injector = inject(Injector);
  const splash = inject(StartupSplashService);
  if (!auth.isConfigured()) return true;

  async function check(): Promise<true | UrlTree> {
    // Load the database code while the sign-in is restored.
    documents.prepare();

    let uid: string | undefined;
    try {
      const user = auth.getCurrentFirebaseUser() ?? (await auth.waitForInitialAuthUser());
      if (user && isArriving(user.uid)) return true;
      if (user) {
        uid = user.uid;
        const profile = await untilConnected(() =>
          runWithProfileBootstrapRetry(
            user,
            (current) => bootstrap.bootstrapFromFirebaseUser(current),
            (current) => auth.refreshAccessToken(current),
          ),
        );
        if (requiresEmailVerification(user, profile)) {
          keepAskedAddress(url);
          return router.createUrlTree(['/auth/verify-email'], { queryParams: { returnUrl: url } });
        }
        lastAnswers.keepFor(uid);
        const isStillHere = () => auth.getCurrentFirebaseUser()?.uid === uid;
        await untilConnected(() => refreshClubAndLeagueContext(user.uid, ...context, isStillHere));
        return true;
      }
    } catch (error) {
      // If a script did not load, the user may still have access: show the error instead of the sign-in page.
      if (judgeFailure(error).kind === 'download') throw error;
      console.error('Failed to open the signed-in user:', error);
    }
    // Keep the profile if another user has signed in meanwhile.
    const signedIn = auth.getCurrentFirebaseUser()?.uid;
    if (!signedIn || signedIn === uid) currentUser.clearCurrentUser();
    keepAskedAddress(url);
    return router.parseUrl('/auth/login');
  }
  /** Runs both guards. Angular doesn't run `appContextGuard` again for a page that is already open. */
  async function checkWithContext(): Promise<true | UrlTree> {
    const verdict = await check();
    return verdict === true ? runInInjectionContext(injector, () => openContext(router.url)) : verdict;
  }
  return (await openRemembered(url, checkWithContext)) || splash.stayFor(check());
};

/** Selects a league or a club, or redirects to a page where the user can find one. */
export const appContextGuard: CanActivateFn = (_route, { url }) => openContext(url);

async function openContext(url: string): Promise<true | UrlTree> {
  const read = inject(FirebaseReadService);
  const access = inject(GlobalAdminAccessService);
  const leagues = inject(LeagueContextService);
  const clubs = inject(ClubContextService);
  const support = inject(SupportSessionService);
  const userId = inject(CurrentUserService).currentUser()?.id ?? '';
  const router = inject(Router);
  const injector = inject(Injector);
  const isAdminPath = url.startsWith('/app/admin');
  const isPlayerPath = ['/app/home', '/app/chats', '/app/profile'].some((path) => url.startsWith(path));

  const selected = leagues.selectedLeague();
  const session = support.session();
  if (session && support.active()) {
    if (selected && getLeagueClubId(selected) === session.clubId) return true;
    leagues.clearSelectedLeague();
    return isAdminPath || router.parseUrl('/app/admin');
  }
  if (selected) {
    clubs.selectClubForLeague(selected);
    return true;
  }

  const league = await resolveAccessibleLeague(leagues, userId, read, clubs.selectedClub()?.id);
  if (league) {
    leagues.selectLeague(league);
    clubs.selectClubForLeague(league);
    await ensureLeagueFresh(injector, league.id);
    return true;
  }

  leagues.clearSelectedLeague();
  await ensureAccessibleClubsLoaded(userId, read, clubs);
  const isAdmin = access.canAccessAdmin();
  const hasClub = clubs.selectedClub() !== null;
  if ((isAdminPath && isAdmin) || (isPlayerPath && hasClub)) return true;
  if (isAdmin) return router.parseUrl('/app/admin');
  return router.parseUrl(hasClub ? '/app/home' : '/select-league?discover=1');
}

/** Loads the league's data. The service is imported on demand, because its code is large. */
async function ensureLeagueFresh(injector: Injector, leagueId: string): Promise<void> {
  try {
    const { LeagueDataSyncService } = await import('../domain/league-sync/league-data-sync.service');
    await injector.get(LeagueDataSyncService).ensureLeagueFresh(leagueId, { maxAgeMs: 180_000 });
  } catch (error) {
    // At the start of the app, continue without the data: an error would leave an empty screen.
    if (injector.get(Router).navigated) throw error;
    console.error('Failed to load the selected league:', error);
  }
}
