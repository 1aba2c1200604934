import { TestBed } from '@angular/core/testing';

import { ClubContextService } from '../../core/selection/club-context.service';
import { CurrentUserService } from '../../core/session/current-user.service';
import { aChatChannel } from '../../core/data/chat/chat-channel.fixture';
import { FirebaseReadService } from '../../core/data/firebase-read.service';
import { aClubAccount } from '../../core/data/clubs/club-account.fixture';
import { aUserProfile } from '../../core/data/people/user-profile.fixture';
import { SupportSessionService } from '../../core/session/support-session.service';
import { ChatService } from './chat.service';

it('lets a support session read every channel of a league, and write in none', async () => {
  const club = aClubAccount({ id: 'clube' });
  TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'plataforma' }));
  TestBed.inject(ClubContextService).setAvailableClubs([club]);
  vi.spyOn(TestBed.inject(SupportSessionService), 'isActiveForClub').mockImplementation((clubId) => clubId === club.id);
  const channels = [
    aChatChannel({ id: 'general', chatSchemaVersion: 2, counterEpoch: 'epoch', messageCount: 7 }),
    aChatChannel({ id: 'match', type: 'match' }),
  ];
  const reader = TestBed.inject(FirebaseReadService);
  const listen = vi.spyOn(reader, 'listenChatChannelsForLeagueAdmin').mockImplementation((_, found) => {
    found(channels);
    return () => undefined;
  });
  const others = vi.spyOn(reader, 'listenChatReadStatesForUser');

  const chat = TestBed.inject(ChatService);
  chat.startRealtimeChatForLeague('liga');
  const visible = chat.getVisibleChannelsForLeague('liga');
  expect(visible.map(({ id }) => id).sort()).toEqual(['general', 'match']);
  expect(visible.some(chat.canUserSendToChannel)).toBe(false);
  chat.markChannelAsReadById('general');
  expect(chat.getUnreadCountForChannel('general')).toBe(0);
  expect([listen, others].map((spy) => spy.mock.calls.length)).toEqual([1, 0]);
});
