import { inject, signal } from '@angular/core';

import { failureText } from '../../core/connection/failure-text';
import { Refusal } from '../../core/connection/refusal';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import type { ChatReadState } from '../../core/data/chat/chat-read-state.record';
import { chatRefusals } from '../../core/data/chat/chat-refusals.texts';
import type { Unsubscribe } from '../../core/data/document';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { LoadFailure, type Answer } from '../../core/data/live-records';
import { unreadAmong, type ReadProgress } from '../../core/data/chat/read-progress.rules';
import type { ChatAccessContext } from './channels/channel-access.rules';
import type { ChatChannelsTopic } from './channels/chat-channels.topic';
import type { ChatSessionTopic } from './chat-session.topic';
import { noLeague, type ChatStatusTopic } from './chat-status.topic';
import { mapCell } from '../../core/tools/map-cell';
import type { ConversationsTopic } from './messages/conversations.topic';
import { shouldCountMessageAsUnread } from './messages/message-list.rules';
import { readMarksTopic } from './read-marks.topic';

export type ReadStatesTopic = ReturnType<typeof readStatesTopic>;

/** The user's read states, and the unread counts that follow from them. */
export function readStatesTopic(
  session: ChatSessionTopic,
  status: ChatStatusTopic,
  channels: ChatChannelsTopic,
  conversations: ConversationsTopic,
) {
  const reader = inject(FirebaseReadService);
  const readStates = mapCell<ChatReadState>();
  /** Channels whose read state is known. Before that, their messages don't count as unread. */
  const answered = signal<ReadonlySet<string>>(new Set());
  const failure = signal<LoadFailure | undefined>(undefined);
  const marks = readMarksTopic(
    session.userId(),
    ({ channelId, counterEpoch }) => {
      const channel = channels.getChannelById(channelId);
      return !channel || (channel.counterEpoch ?? '') === counterEpoch;
    },
    ({ channelId, leagueId }, error) => {
      if (!channels.getChannelById(channelId)) return;
      status.setError(leagueId, new Refusal(chatRefusals, 'readMarkNotSaved', failureText(error)));
    },
  );

  /** Follows the read states, which the user's other devices also change. */
  function followReadStates(channelIds: readonly string[], failed: () => void): Unsubscribe {
    if (session.isSupport()) return () => undefined;
    return reader.listenChatReadStatesForUser(
      session.userId(),
      channelIds,
      (states) => {
        readStates.replaceAll(
          new Map([...readStates.all(), ...states.map((state) => [state.channelId, state] as const)]),
        );
        failure.set(undefined);
        answered.update((known) => new Set([...known, ...channelIds]));
      },
      (error) => {
        failed();
        failure.set(new LoadFailure(error));
        status.setError(noLeague, new Refusal(chatRefusals, 'readMarksNotLoaded', error));
      },
    );
  }

  function progressOf({ id, counterEpoch }: ChatChannel): ReadProgress {
    const [mark, stored] = [marks.of(id), readStates.get(id)].map((state) =>
      state?.counterEpoch === counterEpoch ? state : undefined,
    );
    if (!mark || !stored) return mark ?? stored ?? { readCount: answered().has(id) ? 0 : Infinity };
    return { ...stored, readCount: Math.max(mark.readCount, stored.readCount) };
  }

  /** The number of unread messages in a channel; undefined until its read state is known. */
  const unreadOf = (channelId: string): Answer<number> => {
    const channel = channels.getChannelById(channelId);
    const isCounted = !channel || session.isSupport() || progressOf(channel).readCount < Infinity;
    return isCounted ? getUnreadCountForChannel(channelId) : failure();
  };

  function getUnreadCountForChannel(channelId: string): number {
    const channel = channels.getChannelById(channelId);
    return !channel || session.isSupport() ? 0 : unreadAmong(channel.messageCount ?? 0, progressOf(channel));
  }

  function isMessageUnreadForCurrentUser(message: ChatMessage): boolean {
    const userId = session.userId();
    if (session.isSupport() || !shouldCountMessageAsUnread(message)) return false;
    if (userId && message.senderUserId === userId) return false;
    const channel = channels.getChannelById(message.channelId);
    if (!channel || message.sequence === undefined) return !message.read;
    return message.sequence > progressOf(channel).readCount;
  }

  const sumOfUnread = (visible: readonly ChatChannel[]): number =>
    visible.reduce((sum, channel) => sum + getUnreadCountForChannel(channel.id), 0);

  function markChannelAsReadById(channelId: string, leagueId?: string): void {
    const channel = channels.getChannelById(channelId);
    const userId = session.userId();
    if (!channel || !userId || session.isSupport()) return;
    const readLeagueId = leagueId?.trim() || channel.leagueId;
    const { counterEpoch = '', messageCount: readCount = 0 } = channel;
    if (answered().has(channelId) && progressOf(channel).readCount >= readCount) return;
    const last = conversations
      .getMessagesForChannelId(channelId)
      .filter(({ sequence }) => sequence !== undefined)
      .at(-1);
    marks.add({
      leagueId: readLeagueId,
      channelId,
      userId,
      counterEpoch,
      readCount,
      lastReadMessageId: last?.id,
      lastReadMessageAt: last?.createdAt || undefined,
    });
  }

  return {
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
    /** Stores read marks that wait for newer ones. Call this when the user leaves a conversation. */
    storeReadMarks: marks.storeNow,
    stop: marks.stop,
  };
}
