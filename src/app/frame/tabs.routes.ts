import type { Type } from '@angular/core';
import type { Route, Routes } from '@angular/router';

import { withTranslations } from '../i18n/static-ui/translations';
import { adminRouteGuard } from './admin-route.guard';
import { TabsPage } from './tabs.page';

/** Loads the page's script while the guards run. */
const page = (path: string, load: () => Promise<Type<unknown>>): Route => ({
  path,
  canMatch: [
    () => {
      // Ignore an error here: the router loads the page again and reports it.
      load().catch(() => undefined);
      return true;
    },
  ],
  loadComponent: load,
});

export const routes: Routes = [
  {
    path: '',
    component: TabsPage,
    children: [
      {
        ...page('admin', () =>
          withTranslations(
            import('../admin/admin-dashboard/admin-dashboard.page').then(
              ({ AdminDashboardPage }) => AdminDashboardPage,
            ),
          ),
        ),
        canActivate: [adminRouteGuard],
      },
      page('home', () => import('../league/home/home.page').then(({ HomePage }) => HomePage)),
      page('aulas', () => import('../activities/training/training.page').then(({ TrainingPage }) => TrainingPage)),
      page('transmissoes', () =>
        import('../activities/broadcasts/broadcasts.page').then(({ BroadcastsPage }) => BroadcastsPage),
      ),
      page('league', () => import('../league/league/league.page').then(({ LeaguePage }) => LeaguePage)),
      { path: 'league/division/:divisionId', pathMatch: 'full', redirectTo: 'league' },
      page('league/division/:divisionId/match/:matchId', () =>
        import('../league/match-detail/match-detail.page').then(({ MatchDetailPage }) => MatchDetailPage),
      ),
      page('chats', () => import('../chat/chats/chats.page').then(({ ChatsPage }) => ChatsPage)),
      page('profile', () => import('../profile/profile.page').then(({ ProfilePage }) => ProfilePage)),
      { path: '', pathMatch: 'full', redirectTo: 'home' },
    ],
  },
];
