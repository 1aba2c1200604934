import { inject, Injector, runInInjectionContext } from '@angular/core';
import { Router, type CanActivateFn, type UrlTree } from '@angular/router';

import { remembersSignIn } from '../core/connection/backend-connection';
import { judgeFailure } from '../core/connection/failure.rules';
import { untilConnected } from '../core/connection/retries';
import { ClubContextService } from '../core/selection/club-context.service';
import { ClubJoinRequestService } from '../core/joining/club-join-request.service';
import { CurrentUserService } from '../core/session/current-user.service';
import { DocumentStore } from '../core/data/document-store';
import { requiresEmailVerification } from '../core/session/email-verification.rules';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { GlobalAdminAccessService } from '../core/rights/global-admin-access.service';
import { getLeagueClubId } from '../core/selection/league-club.rules';
import { LeagueContextService } from '../core/selection/league-context.service';
import { pageFor } from '../core/selection/open-context.rules';
import { SupportSessionService } from '../core/session/support-session.service';
import { UserProfileBootstrapService } from '../core/session/user-profile-bootstrap.service';
import { isArriving } from '../core/start/arrival';
import { storeAskedAddress } from '../core/start/asked-address';
import { refreshClubAndLeagueContext } from '../core/start/club-and-league-context';
import { LiveContextService } from '../core/start/live-context';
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
    inject(LiveContextService),
    inject(LeagueContextService),
    inject(ClubContextService),
    inject(SupportSessionService),
    inject(ClubJoinRequestService),
  ] as const;
  const openRemembered = rememberedStart();
  const injector = inject(Injector);
  const splash = inject(StartupSplashService);
  if (!auth.isConfigured()) return true;
  // The SDK signs the user out at the start if the email address or password was changed on another device.
  const wasSignedIn = remembersSignIn();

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
          storeAskedAddress(url);
          return router.createUrlTree(['/auth/verify-email'], { queryParams: { returnUrl: url } });
        }
        await untilConnected(() => refreshClubAndLeagueContext(user.uid, ...context));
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
    storeAskedAddress(url);
    return router.parseUrl(wasSignedIn && !uid && !signedIn ? '/auth/login?session=ended' : '/auth/login');
  }
  /** Runs both guards. Angular doesn't run `appContextGuard` again for a page that is already open. */
  async function checkWithContext(): Promise<true | UrlTree> {
    const verdict = await check();
    return verdict === true ? runInInjectionContext(injector, () => openContext(router.url)) : verdict;
  }
  return (await openRemembered(url, checkWithContext)) || splash.stayFor(check());
};

/** Redirects users without a league to a page where they can find one. */
export const appContextGuard: CanActivateFn = (_route, { url }) => openContext(url);

function openContext(url: string): true | UrlTree {
  const access = inject(GlobalAdminAccessService);
  const clubs = inject(ClubContextService);
  const leagues = inject(LeagueContextService);
  const support = inject(SupportSessionService);
  const router = inject(Router);

  const { open } = leagues.context;
  const session = support.session();
  if (session && support.active()) {
    if (getLeagueClubId(open().league) === session.clubId) return true;
    leagues.clearSelectedLeague();
    return url.startsWith('/app/admin') || router.parseUrl('/app/admin');
  }
  // Mails link to the club that they are about, which may not be the one that is open.
  clubs.selectClubById(router.parseUrl(url).queryParamMap.get('clubId') ?? '');
  const page = pageFor(open(), url, access.canAccessAdmin());
  return page === url || router.parseUrl(page);
}
