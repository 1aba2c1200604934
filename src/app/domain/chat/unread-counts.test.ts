import { TestBed } from '@angular/core/testing';

import { CurrentUserService } from '../../core/session/current-user.service';
import { LoadFailure } from '../../core/data/live-records';
import { openLongChannel } from './long-channel.fixture';

it('has no unread count until the read state loads, and reports why it fails to load', async () => {
  const { chat, channelId, readStates } = await openLongChannel(14, { isReadLate: true });
  expect(chat.unreadOf(channelId)).toBeUndefined();
  const [, , found, failed] = readStates.mock.lastCall!;
  failed('Sem ligação.');
  expect(chat.unreadOf(channelId)).toEqual(new LoadFailure('Sem ligação.'));
  found([]);
  expect(chat.unreadOf(channelId)).toBe(14);
});

it('stays open when the profile of its user changes', async () => {
  const { chat, channelId, open } = await openLongChannel(3);
  open();
  const users = TestBed.inject(CurrentUserService);
  users.setCurrentUser({ ...users.currentUser()!, name: 'Ana Maria' });
  expect(chat.getConversation(channelId)).toHaveLength(3);
  users.setCurrentUser({ ...users.currentUser()!, id: 'eva' });
  expect(chat.getConversation(channelId)).toEqual([]);
});
