import { effect, inject, untracked } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import type { ChatChannelMembership } from '../../core/data/chat/chat-channel-membership.record';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import type { Unsubscribe } from '../../core/data/document';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { LiveSource as Listener } from '../../core/data/live-records';
import { buildPlatformSupportMemberships } from './channels/channel-access.rules';
import { cleanedTexts, getClubChatContextKey } from './channels/channel.rules';
import type { ChatChannelsTopic } from './channels/chat-channels.topic';
import type { ChatSessionTopic } from './chat-session.topic';
import type { ChatStatusTopic, LiveSource } from './chat-status.topic';
import type { MentionNotificationsTopic } from './messages/mention-notifications.topic';
import type { MessagePagesTopic } from './messages/message-pages.topic';
import type { MessageStoreTopic } from './messages/message-store.topic';
import type { ReadStatesTopic } from './read-states.topic';

const notificationWindow = 60;
const defaultConsumer = 'chat-page';
const freshFor = 180_000;

/** The live chat of a league or club; it runs while somebody holds it. */
interface LiveContext {
  readonly consumers: Set<string>;
  stop?: Unsubscribe;
  /** A failed listener is dead, so the next occasion begins anew. */
  hasFailed: boolean;
}

const readableIds = (rows: readonly ChatChannelMembership[]): string[] =>
  cleanedTexts(rows.filter((row) => row.canRead).map((row) => row.channelId)).sort();

export type LiveUpdatesTopic = ReturnType<typeof liveUpdatesTopic>;

