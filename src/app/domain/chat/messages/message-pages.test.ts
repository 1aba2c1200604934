import { TestBed } from '@angular/core/testing';

import { CodedError } from '../../../core/connection/failure.rules';
import { aChatMessage } from '../../../core/data/chat/chat-message.fixture';
import { FirebaseReadService } from '../../../core/data/firebase-read.service';
import { medianTime } from '../../../../testing/median-time';
import { openLongChannel } from '../long-channel.fixture';

it('opens a channel of 5,000 messages with its last page, and pages back to the first', async () => {
  const { chat, channelId, open } = await openLongChannel(5000);
  const sequences = () => chat.getMessagesForChannelId(channelId).map(({ sequence }) => sequence);
  open();
  expect(sequences()).toEqual(Array.from({ length: 40 }, (_, index) => 4961 + index));
  const reading = chat.loadOlderMessagesForChannel(channelId);
  expect(await chat.loadOlderMessagesForChannel(channelId)).toBe(0);
  expect(await reading).toBe(40);

  while (chat.hasMoreMessagesForChannel(channelId)) await chat.loadOlderMessagesForChannel(channelId);
  expect(sequences()).toEqual(Array.from({ length: 5000 }, (_, index) => index + 1));
});

it('adds a message to a channel of 5,000 within half a frame', async () => {
  const { chat, channelId, open, append } = await openLongChannel(5000);
  open();
  while (chat.hasMoreMessagesForChannel(channelId)) await chat.loadOlderMessagesForChannel(channelId);
  expect(medianTime(50, append)).toBeLessThan(8);
  expect(chat.getMessagesForChannelId(channelId)).toHaveLength(5050);
});

it('does not take a channel for empty if its messages were never loaded', async () => {
  const { chat, channelId, open } = await openLongChannel(3);
  const latest = vi.spyOn(TestBed.inject(FirebaseReadService), 'listenLatestMessagesForChannel');
  expect(chat.isConversationUnknown(channelId)).toBe(true);
  latest.mockImplementationOnce((_id, _limit, found) => {
    found([]);
    return () => undefined;
  });
  open();
  expect(chat.isConversationUnknown(channelId)).toBe(true);
  chat.stopRealtimeMessagesForChannel(channelId);
  latest.mockRestore();
});

it('does not take a channel for empty if only the steps of its match are loaded', async () => {
  const steps = vi.spyOn(TestBed.inject(FirebaseReadService), 'listenNotificationMessagesForChannels');
  steps.mockImplementation((channelIds, _limit, _managesAll, found) => {
    found([aChatMessage({ id: 'step', channelId: channelIds[0]! })]);
    return () => undefined;
  });
  const { chat, channelId, open } = await openLongChannel(3);
  expect(chat.getMessagesForChannelId(channelId)).toMatchObject([{ id: 'step' }]);
  expect([chat.getConversation(channelId), chat.isConversationUnknown(channelId)]).toEqual([[], true]);
  open();
  expect([chat.getConversation(channelId).length, chat.isConversationUnknown(channelId)]).toEqual([3, false]);
});

it('keeps a failed listener, which still answers when the connection returns', async () => {
  const { chat, channelId, open } = await openLongChannel(3);
  const latest = vi.spyOn(TestBed.inject(FirebaseReadService), 'listenLatestMessagesForChannel');
  const stops = vi.fn();
  latest.mockImplementationOnce((_id, _limit, _found, failed) => {
    failed('Sem ligação.');
    return stops;
  });
  open();
  expect(stops).not.toHaveBeenCalled();
  expect(chat.getMessagesForChannelId(channelId)).toEqual([]);
  latest.mock.calls[0]![2]([aChatMessage({ id: 'late', channelId, sequence: 3 })]);
  expect(chat.getMessagesForChannelId(channelId)).toMatchObject([{ id: 'late' }]);
  chat.stopRealtimeMessagesForChannel(channelId);
  expect(stops).toHaveBeenCalledOnce();
});

