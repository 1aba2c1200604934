import { effect, inject, untracked, type WritableSignal } from '@angular/core';
import { Router } from '@angular/router';

import { mayHaveHappened } from '../../core/connection/failure.rules';
import { rowsHaveCome } from '../../core/connection/late-rows';
import { pause } from '../../core/tools/time';
import { ChatService } from '../../domain/chat/chat.service';
import type { ChannelSelectionTopic } from './channels/channel-selection.topic';
import type { ChatSceneTopic } from './chat-scene.topic';
import type { ChatViewTopic } from './chat-view.topic';

const triesAgainAfter = 2000;

/** What a link or a notification asks the page to show. */
export interface ChatRequest {
  readonly channelId: string;
  readonly messageId: string;
  readonly isHistory: boolean;
  readonly filter: string | null;
  /** Whoever asks for a channel has left the one before: it is closed from then on. */
  readonly isAwaited: boolean;
}

/**
 * A requested channel may not be here yet. It is waited for until it can be read, the user picks another one or goes back,
 * the page is left, or it can't be on its way any more.
 */
export function chatRequestsTopic(
  request: WritableSignal<ChatRequest | undefined>,
  scene: ChatSceneTopic,
  view: ChatViewTopic,
  selection: ChannelSelectionTopic,
  focusMessage: (messageId: string) => void,
) {
  const router = inject(Router);
  const chat = inject(ChatService);
  let answeredVisit: unknown;

  /** Who comes back to the page finds it as they left it. */
  function readAddress(): void {
    const visit: unknown = (history.state as { navigationId?: unknown } | null)?.navigationId;
    if (visit !== undefined && visit === answeredVisit) return;
    answeredVisit = visit;
    ask(true);
  }

  function ask(isAwaited: boolean): void {
    const { queryParamMap } = router.parseUrl(router.url);
    const asked = (name: string) => queryParamMap.get(name) ?? '';
    selection.applyRequestedChannelListFilter(queryParamMap.get('filter'));
    request.set({
      channelId: asked('channelId'),
      messageId: asked('messageId'),
      isHistory: asked('history') === 'archived',
      filter: queryParamMap.get('filter'),
      isAwaited,
    });
  }

  function answer({ channelId, messageId, isHistory, filter }: ChatRequest): void {
    if (isHistory && channelId) selection.openHistory(channelId);
    else if (channelId) selection.selectChannel({ id: channelId });
    else if (filter === 'unread' || filter === 'matches') selection.selectFirstIn(filter);
    if (channelId && messageId) focusMessage(messageId);
    request.set(undefined);
  }

  const canAnswer = ({ channelId, filter }: ChatRequest): boolean =>
    channelId
      ? selection.canOpen(channelId)
      : selection.accessibleChannels().length > 0 && selection.isFilterKnown(filter);

  /** Nobody follows archived channels: one that is asked for has to be read. Its rows may come later. */
  async function bring(asked: ChatRequest): Promise<void> {
    const isWanted = () => untracked(request) === asked;
    while (isWanted()) {
      try {
        await chat.ensureChannel(asked.channelId);
        break;
      } catch (error) {
        if (!mayHaveHappened(error)) break;
        await pause(triesAgainAfter);
      }
    }
    await rowsHaveCome(() => !isWanted());
    if (isWanted()) forget();
  }

  /** What was open before does not come back under somebody's thumb: on a phone, the list says what there is. */
  function forget(): void {
    if (selection.awaitedChannelId()) view.mobileConversationOpen.set(false);
    request.set(undefined);
  }

  effect(() => {
    const asked = request();
    if (asked?.channelId && scene.userId()) void untracked(() => bring(asked));
  });

  effect(() => {
    const channelId = view.chatPageActive() ? selection.awaitedChannelId() : '';
    // Another league closes the conversation.
    if (!channelId || !scene.chatContextId()) return;
    // It can be read, but not here: it belongs to another league, or has ended.
    const isElsewhere =
      selection.isListKnown() && !!chat.getChannelById(channelId) && !!chat.getChannelMembership(channelId)?.canRead;
    untracked(() => (isElsewhere ? forget() : view.mobileConversationOpen.set(true)));
  });

  effect(() => {
    const asked = request();
    if (asked && view.chatPageActive() && canAnswer(asked)) untracked(() => answer(asked));
  });

  return {
    readAddress,
    /** The new league is asked for the same as the last one. */
    ensureSelectedChannel: (): void => ask(false),
    forget,
    onGlobalChatNotificationOpen(event: Event): void {
      const { channelId = '', messageId = '' } = (event as CustomEvent<Partial<ChatRequest> | null>).detail ?? {};
      if (channelId) request.set({ channelId, messageId, isHistory: false, filter: null, isAwaited: true });
    },
  };
}
