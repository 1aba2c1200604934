import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';

import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { pause } from '../../../core/tools/time';
import { openLongChannel } from '../../../domain/chat/long-channel.fixture';
import { conversationTopic } from './conversation.topic';

const patient = { timeout: 5000 };

async function openSearch(count: number, { isLate = false } = {}) {
  const { channelId, open } = await openLongChannel(count);
  if (!isLate) open();
  const texts = signal({ noSearchResult: 'Sem resultados' });
  const search = TestBed.runInInjectionContext(() =>
    conversationTopic({ texts } as never, { activeChannelId: signal(channelId) } as never),
  );
  search.openMessageSearch();
  return search;
}

it('finds the latest match in older pages', async () => {
  const search = await openSearch(1000);
  search.onMessageSearchInput('Olá 89');
  await expect.poll(() => search.currentMessageSearchMatch()?.id, patient).toBe('message-899');
  search.onMessageSearchInput('Olá 99');
  expect(search.getMessageSearchResultsLabel()).toBe('1/10');
});

it('waits for older messages that scrolling is loading before it scrolls to one of them', async () => {
  const conversation = await openSearch(200);
  const older = vi.spyOn(TestBed.inject(FirebaseReadService), 'getMessagesForChannelBefore');
  const answer = older.getMockImplementation()!;
  older.mockImplementation((...asked) => pause(100).then(() => answer(...asked)));
  void conversation.loadOlderMessages();
  conversation.focusChatActionMessage('message-130');
  await expect.poll(conversation.wantedMessage).toEqual({ id: 'message-130' });
  expect(conversation.visibleMessages().map(({ id }) => id)).toContain('message-130');
});

it('shows how far back it has searched, continues on request, and ends at the first message', async () => {
  const search = await openSearch(500);
  search.onMessageSearchInput('campo');
  await expect.poll(() => search.searchedBackTo()?.id, patient).toBe('message-61');
  await expect.poll(search.isSearchingBack).toBe(false);
  search.searchFurtherBack();
  await expect.poll(() => search.searchedBackTo(), patient).toBeUndefined();
  expect(search.getMessageSearchResultsLabel()).toBe('Sem resultados');
});

it('waits for the latest messages before it reports no result', async () => {
  const search = await openSearch(100, { isLate: true });
  search.onMessageSearchInput('Olá 3');
  expect(search.mayBeFurtherBack()).toBe(true);
  await expect.poll(() => search.currentMessageSearchMatch()?.id, patient).toBe('message-39');
});
