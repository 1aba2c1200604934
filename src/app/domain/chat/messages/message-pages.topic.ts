import { inject } from '@angular/core';

import { failureText } from '../../../core/connection/failure-text';
import { isConnectionLost } from '../../../core/connection/retries';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { compareChatMessages } from '../../../core/data/chat/chat-order';
import type { Unsubscribe } from '../../../core/data/document';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { normalizeSharedLeagueIds } from '../channels/channel.rules';
import type { ChatChannelsTopic } from '../channels/chat-channels.topic';
import type { ChatSessionTopic } from '../chat-session.topic';
import { noLeague, type ChatStatusTopic } from '../chat-status.topic';
import { mapCell } from '../map-cell';
import {
  hasOlderMessages,
  historyAfterLatestPage,
  historyAfterOlderPage,
  type ChannelHistory,
} from './message-list.rules';
import type { MessageStoreTopic } from './message-store.topic';
import type { UnsentMessagesTopic } from './unsent-messages.topic';

const pageSize = 40;
const defaultConsumer = 'channel-listener';

interface LivePage {
  readonly consumers: Set<string>;
  /** The leagues that share the channel. */
  readonly leagueIds: readonly string[];
  stop: Unsubscribe;
  stopEarlier?: Unsubscribe;
  /** Whether the listener has reported an error. It may still answer when the connection returns. */
  hasFailed: boolean;
}

export type MessagePagesTopic = ReturnType<typeof messagePagesTopic>;

