import { TestBed } from '@angular/core/testing';

import { CurrentUserService } from '../../core/session/current-user.service';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { ChatService } from './chat.service';

const league = 'liga-varzino';
const general = `${league}__global`;
const division = `${league}__division__${league}-season-1-division-3`;

describe('the chat without a backend', () => {
  let chat: ChatService;
  beforeEach(() => {
    vi.spyOn(TestBed.inject(FirebaseReadService), 'isConfigured').mockReturnValue(false);
    TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana' }));
    chat = TestBed.inject(ChatService);
  });

  it('shows each player the demo channels that are theirs', () => {
    const shown = (context: object) => chat.getVisibleChannelsForLeague(league, context).map(({ id }) => id);
    expect(shown({})).toEqual([general]);
    expect(shown({ currentDivisionId: `${league}-season-1-division-3` })).toEqual([division, general]);
    expect(shown({ isAdmin: true })).toEqual([division, general]);
  });

  it('keeps what was written and read when the page opens again', async () => {
    expect(chat.getUnreadCountForChannel(general)).toBe(2);
    chat.markChannelAsReadById(general);
    await chat.sendMessage(league, 'global', 'Ana', 'Olá a todos');
    chat.startRealtimeChatForLeague(league);
    await chat.ensureLeagueMessagesFresh(league);
    expect(chat.getMessagesForChannelId(general).at(-1)?.text).toBe('Olá a todos');
    expect(chat.getUnreadCountForChannel(general)).toBe(0);
    expect(chat.getErrorForLeague(league)).toBeNull();
  });

  it('lets nobody call everybody', async () => {
    const sending = chat.sendChannelMessage(general, 'Ana', '@todos', { mentionAll: true });
    await expect(sending).rejects.toThrow('Apenas administradores do canal podem usar @todos.');
  });
});
