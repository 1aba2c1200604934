import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { IonTabButton } from '@ionic/angular/ion-tab-button';
import { IonTabs } from '@ionic/angular/ion-tabs';
import { NavController } from '@ionic/angular/nav-controller';
import { chatbubblesOutline, homeOutline, personCircleOutline, settingsOutline, trophyOutline } from 'ionicons/icons';

import { LeagueUiTextService } from '../i18n/league-ui-text.service';
import { followRights } from '../core/rights/live-rights';
import { LiveContextService } from '../core/start/live-context';
import { badgeCount } from '../shared/badge-count';
import { closedClubsTopic } from '../shared/closed-clubs.topic';
import { inboxTopic } from './inbox/inbox.topic';
import { NotificationWidgetComponent } from './inbox/notification-widget.component';
import { LastAnswersLineComponent } from './last-answers-line.component';
import { keepSessionLive } from './live-session';
import { FocusService } from '../shared/focus/focus.service';
import { playerTopic } from '../shared/player/player.topic';
import { SupportBannerComponent } from './support-banner.component';
import { supportTopic } from './support.topic';
import { fetchNextScripts } from './next-scripts';
import { followUnsent } from './unsent';

const resetHomeViewEventName = 'tovalo:resetHomeView';

const homePath = '/app/home';
const dashboardPath = '/app/admin';

interface Tab {
  readonly name: string;
  readonly path: string;
  readonly label: string;
  readonly icon: string;
  readonly count?: number;
  /** Whether the count says only how many there are, and not that the user has to do something. */
  readonly isQuiet?: boolean;
}

/** The frame of all pages under "/app": tabs with badges, and the notifications. */
@Component({
  selector: 'app-tabs',
  imports: [
    IonIcon,
    IonTabBar,
    IonTabButton,
    IonTabs,
    LastAnswersLineComponent,
    NotificationWidgetComponent,
    SupportBannerComponent,
  ],
  template: `
    @if (support.supportSession()) {
      <app-support-banner [support]="support" [language]="player.language()" />
    }
    <div class="frame" [class.under-banner]="support.supportSession()">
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
                  <span class="count"
                    ><span class="count-badge numbers" [class.quiet]="tab.isQuiet">{{
                      badgeCount(tab.count)
                    }}</span></span
                  >
                }
              </ion-tab-button>
            }
          </ion-tab-bar>
        </nav>
      </ion-tabs>
      <app-last-answers-line [class.on-dashboard]="openTab() === 'admin'" />
      @if (inbox.shouldShowNotificationsWidget()) {
        <app-notification-widget [inbox]="inbox" [language]="player.language()" />
      }
    </div>
  `,
  styles: `
    .frame {
      position: relative;
      flex: 1;
    }

    /* The banner above already leaves room for the status bar. */
    .under-banner {
      --ion-safe-area-top: 0px;
    }

    ion-tab-bar {
      padding-inline: max(0px, (100% - var(--page-width)) / 2);
    }

    .label {
      font-weight: inherit;
    }

    /* The count is beside the icon. A long number covers the icon, so that it isn't cut off at the edge of the tab. */
    .count {
      position: absolute;
      top: 4px;
      right: 0;
      left: calc(50% + 4px);
      display: flex;
      flex-direction: row-reverse;
    }

    .count-badge {
      margin-right: auto;
    }

    .quiet {
      background: var(--line);
      color: var(--ink-soft);
    }
  `,
})
export class TabsPage {
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly uiTexts = inject(LeagueUiTextService);
  private readonly focus = inject(FocusService);
  private readonly currentUrl = signal(this.router.url || homePath);

  readonly player = playerTopic();
  readonly inbox = inboxTopic(this.player, this.currentUrl);
  protected readonly support = supportTopic(this.player.language, (address) => location.assign(address));

  readonly uiText = computed(() => this.uiTexts.getTexts(this.player.language()));

  protected readonly badgeCount = badgeCount;
  protected readonly openTab = computed(() => this.currentUrl().split(/[/?#]/)[2]);
  /** The dashboard with the section that this user has opened last. */
  private readonly dashboardUrl = linkedSignal<{ readonly url: string; readonly userId: string }, string>({
    source: () => ({ url: this.currentUrl(), userId: this.player.userId() }),
    computation: ({ url, userId }, previous) => {
      const [, section] = /^\/app\/admin\b.*[?&]section=(\w+)/.exec(url) ?? [];
      if (section) return `${dashboardPath}?section=${section}`;
      const isKept = !url.startsWith(dashboardPath) && previous?.source.userId === userId;
      return isKept ? previous.value : dashboardPath;
    },
  });
  protected readonly tabs = computed((): readonly Tab[] => {
    const texts = this.uiText();
    const league = { name: 'league', path: '/app/league', label: texts.leaguePageTitle, icon: trophyOutline };
    const admin = { name: 'admin', path: this.dashboardUrl(), label: texts.adminLabel, icon: settingsOutline };
    return [
      {
        name: 'home',
        path: homePath,
        label: texts.homePageTitle,
        icon: homeOutline,
        // All matches without a final result.
        count: this.player.homePendingActionCount(),
        isQuiet: true,
      },
      ...(this.player.selectedLeague() ? [league] : []),
      {
        name: 'chats',
        path: '/app/chats',
        label: texts.chatsPageTitle,
        icon: chatbubblesOutline,
        count: this.player.unreadMessagesCount(),
      },
      { name: 'profile', path: '/app/profile', label: texts.profilePageTitle, icon: personCircleOutline },
      ...(this.player.canAccessAdmin() ? [{ ...admin, count: this.player.adminPendingActionCount() }] : []),
    ];
  });

  constructor() {
    keepSessionLive(this.player, this.inbox);
    followUnsent(this.player);
    void fetchNextScripts(this.player.canAccessAdmin);
    inject(LiveContextService);
    followRights(this.player.isLeagueOnItsWay);
    closedClubsTopic().tellOnce();
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (!(event instanceof NavigationEnd)) return;
      this.currentUrl.set(event.urlAfterRedirects);
      this.inbox.closeNotifications();
    });
  }

  /** A tap opens the tab's first page. Ionic would open the page that was left last. */
  async navigateToTabRoot(event: Event, url: string): Promise<void> {
    event.preventDefault();
    event.stopPropagation();
    this.inbox.closeNotifications();
    try {
      // Don't navigate to the current page: Ionic would apply the reset to the next navigation.
      if (this.router.url === url) return;
      this.focus.startAgain();
      await this.navigation.navigateRoot(url, { animated: false });
    } finally {
      if (url === homePath) this.dispatchHomeReset();
    }
  }

  dispatchHomeReset(): void {
    window.dispatchEvent(new Event(resetHomeViewEventName));
  }
}
