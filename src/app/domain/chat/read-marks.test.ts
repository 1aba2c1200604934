import { TestBed } from '@angular/core/testing';

import type { ChatReadMark, ChatReadState } from '../../core/data/chat/chat-read-state.record';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { userCache } from '../../core/tools/user-cache';
import { openLongChannel } from './long-channel.fixture';

/** A channel with three messages that the user reads, and the counts of the stored read marks. */
async function openReader() {
  const opened = await openLongChannel(3);
  const marking = vi
    .spyOn(TestBed.inject(FirebaseDataService), 'markChatChannelReadV2')
    .mockImplementation(async (mark: ChatReadMark) => mark as ChatReadState);
  return {
    ...opened,
    read: () => opened.chat.markChannelAsReadById(opened.channelId),
    stored: () => marking.mock.calls.map(([{ readCount }]) => readCount),
  };
}

beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(() => void vi.useRealTimers());

const hide = (hidden: boolean) => {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
  document.dispatchEvent(new Event('visibilitychange'));
};

it('stores one mark for all messages that are read within some seconds', async () => {
  const { chat, channelId, receive, read, stored } = await openReader();
  read();
  for (const count of [4, 5]) {
    receive(count);
    expect(chat.getUnreadCountForChannel(channelId)).toBe(1);
    read();
    expect(chat.getUnreadCountForChannel(channelId)).toBe(0);
  }
  expect(stored()).toEqual([]);
  vi.runAllTimers();
  await vi.waitUntil(() => stored().length > 0);
  expect(stored()).toEqual([5]);
});

it.each([
  ['leaves the conversation', (leave: () => void) => leave()],
  ['hides the app', () => hide(true)],
])('stores the last mark at once when the user %s, but no message that came later', async (_, leave) => {
  const { chat, receive, read, stored } = await openReader();
  read();
  leave(chat.storeReadMarks);
  receive(4);
  await vi.waitUntil(() => stored().length > 0);
  expect(stored()).toEqual([3]);
  hide(false);
});

it('stores the last mark after a restart if the app was closed before', async () => {
  (await openReader()).read();
  TestBed.resetTestingModule();
  const { chat, channelId, stored } = await openReader();
  expect(chat.getUnreadCountForChannel(channelId)).toBe(0);
  vi.runAllTimers();
  await vi.waitUntil(() => stored().length > 0);
  expect(stored()).toEqual([3]);
});

it('does not store the mark of a deleted channel with the same id', async () => {
  const { recreate, read, stored } = await openReader();
  read();
  expect(userCache.names()).toHaveLength(1);
  recreate(1);
  vi.runAllTimers();
  await vi.waitUntil(() => userCache.names().length === 0);
  expect(stored()).toEqual([]);
});
