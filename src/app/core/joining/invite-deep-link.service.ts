import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { App } from '@capacitor/app';
import { Capacitor } from '@capacitor/core';

import { toInternalRoute } from './app-link.rules';

/** Opens deep links in the installed app. */
@Injectable({ providedIn: 'root' })
export class InviteDeepLinkService {
  private readonly router = inject(Router);
  private initialized = false;

  readonly toInternalRoute = toInternalRoute;

  initialize(): void {
    if (this.initialized) return;
    this.initialized = true;
    if (!Capacitor.isNativePlatform()) return;
    void App.addListener('appUrlOpen', ({ url }) => {
      const route = this.toInternalRoute(url);
      if (route) void this.router.navigateByUrl(route);
    });
  }
}
