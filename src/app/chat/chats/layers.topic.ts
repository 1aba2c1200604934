import { computed, linkedSignal, type Signal } from '@angular/core';

import type { ChatMessage } from '../../core/data/chat/chat-message.record';

type ChatLayer =
  | { readonly kind: 'attachments' }
  /** With a target, the emoji becomes a reaction to that message. */
  | { readonly kind: 'emoji'; readonly target?: ChatMessage }
  | { readonly kind: 'message'; readonly messageId: string; readonly above: boolean }
  | { readonly kind: 'match' }
  | { readonly kind: 'notifications' };

export type LayersTopic = ReturnType<typeof layersTopic>;

/** The menus and pickers of the conversation. Only one can be open, and another conversation closes it. */
export function layersTopic(conversation: Signal<string>) {
  const layer = linkedSignal<string, ChatLayer | undefined>({ source: conversation, computation: () => undefined });
  const isOpen = (kind: ChatLayer['kind']) => computed(() => layer()?.kind === kind);

  const close = (): void => layer.set(undefined);
  const toggle = (next: ChatLayer): void => layer.update((open) => (open?.kind === next.kind ? undefined : next));

  return {
    layer: layer.asReadonly(),
    attachmentMenuOpen: isOpen('attachments'),
    emojiPickerOpen: isOpen('emoji'),
    matchQuickActionsOpen: isOpen('match'),
    channelNotificationMenuOpen: isOpen('notifications'),
    reactionTargetMessage: computed(() => {
      const open = layer();
      return open?.kind === 'emoji' ? open.target : undefined;
    }),
    openMessageActionsId: computed(() => {
      const open = layer();
      return open?.kind === 'message' ? open.messageId : '';
    }),
    isMessageActionMenuAbove: computed(() => {
      const open = layer();
      return open?.kind === 'message' && open.above;
    }),
    close,
    toggle,
    open: (next: ChatLayer): void => layer.set(next),
    toggleMessageMenu(messageId: string, above: boolean): void {
      const open = layer();
      const isThis = open?.kind === 'message' && open.messageId === messageId;
      layer.set(isThis ? undefined : { kind: 'message', messageId, above });
    },
  };
}
