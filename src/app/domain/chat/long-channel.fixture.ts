import { TestBed } from '@angular/core/testing';

import { CurrentUserService } from '../../core/session/current-user.service';
import { aChatChannel } from '../../core/data/chat/chat-channel.fixture';
import { aChatMessage } from '../../core/data/chat/chat-message.fixture';
import type { ChatChannelMembership } from '../../core/data/chat/chat-channel-membership.record';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { ChatService } from './chat.service';

const pageSize = 40;

/**
 * A chat with one channel, whose pages load at once. Each hundredth message is a file. With `isReadLate`, the read states
 * don't load.
 */
export async function openLongChannel(count: number, { isReadLate = false } = {}) {
  let channel = aChatChannel({
    chatSchemaVersion: 2,
    counterEpoch: 'epoch',
    messageCount: count,
    lastMessageAt: '2026-09-16',
  });
  const { id: channelId, leagueId } = channel;
  const numbered = (sequence: number) => {
    const text = `Olá ${sequence}`;
    return aChatMessage({
      id: `message-${sequence}`,
      channelId,
      leagueId,
      sequence,
      senderUserId: 'bruno',
      ...(sequence % 100 === 99 ? { text: '', attachment: { type: 'document', name: text } } : { text }),
    });
  };
  const messages = Array.from({ length: count }, (_, index) => numbered(index + 1));

  const reader = TestBed.inject(FirebaseReadService);
  const row: ChatChannelMembership = {
    version: 1,
    channelId,
    userId: 'ana',
    leagueIds: [leagueId],
    canRead: true,
    canWrite: true,
    canManage: false,
    channelType: 'global',
    channelStatus: 'active',
    updatedAt: '',
  };
  const noop = () => undefined;
  vi.spyOn(reader, 'listenChatChannelMembershipsForLeague').mockImplementation((_user, _league, found) => {
    found([row]);
    return noop;
  });
  let emitChannel: () => void = noop;
  vi.spyOn(reader, 'listenChatChannelsByIds').mockImplementation((_ids, found) => {
    emitChannel = () => found([channel]);
    emitChannel();
    return noop;
  });
  const readStates = vi.spyOn(reader, 'listenChatReadStatesForUser').mockImplementation((_user, _ids, found) => {
    if (!isReadLate) found([]);
    return noop;
  });
  vi.spyOn(reader, 'getMessagesForChannelBefore').mockImplementation(async (_, messageId) => {
    const end = messages.findIndex((message) => message.id === messageId);
    return messages.slice(Math.max(0, end - pageSize), end);
  });
  let emit: (page: ChatMessage[]) => void = noop;
  vi.spyOn(reader, 'listenLatestMessagesForChannel').mockImplementation((_id, _limit, found) => {
    emit = found;
    found(messages.slice(-pageSize));
    return () => void (emit = noop);
  });

  TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana' }));
  const chat = TestBed.inject(ChatService);
  chat.startRealtimeChatForLeague(leagueId);
  return {
    chat,
    channelId,
    readStates,
    open: () => chat.startRealtimeMessagesForChannel(channelId),
    /** Adds a message, and emits the new latest page. */
    append(): void {
      messages.push(numbered(messages.length + 1));
      emit(messages.slice(-pageSize));
    },
    /** Changes the number of messages in the list of channels. */
    receive(newCount: number): void {
      channel = { ...channel, messageCount: newCount };
      emitChannel();
    },
    /** Deletes the channel, and creates it again with the same id and other messages. */
    recreate(newCount: number): void {
      channel = { ...channel, counterEpoch: 'another', messageCount: newCount };
      const others = Array.from({ length: newCount }, (_, index) => ({
        ...numbered(index + 1),
        id: `new-${index + 1}`,
      }));
      messages.splice(0, Infinity, ...others);
      emitChannel();
      emit(messages.slice(-pageSize));
    },
  };
}
