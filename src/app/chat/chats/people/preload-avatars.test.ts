/*
 * Checks that opening a conversation starts one lasting subscription to the club's people, which
 * serves both avatars and mentions. The test keeps the subscription's callback, so it can send a
 * later state of the club by hand. A separate test covers the lookup of images by name and by id.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { aChatChannel } from '../../../core/data/chat/chat-channel.fixture';
import { mapClubPeople, type ClubPeople } from '../../../core/data/clubs/club-person.record';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { ClubContextService } from '../../../core/selection/club-context.service';
import { ChatMentionService } from './chat-mention.service';
import { aUserProfile } from '../../../core/data/people/user-profile.fixture';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { ChatPlayerAvatarService } from './chat-player-avatar.service';
import { preloadAvatars } from './preload-avatars';

it('follows the people of a club from the first conversation on, so that new members can be mentioned', async () => {
  const eva = { name: 'Eva Couto', avatarUrl: 'https://clube.test/eva.png' };
  let answer: (people: ClubPeople) => void = () => undefined;
  // Answers at once, before it returns the unsubscribe function, so the load is already complete
  // when `ensurePeople` returns.
  const follow = vi.spyOn(TestBed.inject(FirebaseReadService), 'followClubPeople').mockReturnValue((found) => {
    answer = found;
    found(mapClubPeople({ eva }));
    return () => undefined;
  });
  const club = { id: 'clube', name: 'Clube', slug: 'clube', active: true, createdAt: '' };
  // This must come before `ChatPlayerAvatarService` is created, because the service copies the
  // reference to `selectedClub` into a field.
  vi.spyOn(TestBed.inject(ClubContextService), 'selectedClub').mockReturnValue({ ...club, currentUserRole: 'member' });
  const isConversationVisible = signal(false);
  // nuno is allowed from the start, but he can't be suggested until the club's people include him.
  const channel = aChatChannel({ type: 'global', allowedUserIds: ['eva', 'nuno'] });
  TestBed.runInInjectionContext(() =>
    preloadAvatars({ isConversationVisible }, { activeChannelId: signal(channel.id) }),
  );
  TestBed.tick();
  expect(follow).not.toHaveBeenCalled();

  isConversationVisible.set(true);
  TestBed.tick();
  const avatars = TestBed.inject(ChatPlayerAvatarService);
  await expect.poll(() => avatars.getAvatarUrl({ userId: 'eva' })).toBe('https://clube.test/eva.png');
  expect(avatars.getName('eva')).toBe('Eva Couto');
  const mentions = TestBed.inject(ChatMentionService);
  const mentioned = async () => {
    await mentions.ensureCandidatesForChannel(channel, 'liga', 'clube');
    return mentions.getCandidatesForChannel(channel, 'liga', 'clube').map(({ userId }) => userId);
  };
  expect(await mentioned()).toEqual(['eva']);
  // An answer replaces the whole map of the club, so eva has to be in it again.
  answer(mapClubPeople({ eva, nuno: { name: 'Nuno' } }));
  expect(await mentioned()).toEqual(['eva', 'nuno']);
  // Later calls find the club already known and start nothing. nuno arrived through the
  // subscription that was still open.
  expect(follow).toHaveBeenCalledOnce();
});

it('does not show the image of another person with the same name', () => {
  const avatarUrl = 'https://clube.test/ana.png';
  TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana', name: 'João Silva', avatarUrl }));
  const avatars = TestBed.inject(ChatPlayerAvatarService);
  // With no id given, the name decides, and it has exactly one owner here.
  expect(avatars.getAvatarUrl({ displayName: 'João Silva' })).toBe(avatarUrl);
  expect(avatars.getAvatarUrl({ userId: 'local-player-1', displayName: 'João Silva' })).toBe('');
});
