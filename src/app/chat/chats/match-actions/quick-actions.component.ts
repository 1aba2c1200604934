import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { chevronUpOutline } from 'ionicons/icons';

import { MenuComponent, type MenuItem } from '../../../shared/layers/menu.component';
import type { ChatsTopic } from '../chats.topic';

/** The actions for the match of the channel, or a button to create a friendly match. */
@Component({
  selector: 'app-quick-actions',
  imports: [IonIcon, MenuComponent],
  host: { class: 'chat-match-quick-menu' },
  template: `
    @let texts = chats().scene.texts();
    @let layers = chats().layers;
    @if (isSending()) {
      <p role="status">
        <span class="pill">{{ texts.messageSending }}</span>
      </p>
    }
    @if (chats().quickActions().length > 0) {
      <!-- First, so that the menu button doesn't move when this one appears. -->
      @if (nextStep(); as next) {
        <button
          type="button"
          [class]="chats().schedule.openRequest()?.canApprove ? 'float' : 'button'"
          [disabled]="next.disabled"
          (click)="choose(next)"
        >
          {{ next.label }}
        </button>
      }
      <button
        #toggle
        type="button"
        class="float chat-match-quick-toggle"
        [class.active]="layers.matchQuickActionsOpen()"
        [attr.aria-expanded]="layers.matchQuickActionsOpen()"
        aria-haspopup="menu"
        (click)="layers.toggle({ kind: 'match' })"
      >
        {{ texts.gameActions }}
        <ion-icon [icon]="upIcon" aria-hidden="true" />
      </button>
      @if (layers.matchQuickActionsOpen()) {
        <app-menu
          [items]="chats().quickActions()"
          [label]="texts.gameActions"
          [closeLabel]="texts.closeGameActions"
          [button]="toggle"
          [above]="true"
          (chosen)="choose($event)"
          (closed)="layers.close()"
        />
      }
    } @else if (chats().friendly.canCreateFriendlyMatchInActiveChannel()) {
      <button
        type="button"
        class="float"
        [disabled]="chats().friendly.creation.friendlyMatchSubmitting()"
        (click)="chats().friendly.openFriendlyMatchCreateModal()"
      >
        <span aria-hidden="true">🎾</span>
        {{ texts.createMatch }}
      </button>
    }
  `,
  styles: `
    :host {
      position: absolute;
      z-index: 4;
      right: var(--space-3);
      bottom: calc(100% + var(--space-3));
      display: flex;
      flex-wrap: wrap;
      justify-content: flex-end;
      gap: var(--space-2);
      max-width: calc(100% - 2 * var(--space-3));
      transition:
        opacity var(--time-control),
        visibility var(--time-control);
    }

    /* On a line of its own, so that the buttons don't move. */
    p {
      flex: 1 0 100%;
      text-align: right;
    }

    .float {
      display: flex;
      align-items: center;
      gap: var(--space-2);
      min-height: 44px;
      padding: 0 var(--space-4);
      border: 1px solid var(--line);
      border-radius: var(--corner-round);
      background: var(--surface);
      color: var(--primary-deep);
      font-weight: var(--weight-card);
      box-shadow: var(--shadow-card);
    }

    .float ion-icon {
      transition: transform var(--time-control);
    }

    .float.active {
      background: var(--primary-wash);
    }

    .float.active ion-icon {
      transform: rotate(180deg);
    }
  `,
})
export class QuickActionsComponent {
  readonly chats = input.required<ChatsTopic>();

  protected readonly upIcon = chevronUpOutline;

  /** The action that is the user's next step. It has its own button beside the menu. */
  protected readonly nextStep = computed(() =>
    this.chats()
      .quickActions()
      .find(({ accent }) => accent),
  );

  /** Whether an absence, or a request for a substitute, is not stored yet. */
  protected readonly isSending = computed(
    () => this.chats().substitutes.requestingSubstitute() || this.chats().substitutes.reportingAbsence(),
  );

  protected choose(item: MenuItem): void {
    this.chats().layers.close();
    item.run();
  }
}
