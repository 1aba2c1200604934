import { computed, DestroyRef, DOCUMENT, inject, linkedSignal, signal, type Signal } from '@angular/core';

const wideLayout = '(min-width: 821px)';

export type ChatViewTopic = ReturnType<typeof chatViewTopic>;

/** What of the page can be seen: on a narrow screen either the list or the conversation. */
export function chatViewTopic(chatContextId: Signal<string>) {
  const chatPageActive = signal(false);
  const mobileConversationOpen = linkedSignal({ source: chatContextId, computation: () => false });

  const width = inject(DOCUMENT).defaultView?.matchMedia(wideLayout);
  const isDesktopChatLayout = signal(width?.matches ?? true);
  const follow = ({ matches }: MediaQueryListEvent) => isDesktopChatLayout.set(matches);
  width?.addEventListener('change', follow);
  inject(DestroyRef).onDestroy(() => width?.removeEventListener('change', follow));

  const isConversationAlone = computed(() => mobileConversationOpen() && !isDesktopChatLayout());

  return {
    chatPageActive,
    mobileConversationOpen,
    /** On a narrow screen the open conversation has it all. */
    isConversationAlone,
    isListAlone: computed(() => !mobileConversationOpen() && !isDesktopChatLayout()),
    isConversationVisible: computed(() => chatPageActive() && (mobileConversationOpen() || isDesktopChatLayout())),
  };
}
