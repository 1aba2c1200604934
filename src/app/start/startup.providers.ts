import { ErrorHandler, inject, type ApplicationConfig } from '@angular/core';
import {
  provideRouter,
  RouteReuseStrategy,
  withComponentInputBinding,
  withNavigationErrorHandler,
} from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';

import { FETCH_HOME } from '../core/start/fetch-home';
import { appRoutes } from './app.routes';
import { provideIonic } from './ionic.providers';
import { fetchHome } from './remembered-page';
import { MissingPartsHandler } from './missing-parts';
import { NewReleaseService } from '../shared/new-release/new-release.service';

export const startupProviders: ApplicationConfig['providers'] = [
  { provide: ErrorHandler, useClass: MissingPartsHandler },
  { provide: FETCH_HOME, useValue: fetchHome },
  { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
  // One look everywhere, so that one app is tested and not two.
  // The device's back button is ours alone: the kit would take a second step back on the same press.
  provideIonic({
    mode: 'ios',
    useSetInputAPI: true,
    hardwareBackButton: false,
    // Pages slide for those who have not asked their device for less of it.
    animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
  }),
  provideRouter(
    appRoutes,
    withComponentInputBinding(),
    withNavigationErrorHandler((failed) => inject(NewReleaseService).recover(failed)),
  ),
];
