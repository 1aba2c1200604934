import { TestBed } from '@angular/core/testing';

import type { ChatReadMark, ChatReadState } from '../../core/data/chat/chat-read-state.record';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { userCache } from '../../core/tools/user-cache';
import { openLongChannel } from './long-channel.fixture';

/** A user who has read three messages in a channel. `stored` has the counts of the read marks that were stored. */
async function openReader(count = 3) {
  const opened = await openLongChannel(count);
  const { chat, channelId, receive } = opened;
  const marking = vi
    .spyOn(TestBed.inject(FirebaseDataService), 'markChatChannelReadV2')
    .mockImplementation(async (mark: ChatReadMark) => mark as ChatReadState);
  const stored = () => marking.mock.calls.map(([{ readCount }]) => readCount);
  return {
    ...opened,
    stored,
    /** Receives a message, and marks it as read. */
    read(number: number): void {
      receive(number);
      expect(chat.getUnreadCountForChannel(channelId)).toBeGreaterThan(0);
      chat.markChannelAsReadById(channelId);
      expect(chat.getUnreadCountForChannel(channelId)).toBe(0);
    },
  };
}

const allStored = () => vi.waitUntil(() => userCache.names().length === 0);
const hide = (hidden: boolean) => {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden);
  document.dispatchEvent(new Event('visibilitychange'));
};

beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(() => {
  hide(false);
  vi.useRealTimers();
});

it('stores the first mark at once, and one for all messages that are read in the next seconds', async () => {
  const { read, stored } = await openReader();
  read(3);
  await allStored();
  for (const number of [4, 5, 6]) read(number);
  vi.advanceTimersByTime(1000);
  expect(stored()).toEqual([3]);
  vi.advanceTimersByTime(30_000);
  await allStored();
  expect(stored()).toEqual([3, 6]);
});

it.each([
  ['leaves the conversation', (leave: () => void) => leave()],
  ['hides the app', () => hide(true)],
])('stores the last mark at once when the user %s, but no message that came later', async (_, leave) => {
  const { chat, receive, read, stored } = await openReader();
  read(3);
  await allStored();
  read(4);
  leave(chat.storeReadMarks);
  receive(5);
  await allStored();
  expect(stored()).toEqual([3, 4]);
});

it('stores the last mark after a restart if the app was closed before', async () => {
  const { read } = await openReader();
  read(3);
  await allStored();
  read(4);
  TestBed.resetTestingModule();
  const { chat, channelId, stored } = await openReader(4);
  expect(chat.getUnreadCountForChannel(channelId)).toBe(0);
  vi.advanceTimersByTime(30_000);
  await allStored();
  expect(stored()).toEqual([4]);
});

it('does not store the mark of a deleted channel with the same id', async () => {
  const { recreate, read, stored } = await openReader();
  read(3);
  await allStored();
  read(4);
  recreate(1);
  vi.advanceTimersByTime(30_000);
  await allStored();
  expect(stored()).toEqual([3]);
});
