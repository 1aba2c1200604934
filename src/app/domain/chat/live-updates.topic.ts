import { inject } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { Refusal } from '../../core/connection/refusal';
import type { ChatChannelMembership } from '../../core/data/chat/chat-channel-membership.record';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import { chatRefusals } from '../../core/data/chat/chat-refusals.texts';
import type { Unsubscribe } from '../../core/data/document';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { LoadFailure, type Answer } from '../../core/data/live-records';
import { getClubChatContextKey } from './channels/channel.rules';
import type { ChatChannelsTopic } from './channels/chat-channels.topic';
import { openedChannelsTopic } from './channels/opened-channels.topic';
import {
  injectReadableChannels,
  type ReadableChannels,
  type ReadableChannelsSource,
} from './channels/readable-channels';
import type { ChatSessionTopic } from './chat-session.topic';
import type { ChatStatusTopic, LiveSource } from './chat-status.topic';
import type { ConversationsTopic } from './messages/conversations.topic';
import type { MentionNotificationsTopic } from './messages/mention-notifications.topic';
import type { ReadStatesTopic } from './read-states.topic';

const defaultConsumer = 'chat-page';
/** Id of the consumer that only waits for the first answer. */
const refresh = 'refresh';
/** Limit for each query of match steps and mentions. */
const notificationWindow = 60;
/**
 * A new season archives all division channels of the last one at once. Above this limit, only channels that the user
 * has open stay loaded.
 */
const fewChannels = 10;

/** The live chat of a league or club. It runs while it has consumers. */
interface LiveContext {
  readonly key: string;
  /** Empty for the chat of a club. */
  readonly leagueId: string;
  readonly consumers: Set<string>;
  /** One promise for each listener that has not answered yet. */
  readonly awaited: Set<Promise<void>>;
  stop?: Unsubscribe;
  /** A listener has failed and may have ended, so the next start replaces all listeners. */
  hasFailed: boolean;
}

