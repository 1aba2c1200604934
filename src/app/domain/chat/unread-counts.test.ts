import { Unread } from '../../core/data/live-records';
import { openLongChannel } from './long-channel.fixture';

it('counts nothing before it knows how far somebody has read, and says why it can not', async () => {
  const { chat, channelId, readStates } = await openLongChannel(14, { isReadLate: true });
  expect(chat.unreadOf(channelId)).toBeUndefined();
  const [, , found, failed] = readStates.mock.lastCall!;
  failed('Sem ligação.');
  expect(chat.unreadOf(channelId)).toEqual(new Unread('Sem ligação.'));
  found([]);
  expect(chat.unreadOf(channelId)).toBe(14);
});
