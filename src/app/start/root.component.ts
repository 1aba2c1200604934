import { ApplicationRef, Component, inject, Injector } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { Capacitor } from '@capacitor/core';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';

import { InviteDeepLinkService } from '../core/joining/invite-deep-link.service';
import { LeagueBrandingService } from '../core/selection/league-branding.service';
import { FocusService } from '../shared/focus/focus.service';
import { tellOfLateRows } from '../shared/late-rows';
import { offerReadyPage } from '../shared/ready-page';
import { NewReleaseService } from '../shared/new-release/new-release.service';
import { followPages } from '../core/start/ready-page';
import { isPlatformContext } from '../core/start/platform-context';
import { DocumentStore } from '../core/data/document-store';
import { whenOpen } from '../core/start/when-open';
import { leaveWithUser } from './session-end';
import { StartupSplashComponent } from './startup-splash.component';
import { StartupSplashService } from '../core/start/startup-splash.service';

@Component({
  selector: 'app-root',
  imports: [IonApp, IonRouterOutlet, StartupSplashComponent],
  template: `
    <ion-app>
      @if (splash.visible()) {
        <app-startup-splash [leaving]="splash.leaving()" [waitingLong]="splash.waitingLong()" />
      }
      <ion-router-outlet [animated]="!splash.visible()" />
    </ion-app>
  `,
  // Updates the form before Enter submits it: browsers ignore Enter while the submit button is disabled.
  host: { '(document:keydown.enter)': 'app.tick()' },
})
export class RootComponent {
  protected readonly app = inject(ApplicationRef);
  protected readonly splash = inject(StartupSplashService);

  constructor() {
    const links = inject(InviteDeepLinkService);
    const injector = inject(Injector);
    const router = inject(Router);
    // Applies the colours of the selected league on every page.
    inject(LeagueBrandingService);
    inject(FocusService);
    inject(NewReleaseService).follow();
    tellOfLateRows();
    followPages();
    offerReadyPage();
    const isPlatform = isPlatformContext();

    router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      // The sign-in page dismisses the splash itself, once it knows whether the user is signed in.
      const isElsewhere = event instanceof NavigationEnd && !isLoginPath(event.urlAfterRedirects);
      // The platform's pages show the splash only while they load, without a minimum time.
      if (isElsewhere) void this.splash.dismiss(isPlatform ? 0 : undefined);
    });
    const documents = inject(DocumentStore);
    void whenOpen(router)
      .then(() => documents.deleteLeftCache())
      .catch((error: unknown) => console.error('Failed to delete cached documents:', error));
    if (isPlatform) return;
    leaveWithUser();
    links.initialize();
    if (Capacitor.isNativePlatform()) void followPushes(injector);
    if (Capacitor.getPlatform() === 'android') void import('./camera').then(({ offerCamera }) => offerCamera(injector));
  }
}

/** Only phone apps receive push messages, so browsers don't load this code. */
async function followPushes(injector: Injector): Promise<void> {
  const { PushNotificationService } = await import('../domain/push/push-notification.service');
  injector.get(PushNotificationService).initialize();
}

const isLoginPath = (url: string): boolean => url.split(/[?#]/, 1)[0] === '/auth/login';
