import { TestBed } from '@angular/core/testing';

import { CurrentUserService } from '../../core/session/current-user.service';
import { aChatChannel } from '../../core/data/chat/chat-channel.fixture';
import { aChatMessage } from '../../core/data/chat/chat-message.fixture';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { ChatService } from './chat.service';

const pageSize = 40;

/** The chat of a user with one long channel, whose pages are here at once. */
export async function openLongChannel(count: number) {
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
  const row = { version: 1, channelId, userId: 'ana', leagueIds: [leagueId], canRead: true, canWrite: true } as const;
  vi.spyOn(reader, 'getChatChannelMembershipsForLeague').mockResolvedValue([
    { ...row, canManage: false, channelType: 'global', channelStatus: 'active', updatedAt: '' },
  ]);
  vi.spyOn(reader, 'getChatChannelsByIds').mockResolvedValue([channel]);
  vi.spyOn(reader, 'getChatReadStatesForChannels').mockResolvedValue([]);
  vi.spyOn(reader, 'getMessagesForChannelBefore').mockImplementation(async (_, messageId) => {
    const end = messages.findIndex((message) => message.id === messageId);
    return messages.slice(Math.max(0, end - pageSize), end);
  });
  const nobody = () => undefined;
  let tell: (page: ChatMessage[]) => void = nobody;
  vi.spyOn(reader, 'listenLatestMessagesForChannel').mockImplementation((_id, _limit, found) => {
    tell = found;
    found(messages.slice(-pageSize));
    return () => void (tell = nobody);
  });

  TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana' }));
  const chat = TestBed.inject(ChatService);
  await chat.refreshChannelsForLeague(leagueId);
  return {
    chat,
    channelId,
    open: () => chat.startRealtimeMessagesForChannel(channelId),
    /** One more message arrives, as ever with the latest ones before it. */
    append(): void {
      messages.push(numbered(messages.length + 1));
      tell(messages.slice(-pageSize));
    },
  };
}