/** Starts and stops the live chats of leagues and clubs, with the channels that the user may read. */
export function liveUpdatesTopic(
  session: ChatSessionTopic,
  status: ChatStatusTopic,
  channels: ChatChannelsTopic,
  conversations: ConversationsTopic,
  reading: ReadStatesTopic,
  mentions: MentionNotificationsTopic,
) {
  const reader = inject(FirebaseReadService);
  const readable = injectReadableChannels(session);
  const contexts = new Map<string, LiveContext>();
  const opened = openedChannelsTopic(session, channels);

  /** Drops the messages of channels that the user can't read any more. */
  function pruneUnauthorizedChatState(): void {
    const isKept = (channelId: string) => channels.getChannelById(channelId) !== undefined;
    for (const topic of [conversations, mentions]) topic.keepChannels(isKept);
  }

  const isLive = (key: string): boolean => {
    const context = contexts.get(key);
    return context?.stop !== undefined && !context.hasFailed;
  };

  function hold(key: string, leagueId: string, consumer: string, channelsOf: () => ReadableChannelsSource): void {
    const known = contexts.get(key);
    const context = known ?? { key, leagueId, consumers: new Set(), awaited: new Set(), hasFailed: false };
    contexts.set(key, context);
    context.consumers.add(consumer.trim() || defaultConsumer);
    if (!session.userId() || isLive(key)) return;
    context.stop?.();
    context.hasFailed = false;
    context.stop = followChat(context, channelsOf());
  }

  /** Removes a consumer. Stops the live chat and returns true if no other consumer needs it, apart from a refresh. */
  function release(key: string, consumer: string): boolean {
    const context = contexts.get(key);
    context?.consumers.delete(consumer.trim() || defaultConsumer);
    if ([...(context?.consumers ?? [])].some((other) => other !== refresh)) return false;
    context?.stop?.();
    contexts.delete(key);
    return true;
  }

  function follow<T>(
    context: LiveContext,
    source: LiveSource,
    listen: (found: (records: T) => void, failed: (reason: string, part?: LiveSource) => void) => Unsubscribe,
    take: (records: T) => void,
  ): Unsubscribe {
    let answered: () => void = () => undefined;
    const answer = new Promise<void>((resolve) => (answered = resolve));
    context.awaited.add(answer);
    void answer.then(() => context.awaited.delete(answer));
    const stop = listen(
      (records) => {
        take(records);
        status.clearLiveError(context.key, source);
        answered();
      },
      (reason, part = source) => {
        context.hasFailed = true;
        status.setLiveError(context.key, part, reason);
        answered();
      },
    );
    return () => {
      stop();
      answered();
    };
  }

  function followChat(context: LiveContext, listen: ReadableChannelsSource): Unsubscribe {
    const { key } = context;
    let held: ReadableChannels = { rows: [], found: [] };
    let followed: string | undefined;
    let stopNews: Unsubscribe = () => undefined;
    const stop = follow(context, 'channels', listen, (list: ReadableChannels) => {
      const { rows } = list;
      const stays = new Set(rows.map((row) => row.channelId));
      const left = held.found.filter(({ id }) => !stays.has(id));
      const leftRows = held.rows.filter((row) => !stays.has(row.channelId));
      held = list;
      channels.setList(key, list);
      void keepIfArchived({ found: left, rows: leftRows });
      pruneUnauthorizedChatState();
      status.clearError(key);
      status.clearLiveError(key, 'memberships');
      const channelIds = [...stays].sort().join('|');
      if (session.isSupport() || (channelIds === followed && !context.hasFailed)) return;
      followed = channelIds;
      context.hasFailed = false;
      stopNews();
      stopNews = followNews(context, rows);
    });
    return () => {
      stop();
      stopNews();
    };
  }

  /** Follows read states, match steps and mentions, also in channels that are not open. */
  function followNews(context: LiveContext, rows: readonly ChatChannelMembership[]): Unsubscribe {
    const { key, leagueId } = context;
    const channelIds = rows.map((row) => row.channelId);
    const wanted = [channelIds, notificationWindow, rows.every((row) => row.canManage)] as const;
    const stops = [
      reading.followReadStates(channelIds, () => (context.hasFailed = true)),
      follow<ChatMessage[]>(
        context,
        'notifications',
        (...callbacks) => reader.listenNotificationMessagesForChannels(...wanted, ...callbacks),
        (found) => conversations.takeSteps(key, found),
      ),
      follow<ChatMessage[]>(
        context,
        'mentions',
        (...callbacks) => reader.listenMentionMessagesForUser(leagueId, session.userId(), ...wanted, ...callbacks),
        (found) => mentions.take(`${key} own`, found),
      ),
      follow<ChatMessage[]>(
        context,
        'mention-all',
        (...callbacks) => reader.listenMentionAllMessagesForChannels(...wanted, ...callbacks),
        (found) => mentions.take(`${key} all`, found),
      ),
    ];
    return () => stops.forEach((stop) => stop());
  }

  /**
   * Keeps channels loaded that were just archived, and reads their last match steps: the last step of a match archives
   * its channel, and the listeners don't cover archived channels.
   */
  async function keepIfArchived({ found, rows }: ReadableChannels): Promise<void> {
    const kept = found.length > fewChannels ? found.filter(({ id }) => conversations.isLive(id)) : found;
    const archived = await opened.keepIfArchived({ found: kept, rows });
    pruneUnauthorizedChatState();
    if (archived.length === 0) return;
    const channelIds = archived.map(({ id }) => id);
    const last = await reader
      .getRecentNotificationMessagesForChannels(channelIds, notificationWindow)
      .catch((error: unknown) => {
        console.error('Failed to read the last match steps of archived channels:', error);
        return [];
      });
    conversations.takeSteps(channelIds.join(), last);
  }

  function startRealtimeChatForLeague(leagueId: string, consumer = defaultConsumer): void {
    const key = leagueId.trim();
    if (!key) return;
    hold(key, key, consumer, () => readable.ofLeague(key));
  }

  function startRealtimeChatForClub(clubId: string, consumer = defaultConsumer): void {
    if (!clubId.trim()) return;
    hold(getClubChatContextKey(clubId), '', consumer, readable.ofClubs);
  }

  function stopRealtimeChatForLeague(key: string, consumer = defaultConsumer): void {
    if (!release(key, consumer)) return;
    channels.removeList(key);
    status.clearLiveErrors(key);
    if (contexts.size === 0) opened.forget();
    pruneUnauthorizedChatState();
  }

  /** Waits for the first answer of the live chat, and throws if it fails. The channels stay loaded. */
  async function answerOf(key: string, start: (consumer: string) => void): Promise<void> {
    if (!isLive(key)) start(refresh);
    const awaited = contexts.get(key)?.awaited;
    while (awaited?.size) await Promise.all(awaited);
    if (release(key, refresh)) channels.endList(key);
    const reason = status.getChannelListError(key);
    if (reason) throw new Error(reason);
  }

  const refreshChannelsForLeague = (leagueId: string): Promise<void> =>
    answerOf(leagueId.trim(), (consumer) => startRealtimeChatForLeague(leagueId, consumer));

  async function refreshLeagueMessages(leagueId: string): Promise<void> {
    try {
      await refreshChannelsForLeague(leagueId);
    } catch (error) {
      status.setError(leagueId, new Refusal(chatRefusals, 'chatNotLoaded', failureText(error)));
    }
  }

  return {
    /** Whether the channels are loaded. Before that, an empty list doesn't mean that there are none. */
    answerFor(key: string): Answer<true> {
      const reason = status.getReasonForLeague(key);
      return channels.isListed(key) || (reason === null ? undefined : new LoadFailure(reason));
    },
    startRealtimeChatForLeague,
    stopRealtimeChatForLeague,
    startRealtimeChatForClub,
    stopRealtimeChatForClub: (clubId: string, consumer?: string) =>
      stopRealtimeChatForLeague(getClubChatContextKey(clubId), consumer),
    pruneUnauthorizedChatState,
    refreshChannelsForLeague,
    refreshChannelsForClub: (clubId: string): Promise<void> =>
      answerOf(getClubChatContextKey(clubId), (consumer) => startRealtimeChatForClub(clubId, consumer)),
    refreshLeagueMessages,
    opened,
    stop(): void {
      for (const { stop } of contexts.values()) stop?.();
    },
  };
}
