import { effect, inject, untracked } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import type { ChatChannelMembership } from '../../core/data/chat/chat-channel-membership.record';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { Unsubscribe } from '../../core/data/document';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import type { LiveSource as Listener } from '../../core/data/live-records';
import { openedChannelsTopic } from './channels/opened-channels.topic';
import type { ChannelEventsTopic } from './messages/channel-events.topic';
import { buildAdminMemberships, buildPlatformSupportMemberships } from './channels/channel-access.rules';
import { cleanedTexts, getClubChatContextKey } from './channels/channel.rules';
import type { ChatChannelsTopic } from './channels/chat-channels.topic';
import type { ChatSessionTopic } from './chat-session.topic';
import type { ChatStatusTopic, LiveSource } from './chat-status.topic';
import { mapCell } from './map-cell';
import type { MentionNotificationsTopic } from './messages/mention-notifications.topic';
import type { MessagePagesTopic } from './messages/message-pages.topic';
import type { MessageStoreTopic } from './messages/message-store.topic';
import type { ReadStatesTopic } from './read-states.topic';

const defaultConsumer = 'chat-page';
const freshFor = 180_000;
/** As many as one query by their ids can follow. */
const fewChannels = 10;

/** The live chat of a league or club; it runs while somebody holds it. */
interface LiveContext {
  readonly consumers: Set<string>;
  stop?: Unsubscribe;
  /** A failed listener may be dead, so the next occasion begins anew. */
  hasFailed: boolean;
}

const readableIds = (rows: readonly ChatChannelMembership[]): string[] =>
  cleanedTexts(rows.filter((row) => row.canRead).map((row) => row.channelId)).sort();

const idsOf = (found: readonly ChatChannel[]): string =>
  cleanedTexts(found.map(({ id }) => id))
    .sort()
    .join('|');

/** Who runs a league has dozens of open channels: one query finds them all, but for the odd one of older times. */
const managesAll = (rows: readonly ChatChannelMembership[]): boolean =>
  rows.length > fewChannels && rows.every((row) => row.canManage);

