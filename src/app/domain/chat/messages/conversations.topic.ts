import { computed, inject } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import { Refusal } from '../../../core/connection/refusal';
import { isConnectionLost } from '../../../core/connection/retries';
import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { compareChatMessages, timeOfChatMessage } from '../../../core/data/chat/chat-order';
import { chatRefusals } from '../../../core/data/chat/chat-refusals.texts';
import type { Unsubscribe } from '../../../core/data/document';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { derivedByKey } from '../../../core/data/loaded/derived-by-key';
import { sameItems } from '../../../core/tools/lists';
import { beingWritten } from '../being-written';
import { normalizeSharedLeagueIds } from '../channels/channel.rules';
import type { ChatSessionTopic } from '../chat-session.topic';
import { noLeague, type ChatStatusTopic } from '../chat-status.topic';
import { mapCell } from '../../../core/tools/map-cell';
import { foundMessages } from './found-messages';
import { mergeMessageList, withLatestPage, withUnstored, type LoadedMessages } from './message-list.rules';
import { withoutRemovedQuotes } from './removed-message.rules';
import type { UnsentMessagesTopic } from './unsent-messages.topic';

const pageSize = 40;
/** How many messages of the latest page are also followed as earlier ones. */
const nextToLeave = pageSize / 2;
const defaultConsumer = 'channel-listener';
const none: readonly ChatMessage[] = [];
const numberOf = (message: ChatMessage | undefined): number => message?.sequence ?? 0;

interface LivePage {
  readonly consumers: Set<string>;
  /** The leagues that share the channel. */
  readonly leagueIds: readonly string[];
  stop: Unsubscribe;
  /** Follows changes of the messages up to this number, which are before the latest page. */
  earlier?: { readonly upTo: number; readonly stop: Unsubscribe };
  /** Whether the listener has reported an error. It may still answer when the connection returns. */
  hasFailed: boolean;
}

export type ConversationsTopic = ReturnType<typeof conversationsTopic>;

/**
 * The messages of each channel: what the server has, and what is on its way to it. The latest page is live, and older
 * ones are read page by page.
 */
