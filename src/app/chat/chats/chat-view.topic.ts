import { computed, DestroyRef, DOCUMENT, inject, linkedSignal, signal, type Signal } from '@angular/core';

import { mediaSignal } from '../../core/tools/media-signal';
import { clock } from '../../core/tools/clock';

const wideLayout = '(min-width: 821px)';

export type ChatViewTopic = ReturnType<typeof chatViewTopic>;

/** The visible parts of the page: on a narrow screen, either the list or the conversation. */
export function chatViewTopic(resetKey: Signal<string>) {
  const chatPageActive = signal(false);
  const mobileConversationOpen = linkedSignal({ source: resetKey, computation: () => false });
  const isDesktopChatLayout = mediaSignal(wideLayout);
  const isConversationAlone = computed(() => mobileConversationOpen() && !isDesktopChatLayout());
  const isConversationVisible = computed(() => chatPageActive() && (mobileConversationOpen() || isDesktopChatLayout()));
  const isDocumentVisible = visibleDocument();

  return {
    chatPageActive,
    mobileConversationOpen,
    /** Whether the conversation fills a narrow screen. */
    isConversationAlone,
    isListAlone: computed(() => !mobileConversationOpen() && !isDesktopChatLayout()),
    isDesktopChatLayout,
    /** Here the top bar and the bell would leave no space for messages. */
    isPhoneInLandscape: mediaSignal('(821px <= width <= 960px) and (height <= 480px)'),
    isConversationVisible,
    /** Like `isConversationVisible`, but also false while the app is in the background. */
    isConversationSeen: computed(() => isConversationVisible() && isDocumentVisible()),
    /** The start of the current day. */
    today: computed(() => new Date(`${clock.today()}T00:00`)),
  };
}

function visibleDocument(): Signal<boolean> {
  const document = inject(DOCUMENT);
  const isVisible = signal(!document.hidden);
  const follow = (): void => isVisible.set(!document.hidden);
  document.addEventListener('visibilitychange', follow);
  inject(DestroyRef).onDestroy(() => document.removeEventListener('visibilitychange', follow));
  return isVisible.asReadonly();
}
