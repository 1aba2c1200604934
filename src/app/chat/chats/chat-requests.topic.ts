import { effect, inject, untracked, type WritableSignal } from '@angular/core';
import { Router } from '@angular/router';

import { mayHaveHappened } from '../../core/connection/failure.rules';
import { rowsHaveCome } from '../../core/connection/late-rows';
import { pause } from '../../core/tools/time';
import { ChatService } from '../../domain/chat/chat.service';
import { DialogsService } from '../../shared/dialogs.service';
import type { ChannelSelectionTopic } from './channels/channel-selection.topic';
import type { ChatSceneTopic } from './chat-scene.topic';
import type { ChatViewTopic } from './chat-view.topic';

const retryAfterMs = 2000;

/** What a link or a notification opens. */
export interface ChatRequest {
  readonly channelId: string;
  readonly messageId: string;
  readonly isHistory: boolean;
  readonly filter: string | null;
  /** Closes the current conversation until the requested one is loaded. */
  readonly isAwaited: boolean;
}

/**
 * Opens the channel of a link or notification as soon as it is loaded. The request ends early if the user selects
 * another channel, goes back or leaves the page, or if the channel doesn't arrive in time.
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
  const dialogs = inject(DialogsService);
  let answeredVisit: unknown;

  /** Reads the query parameters only once per navigation, so that a return to the page changes nothing. */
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

  /**
   * Reads the requested channel, because archived channels have no listener. Then waits a while for the
   * derived document with the user's rights there, which the server may write later.
   */
  async function loadRequestedChannel(asked: ChatRequest): Promise<void> {
    const isWanted = () => untracked(request) === asked;
    while (isWanted()) {
      try {
        await chat.ensureChannel(asked.channelId);
        break;
      } catch (error) {
        if (!mayHaveHappened(error)) break;
        await pause(retryAfterMs);
      }
    }
    // The app only holds a channel without the user's rights if the user has just created or joined it. The server
    // derives them soon, unless the user has selected another league.
    const willCome = () =>
      asked.isAwaited &&
      untracked(() => !!chat.getChannelById(asked.channelId) && !chat.getChannelMembership(asked.channelId));
    // Links to a message go to people who could already read its channel, so their rights can't be late.
    const isMissing = () =>
      asked.messageId !== '' && untracked(() => selection.isListKnown() && !chat.getChannelById(asked.channelId));
    await rowsHaveCome(() => !isWanted() || isMissing(), willCome);
    if (isWanted()) giveUp();
  }

  /** Ends a request that can't be answered. Tells the user why, unless the channel is in the list of another league. */
  function giveUp(): void {
    const channelId = selection.awaitedChannelId();
    const isGone = selection.isListKnown() && chat.getChannelById(channelId)?.status !== 'active';
    if (channelId && isGone) void dialogs.toast(scene.texts().chatGone);
    forget();
  }

  /** Ends the request. If its channel has not loaded, a phone returns to the list, not to the previous conversation. */
  function forget(): void {
    if (selection.awaitedChannelId()) view.mobileConversationOpen.set(false);
    request.set(undefined);
  }

  effect(() => {
    const asked = request();
    if (asked?.channelId && scene.userId()) void untracked(() => loadRequestedChannel(asked));
  });

  effect(() => {
    const channelId = view.chatPageActive() ? selection.awaitedChannelId() : '';
    // Another league closes the conversation. Reading `chatContextId` runs this effect again, which reopens it.
    if (!channelId || !scene.chatContextId()) return;
    // The channel is readable, but not in this list: it belongs to another league, or is archived.
    const isElsewhere =
      selection.isListKnown() && !!chat.getChannelById(channelId) && !!chat.getChannelMembership(channelId)?.canRead;
    untracked(() => (isElsewhere ? giveUp() : view.mobileConversationOpen.set(true)));
  });

  effect(() => {
    const asked = request();
    if (asked && view.chatPageActive() && canAnswer(asked)) untracked(() => answer(asked));
  });

  return {
    readAddress,
    /** Applies the query parameters again after the user has selected another league. */
    ensureSelectedChannel: (): void => ask(false),
    forget,
    onGlobalChatNotificationOpen(event: Event): void {
      const asked = (event as CustomEvent<Partial<ChatRequest> | null>).detail ?? {};
      const { channelId = '', messageId = '', isHistory = false } = asked;
      if (channelId) request.set({ channelId, messageId, isHistory, filter: null, isAwaited: true });
    },
  };
}