/** Keeps the chat of leagues and clubs current, as far as the user's access rows let it. */
export function liveUpdatesTopic(
  session: ChatSessionTopic,
  status: ChatStatusTopic,
  store: MessageStoreTopic,
  channels: ChatChannelsTopic,
  pages: MessagePagesTopic,
  reading: ReadStatesTopic,
  mentions: MentionNotificationsTopic,
) {
  const reader = inject(FirebaseReadService);
  const contexts = new Map<string, LiveContext>();
  const refreshes = new Map<string, Promise<void>>();
  const refreshedAt = new Map<string, number>();
  let stateUserId = '';

  /** Another user starts with nothing of the last one. */
  function settleUser(): void {
    const userId = session.userId();
    if (userId === stateUserId) return;
    stateUserId = userId;
    for (const context of contexts.values()) context.stop?.();
    for (const registry of [contexts, refreshes, refreshedAt]) registry.clear();
    for (const topic of [session, pages, reading, channels]) topic.reset();
    if (!session.isConfigured) return;
    for (const topic of [store, mentions, status]) topic.reset();
  }
  effect(() => {
    session.userId();
    untracked(settleUser);
  });

  function pruneUnauthorizedChatState(): void {
    if (!session.isConfigured) return;
    channels.pruneChannels();
    for (const topic of [store, mentions, pages]) topic.keepChannels(channels.isAuthorized);
  }

  const markRefreshed = (key: string): void => void refreshedAt.set(key, Date.now());

  const isOfLeague = (leagueId: string) => (message: ChatMessage) =>
    (message.channelLeagueIds ?? [message.leagueId]).includes(leagueId);

  function clearMentions(leagueId: string): void {
    mentions.replacePersonal(leagueId, session.userId(), []);
    mentions.replaceToAll(isOfLeague(leagueId), []);
  }

  function follow<T>(key: string, source: LiveSource, listen: Listener<T>, take: (records: T) => void): Unsubscribe {
    return listen(
      (records) => {
        take(records);
        status.clearLiveError(key, source);
      },
      (error) => {
        const context = contexts.get(key);
        if (context) context.hasFailed = true;
        status.setLiveError(key, source, error);
      },
    );
  }

  const isLive = (key: string): boolean => {
    const context = contexts.get(key);
    return context?.stop !== undefined && !context.hasFailed;
  };

  function hold(key: string, consumer: string, begin: () => Unsubscribe): void {
    const context = contexts.get(key) ?? { consumers: new Set(), hasFailed: false };
    contexts.set(key, context);
    context.consumers.add(consumer.trim() || defaultConsumer);
    if (!session.userId() || isLive(key)) return;
    context.stop?.();
    context.hasFailed = false;
    context.stop = begin();
  }

  /** Rights change at once; the listeners start again only when other channels may be read. */
  function followMemberships(
    key: string,
    listen: Listener<ChatChannelMembership[]>,
    followChannels: (channelIds: string[]) => Unsubscribe[],
    takeNothing: () => void,
  ): Unsubscribe {
    let followed: string | undefined;
    let running: Unsubscribe[] = [];
    const stopChannels = () => running.forEach((stop) => stop());
    const stop = follow(key, 'memberships', listen, (rows) => {
      channels.replaceMemberships(key, rows);
      pruneUnauthorizedChatState();
      const channelIds = readableIds(rows);
      const context = contexts.get(key);
      if (channelIds.join('|') === followed && !context?.hasFailed) return;
      if (context) context.hasFailed = false;
      followed = channelIds.join('|');
      stopChannels();
      running = channelIds.length > 0 ? followChannels(channelIds) : [];
      if (channelIds.length === 0) takeNothing();
    });
    return () => {
      stop();
      stopChannels();
    };
  }

  function followEvents(
    key: string,
    channelIds: string[],
    isCovered: (message: ChatMessage) => boolean,
  ): Unsubscribe[] {
    return [
      follow<ChatMessage[]>(
        key,
        'notifications',
        (...callbacks) => reader.listenNotificationMessagesForChannels(channelIds, notificationWindow, ...callbacks),
        (messages) => {
          store.mergeMessages(messages);
          markRefreshed(key);
        },
      ),
      follow<ChatMessage[]>(
        key,
        'mention-all',
        (...callbacks) => reader.listenMentionAllMessagesForChannels(channelIds, notificationWindow, ...callbacks),
        (messages) => {
          mentions.replaceToAll(isCovered, messages);
          markRefreshed(key);
        },
      ),
    ];
  }

  function followLeague(leagueId: string): Unsubscribe {
    reading.ensureRealtimeReadStates();
    const userId = session.userId();
    return followMemberships(
      leagueId,
      (...callbacks) => reader.listenChatChannelMembershipsForLeague(userId, leagueId, ...callbacks),
      (channelIds) => [
        follow<ChatChannel[]>(
          leagueId,
          'channels',
          (...callbacks) => reader.listenChatChannelsByIds(channelIds, ...callbacks),
          (found) => {
            channels.mergeChannels(found);
            status.markLoaded(leagueId);
          },
        ),
        follow<ChatMessage[]>(
          leagueId,
          'mentions',
          (...callbacks) =>
            reader.listenMentionMessagesForUser(leagueId, userId, channelIds, notificationWindow, ...callbacks),
          (messages) => {
            mentions.replacePersonal(leagueId, userId, messages);
            markRefreshed(leagueId);
          },
        ),
        ...followEvents(leagueId, channelIds, isOfLeague(leagueId)),
      ],
      () => {
        clearMentions(leagueId);
        status.clearLiveErrors(leagueId);
      },
    );
  }

  const followLeagueForSupport = (leagueId: string): Unsubscribe =>
    follow<ChatChannel[]>(
      leagueId,
      'channels',
      (...callbacks) => reader.listenChatChannelsForLeagueAdmin(leagueId, ...callbacks),
      (found) => {
        takeLeague(leagueId, buildPlatformSupportMemberships(session.userId(), leagueId, found), found);
        status.clearLiveErrors(leagueId);
      },
    );

  function followClub(key: string): Unsubscribe {
    reading.ensureRealtimeReadStates();
    return followMemberships(
      key,
      (...callbacks) => reader.listenChatChannelMembershipsForUser(session.userId(), ...callbacks),
      (channelIds) => [
        follow<ChatChannel[]>(
          key,
          'channels',
          (...callbacks) => reader.listenChatChannelsByIds(channelIds, ...callbacks),
          (found) => {
            channels.mergeChannels(found);
            status.markLoaded(key);
          },
        ),
        ...followEvents(key, channelIds, (message) => channelIds.includes(message.channelId)),
      ],
      () => status.clearLiveErrors(key),
    );
  }

  function takeLeague(leagueId: string, rows: ChatChannelMembership[], found: readonly ChatChannel[]): void {
    channels.replaceMemberships(leagueId, rows);
    channels.mergeChannels(found);
    pruneUnauthorizedChatState();
    status.markLoaded(leagueId);
  }

  function startRealtimeChatForLeague(leagueId: string, consumer = defaultConsumer): void {
    const key = leagueId.trim();
    if (!key || !session.isConfigured) return;
    hold(key, consumer, () => (session.isSupport() ? followLeagueForSupport(key) : followLeague(key)));
  }

  function startRealtimeChatForClub(clubId: string, consumer = defaultConsumer): void {
    if (!clubId.trim() || !session.isConfigured) return;
    const key = getClubChatContextKey(clubId);
    hold(key, consumer, () => followClub(key));
  }

  function stopRealtimeChatForLeague(key: string, consumer = defaultConsumer): void {
    const context = contexts.get(key);
    context?.consumers.delete(consumer.trim() || defaultConsumer);
    if (context?.consumers.size) return;
    context?.stop?.();
    contexts.delete(key);
    channels.removeMemberships(key);
    status.clearLiveErrors(key);
    pruneUnauthorizedChatState();
    if (contexts.size === 0) reading.stopRealtimeReadStates();
  }

  /** The channels of a league that the user may read, with the rights in them. */
  async function loadAuthorizedChannelsForLeague(
    leagueId: string,
  ): Promise<{ rows: ChatChannelMembership[]; found: ChatChannel[] }> {
    const userId = session.userId();
    if (!userId) return { rows: [], found: [] };
    if (session.isSupport()) {
      const found = await reader.getChatChannelsForLeagueAdmin(leagueId);
      return { rows: buildPlatformSupportMemberships(userId, leagueId, found), found };
    }
    const rows = await reader.getChatChannelMembershipsForLeague(userId, leagueId);
    return { rows, found: await reader.getChatChannelsByIds(rows.map((row) => row.channelId)) };
  }

  async function refreshChannelsForLeague(leagueId: string): Promise<void> {
    if (!session.isConfigured) return;
    const isCurrent = session.watch();
    const { rows, found } = await loadAuthorizedChannelsForLeague(leagueId);
    if (!isCurrent()) return;
    channels.replaceMemberships(leagueId, rows);
    channels.mergeChannels(found);
    pruneUnauthorizedChatState();
  }

  async function refreshChannelsForClub(clubId: string): Promise<void> {
    const userId = session.userId();
    if (!session.isConfigured || !clubId.trim() || !userId) return;
    const key = getClubChatContextKey(clubId);
    const isCurrent = session.watch();
    const rows = await reader.getChatChannelMembershipsForUser(userId);
    const found = await reader.getChatChannelsByIds(rows.map((row) => row.channelId));
    if (!isCurrent()) return;
    channels.replaceMemberships(key, rows);
    channels.mergeChannels(found);
    status.markLoaded(key);
    pruneUnauthorizedChatState();
  }

  /** Nothing to do while the chat is live; a second caller waits for the first one's answer. */
  async function refreshLeagueMessages(leagueId: string): Promise<void> {
    if (!session.isConfigured || isLive(leagueId)) return;
    const running = refreshes.get(leagueId) ?? loadLeagueMessages(leagueId);
    refreshes.set(leagueId, running);
    await running;
    if (refreshes.get(leagueId) === running) refreshes.delete(leagueId);
  }

  async function loadLeagueMessages(leagueId: string): Promise<void> {
    const wasLoaded = status.getSourceForLeague(leagueId) === 'firestore';
    const isSameUser = session.watch();
    const isWanted = () => isSameUser() && !isLive(leagueId);
    try {
      const { rows, found } = await loadAuthorizedChannelsForLeague(leagueId);
      const [events, personal, states] = await loadEvents(leagueId, readableIds(rows));
      if (!isWanted()) return;
      takeLeague(leagueId, rows, found);
      store.mergeMessages(events);
      mentions.replacePersonal(leagueId, session.userId(), personal);
      if (session.isSupport()) clearMentions(leagueId);
      reading.mergeReadStates(states);
      markRefreshed(leagueId);
    } catch (error) {
      if (!isWanted()) return;
      if (!wasLoaded) store.dropLeague(leagueId);
      status.setError(leagueId, `Falha ao carregar chat: ${failureText(error)}`);
    }
  }

  async function loadEvents(leagueId: string, channelIds: string[]) {
    const userId = session.userId();
    if (!userId || session.isSupport()) return [[], [], []] as const;
    return Promise.all([
      reader.getRecentNotificationMessagesForChannels(channelIds, notificationWindow),
      reader.getRecentMentionMessagesForUser(leagueId, userId, channelIds, notificationWindow),
      reader.getChatReadStatesForUser(userId),
    ]);
  }

  async function ensureLeagueMessagesFresh(leagueId: string, maxAgeMs = freshFor): Promise<void> {
    const age = Date.now() - (refreshedAt.get(leagueId) ?? 0);
    if (age < maxAgeMs && status.getSourceForLeague(leagueId) === 'firestore') return;
    await refreshLeagueMessages(leagueId);
  }

  return {
    settleUser,
    startRealtimeChatForLeague,
    stopRealtimeChatForLeague,
    startRealtimeChatForClub,
    stopRealtimeChatForClub: (clubId: string, consumer?: string) =>
      stopRealtimeChatForLeague(getClubChatContextKey(clubId), consumer),
    pruneUnauthorizedChatState,
    refreshChannelsForLeague,
    refreshChannelsForClub,
    refreshLeagueMessages,
    ensureLeagueMessagesFresh,
  };
}
