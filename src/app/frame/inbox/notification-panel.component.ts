import { Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { notificationsOutline, trashOutline } from 'ionicons/icons';

import { AppLanguageService } from '../../core/language/app-language.service';
import { translateRoundAndDivisionLabels } from '../../core/language/competition-label.rules';
import type { AppNotification } from '../../domain/notifications/app-notification';
import type { InboxTopic, NotificationTab } from './inbox.topic';
import type { NotificationPanelTexts } from './notification-panel.texts';

@Component({
  selector: 'app-notification-panel',
  imports: [IonIcon],
  template: `
    <div class="head">
      <ion-icon [icon]="icons.bell" aria-hidden="true" />
      <div>
        <h2 class="card-title">{{ texts().title }}</h2>
        <p class="soft small">{{ texts().unreadCount(inbox().unreadAppNotificationCount()) }}</p>
      </div>
      <button
        type="button"
        class="icon-button modal-close"
        [attr.aria-label]="texts().close"
        (click)="inbox().closeNotifications()"
      >
        <span aria-hidden="true">×</span>
      </button>
    </div>

    <div class="segments" role="tablist">
      @for (tab of tabs; track tab) {
        <button
          type="button"
          role="tab"
          [attr.aria-selected]="tab === inbox().notificationTab()"
          (click)="inbox().selectNotificationTab(tab)"
        >
          {{ texts()[tab] }}
          <span class="count numbers">{{ countOf(tab) }}</span>
        </button>
      }
    </div>

    <ul>
      @for (item of inbox().visibleAppNotifications(); track item.id) {
        <li [class]="item.tone" [class.read]="item.read">
          <button type="button" class="item" (click)="open(item)">
            <span class="icon" aria-hidden="true">{{ item.icon }}</span>
            <span class="heading">{{ item.title }}</span>
            <span class="body">{{ item.body }}</span>
            <span class="meta">{{ placeOf(item) }}</span>
          </button>
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="texts().remove"
            (click)="inbox().deleteNotification(item, $event)"
          >
            <ion-icon [icon]="icons.remove" aria-hidden="true" />
          </button>
        </li>
      } @empty {
        @if (inbox().failure(); as failure) {
          <li class="state" role="alert">{{ failure }}</li>
        } @else if (inbox().isComing()) {
          <li class="state skeleton" aria-busy="true"></li>
        } @else {
          <li class="state">
            <strong>{{ inbox().notificationTab() === 'unread' ? texts().noneUnread : texts().noneRead }}</strong>
            <span>{{ texts().whatComes }}</span>
          </li>
        }
      }
    </ul>
  `,
  styles: `
    :host {
      display: grid;
      grid-template: auto auto minmax(0, 1fr) / minmax(0, 1fr);
      gap: var(--space-3);
      box-sizing: border-box;
      padding: var(--space-4) var(--space-4) 0;
      border-radius: var(--corner-card);
      background: var(--surface);
      color: var(--ink);
      box-shadow: var(--shadow-layer);
    }

    .head {
      display: flex;
      align-items: center;
      gap: var(--space-3);
    }

    .head > div {
      flex: 1;
      min-width: 0;
    }

    .head > ion-icon {
      flex: none;
      color: var(--primary-deep);
      font-size: 24px;
    }

    .modal-close {
      margin: -6px -10px -6px 0;
      font-size: 28px;
      line-height: 1;
    }

    .segments > button {
      padding-block: var(--space-1);
    }

    .count {
      display: inline-block;
      min-width: 20px;
      margin-inline-start: 2px;
      padding: 1px 6px;
      box-sizing: border-box;
      border-radius: var(--corner-round);
      background: var(--primary-wash);
      color: var(--primary-deep);
      font-size: var(--text-tiny);
    }

    ul {
      display: grid;
      align-content: start;
      gap: var(--space-2);
      overflow-y: auto;
      overscroll-behavior: contain;
      margin: 0 calc(-1 * var(--space-4));
      padding: 0 var(--space-4) var(--space-4);
    }

    li:not(.state) {
      display: flex;
      align-items: center;
      border-radius: var(--corner-control);
      background: var(--wash);
    }

    .info {
      --wash: var(--primary-wash);
      --accent: var(--primary-deep);
    }

    .warning {
      --wash: var(--warn-wash);
      --accent: var(--warn);
    }

    .success {
      --wash: var(--good-wash);
      --accent: var(--good);
    }

    .item {
      display: grid;
      grid-template-columns: 1.6em minmax(0, 1fr);
      column-gap: var(--space-2);
      flex: 1;
      min-width: 0;
      padding: var(--space-3) 0 var(--space-3) var(--space-3);
      border: 0;
      background: transparent;
      text-align: start;
    }

    .item > * {
      grid-column: 2;
    }

    .item > .icon {
      grid-area: 1 / 1 / span 3;
      color: var(--accent);
      font-weight: var(--weight-title);
      text-align: center;
    }

    .heading {
      color: var(--accent);
      font-weight: var(--weight-card);
    }

    .body {
      display: -webkit-box;
      -webkit-box-orient: vertical;
      /* Enough for all texts of the app. Only long messages are cut off. */
      -webkit-line-clamp: 6;
      overflow: hidden;
      overflow-wrap: break-word;
    }

    /* The window is narrow in em, because the user has chosen a large font. */
    @media (width < 18em) {
      .body {
        display: block;
      }
    }

    .meta {
      color: var(--ink-soft);
      font-size: var(--text-tiny);
    }

    li .icon-button {
      font-size: 18px;
    }

    .read {
      --wash: var(--ground);
      --accent: var(--ink-soft);
    }

    .read .body {
      color: var(--ink-soft);
    }

    .read .icon {
      opacity: 0.6;
    }
  `,
})
export class NotificationPanelComponent {
  readonly inbox = input.required<InboxTopic>();
  readonly texts = input.required<NotificationPanelTexts>();

  protected readonly icons = { bell: notificationsOutline, remove: trashOutline };
  protected readonly tabs: readonly NotificationTab[] = ['unread', 'read'];

  private readonly language = inject(AppLanguageService).language;
  /** Stored names of rounds and channels are in the language of their author. */
  protected readonly placeOf = ({ meta }: AppNotification) => translateRoundAndDivisionLabels(meta, this.language());

  protected countOf(tab: NotificationTab): number {
    return tab === 'unread' ? this.inbox().unreadAppNotificationCount() : this.inbox().readAppNotificationCount();
  }

  protected open(item: AppNotification): void {
    void this.inbox().openNotification(item);
  }
}
