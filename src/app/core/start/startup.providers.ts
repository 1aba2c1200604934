import { type ApplicationConfig } from '@angular/core';
import { provideRouter, RouteReuseStrategy, withComponentInputBinding } from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { provideIonicAngular } from '@ionic/angular/provide';

import { appRoutes } from './app.routes';

export const startupProviders: ApplicationConfig['providers'] = [
  { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
  // One look everywhere, so that one app is tested and not two.
  provideIonicAngular({ mode: 'ios', useSetInputAPI: true }),
  provideRouter(appRoutes, withComponentInputBinding()),
];