/** Keeps the chat of leagues and clubs current, as far as the user's access rows let it. */
export function liveUpdatesTopic(
  session: ChatSessionTopic,
  status: ChatStatusTopic,
  store: MessageStoreTopic,
  channels: ChatChannelsTopic,
  pages: MessagePagesTopic,
  reading: ReadStatesTopic,
  mentions: MentionNotificationsTopic,
  events: ChannelEventsTopic,
) {
  const reader = inject(FirebaseReadService);
  const contexts = new Map<string, LiveContext>();
  const refreshes = new Map<string, Promise<void>>();
  const refreshedAt = new Map<string, number>();
  /** Leagues and clubs whose list of channels has been read: until then, no channel does not mean none. */
  const listed = mapCell<true>();
  const opened = openedChannelsTopic(session, channels, () => pruneUnauthorizedChatState());
  let stateUserId = '';

  /** Another user starts with nothing of the last one. */
  function settleUser(): void {
    const userId = session.userId();
    if (userId === stateUserId) return;
    stateUserId = userId;
    for (const context of contexts.values()) context.stop?.();
    for (const registry of [contexts, refreshes, refreshedAt, listed]) registry.clear();
    for (const topic of [session, pages, reading, channels, events]) topic.reset();
    opened.forget();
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
    for (const topic of [store, mentions, pages, events]) topic.keepChannels(channels.isAuthorized);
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

  /** Rights change at once; the channels are followed anew only when others may be read. */
  function followMemberships(
    key: string,
    listen: Listener<ChatChannelMembership[]>,
    followChannels: (rows: readonly ChatChannelMembership[]) => Unsubscribe,
  ): Unsubscribe {
    let held: readonly ChatChannelMembership[] = [];
    let followed: string | undefined;
    let stopChannels: Unsubscribe = () => undefined;
    const stop = follow(key, 'memberships', listen, (rows) => {
      const stays = new Set(rows.map((row) => row.channelId));
      const left = held.filter((row) => !stays.has(row.channelId));
      // Dozens at once were archived while the app was closed: they are no longer on anybody's mind.
      void opened
        .keepIfArchived(left.length > fewChannels ? left.filter((row) => pages.isLive(row.channelId)) : left)
        .then((archived) => archived[0] && bringEvents(key, archived[0].leagueId, archived));
      held = rows;
      channels.replaceMemberships(key, rows);
      pruneUnauthorizedChatState();
      const channelIds = readableIds(rows).join('|');
      const context = contexts.get(key);
      if (channelIds === followed && !context?.hasFailed) return;
      if (context) context.hasFailed = false;
      followed = channelIds;
      stopChannels();
      if (channelIds === '') {
        status.clearLiveErrors(key);
        listed.set(key, true);
      }
      const stops = [followChannels(rows), reading.followReadStates(readableIds(rows))];
      stopChannels = () => stops.forEach((stopOne) => stopOne());
    });
    return () => {
      stop();
      stopChannels();
    };
  }

  /** `leagueId` is empty for the chat of a club. */
  function followChannels(key: string, leagueId: string, rows: readonly ChatChannelMembership[]): Unsubscribe {
    const channelIds = readableIds(rows);
    const take = (found: ChatChannel[]) => {
      channels.mergeChannels(found);
      status.markLoaded(key);
      listed.set(key, true);
      void bringEvents(key, leagueId, found);
    };
    const followByIds = (ids: readonly string[]) =>
      ids.length === 0
        ? () => undefined
        : follow<ChatChannel[]>(
            key,
            'channels',
            (...callbacks) => reader.listenChatChannelsByIds(ids, ...callbacks),
            take,
          );

    if (!leagueId || !managesAll(rows)) return followByIds(channelIds);
    let missing = '';
    let stopMissing: Unsubscribe = () => undefined;
    const stop = follow<ChatChannel[]>(
      key,
      'channels',
      (...callbacks) => reader.listenManagedChatChannels(leagueId, ...callbacks),
      (found) => {
        take(found.filter(({ id }) => channelIds.includes(id)));
        const known = new Set(found.map(({ id }) => id));
        const others = channelIds.filter((id) => !known.has(id));
        if (others.join('|') === missing) return;
        missing = others.join('|');
        stopMissing();
        stopMissing = followByIds(others);
      },
    );
    return () => {
      stop();
      stopMissing();
    };
  }

  async function bringEvents(key: string, leagueId: string, found: readonly ChatChannel[]): Promise<void> {
    const isCurrent = session.watch();
    try {
      await events.bringEvents(leagueId, found);
      if (isCurrent()) status.clearLiveError(key, 'notifications');
    } catch (error) {
      if (isCurrent() && contexts.has(key)) status.setLiveError(key, 'notifications', failureText(error));
    }
  }

  function followLeague(leagueId: string): Unsubscribe {
    const listenToRows: Listener<ChatChannelMembership[]> = (...callbacks) =>
      reader.listenChatChannelMembershipsForLeague(session.userId(), leagueId, ...callbacks);
    /** The channels are followed anyway, and tell admins as much as a row for each of them. */
    const listenAsAdmin: Listener<ChatChannelMembership[]> = (found, failed) => {
      let told: string | undefined;
      let stop = reader.listenManagedChatChannels(
        leagueId,
        (managed) => {
          const channelIds = idsOf(managed);
          if (channelIds === told) return;
          told = channelIds;
          found(buildAdminMemberships(session.userId(), leagueId, managed));
        },
        // Whoever is no admin any more has rows of their own.
        () => (stop = listenToRows(found, failed)),
      );
      return () => stop();
    };
    return followMemberships(leagueId, session.runsClub() ? listenAsAdmin : listenToRows, (rows) =>
      followChannels(leagueId, leagueId, rows),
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
    return followMemberships(
      key,
      (...callbacks) => reader.listenChatChannelMembershipsForUser(session.userId(), ...callbacks),
      (rows) => followChannels(key, '', rows),
    );
  }

  function takeLeague(leagueId: string, rows: ChatChannelMembership[], found: readonly ChatChannel[]): void {
    channels.replaceMemberships(leagueId, rows);
    channels.mergeChannels(found);
    pruneUnauthorizedChatState();
    status.markLoaded(leagueId);
    listed.set(leagueId, true);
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
    listed.remove(key);
    channels.removeMemberships(key);
    status.clearLiveErrors(key);
    if (contexts.size === 0) opened.forget();
    pruneUnauthorizedChatState();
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
    if (session.runsClub()) {
      const found = await reader.getManagedChatChannels(leagueId).catch(() => undefined);
      if (found) return { rows: buildAdminMemberships(userId, leagueId, found), found };
    }
    const rows = await reader.getChatChannelMembershipsForLeague(userId, leagueId);
    const channelIds = new Set(readableIds(rows));
    const managed = managesAll(rows) ? await reader.getManagedChatChannels(leagueId) : [];
    const found = managed.filter(({ id }) => channelIds.delete(id));
    return { rows, found: [...found, ...(await reader.getChatChannelsByIds([...channelIds]))] };
  }

  async function refreshChannelsForLeague(leagueId: string): Promise<void> {
    if (!session.isConfigured) return;
    const isCurrent = session.watch();
    const { rows, found } = await loadAuthorizedChannelsForLeague(leagueId);
    if (!isCurrent()) return;
    channels.replaceMemberships(leagueId, rows);
    channels.mergeChannels(found);
    pruneUnauthorizedChatState();
    void reading.ensureReadStates(readableIds(rows));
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
    listed.set(key, true);
    pruneUnauthorizedChatState();
    void reading.ensureReadStates(readableIds(rows));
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
      if (!isWanted()) return;
      takeLeague(leagueId, rows, found);
      if (!session.isSupport()) {
        await Promise.all([events.bringEvents(leagueId, found), reading.ensureReadStates(readableIds(rows))]);
      }
      refreshedAt.set(leagueId, Date.now());
    } catch (error) {
      if (!isWanted()) return;
      if (!wasLoaded) store.dropLeague(leagueId);
      status.setError(leagueId, `Falha ao carregar chat: ${failureText(error)}`);
    }
  }

  async function ensureLeagueMessagesFresh(leagueId: string, maxAgeMs = freshFor): Promise<void> {
    const age = Date.now() - (refreshedAt.get(leagueId) ?? 0);
    if (age < maxAgeMs && status.getSourceForLeague(leagueId) === 'firestore') return;
    if (!isLive(leagueId)) return refreshLeagueMessages(leagueId);
    refreshedAt.set(leagueId, Date.now());
    if (!session.isSupport()) await events.refreshMentions(leagueId).catch(() => undefined);
  }

  return {
    settleUser,
    knowsChannelsOf: (key: string): boolean => !session.isConfigured || listed.get(key) === true,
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
    opened,
  };
}
