import { Component, computed, input } from '@angular/core';

import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { MenuComponent, type MenuItem } from '../../../shared/layers/menu.component';
import type { ChatsTopic } from '../chats.topic';

/** On these screens, the menu has no entry for reactions, because users react with a long press. */
const smallTouchScreen = '(width <= 720px) and (pointer: coarse)';

@Component({
  selector: 'app-message-menu',
  imports: [MenuComponent],
  host: { class: 'chat-message-action-menu' },
  template: `
    @let layers = chats().layers;
    <app-menu
      [items]="items()"
      [label]="texts().messageActions"
      [closeLabel]="texts().closeActions"
      [button]="button()"
      [above]="layers.isMessageActionMenuAbove()"
      (chosen)="$event.run()"
      (closed)="layers.close()"
    />
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class MessageMenuComponent {
  readonly chats = input.required<ChatsTopic>();
  readonly message = input.required<ChatMessage>();
  readonly button = input.required<HTMLElement>();

  private readonly isReactingByTouch = matchMedia(smallTouchScreen).matches;

  protected readonly texts = computed(() => this.chats().scene.texts());
  protected readonly items = computed((): readonly MenuItem[] => {
    const { actions } = this.chats();
    const message = this.message();
    const texts = this.texts();
    const isDeleting = actions.deletingMessageId() === message.id;
    const isReporting = actions.reportingMessageId() === message.id;
    const item = (id: string, isOffered: boolean, label: string, run: () => unknown) => ({ id, isOffered, label, run });
    return [
      item('react', !this.isReactingByTouch && actions.canReactToMessage(message), texts.react, () =>
        actions.reactToMessage(message),
      ),
      item('reply', actions.canReplyToMessage(message), texts.reply, () => actions.replyToMessage(message)),
      item('copy', true, actions.copiedMessageId() === message.id ? texts.copied : texts.copy, () =>
        actions.copyMessageText(message),
      ),
      {
        ...item('delete', actions.canDeleteMessage(message), isDeleting ? texts.deleting : texts.delete, () =>
          actions.openDeleteMessageDialog(message),
        ),
        danger: true,
        disabled: isDeleting,
      },
      {
        ...item(
          'report',
          isReporting || actions.canReportMessage(message),
          isReporting ? texts.reporting : texts.report,
          () => actions.openReportMessageDialog(message),
        ),
        danger: true,
        disabled: isReporting,
      },
    ].filter(({ isOffered }) => isOffered);
  });
}
