import { effect, inject, signal, untracked } from '@angular/core';
import { Router } from '@angular/router';

import { ChatService } from '../../domain/chat/chat.service';
import type { ChannelSelectionTopic } from './channels/channel-selection.topic';
import type { ChatSceneTopic } from './chat-scene.topic';
import type { ChatViewTopic } from './chat-view.topic';

/** What a link or a notification asks the page to show. */
interface ChatRequest {
  readonly channelId: string;
  readonly messageId: string;
  readonly isHistory: boolean;
  readonly filter: string | null;
}

/**
 * A requested channel may not be here yet. It is waited for until it can be read, the user picks another one, or the
 * page is left.
 */
export function chatRequestsTopic(
  scene: ChatSceneTopic,
  view: ChatViewTopic,
  selection: ChannelSelectionTopic,
  focusMessage: (messageId: string) => void,
) {
  const router = inject(Router);
  const chat = inject(ChatService);
  const request = signal<ChatRequest | undefined>(undefined);
  let answeredVisit: unknown;

  /** Who comes back to the page finds it as they left it. */
  function readAddress(): void {
    const visit: unknown = (history.state as { navigationId?: unknown } | null)?.navigationId;
    if (visit !== undefined && visit === answeredVisit) return;
    answeredVisit = visit;
    ensureSelectedChannel();
  }

  function ensureSelectedChannel(): void {
    const { queryParamMap } = router.parseUrl(router.url);
    const asked = (name: string) => queryParamMap.get(name) ?? '';
    selection.applyRequestedChannelListFilter(queryParamMap.get('filter'));
    request.set({
      channelId: asked('channelId'),
      messageId: asked('messageId'),
      isHistory: asked('history') === 'archived',
      filter: queryParamMap.get('filter'),
    });
  }

  function answer({ channelId, messageId, isHistory, filter }: ChatRequest): void {
    if (isHistory && channelId) selection.openHistory(channelId);
    else if (channelId) selection.selectChannel({ id: channelId });
    else if (filter === 'unread' || filter === 'matches') selection.selectFirstIn(filter);
    if (channelId && messageId) focusMessage(messageId);
    request.set(undefined);
  }

  function canAnswer({ channelId, isHistory }: ChatRequest): boolean {
    if (isHistory && channelId) return true;
    return channelId ? selection.canOpen(channelId) : selection.accessibleChannels().length > 0;
  }

  // A notification may tell of a match whose channel was archived since: nobody follows that one.
  effect(() => {
    const { channelId = '' } = request() ?? {};
    if (!channelId || !scene.userId()) return;
    untracked(() => chat.ensureChannel(channelId)).catch(() => undefined);
  });

  effect(() => {
    const asked = request();
    if (asked && view.chatPageActive() && canAnswer(asked)) untracked(() => answer(asked));
  });

  return {
    readAddress,
    /** The new league is asked for the same as the last one. */
    ensureSelectedChannel,
    forget: (): void => request.set(undefined),
    onGlobalChatNotificationOpen(event: Event): void {
      const { channelId = '', messageId = '' } = (event as CustomEvent<Partial<ChatRequest> | null>).detail ?? {};
      if (channelId) request.set({ channelId, messageId, isHistory: false, filter: null });
    },
    isWaiting: (): boolean => !!request()?.channelId && scene.chatContextId() !== '',
  };
}