/** The latest messages of open channels, which are live, and older ones page by page. */
export function messagePagesTopic(
  session: ChatSessionTopic,
  status: ChatStatusTopic,
  store: MessageStoreTopic,
  channels: ChatChannelsTopic,
  unsent: UnsentMessagesTopic,
) {
  const reader = inject(FirebaseReadService);
  const histories = mapCell<ChannelHistory>();
  const loadingOlder = mapCell<true>();
  /** Open channels whose latest messages the server has returned. Until then, the device may lack some of them. */
  const confirmed = mapCell<true>();
  const livePages = new Map<string, LivePage>();

  function takeLatestPage(channelId: string, page: readonly ChatMessage[]): void {
    store.mergeMessages(page);
    const held = store.getMessagesForChannelId(channelId);
    histories.set(channelId, historyAfterLatestPage(histories.get(channelId), page, held, pageSize));
    followEarlier(channelId);
  }

  /** Adds older messages. If the loaded range has changed since the request, they may not be adjacent to it. */
  function takeOlderPage(channelId: string, before: number, page: readonly ChatMessage[]): void {
    store.mergeMessages(page);
    const history = histories.get(channelId);
    if (history?.oldest !== before) return;
    const held = store.getMessagesForChannelId(channelId);
    histories.set(channelId, historyAfterOlderPage(history, page, held, pageSize));
    followEarlier(channelId);
  }

  /** Follows changes of messages before the latest page, such as deletions. */
  function followEarlier(channelId: string): void {
    const live = livePages.get(channelId);
    if (!live || live.stopEarlier || store.getMessagesForChannelId(channelId).length <= pageSize) return;
    // The query for the latest page reports failures.
    const failed = () => undefined;
    live.stopEarlier = reader.listenChangedMessagesForChannel(channelId, pageSize, store.mergeMessages, failed);
  }

  function startRealtimeMessagesForChannel(channelId: string, consumer = defaultConsumer): void {
    const consumerId = consumer.trim() || defaultConsumer;
    const running = livePages.get(channelId);
    running?.consumers.add(consumerId);
    if (running?.hasFailed === false) return;
    const channel = channels.getChannelById(channelId);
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
        takeLatestPage(channelId, page);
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
    live?.stopEarlier?.();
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
    const leagueId = channels.getChannelById(channelId)?.leagueId;
    if (!leagueId) return;
    const isCurrent = session.watch();
    const page = await latestPageOf(channelId);
    if (!isCurrent()) return;
    takeLatestPage(channelId, page);
    status.clearError(leagueId);
  }

  async function ensureLatestMessagesForChannel(channelId: string): Promise<void> {
    if (!channelId || histories.get(channelId)) return;
    const isCurrent = session.watch();
    try {
      await loadLatestPage(channelId);
    } catch (error) {
      if (isCurrent()) reportFailedLoad(channelId, error, 'Falha ao carregar mensagens do chat');
    }
  }

  /** Loads the next page of older messages. Returns how many of them were not loaded yet. */
  async function loadOlderMessagesForChannel(channelId: string): Promise<number> {
    if (!channelId || loadingOlder.get(channelId)) return 0;
    if (!histories.get(channelId)) {
      await loadLatestPage(channelId);
      return 0;
    }
    const isCurrent = session.watch();
    loadingOlder.set(channelId, true);
    try {
      return await readOlderPages(channelId, isCurrent);
    } catch (error) {
      // Without a connection, the loaded messages stay, and scrolling tries again.
      if (isCurrent() && !isConnectionLost(error)) {
        reportFailedLoad(channelId, error, 'Falha ao carregar histórico do chat');
      }
      return 0;
    } finally {
      if (isCurrent()) loadingOlder.remove(channelId);
    }
  }

  /** Reads older pages until one has messages that were not loaded yet. Returns their number. */
  async function readOlderPages(channelId: string, isCurrent: () => boolean): Promise<number> {
    for (;;) {
      const history = histories.get(channelId);
      const held = store.getMessagesForChannelId(channelId);
      const cursor = held.find((message) => message.sequence === history?.oldest);
      if (!history || !hasOlderMessages(history)) return 0;
      if (!cursor) {
        histories.set(channelId, { ...history, start: history.oldest });
        return 0;
      }
      const page = await reader.getMessagesForChannelBefore(channelId, cursor.id, pageSize);
      if (!isCurrent()) return 0;
      const known = new Set(store.getMessagesForChannelId(channelId).map((message) => message.id));
      takeOlderPage(channelId, history.oldest, page);
      const added = page.filter((message) => !known.has(message.id)).length;
      if (added > 0 || page.length === 0) return added;
    }
  }

  function reportFailedLoad(channelId: string, error: unknown, prefix: string): void {
    const key = channels.getChannelById(channelId)?.leagueId || noLeague;
    status.setError(key, `${prefix}: ${failureText(error)}`);
  }

  return {
    startRealtimeMessagesForChannel,
    stopRealtimeMessagesForChannel,
    ensureLatestMessagesForChannel,
    loadOlderMessagesForChannel,
    hasMoreMessagesForChannel(channelId: string): boolean {
      const history = histories.get(channelId);
      return history !== undefined && hasOlderMessages(history);
    },
    /** Whether all messages are loaded, back to the first one. */
    isConversationWhole(channelId: string): boolean {
      const history = histories.get(channelId);
      return history !== undefined && !hasOlderMessages(history);
    },
    isLive: (channelId: string): boolean => livePages.get(channelId)?.hasFailed === false,
    /** The messages to show: the newest ones, back to the first gap in the loaded messages, and the unsent ones. */
    getConversation(channelId: string): readonly ChatMessage[] {
      const held = store.getMessagesForChannelId(channelId);
      const oldest = histories.get(channelId)?.oldest ?? 0;
      const isPastGap = ({ sequence = oldest }: ChatMessage) => sequence < oldest;
      const newest = held.some(isPastGap) ? held.filter((message) => !isPastGap(message)) : held;
      // Messages of other tabs or of the time before a restart, and refused ones while later ones wait.
      const waiting = unsent.waitingIn(channelId).filter(({ id }) => !held.some((message) => message.id === id));
      return waiting.length > 0 ? [...newest, ...waiting].sort(compareChatMessages) : newest;
    },
    /** Whether no message is loaded, although there may be some: offline, the answer comes from an empty cache. */
    isConversationUnknown(channelId: string): boolean {
      if (store.getMessagesForChannelId(channelId).length > 0) return false;
      return !histories.get(channelId) || !!channels.getChannelById(channelId)?.messageCount;
    },
    hasLatestMessages: (channelId: string): boolean => confirmed.get(channelId) === true,
    isLoadingOlderMessagesForChannel: (channelId: string): boolean => loadingOlder.get(channelId) === true,
    /** Drops channels that the user can't read any more. If the access returns, they load again. */
    keepChannels(isKept: (channelId: string) => boolean): void {
      for (const channelId of [...livePages.keys()]) if (!isKept(channelId)) stopLivePage(channelId);
      histories.keepKeys(isKept);
    },
    reset(): void {
      for (const channelId of [...livePages.keys()]) stopLivePage(channelId);
      histories.clear();
      loadingOlder.clear();
    },
  };
}
