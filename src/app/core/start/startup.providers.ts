import { inject, type ApplicationConfig } from '@angular/core';
import {
  provideRouter,
  RouteReuseStrategy,
  withComponentInputBinding,
  withNavigationErrorHandler,
} from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';

import { judgeFailure } from '../connection/failure.rules';
import { failureText } from '../connection/failure-text';
import { DialogsService } from '../../shared/dialogs.service';
import { appRoutes } from './app.routes';
import { provideIonic } from './ionic.providers';

/** Pages load when they are first opened: without a connection a tap on one would otherwise do nothing at all. */
function tellFailedPage({ error }: { readonly error: unknown }): void {
  if (judgeFailure(error).kind === 'download') void inject(DialogsService).toast(failureText(error));
}

export const startupProviders: ApplicationConfig['providers'] = [
  { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
  // One look everywhere, so that one app is tested and not two.
  // The device's back button is ours alone: the kit would take a second step back on the same press.
  provideIonic({ mode: 'ios', useSetInputAPI: true, hardwareBackButton: false }),
  provideRouter(appRoutes, withComponentInputBinding(), withNavigationErrorHandler(tellFailedPage)),
];
