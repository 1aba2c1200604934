import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { IonTabButton } from '@ionic/angular/ion-tab-button';
import { IonTabs } from '@ionic/angular/ion-tabs';
import { NavController } from '@ionic/angular/nav-controller';
import { chatbubblesOutline, homeOutline, personCircleOutline, settingsOutline, trophyOutline } from 'ionicons/icons';

import { LeagueUiTextService } from '../i18n/league-ui-text.service';
import { badgeCount } from '../shared/badge-count';
import { inboxTopic } from './inbox/inbox.topic';
import { NotificationWidgetComponent } from './inbox/notification-widget.component';
import { liveSessionTopic } from './live-session.topic';
import { playerTopic } from '../shared/player/player.topic';
import { SupportBannerComponent } from './support-banner.component';
import { supportTopic } from './support.topic';

export const resetHomeViewEventName = 'tovalo:resetHomeView';

const homePath = '/app/home';

interface Tab {
  readonly name: string;
  readonly path: string;
  readonly label: string;
  readonly icon: string;
  readonly count?: number;
}

/** The frame of all pages under "/app": the tabs with what waits behind them, and the inbox. */
@Component({
  selector: 'app-tabs',
  imports: [IonIcon, IonTabBar, IonTabButton, IonTabs, NotificationWidgetComponent, SupportBannerComponent],
  template: `
    @if (supportSession()) {
      <app-support-banner [support]="support" [language]="currentLanguage()" />
    }
    <div class="frame" [class.under-banner]="supportSession()">
      <ion-tabs>
        <nav>
          <ion-tab-bar slot="bottom">
            @for (tab of tabs(); track tab.name) {
              <ion-tab-button
                [attr.tab]="tab.name"
                [href]="tab.path"
                [selected]="tab.name === openTab()"
                (ionTabButtonClick)="navigateToTabRoot($event, tab.path)"
              >
                <ion-icon [icon]="tab.icon" aria-hidden="true" />
                <span class="label">{{ tab.label }}</span>
                @if (tab.count) {
                  <span class="count-badge numbers">{{ badgeCount(tab.count) }}</span>
                }
              </ion-tab-button>
            }
          </ion-tab-bar>
        </nav>
      </ion-tabs>
      @if (inbox.shouldShowNotificationsWidget()) {
        <app-notification-widget [inbox]="inbox" [language]="currentLanguage()" />
      }
    </div>
  `,
  styles: `
    .frame {
      position: relative;
      flex: 1;
    }

    /* The banner keeps clear of the status bar for the page too. */
    .under-banner {
      --ion-safe-area-top: 0px;
    }

    ion-tab-bar {
      padding-inline: max(0px, (100% - var(--page-width)) / 2);
    }

    .label {
      font-weight: inherit;
    }

    .count-badge {
      position: absolute;
      top: 4px;
      left: calc(50% + 4px);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TabsPage {
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly uiTexts = inject(LeagueUiTextService);
  private readonly currentUrl = signal(this.router.url || homePath);

  private readonly player = playerTopic('inbox');
  readonly currentLanguage = this.player.language;
  readonly selectedLeague = this.player.selectedLeague;
  readonly selectedClub = this.player.selectedClub;
  readonly currentUser = this.player.currentUser;
  readonly canAccessAdmin = this.player.canAccessAdmin;
  readonly currentDivisionMembership = this.player.currentDivisionMembership;
  readonly currentDivision = this.player.currentDivision;
  readonly currentDivisionMatches = this.player.currentDivisionMatches;
  readonly isCurrentUserInMatch = this.player.isCurrentUserInMatch;
  readonly accessibleChannels = this.player.accessibleChannels;
  readonly unreadMessagesCount = this.player.unreadMessagesCount;
  readonly homePendingActionCount = this.player.homePendingActionCount;
  readonly adminPendingActionCount = this.player.adminPendingActionCount;

  protected readonly inbox = inboxTopic(this.player, this.currentUrl);
  readonly appNotifications = this.inbox.appNotifications;
  readonly unreadAppNotifications = this.inbox.unreadAppNotifications;
  readonly readAppNotifications = this.inbox.readAppNotifications;
  readonly visibleAppNotifications = this.inbox.visibleAppNotifications;
  readonly unreadAppNotificationCount = this.inbox.unreadAppNotificationCount;
  readonly readAppNotificationCount = this.inbox.readAppNotificationCount;
  readonly notificationTab = this.inbox.notificationTab;
  readonly notificationsOpen = this.inbox.notificationsOpen;
  readonly shouldShowNotificationsWidget = this.inbox.shouldShowNotificationsWidget;
  readonly toggleNotifications = this.inbox.toggleNotifications;
  readonly closeNotifications = this.inbox.closeNotifications;
  readonly selectNotificationTab = this.inbox.selectNotificationTab;
  readonly openNotification = this.inbox.openNotification;
  readonly deleteNotification = this.inbox.deleteNotification;
  readonly markNotificationAsRead = this.inbox.markNotificationAsRead;
  readonly selectTrainingNotificationContext = this.inbox.selectTrainingNotificationContext;
  readonly ensurePersistedNotificationStateForUser = this.inbox.ensurePersistedNotificationStateForUser;

  private readonly live = liveSessionTopic(this.player, this.inbox);
  readonly syncChatRealtimeForSession = this.live.syncChatRealtimeForSession;

  protected readonly support = supportTopic(this.currentLanguage, (address) => location.assign(address));
  readonly supportSession = this.support.supportSession;
  readonly endingSupport = this.support.endingSupport;
  readonly supportError = this.support.supportError;
  readonly clearSupportContext = this.support.clearSupportContext;
  readonly endSupportSession = this.support.endSupportSession;

  readonly uiText = computed(() => this.uiTexts.getTexts(this.currentLanguage()));

  protected readonly badgeCount = badgeCount;
  protected readonly openTab = computed(() => this.currentUrl().split(/[/?#]/)[2]);
  protected readonly tabs = computed((): readonly Tab[] => {
    const texts = this.uiText();
    const league = { name: 'league', path: '/app/league', label: texts.leaguePageTitle, icon: trophyOutline };
    const admin = { name: 'admin', path: '/app/admin', label: texts.adminLabel, icon: settingsOutline };
    return [
      {
        name: 'home',
        path: homePath,
        label: texts.homePageTitle,
        icon: homeOutline,
        count: this.homePendingActionCount(),
      },
      ...(this.selectedLeague() ? [league] : []),
      {
        name: 'chats',
        path: '/app/chats',
        label: texts.chatsPageTitle,
        icon: chatbubblesOutline,
        count: this.unreadMessagesCount(),
      },
      { name: 'profile', path: '/app/profile', label: texts.profilePageTitle, icon: personCircleOutline },
      ...(this.canAccessAdmin() ? [{ ...admin, count: this.adminPendingActionCount() }] : []),
    ];
  });

  constructor() {
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (!(event instanceof NavigationEnd)) return;
      this.currentUrl.set(event.urlAfterRedirects);
      this.closeNotifications();
    });
  }

  /** A tap leads to the tab's first page, also from within the tab; the kit would go back to the page left last. */
  async navigateToTabRoot(event: Event, url: string): Promise<void> {
    event.preventDefault();
    event.stopPropagation();
    this.closeNotifications();
    try {
      // Where one is already, the kit would keep the order to start anew for the next page that opens.
      if (this.router.url !== url) await this.navigation.navigateRoot(url, { animated: false });
    } finally {
      if (url === homePath) this.dispatchHomeReset();
    }
  }

  dispatchHomeReset(): void {
    window.dispatchEvent(new Event(resetHomeViewEventName));
  }
}
