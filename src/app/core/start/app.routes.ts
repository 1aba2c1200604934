import type { Routes } from '@angular/router';

const loginPage = () => import('../../auth/login/login.page').then((page) => page.LoginPage);
const inviteLandingPage = () =>
  import('../../auth/invite-landing/invite-landing.page').then((page) => page.InviteLandingPage);
const supportEntryPage = () =>
  import('../../platform/platform-support-entry/platform-support-entry.page').then(
    (page) => page.PlatformSupportEntryPage,
  );

export const appRoutes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'auth/login' },
  {
    path: 'platform/login',
    loadComponent: () =>
      import('../../platform/platform-login/platform-login.page').then((page) => page.PlatformLoginPage),
  },
  {
    path: 'platform/clubs',
    loadComponent: () =>
      import('../../platform/platform-clubs/platform-clubs.page').then((page) => page.PlatformClubsPage),
  },
  { path: 'invite', loadComponent: inviteLandingPage },
  { path: 'invite/:code', loadComponent: inviteLandingPage },
  { path: 'auth/login', loadComponent: loginPage },
  {
    path: 'auth/action',
    loadComponent: () =>
      import('../../auth/password-action/password-action.page').then((page) => page.PasswordActionPage),
  },
  {
    path: 'auth/verify-email',
    loadComponent: () => import('../../auth/verify-email/verify-email.page').then((page) => page.VerifyEmailPage),
  },
  { path: 'support/:sessionId/:handoffCode', loadComponent: supportEntryPage },
  { path: 'support/:sessionId', loadComponent: supportEntryPage },
  {
    path: 'select-league',
    loadComponent: () => import('../../auth/select-league/select-league.page').then((page) => page.SelectLeaguePage),
  },
  { path: 'app', loadChildren: () => import('../../league/tabs.routes').then((tabs) => tabs.routes) },
  { path: '**', redirectTo: 'auth/login' },
];
