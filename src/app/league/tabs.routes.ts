/*
 * Places the pages of the app inside the tab shell and loads the code of each page only when its
 * route is opened. The empty child path leads to home, and the admin page has a guard of its own.
 */
import type { Routes } from '@angular/router';

import { adminRouteGuard } from './tabs/admin-route.guard';
import { TabsPage } from './tabs/tabs.page';

export const routes: Routes = [
  {
    path: '',
    component: TabsPage,
    children: [
      {
        path: 'admin',
        canActivate: [adminRouteGuard],
        loadComponent: () =>
          import('../admin/admin-dashboard/admin-dashboard.page').then((page) => page.AdminDashboardPage),
      },
      { path: 'home', loadComponent: () => import('./home/home.page').then((page) => page.HomePage) },
      {
        path: 'aulas',
        loadComponent: () => import('../activities/training/training.page').then((page) => page.TrainingPage),
      },
      {
        path: 'transmissoes',
        loadComponent: () => import('../activities/broadcasts/broadcasts.page').then((page) => page.BroadcastsPage),
      },
      { path: 'league', loadComponent: () => import('./league/league.page').then((page) => page.LeaguePage) },
      { path: 'league/division/:divisionId', pathMatch: 'full', redirectTo: 'league' },
      {
        path: 'league/division/:divisionId/match/:matchId',
        // The redirect above begins with the same segments but needs pathMatch "full" to let this
        // route work. As a prefix match it would also catch the longer address and send every
        // match link to the league page.
        loadComponent: () => import('./match-detail/match-detail.page').then((page) => page.MatchDetailPage),
      },
      { path: 'chats', loadComponent: () => import('../chat/chats/chats.page').then((page) => page.ChatsPage) },
      { path: 'profile', loadComponent: () => import('../auth/profile/profile.page').then((page) => page.ProfilePage) },
      { path: '', pathMatch: 'full', redirectTo: 'home' },
    ],
  },
];
