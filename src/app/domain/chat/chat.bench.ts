import { medianTime } from '../../../testing/median-time';
import { openLongChannel } from './long-channel.fixture';

it('opens a channel of 5,000 messages and loads all pages', async ({ task }) => {
  const { chat, channelId, open } = await openLongChannel(5000);
  const start = performance.now();
  open();
  while (chat.hasMoreMessagesForChannel(channelId)) await chat.loadOlderMessagesForChannel(channelId);
  task.meta.milliseconds = performance.now() - start;
  expect(chat.getMessagesForChannelId(channelId)).toHaveLength(5000);
});

it('appends a message to a channel of 5,000', async ({ task }) => {
  const { chat, channelId, open, append } = await openLongChannel(5000);
  open();
  while (chat.hasMoreMessagesForChannel(channelId)) await chat.loadOlderMessagesForChannel(channelId);
  task.meta.milliseconds = medianTime(200, () => {
    append();
    chat.getChannelsForLeague('liga');
    chat.getUnreadCountForChannel(channelId);
  });
});
