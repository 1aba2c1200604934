/*
 * Checks the images and names that `ChatPlayerAvatarService` gives for people in a chat. One test
 * drives `keepFacesKnown` with writable signals in place of the topics, where `TestBed.tick()`
 * runs the effect after a change. The other needs only a current user, whose entry in the index is
 * then looked up by name and by id.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { aChatChannel } from '../../../core/data/chat/chat-channel.fixture';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { aChatMessage } from '../../../core/data/chat/chat-message.fixture';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { aUserProfile } from '../../../core/data/people/user-profile.fixture';
import { CurrentUserService } from '../../../core/session/current-user.service';
import { ChatPlayerAvatarService } from './chat-player-avatar.service';
import { keepFacesKnown } from './known-faces';

it('shows the pictures and names of people whom no open division knows, and reads each of them once', async () => {
  const read = vi
    .spyOn(TestBed.inject(FirebaseReadService), 'getUserProfilesByIds')
    .mockImplementation(async (ids) =>
      ids.map((id) => aUserProfile({ id, name: 'Eva Couto', avatarUrl: `https://clube.test/${id}.png` })),
    );
  const isConversationVisible = signal(false);
  const visibleMessages = signal<ChatMessage[]>([aChatMessage({ senderUserId: 'gil' })]);
  // `keepFacesKnown` calls `inject` and `effect`, which both throw outside an injection context.
  TestBed.runInInjectionContext(() =>
    keepFacesKnown(
      { isConversationVisible },
      { activeChannel: signal(aChatChannel({ allowedUserIds: ['gil', 'eva'] })) },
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
  // The joined ids grow from "gil,eva" to "gil,eva,nuno", so the list counts as changed. Another
  // message from gil would leave the text equal, and the effect would not run.
  visibleMessages.update((messages) => [...messages, aChatMessage({ senderUserId: 'nuno' })]);
  TestBed.tick();
  await expect.poll(() => avatars.getAvatarUrl({ userId: 'nuno' })).toBe('https://clube.test/nuno.png');
  expect(read.mock.calls).toEqual([[['gil', 'eva']], [['nuno']]]);
});

it('gives nobody the picture of a namesake', () => {
  const avatarUrl = 'https://clube.test/ana.png';
  TestBed.inject(CurrentUserService).setCurrentUser(aUserProfile({ id: 'ana', name: 'João Silva', avatarUrl }));
  const avatars = TestBed.inject(ChatPlayerAvatarService);
  expect(avatars.getAvatarUrl({ displayName: 'João Silva' })).toBe(avatarUrl);
  // An id blocks the search by name, even if nobody is known under that id. Otherwise this player
  // would get ana's picture.
  expect(avatars.getAvatarUrl({ userId: 'local-player-1', displayName: 'João Silva' })).toBe('');
});
