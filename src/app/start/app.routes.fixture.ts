import { Component } from '@angular/core';
import type { Routes } from '@angular/router';

import { appRoutes } from './app.routes';

@Component({ selector: 'app-blank', template: '' })
class BlankPage {}

const withBlankPages = (routes: Routes): Routes =>
  routes.map(({ loadComponent, loadChildren, children, ...route }) => ({
    ...route,
    ...(loadComponent && { component: BlankPage }),
    ...(children && { children: withBlankPages(children) }),
    ...(loadChildren && {
      children: [
        { path: '', pathMatch: 'full', component: BlankPage },
        { path: '**', component: BlankPage },
      ],
    }),
  }));

export const routesWithBlankPages = withBlankPages(appRoutes);
