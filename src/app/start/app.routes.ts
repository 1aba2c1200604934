import { inject } from '@angular/core';
import { Router, type CanActivateFn, type Routes } from '@angular/router';

import { withTranslations } from '../i18n/static-ui/translations';
import { ClubJoinRequestService } from '../core/joining/club-join-request.service';
import { FirebaseAuthService } from '../core/session/firebase-auth.service';
import { appContextGuard, platformSuperAdminGuard, signedInGuard } from './guards';
import { isPlatformAdminHost } from '../core/start/platform-context';
import { beginsAtHome } from './remembered-page';
import { whenOpen } from '../core/start/when-open';

const loginPage = () => import('../auth/login/login.page').then((page) => page.LoginPage);
const inviteLandingPage = () =>
  import('../auth/invite-landing/invite-landing.page').then((page) => page.InviteLandingPage);
const supportEntryPage = () =>
  withTranslations(
    import('../platform/platform-support-entry/platform-support-entry.page').then(
      (page) => page.PlatformSupportEntryPage,
    ),
  );

/** Opens the last league, or else the sign-in page. On the platform's host, opens its clubs. */
const rootRedirectGuard: CanActivateFn = () => {
  const router = inject(Router);
  if (isPlatformAdminHost()) return router.parseUrl('/platform/clubs');
  if (router.navigated || !beginsAtHome()) return router.parseUrl('/auth/login');
  void claimClubs(whenOpen(router), inject(FirebaseAuthService), inject(ClubJoinRequestService));
  return router.parseUrl('/app/home');
};

/** Lets the server update the user's clubs, as after a sign-in, but only after the first page is open. */
async function claimClubs(
  open: Promise<void>,
  auth: FirebaseAuthService,
  joining: ClubJoinRequestService,
): Promise<void> {
  await open;
  if (await auth.waitForInitialAuthUser()) await joining.bringClubsUpToDate();
}

export const appRoutes: Routes = [
  { path: '', pathMatch: 'full', canActivate: [rootRedirectGuard], loadComponent: loginPage },
  {
    path: 'platform/login',
    loadComponent: () =>
      withTranslations(import('../platform/platform-login/platform-login.page').then((page) => page.PlatformLoginPage)),
  },
  {
    path: 'platform/clubs',
    canActivate: [platformSuperAdminGuard],
    loadComponent: () =>
      withTranslations(import('../platform/platform-clubs/platform-clubs.page').then((page) => page.PlatformClubsPage)),
  },
  { path: 'invite', loadComponent: inviteLandingPage },
  { path: 'invite/:code', loadComponent: inviteLandingPage },
  { path: 'auth/login', loadComponent: loginPage },
  {
    path: 'auth/action',
    loadComponent: () => import('../auth/password-action/password-action.page').then((page) => page.PasswordActionPage),
  },
  {
    path: 'auth/verify-email',
    loadComponent: () => import('../auth/verify-email/verify-email.page').then((page) => page.VerifyEmailPage),
  },
  { path: 'support/:sessionId/:handoffCode', loadComponent: supportEntryPage },
  { path: 'support/:sessionId', loadComponent: supportEntryPage },
  {
    path: 'select-league',
    canActivate: [signedInGuard],
    loadComponent: () => import('../auth/select-league/select-league.page').then((page) => page.SelectLeaguePage),
  },
  {
    path: 'app',
    canActivate: [signedInGuard],
    // As a child, this guard runs after the first one and uses its result.
    children: [
      {
        path: '',
        canActivate: [appContextGuard],
        loadChildren: () => import('../frame/tabs.routes').then((tabs) => tabs.routes),
      },
    ],
  },
  { path: '**', canActivate: [rootRedirectGuard], loadComponent: loginPage },
];
