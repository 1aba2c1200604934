import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { notificationsOutline } from 'ionicons/icons';

import type { AppLanguage } from '../../core/language/app-language';
import { fetchedOnceOpen } from '../../shared/new-release/fetched-once-open';
import { badgeCount } from '../../shared/badge-count';
import { LayerDirective } from '../../shared/layers/layer.directive';
import type { InboxTopic } from './inbox.topic';
import { NotificationPanelComponent } from './notification-panel.component';
import { notificationPanelTexts } from './notification-panel.texts';

/** The bell, and the popup with the list of notifications. */
@Component({
  selector: 'app-notification-widget',
  imports: [IonIcon, LayerDirective, NotificationPanelComponent],
  host: { role: 'region', '[attr.aria-label]': 'texts().title' },
  template: `
    <button type="button" class="icon-button bell" (click)="inbox().toggleNotifications($event)">
      <span class="visually-hidden">{{ texts().open }}</span>
      <ion-icon [icon]="bellIcon" aria-hidden="true" />
      @if (inbox().unreadAppNotificationCount(); as count) {
        <span class="count-badge numbers">{{ badgeCount(count) }}</span>
      }
    </button>
    <dialog
      [attr.aria-label]="texts().title"
      [appLayer]="inbox().notificationsOpen()"
      (closed)="inbox().closeNotifications()"
    >
      @defer (when hasPanel()) {
        <app-notification-panel [inbox]="inbox()" [texts]="texts()" />
      }
    </dialog>
  `,
  styles: `
    .bell,
    dialog {
      /* Aligned with the page below, also on a wide window. */
      --edge: max(env(safe-area-inset-right) + var(--space-3), (100% - var(--frame-width)) / 2 + var(--page-side));
    }

    :host-context(.conversation-open-alone),
    :host-context(.friendly-match-modal-open),
    :host-context(.training-modal-open) {
      visibility: hidden;
      pointer-events: none;
    }

    .bell {
      position: absolute;
      z-index: 1000;
      top: calc(var(--ion-safe-area-top, 0px) + 13px);
      right: var(--edge);
      border: 1px solid var(--line);
      background: var(--surface);
      color: var(--ink);
    }

    .count-badge {
      position: absolute;
      top: -4px;
      right: -4px;
      animation: pop 300ms;
    }

    dialog {
      width: 100vw;
      max-width: none;
      height: 100dvh;
      max-height: none;
      margin: 0;
      padding: 0;
      border: 0;
      overflow: hidden;
      outline: none;
      background: transparent;
    }

    app-notification-panel {
      position: absolute;
      z-index: 1;
      top: calc(env(safe-area-inset-top) + 104px);
      right: var(--edge);
      width: min(370px, 100% - 2 * var(--space-3));
      max-height: calc(100dvh - 190px - env(safe-area-inset-top) - env(safe-area-inset-bottom));
      animation: appear 220ms;
    }

    @media (width < 520px) {
      app-notification-panel {
        width: calc(100% - 2 * var(--space-3));
      }
    }

    @keyframes pop {
      from {
        transform: scale(0.4);
      }

      60% {
        transform: scale(1.15);
      }
    }

    @keyframes appear {
      from {
        opacity: 0;
        transform: translateY(-10px) scale(0.97);
      }
    }
  `,
})
export class NotificationWidgetComponent {
  readonly inbox = input.required<InboxTopic>();
  readonly language = input.required<AppLanguage>();

  protected readonly texts = computed(() => notificationPanelTexts[this.language()]);
  protected readonly badgeCount = badgeCount;
  protected readonly bellIcon = notificationsOutline;
  protected readonly hasPanel = fetchedOnceOpen(() => import('./notification-panel.component'), {
    isOpen: () => this.inbox().notificationsOpen(),
    close: () => this.inbox().closeNotifications(),
  });
}