it('forgets the error of a conversation that the user has closed', async () => {
  const { chat, channelId, open } = await openLongChannel(3);
  const leagueId = chat.getChannelById(channelId)!.leagueId;
  const latest = vi.spyOn(TestBed.inject(FirebaseReadService), 'listenLatestMessagesForChannel');
  latest.mockImplementationOnce((_id, _limit, _found, failed) => {
    failed('Sem ligação.');
    return () => undefined;
  });
  open();
  expect(chat.getReasonForLeague(leagueId)).toBe('Sem ligação.');
  chat.stopRealtimeMessagesForChannel(channelId);
  expect(chat.getReasonForLeague(leagueId)).toBeNull();
});

it.each([
  ['unavailable', null],
  ['permission-denied', expect.stringContaining('histórico')],
])('reports older messages that could not be loaded, but not a lost connection: %s', async (code, reported) => {
  const { chat, channelId, open } = await openLongChannel(100);
  open();
  const older = vi.spyOn(TestBed.inject(FirebaseReadService), 'getMessagesForChannelBefore');
  older.mockRejectedValueOnce(new CodedError(code));
  expect(await chat.loadOlderMessagesForChannel(channelId)).toBe(0);
  expect(chat.getErrorForLeague(chat.getChannelById(channelId)!.leagueId)).toEqual(reported);
  expect(await chat.loadOlderMessagesForChannel(channelId)).toBe(40);
});

it('loads the messages that were sent while the channel was closed', async () => {
  const { chat, channelId, open, append } = await openLongChannel(100);
  open();
  chat.stopRealtimeMessagesForChannel(channelId);
  for (let index = 0; index < 100; index++) append();
  open();
  const sequences = () => chat.getConversation(channelId).map(({ sequence }) => sequence);
  expect(sequences()).toEqual(Array.from({ length: 40 }, (_, index) => index + 161));
  while (chat.hasMoreMessagesForChannel(channelId)) await chat.loadOlderMessagesForChannel(channelId);
  expect(sequences()).toEqual(Array.from({ length: 200 }, (_, index) => index + 1));
});

it.each([0, 3, 100])('drops the messages of a deleted channel with the same id, which now has %i', async (count) => {
  const { chat, channelId, open, recreate } = await openLongChannel(100);
  const ids = () => chat.getConversation(channelId).map(({ id }) => id);
  const newIds = Array.from({ length: count }, (_, index) => `new-${index + 1}`);
  open();
  await chat.loadOlderMessagesForChannel(channelId);
  recreate(count);
  expect(ids()).toEqual(newIds.slice(-40));
  while (chat.hasMoreMessagesForChannel(channelId)) await chat.loadOlderMessagesForChannel(channelId);
  expect(ids()).toEqual(newIds);
});

it('follows changes of all messages that have left the latest page, but no new messages', async () => {
  const { chat, channelId, open, append } = await openLongChannel(40);
  const changes = vi.spyOn(TestBed.inject(FirebaseReadService), 'listenChangedMessagesForChannel');
  changes.mockReturnValue(() => undefined);
  open();
  for (let count = 41; count <= 200; count++) {
    append();
    const [, , upTo] = changes.mock.lastCall!;
    expect(upTo).toBeGreaterThanOrEqual(count - 40);
    expect(upTo).toBeLessThan(count);
  }
  // Each new query costs reads.
  expect(changes.mock.calls.length).toBeLessThanOrEqual(160 / 20);

  const [, , , , take] = changes.mock.lastCall!;
  take([{ ...chat.getConversation(channelId)[99]!, text: 'Mensagem removida', deletedAt: '2026-09-16' }]);
  expect(chat.getConversation(channelId)[99]).toMatchObject({ sequence: 100, deletedAt: '2026-09-16' });
});

it('drops the messages of a deleted channel with the same id while its conversation is closed', async () => {
  const { chat, channelId, open, recreate } = await openLongChannel(3);
  open();
  chat.stopRealtimeMessagesForChannel(channelId);
  recreate(0);
  expect(chat.getMessagesForChannelId(channelId)).toEqual([]);
});
