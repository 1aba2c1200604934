import type { Type } from '@angular/core';
import type { Route, Routes } from '@angular/router';

import { adminRouteGuard } from './admin-route.guard';
import { pages } from './pages';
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
      { ...page('admin', pages.admin), canActivate: [adminRouteGuard] },
      page('home', pages.home),
      page('aulas', pages.aulas),
      page('transmissoes', pages.transmissoes),
      page('league', pages.league),
      { path: 'league/division/:divisionId', pathMatch: 'full', redirectTo: 'league' },
      page('league/division/:divisionId/match/:matchId', () =>
        import('../league/match-detail/match-detail.page').then(({ MatchDetailPage }) => MatchDetailPage),
      ),
      page('chats', pages.chats),
      page('profile', pages.profile),
      { path: '', pathMatch: 'full', redirectTo: 'home' },
    ],
  },
];