export function conversationsTopic(
  session: ChatSessionTopic,
  status: ChatStatusTopic,
  unsent: UnsentMessagesTopic,
  getChannelById: (channelId: string) => ChatChannel | undefined,
) {
  const reader = inject(FirebaseReadService);
  const loaded = mapCell<LoadedMessages>();
  /** Match steps, which are live in all channels. */
  const steps = foundMessages();
  /** New versions of messages, and system messages, which are not in the outbox. */
  const written = beingWritten<ChatMessage>();
  const loadingOlder = mapCell<true>();
  /** Open channels whose latest messages the server has returned. Until then, the device may lack some of them. */
  const confirmed = mapCell<true>();
  const livePages = new Map<string, LivePage>();

  const getConversation = derivedByKey((channelId): readonly ChatMessage[] => {
    const changed = written.values().filter((message) => message.channelId === channelId);
    const shown = withUnstored(loaded.get(channelId)?.messages ?? none, [...unsent.waitingIn(channelId), ...changed]);
    // The server replaces the stored quotes a moment after the removal.
    return withoutRemovedQuotes(shown);
  });

  const getMessagesForChannelId = derivedByKey((channelId): readonly ChatMessage[] => {
    const conversation = getConversation(channelId);
    const stored = loaded.get(channelId)?.messages ?? none;
    const [first, last] = [stored[0], stored.at(-1)];
    const others = steps
      .in(channelId)
      .filter((step) => !first || !last || compareChatMessages(step, first) < 0 || compareChatMessages(step, last) > 0);
    return others.length > 0 ? [...others, ...conversation].sort(compareChatMessages) : conversation;
  }, sameItems);

  const messages = computed(() =>
    [...new Set([...loaded.all().keys(), ...steps.channelIds()])].flatMap(getMessagesForChannelId),
  );

  function takeLatestPage(channelId: string, page: readonly ChatMessage[]): void {
    const epoch = getChannelById(channelId)?.counterEpoch;
    const held = loaded.get(channelId);
    loaded.set(channelId, { ...withLatestPage(held, page, pageSize), epoch });
    followEarlier(channelId, held?.messages);
  }

  /**
   * Follows changes of messages before the latest page, such as deletions, from the time when only the messages in `known`
   * were there. The query leaves out new messages, because the one for the latest page has them. So it starts again when
   * messages have left that page, and includes the next ones to leave.
   */
  function followEarlier(channelId: string, known: readonly ChatMessage[] = none): void {
    const live = livePages.get(channelId);
    const messages = loaded.get(channelId)?.messages ?? none;
    const lastEarlier = messages.at(-pageSize - 1);
    if (!live || !lastEarlier || (live.earlier && numberOf(lastEarlier) <= live.earlier.upTo)) return;
    live.earlier?.stop();
    const upTo = numberOf(messages.at(-nextToLeave));
    // The time of the newest message can still be that of this device's clock.
    const since = (known.at(-nextToLeave) ?? known[0])?.firestoreCreatedAt;
    const take = (changed: readonly ChatMessage[]) => {
      const held = loaded.get(channelId);
      const ids = new Set(held?.messages.map(({ id }) => id));
      const known = changed.filter(({ id }) => ids.has(id));
      if (held && known.length > 0) {
        loaded.set(channelId, { ...held, messages: mergeMessageList(held.messages, known) });
      }
    };
    // The query for the latest page reports failures.
    const failed = () => undefined;
    const stop = reader.listenChangedMessagesForChannel(channelId, pageSize, upTo, since, take, failed);
    live.earlier = { upTo, stop };
  }

  function startRealtimeMessagesForChannel(channelId: string, consumer = defaultConsumer): void {
    const consumerId = consumer.trim() || defaultConsumer;
    const running = livePages.get(channelId);
    running?.consumers.add(consumerId);
    if (running?.hasFailed === false) return;
    const channel = getChannelById(channelId);
    if (!channel?.leagueId) return;
    const leagueIds = normalizeSharedLeagueIds(channel.leagueId, channel.sharedLeagueIds);
    stopLivePage(channelId);
    const live: LivePage = {
      consumers: running?.consumers ?? new Set([consumerId]),
      leagueIds,
      stop: () => undefined,
      hasFailed: false,
    };
    livePages.set(channelId, live);
    live.stop = reader.listenLatestMessagesForChannel(
      channelId,
      pageSize,
      (page, isCached) => {
        live.hasFailed = false;
        // The loaded messages are at least as new as the cached ones.
        if (!isCached || !loaded.get(channelId)) takeLatestPage(channelId, page);
        if (!isCached) confirmed.set(channelId, true);
        for (const leagueId of leagueIds) {
          status.clearError(leagueId);
          status.clearLiveError(leagueId, 'active-channel');
        }
      },
      (error) => {
        // After an error, the listener may have ended, so the next start replaces it.
        live.hasFailed = true;
        for (const leagueId of leagueIds) status.setLiveError(leagueId, 'active-channel', error);
      },
      // The device caches the page until the user signs out. Visitors never sign out, so their pages are not cached.
      session.currentUser() ? channel.counterEpoch : undefined,
      channel.messageCount,
    );
  }

  function stopRealtimeMessagesForChannel(channelId: string, consumer = defaultConsumer): void {
    const running = livePages.get(channelId);
    running?.consumers.delete(consumer.trim() || defaultConsumer);
    if (running?.consumers.size === 0) stopLivePage(channelId);
  }

  function stopLivePage(channelId: string): void {
    const live = livePages.get(channelId);
    live?.stop();
    live?.earlier?.stop();
    livePages.delete(channelId);
    confirmed.remove(channelId);
    if (!live?.hasFailed) return;
    // Otherwise, the list of channels would still show the error of this conversation.
    const failing = [...livePages.values()].flatMap(({ hasFailed, leagueIds }) => (hasFailed ? leagueIds : []));
    for (const leagueId of live.leagueIds) {
      if (!failing.includes(leagueId)) status.clearLiveError(leagueId, 'active-channel');
    }
  }

  /** Reads the latest messages with a live query, which costs no read if an open conversation has the same query. */
  function latestPageOf(channelId: string): Promise<readonly ChatMessage[]> {
    let stop: Unsubscribe = () => undefined;
    return new Promise<readonly ChatMessage[]>((found, reject) => {
      const failed = (reason: string) => reject(new Error(reason));
      stop = reader.listenLatestMessagesForChannel(channelId, pageSize, found, failed);
    }).finally(() => stop());
  }

  async function loadLatestPage(channelId: string): Promise<void> {
    const leagueId = getChannelById(channelId)?.leagueId;
    if (!leagueId) return;
    takeLatestPage(channelId, await latestPageOf(channelId));
    status.clearError(leagueId);
  }

  async function ensureLatestMessagesForChannel(channelId: string): Promise<void> {
    if (!channelId || loaded.get(channelId)) return;
    try {
      await loadLatestPage(channelId);
    } catch (error) {
      reportFailedLoad(channelId, error, 'messagesNotLoaded');
    }
  }

  /** Loads the next page of older messages. Returns how many they are. */
  async function loadOlderMessagesForChannel(channelId: string): Promise<number> {
    if (!channelId || loadingOlder.get(channelId)) return 0;
    const first = loaded.get(channelId)?.messages[0];
    if (!first) {
      await loadLatestPage(channelId);
      return 0;
    }
    if (!hasMoreMessagesForChannel(channelId)) return 0;
    loadingOlder.set(channelId, true);
    try {
      const page = await reader.getMessagesForChannelBefore(channelId, first.id, pageSize);
      const held = loaded.get(channelId);
      // The latest page may have replaced the messages that this page joins.
      if (held?.messages[0]?.id !== first.id) return 0;
      const messages = [...mergeMessageList([], page), ...held.messages];
      loaded.set(channelId, { ...held, messages, isWhole: page.length < pageSize });
      followEarlier(channelId, messages);
      return page.length;
    } catch (error) {
      // Without a connection, the loaded messages stay, and scrolling tries again.
      if (!isConnectionLost(error)) reportFailedLoad(channelId, error, 'historyNotLoaded');
      return 0;
    } finally {
      loadingOlder.remove(channelId);
    }
  }

  function reportFailedLoad(channelId: string, error: unknown, what: 'messagesNotLoaded' | 'historyNotLoaded'): void {
    const key = getChannelById(channelId)?.leagueId || noLeague;
    status.setError(key, new Refusal(chatRefusals, what, failureText(error)));
  }

  const hasMoreMessagesForChannel = (channelId: string): boolean => loaded.get(channelId)?.isWhole === false;

  return {
    messages,
    /** The messages to show: the newest ones, back to the oldest that is loaded, and the unsent ones. */
    getConversation,
    /** All loaded messages of a channel. Match steps are loaded before its conversation is open. */
    getMessagesForChannelId,
    getMessageById: (messageId: string): ChatMessage | undefined => messages().find(({ id }) => id === messageId),
    lastMessageTime(channelId: string): number {
      const last = getMessagesForChannelId(channelId).at(-1);
      return last ? timeOfChatMessage(last) : 0;
    },
    takeSteps: steps.take,
    /** Shows a message, or its new version, while it is written. */
    showWhile: written.during,
    startRealtimeMessagesForChannel,
    stopRealtimeMessagesForChannel,
    ensureLatestMessagesForChannel,
    loadOlderMessagesForChannel,
    hasMoreMessagesForChannel,
    /** Whether all messages are loaded, back to the first one. */
    isConversationWhole: (channelId: string): boolean => loaded.get(channelId)?.isWhole === true,
    isLive: (channelId: string): boolean => livePages.get(channelId)?.hasFailed === false,
    /**
     * Whether there is no message to show, although there may be some: offline, the answer comes from an empty cache. The
     * steps of a match don't count, because the conversation doesn't show them until it is loaded.
     */
    isConversationUnknown: (channelId: string): boolean =>
      getConversation(channelId).length === 0 && (!loaded.get(channelId) || !!getChannelById(channelId)?.lastMessageAt),
    hasLatestMessages: (channelId: string): boolean => confirmed.get(channelId) === true,
    isLoadingOlderMessagesForChannel: (channelId: string): boolean => loadingOlder.get(channelId) === true,
    /** Drops channels that the user can't read any more. If the access returns, they load again. */
    keepChannels(isKept: (channelId: string) => boolean): void {
      for (const channelId of [...livePages.keys()]) if (!isKept(channelId)) stopLivePage(channelId);
      // Live pages drop the messages of a deleted channel with the same id themselves.
      const isCurrent = (channelId: string) =>
        livePages.has(channelId) || loaded.get(channelId)?.epoch === getChannelById(channelId)?.counterEpoch;
      loaded.keepKeys((channelId) => isKept(channelId) && isCurrent(channelId));
      steps.keepChannels(isKept);
    },
    stop(): void {
      for (const { stop, earlier } of livePages.values()) {
        stop();
        earlier?.stop();
      }
    },
  };
}
