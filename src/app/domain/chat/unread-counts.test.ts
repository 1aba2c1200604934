import { Unread } from '../../core/data/live-records';
import { openLongChannel } from './long-channel.fixture';

it('has no unread count until the read state loads, and reports why it fails to load', async () => {
  const { chat, channelId, readStates } = await openLongChannel(14, { isReadLate: true });
  expect(chat.unreadOf(channelId)).toBeUndefined();
  const [, , found, failed] = readStates.mock.lastCall!;
  failed('Sem ligação.');
  expect(chat.unreadOf(channelId)).toEqual(new Unread('Sem ligação.'));
  found([]);
  expect(chat.unreadOf(channelId)).toBe(14);
});
