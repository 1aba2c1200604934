import { inject, signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { judgeFailure } from '../../core/connection/failure.rules';
import { isConnectionLost } from '../../core/connection/retries';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import type { ChatReadState } from '../../core/data/chat/chat-read-state.record';
import type { Unsubscribe } from '../../core/data/document';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { Unread, type Answer } from '../../core/data/live-records';
import { unreadAmong, withOwnMessages, type ReadProgress } from '../../core/data/chat/read-progress.rules';
import { injectDataService } from '../../core/data/lazy-data-service';
import { inTurn } from '../../core/tools/in-turn';
import { nowText } from '../../core/tools/time';
import type { ChatAccessContext } from './channels/channel-access.rules';
import { isSchemaV2Channel } from './channels/channel.rules';
import type { ChatChannelsTopic } from './channels/chat-channels.topic';
import type { ChatSessionTopic } from './chat-session.topic';
import { noLeague, type ChatStatusTopic } from './chat-status.topic';
import { mapCell } from './map-cell';
import { shouldCountMessageAsUnread } from './messages/message-list.rules';
import type { MessageStoreTopic } from './messages/message-store.topic';

export type ReadStatesTopic = ReturnType<typeof readStatesTopic>;

/** The user's read states, and the unread counts that follow from them. */
export function readStatesTopic(
  session: ChatSessionTopic,
  status: ChatStatusTopic,
  store: MessageStoreTopic,
  channels: ChatChannelsTopic,
) {
  const reader = inject(FirebaseReadService);
  const data = injectDataService();
  const readStates = mapCell<ChatReadState>();
  /** Channels whose read state is known. Before that, their messages don't count as unread. */
  const answered = signal<ReadonlySet<string>>(new Set());
  const failure = signal<Unread | undefined>(undefined);
  const takeTurn = inTurn();

  /** Keeps a read state. Messages that are read in a state of the same numbering stay read. */
  function setLocalReadState(state: ChatReadState): void {
    const held = readStates.get(state.channelId);
    const isNewer = held?.counterEpoch !== state.counterEpoch || held.readCount < state.readCount;
    readStates.set(state.channelId, isNewer ? state : { ...held, ...withOwnMessages(held, state.ownSequences ?? []) });
  }

  function mergeReadStates(states: readonly ChatReadState[]): void {
    for (const state of states) if (state.userId === session.userId()) setLocalReadState(state);
  }

  /** Follows the read states, which the user's other devices also change. */
  function followReadStates(channelIds: readonly string[], failed: () => void): Unsubscribe {
    if (session.isSupport()) return () => undefined;
    return reader.listenChatReadStatesForUser(
      session.userId(),
      channelIds,
      (states) => {
        mergeReadStates(states);
        failure.set(undefined);
        answered.update((known) => new Set([...known, ...channelIds]));
      },
      (error) => {
        failed();
        failure.set(new Unread(error));
        status.setError(noLeague, `Falha ao sincronizar leituras do chat: ${error}`);
      },
    );
  }

  function progressOf(channel: ChatChannel): ReadProgress {
    const state = readStates.get(channel.id);
    if (state && state.counterEpoch === channel.counterEpoch) return state;
    return { readCount: answered().has(channel.id) ? 0 : Infinity };
  }

  /** The number of unread messages in a channel; undefined until its read state is known. */
  const unreadOf = (channelId: string): Answer<number> => {
    const channel = channels.getChannelById(channelId);
    const isCounted =
      !channel || session.isSupport() || !isSchemaV2Channel(channel) || progressOf(channel).readCount < Infinity;
    return isCounted ? getUnreadCountForChannel(channelId) : failure();
  };

  function getUnreadCountForChannel(channelId: string): number {
    const channel = channels.getChannelById(channelId);
    if (!channel || session.isSupport()) return 0;
    if (isSchemaV2Channel(channel)) return unreadAmong(channel.messageCount ?? 0, progressOf(channel));
    return store.getMessagesForChannelId(channelId).filter(isMessageUnreadForCurrentUser).length;
  }

  function isMessageUnreadForCurrentUser(message: ChatMessage): boolean {
    const userId = session.userId();
    if (session.isSupport() || !shouldCountMessageAsUnread(message)) return false;
    if (userId && message.senderUserId === userId) return false;
    const channel = channels.getChannelById(message.channelId);
    if (!channel || !isSchemaV2Channel(channel) || message.sequence === undefined) return !message.read;
    return message.sequence > progressOf(channel).readCount;
  }

  const sumOfUnread = (visible: readonly ChatChannel[]): number =>
    visible.reduce((sum, channel) => sum + getUnreadCountForChannel(channel.id), 0);

  function markChannelAsReadById(channelId: string, leagueId?: string): void {
    const channel = channels.getChannelById(channelId);
    const userId = session.userId();
    if (!channel || !userId || session.isSupport()) return;
    const readLeagueId = leagueId?.trim() || channel.leagueId;
    if (!isSchemaV2Channel(channel)) {
      status.setError(readLeagueId, 'Este canal ainda não está preparado para o Chat v2.');
      return;
    }
    const readCount = Math.max(0, channel.messageCount ?? 0);
    const previous = readStates.get(channelId);
    if (previous && previous.counterEpoch === channel.counterEpoch && previous.readCount >= readCount) return;
    const last = store
      .getMessagesForChannelId(channelId)
      .filter((message) => message.sequence !== undefined)
      .at(-1);
    const now = nowText();
    const optimistic: ChatReadState = {
      schemaVersion: 2,
      leagueId: readLeagueId,
      channelId,
      userId,
      counterEpoch: channel.counterEpoch ?? '',
      readCount,
      lastReadMessageId: last?.id,
      lastReadMessageAt: last?.createdAt || undefined,
      lastReadAt: now,
      updatedAt: now,
    };
    setLocalReadState(optimistic);
    void storeReadState(optimistic, previous);
  }

  /** Stores a read state after the earlier ones of its channel. */
  async function storeReadState(optimistic: ChatReadState, previous: ChatReadState | undefined): Promise<void> {
    const { channelId, leagueId } = optimistic;
    const isCurrent = session.watch();
    try {
      const stored = await takeTurn(channelId, async () =>
        isCurrent() ? (await data()).markChatChannelReadV2(optimistic) : undefined,
      );
      if (stored && isCurrent()) setLocalReadState(stored);
    } catch (error) {
      if (!isCurrent()) return;
      if (readStates.get(channelId) === optimistic) {
        if (previous) readStates.set(channelId, previous);
        else readStates.remove(channelId);
      }
      // After these failures, the messages stay unread until the next visit or message marks them again.
      if (!isConnectionLost(error) && judgeFailure(error).kind !== 'changed') {
        status.setError(leagueId, `Falha ao guardar leitura do chat: ${failureText(error)}`);
      }
    }
  }

  return {
    setLocalReadState,
    followReadStates,
    unreadOf,
    getUnreadCountForChannel,
    isMessageUnreadForCurrentUser,
    /** No page calls this. */
    getUnreadCountForVisibleChannels: (leagueId: string, context?: ChatAccessContext) =>
      sumOfUnread(channels.getVisibleChannelsForLeague(leagueId, context)),
    /** No page calls this. */
    getUnreadCountForVisibleChannelsForClub: (clubId: string, context?: ChatAccessContext) =>
      sumOfUnread(channels.getVisibleChannelsForClub(clubId, context)),
    markChannelAsReadById,
    reset(): void {
      readStates.clear();
      answered.set(new Set());
      failure.set(undefined);
    },
  };
}
