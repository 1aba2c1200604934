import { ErrorHandler, inject, type ApplicationConfig } from '@angular/core';
import {
  provideRouter,
  RouteReuseStrategy,
  withComponentInputBinding,
  withNavigationErrorHandler,
} from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { iosTransitionAnimation } from '@ionic/core/components';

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
  provideIonic({
    // The app looks the same on all platforms, so that only one look needs testing.
    mode: 'ios',
    useSetInputAPI: true,
    // `registerNativeBackButtonHandler` handles the back button. Ionic would navigate back a second time.
    hardwareBackButton: false,
    animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
    // Ionic would request this animation when the first page opens, which then stays invisible on a dead line.
    navAnimation: iosTransitionAnimation,
  }),
  provideRouter(
    appRoutes,
    withComponentInputBinding(),
    withNavigationErrorHandler((failed) => inject(NewReleaseService).recover(failed)),
  ),
];
