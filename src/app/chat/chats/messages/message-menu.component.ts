import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import type { ChatsTopic } from '../chats.topic';

/** What can be done with a message, in reach of the button that opened it. */
@Component({
  selector: 'app-message-menu',
  host: { class: 'chat-message-action-menu', '[class.above]': 'chats().layers.isMessageActionMenuAbove()' },
  template: `
    <button
      type="button"
      class="backdrop"
      tabindex="-1"
      [attr.aria-label]="texts().closeActions"
      (click)="chats().layers.close()"
    ></button>
    <div class="menu" role="menu" [attr.aria-label]="texts().messageActions">
      @for (item of items(); track item.id) {
        <button
          type="button"
          role="menuitem"
          [class]="item.id"
          [class.danger]="item.isDangerous"
          [disabled]="item.isRunning"
          (click)="item.run()"
        >
          {{ item.label }}
        </button>
      }
    </div>
  `,
  styles: `
    .backdrop {
      position: fixed;
      z-index: 20;
      inset: 0;
      border: 0;
      background: transparent;
      cursor: default;
    }

    .menu {
      position: absolute;
      z-index: 21;
      top: calc(100% + 4px);
      /* In line with its message, and never beyond the edge of the screen. */
      left: max(0px, 100% - 170px);
      display: grid;
      box-sizing: border-box;
      width: 170px;
      padding: var(--space-1);
      border-radius: var(--corner-control);
      background: var(--surface);
      color: var(--ink);
      box-shadow: var(--shadow-layer);
    }

    :host-context(.mine) .menu {
      right: 0;
      left: auto;
    }

    /* Above the button, which stands at the foot of its message. */
    :host(.above) .menu {
      top: auto;
      bottom: 36px;
    }

    .menu button {
      min-height: 44px;
      padding: 0 var(--space-3);
      border: 0;
      border-radius: var(--corner-small);
      background: transparent;
      font-weight: var(--weight-strong);
      text-align: left;
    }

    .menu button:hover,
    .menu button:focus-visible {
      background: var(--ground);
      outline-offset: -3px;
    }

    .danger {
      color: var(--bad);
    }

    /* There a long press reacts. */
    @media (width <= 720px) and (pointer: coarse) {
      .react {
        display: none;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MessageMenuComponent {
  readonly chats = input.required<ChatsTopic>();
  readonly message = input.required<ChatMessage>();

  protected readonly texts = computed(() => this.chats().scene.texts());
  protected readonly items = computed(() => {
    const { actions } = this.chats();
    const message = this.message();
    const texts = this.texts();
    const isDeleting = actions.deletingMessageId() === message.id;
    const isReporting = actions.reportingMessageId() === message.id;
    const item = (id: string, isOffered: boolean, label: string, run: () => unknown) => ({ id, isOffered, label, run });
    return [
      item('react', actions.canReactToMessage(message), texts.react, () => actions.reactToMessage(message)),
      item('reply', actions.canReplyToMessage(message), texts.reply, () => actions.replyToMessage(message)),
      item('copy', true, actions.copiedMessageId() === message.id ? texts.copied : texts.copy, () =>
        actions.copyMessageText(message),
      ),
      {
        ...item('delete', actions.canDeleteMessage(message), isDeleting ? texts.deleting : texts.delete, () =>
          actions.openDeleteMessageDialog(message),
        ),
        isDangerous: true,
        isRunning: isDeleting,
      },
      {
        ...item(
          'report',
          isReporting || actions.canReportMessage(message),
          isReporting ? texts.reporting : texts.report,
          () => actions.openReportMessageDialog(message),
        ),
        isDangerous: true,
        isRunning: isReporting,
      },
    ].filter(({ isOffered }) => isOffered) as MenuItem[];
  });
}

interface MenuItem {
  readonly id: string;
  readonly label: string;
  readonly run: () => unknown;
  readonly isDangerous?: boolean;
  readonly isRunning?: boolean;
}
