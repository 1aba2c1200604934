import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { aChatChannel } from '../../../core/data/chat/chat-channel.fixture';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { aChatMessage } from '../../../core/data/chat/chat-message.fixture';
import { mapClubPeople } from '../../../core/data/clubs/club-person.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { ClubContextService } from '../../../core/selection/club-context.service';
import { ChatMentionService } from './chat-mention.service';
import { aUserProfile } from '../../../core/data/people/user-profile.fixture';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { ChatPlayerAvatarService } from './chat-player-avatar.service';
import { preloadAvatars } from './preload-avatars';

it('reads the people of a club with the first conversation and for new members, but not for mentions', async () => {
  const faces: Record<string, object> = { eva: { name: 'Eva Couto', avatarUrl: 'https://clube.test/eva.png' } };
  const read = vi
    .spyOn(TestBed.inject(FirebaseReadService), 'getClubPeople')
    .mockImplementation(async () => mapClubPeople(faces));
  const club = { id: 'clube', name: 'Clube', slug: 'clube', active: true, createdAt: '' };
  vi.spyOn(TestBed.inject(ClubContextService), 'selectedClub').mockReturnValue({ ...club, currentUserRole: 'member' });
  const isConversationVisible = signal(false);
  const visibleMessages = signal<ChatMessage[]>([aChatMessage({ senderUserId: 'left' })]);
  const channel = aChatChannel({ type: 'global', allowedUserIds: ['eva'] });
  TestBed.runInInjectionContext(() =>
    preloadAvatars(
      { isConversationVisible },
      { activeChannel: signal(channel) },
      { visibleMessages },
      { filteredSubstituteCandidates: signal([]) },
    ),
  );
  TestBed.tick();
  expect(read).not.toHaveBeenCalled();

  isConversationVisible.set(true);
  TestBed.tick();
  const avatars = TestBed.inject(ChatPlayerAvatarService);
  await expect.poll(() => avatars.getAvatarUrl({ userId: 'eva' })).toBe('https://clube.test/eva.png');
  expect(avatars.getName('eva')).toBe('Eva Couto');
  const mentions = TestBed.inject(ChatMentionService);
  await mentions.ensureCandidatesForChannel(channel, 'liga', 'clube');
  expect(mentions.getCandidatesForChannel(channel, 'liga', 'clube').map(({ userId }) => userId)).toEqual(['eva']);
  expect(read).toHaveBeenCalledOnce();

  faces['nuno'] = { name: 'Nuno' };
  visibleMessages.update((messages) => [...messages, aChatMessage({ senderUserId: 'nuno' })]);
  TestBed.tick();
  await expect.poll(() => avatars.getName('nuno')).toBe('Nuno');
  // People who have left the club are requested only once.
  visibleMessages.update((messages) => [...messages, aChatMessage({ senderUserId: 'left' })]);
  TestBed.tick();
  expect(read).toHaveBeenCalledTimes(2);
});

it('does not show the image of another person with the same name', () => {
  const avatarUrl = 'https://clube.test/ana.png';
  TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana', name: 'João Silva', avatarUrl }));
  const avatars = TestBed.inject(ChatPlayerAvatarService);
  expect(avatars.getAvatarUrl({ displayName: 'João Silva' })).toBe(avatarUrl);
  expect(avatars.getAvatarUrl({ userId: 'local-player-1', displayName: 'João Silva' })).toBe('');
});
