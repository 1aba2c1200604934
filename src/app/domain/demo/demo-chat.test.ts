import { TestBed } from '@angular/core/testing';

import { aChatChannel } from '../../core/data/chat/chat-channel.fixture';
import type { ChatChannel } from '../../core/data/chat/chat-channel.record';
import { DocumentStore } from '../../core/data/document-store';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { CurrentUserService } from '../../core/session/current-user.service';
import { ChatService } from '../chat/chat.service';
import { accessTo } from './demo-chat';
import { demoProviders } from './demo.providers';

const league = 'liga-varzino';
const general = `${league}__global`;
const division = `${league}__division__${league}-season-1-division-3`;

describe('the demo chat', () => {
  let chat: ChatService;
  beforeEach(async () => {
    localStorage.clear();
    TestBed.configureTestingModule({
      providers: demoProviders,
    });
    chat = TestBed.inject(ChatService);
    chat.startRealtimeChatForLeague(league);
    await expect.poll(shown).toEqual([general]);
  });
  const shown = () => chat.getVisibleChannelsForLeague(league).map(({ id }) => id);
  const textsIn = (channelId: string) => chat.getConversation(channelId).map(({ text }) => text);
  const signIn = () => {
    TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana', name: 'Ana' }));
    chat.startRealtimeChatForLeague(league);
  };

  it('shows players the general channels and the one of their division', async () => {
    signIn();
    await expect.poll(shown).toEqual([division, general]);
    expect(chat.unreadOf(division)).toBe(2);
  });

  it('lets a visitor write, read and delete messages', async () => {
    await expect.poll(() => chat.unreadOf(general)).toBe(2);
    chat.startRealtimeMessagesForChannel(general);
    await expect.poll(() => textsIn(general)).toHaveLength(3);
    chat.markChannelAsReadById(general);
    expect(chat.unreadOf(general)).toBe(0);

    await chat.sendChannelMessage(general, 'Utilizador', 'Olá a todos');
    const sent = chat.getMessagesForChannelId(general).at(-1)!;
    expect(sent).toMatchObject({ text: 'Olá a todos', sequence: 4, senderUserId: chat.userId() });
    expect(Object.values(localStorage).join()).not.toContain('Olá a todos');
    await chat.deleteChannelMessage(sent.id);
    expect(textsIn(general).at(-1)).toBe('Mensagem removida');
    expect(chat.getChannelById(general)?.messageCount).toBe(4);
    expect(chat.getErrorForLeague(league)).toBeNull();
  });

  it('drops new messages when its league is deleted', async () => {
    await chat.sendChannelMessage(general, 'Utilizador', 'Olá a todos');
    await TestBed.inject(FirebaseDataService).deleteLeagueCascade(league);
    await expect.poll(() => chat.getChannelById(general)?.messageCount).toBe(3);
    expect(await TestBed.inject(DocumentStore).count({ collection: 'messages' })).toBe(8);
  });

  it('does not let users mention all members', async () => {
    signIn();
    await expect.poll(shown).toEqual([division, general]);
    const sending = chat.sendChannelMessage(general, 'Ana', '@todos', { mentionAll: true });
    await expect(sending).rejects.toThrow('Apenas administradores do canal podem usar @todos.');
  });

  const ana = { userId: 'ana', divisionIds: ['d1'], isAdmin: false };
  it.each<[string, Partial<ChatChannel>, Partial<typeof ana>, boolean]>([
    ['a division channel, as a player of no division', { type: 'division' }, {}, false],
    ['a match channel, as a listed participant', { type: 'match', participantUserIds: ['ana'] }, {}, true],
    ['a match channel, without an account', { type: 'match', participantUserIds: [''] }, { userId: '' }, false],
    ['a custom channel, as a player of an allowed division', { type: 'custom', allowedDivisionIds: ['d1'] }, {}, true],
    ['an admin channel, as a player', { type: 'custom', accessMode: 'admins' }, {}, false],
    ['an admin channel, as an admin', { type: 'custom', accessMode: 'admins' }, { isAdmin: true }, true],
  ])('checks read access: %s', (_, channel, reader, expected) => {
    expect(accessTo(aChatChannel({ accessMode: undefined, ...channel }), { ...ana, ...reader }).canRead).toBe(expected);
  });
});
