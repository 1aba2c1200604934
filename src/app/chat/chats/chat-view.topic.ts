import { computed, DestroyRef, DOCUMENT, inject, linkedSignal, signal, type Signal } from '@angular/core';

import { mediaSignal } from '../../core/tools/media-signal';
import { passingTime } from '../../core/tools/passing-time';
import { dayOf } from './chat-dates.rules';

const wideLayout = '(min-width: 821px)';

export type ChatViewTopic = ReturnType<typeof chatViewTopic>;

/** What of the page can be seen: on a narrow screen either the list or the conversation. */
export function chatViewTopic(chatContextId: Signal<string>) {
  const chatPageActive = signal(false);
  const mobileConversationOpen = linkedSignal({ source: chatContextId, computation: () => false });
  const isDesktopChatLayout = mediaSignal(wideLayout);
  const isConversationAlone = computed(() => mobileConversationOpen() && !isDesktopChatLayout());
  const isConversationVisible = computed(() => chatPageActive() && (mobileConversationOpen() || isDesktopChatLayout()));
  const isLookedAt = visibleDocument();

  const now = passingTime(chatPageActive);
  const midnight = computed(() => dayOf(now()));

  return {
    chatPageActive,
    mobileConversationOpen,
    /** On a narrow screen the open conversation has it all. */
    isConversationAlone,
    isListAlone: computed(() => !mobileConversationOpen() && !isDesktopChatLayout()),
    isDesktopChatLayout,
    isConversationVisible,
    /** Nobody reads in a tab behind another one, or on a phone that is put away. */
    isConversationSeen: computed(() => isConversationVisible() && isLookedAt()),
    now,
    /** The page may stay open for days. */
    today: computed(() => new Date(midnight())),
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
