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

/** The chat of a user with one long channel, whose pages are here at once, and how far they are read unless it `isReadLate`. */
export async function openLongChannel(count: number, { isReadLate = false } = {}) {
  const channel = aChatChannel({ chatSchemaVersion: 2, counterEpoch: 'epoch', messageCount: count });
  const { id: channelId, leagueId } = channel;
  const numbered = (sequence: number) =>
    aChatMessage({
      id: `message-${sequence}`,
      channelId,
      leagueId,
      sequence,
      senderUserId: 'bruno',
      text: `Olá ${sequence}`,
    });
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
  const nobody = () => undefined;
  vi.spyOn(reader, 'listenChatChannelMembershipsForLeague').mockImplementation((_user, _league, found) => {
    found([row]);
    return nobody;
  });
  vi.spyOn(reader, 'listenChatChannelsByIds').mockImplementation((_ids, found) => {
    found([channel]);
    return nobody;
  });
  const readStates = vi.spyOn(reader, 'listenChatReadStatesForUser').mockImplementation((_user, _ids, found) => {
    if (!isReadLate) found([]);
    return nobody;
  });
  vi.spyOn(reader, 'getMessagesForChannelBefore').mockImplementation(async (_, messageId) => {
    const end = messages.findIndex((message) => message.id === messageId);
    return messages.slice(Math.max(0, end - pageSize), end);
  });
  let tell: (page: ChatMessage[]) => void = nobody;
  vi.spyOn(reader, 'listenLatestMessagesForChannel').mockImplementation((_id, _limit, found) => {
    tell = found;
    found(messages.slice(-pageSize));
    return () => void (tell = nobody);
  });

  TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana' }));
  const chat = TestBed.inject(ChatService);
  chat.startRealtimeChatForLeague(leagueId);
  return {
    chat,
    channelId,
    readStates,
    open: () => chat.startRealtimeMessagesForChannel(channelId),
    /** One more message arrives, as ever with the latest ones before it. */
    append(): void {
      messages.push(numbered(messages.length + 1));
      tell(messages.slice(-pageSize));
    },
  };
}
