import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addOutline } from 'ionicons/icons';

import type { ChatsTopic } from '../chats.topic';

/** What a conversation can start besides words: the steps of its match, or an open game. */
@Component({
  selector: 'app-quick-actions',
  imports: [IonIcon],
  host: { class: 'chat-match-quick-menu' },
  template: `
    @let texts = chats().scene.texts();
    @let layers = chats().layers;
    @if (chats().quickActions().length > 0) {
      @if (layers.matchQuickActionsOpen()) {
        <button
          type="button"
          class="backdrop"
          tabindex="-1"
          [attr.aria-label]="texts.closeGameActions"
          (click)="layers.close()"
        ></button>
        <div class="menu" role="menu" [attr.aria-label]="texts.gameActions">
          @for (item of chats().quickActions(); track item.id) {
            <button type="button" role="menuitem" [disabled]="item.disabled" (click)="choose(item.run)">
              <span class="icon" aria-hidden="true">{{ item.icon }}</span>
              {{ item.label }}
            </button>
          }
        </div>
      }
      <button
        type="button"
        class="float chat-match-quick-toggle"
        [class.active]="layers.matchQuickActionsOpen()"
        [attr.aria-label]="texts.gameActions"
        [attr.aria-expanded]="layers.matchQuickActionsOpen()"
        aria-haspopup="menu"
        (click)="layers.toggle({ kind: 'match' })"
      >
        <ion-icon [icon]="addIcon" aria-hidden="true" />
      </button>
    } @else if (chats().friendly.canCreateFriendlyMatchInActiveChannel()) {
      <button
        type="button"
        class="float"
        [title]="texts.createMatch"
        [attr.aria-label]="texts.createMatch"
        [disabled]="chats().friendly.creation.friendlyMatchSubmitting()"
        (click)="chats().friendly.openFriendlyMatchCreateModal()"
      >
        <span aria-hidden="true">🎾</span>
      </button>
    }
  `,
  styles: `
    :host {
      position: absolute;
      z-index: 4;
      right: var(--space-3);
      bottom: calc(100% + var(--space-3));
    }

    .float {
      position: relative;
      display: grid;
      place-items: center;
      width: 48px;
      height: 48px;
      padding: 0;
      border: 1px solid var(--line);
      border-radius: 50%;
      background: var(--surface);
      color: var(--primary-deep);
      font-size: 24px;
      box-shadow: var(--shadow-card);
    }

    .float ion-icon {
      transition: transform var(--time-control);
    }

    .float.active {
      z-index: 8;
      background: var(--primary-wash);
    }

    .float.active ion-icon {
      transform: rotate(45deg);
    }

    .backdrop {
      position: fixed;
      z-index: 6;
      inset: 0;
      border: 0;
      background: rgb(11 27 51 / 18%);
      cursor: default;
    }

    .menu {
      position: absolute;
      z-index: 7;
      right: 0;
      bottom: calc(100% + var(--space-2));
      display: grid;
      width: 230px;
      padding: var(--space-1);
      border-radius: var(--corner-card);
      background: var(--surface);
      box-shadow: var(--shadow-layer);
    }

    .menu button {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      min-height: 48px;
      padding: 0 var(--space-3);
      border: 0;
      border-radius: var(--corner-control);
      background: transparent;
      font-weight: var(--weight-strong);
      text-align: left;
    }

    .menu button:hover {
      background: var(--ground);
    }

    .menu button:disabled {
      opacity: 0.5;
    }

    .icon {
      width: 20px;
      color: var(--primary-deep);
      font-size: 18px;
      font-weight: var(--weight-card);
      text-align: center;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class QuickActionsComponent {
  readonly chats = input.required<ChatsTopic>();

  protected readonly addIcon = addOutline;
  protected choose(run: () => unknown): void {
    this.chats().layers.close();
    run();
  }
}
