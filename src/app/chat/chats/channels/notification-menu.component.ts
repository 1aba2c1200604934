import { Component, computed, input } from '@angular/core';

import { MenuKeysDirective } from '../../../shared/layers/menu-keys.directive';
import { PopoverComponent } from '../../../shared/layers/popover.component';
import type { ChatsTopic } from '../chats.topic';
import { getChannelNotificationLevelDescription, getChannelNotificationLevelLabel } from './notification-level.topic';

@Component({
  selector: 'app-notification-menu',
  imports: [MenuKeysDirective, PopoverComponent],
  template: `
    @let topic = chats().notifications;
    @let texts = chats().scene.texts();
    <app-popover
      [label]="texts.notificationsTitle"
      [closeLabel]="texts.close"
      [beside]="button()"
      (closed)="chats().layers.close()"
    >
      <div class="levels" appMenuKeys>
        <h3 class="small">{{ texts.notificationsTitle }}</h3>
        @for (level of levels(); track level.level) {
          <button
            type="button"
            [attr.aria-pressed]="level.level === topic.activeChannelNotificationLevel()"
            [disabled]="topic.channelNotificationSaving()"
            (click)="topic.setActiveChannelNotificationLevel(level.level)"
          >
            <strong>{{ level.label }}</strong>
            <span class="small">{{ level.description }}</span>
          </button>
        }
        @if (topic.channelNotificationError(); as error) {
          <p class="notice bad small" role="alert">{{ error }}</p>
        }
      </div>
    </app-popover>
  `,
  styles: `
    :host {
      display: contents;
    }

    .levels {
      display: grid;
      gap: 2px;
      width: min(304px, 100vw - 4 * var(--space-2));
    }

    h3 {
      padding: var(--space-1) var(--space-2);
      color: var(--ink-soft);
      font-weight: var(--weight-strong);
    }

    button {
      display: grid;
      padding: var(--space-2) var(--space-3);
      border: 0;
      border-radius: var(--corner-small);
      background: transparent;
      text-align: left;
    }

    button[aria-pressed='true'] {
      background: var(--primary-wash);
      color: var(--primary-deep);
    }

    button:disabled {
      opacity: 0.6;
    }

    span {
      color: var(--ink-soft);
    }
  `,
})
export class NotificationMenuComponent {
  readonly chats = input.required<ChatsTopic>();
  /** The menu opens beside this button. */
  readonly button = input.required<HTMLElement>();

  protected readonly levels = computed(() => {
    const texts = this.chats().scene.texts();
    return this.chats().notifications.channelNotificationLevels.map((level) => ({
      level,
      label: getChannelNotificationLevelLabel(level, texts),
      description: getChannelNotificationLevelDescription(level, texts),
    }));
  });
}
