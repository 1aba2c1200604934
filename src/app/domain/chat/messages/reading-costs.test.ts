import { hook } from '../../../../testing/backend-hooks';
import { openPlayer } from '../../../../testing/player';
import { openWorld } from '../../../../testing/open-world';
import { pause } from '../../../core/tools/time';
import { ChatService } from '../chat.service';

openWorld();

const league = 'liga-de-verao';
const channel = `${league}__division__${league}-season-1-division-1`;

async function openConversation(userId: string, device = userId): Promise<ChatService> {
  const chat = (await openPlayer(userId, device)).get(ChatService);
  chat.startRealtimeChatForLeague(league);
  await vi.waitUntil(() => chat.getChannelById(channel));
  chat.startRealtimeMessagesForChannel(channel);
  await vi.waitUntil(() => chat.hasLatestMessages(channel));
  return chat;
}

/** The documents that the database bills, once they no longer become more. */
async function readDocuments(): Promise<number> {
  for (let last = -1; ; await pause(500)) {
    const { read } = await hook<{ read: number }>('GET', 'usage');
    if (read === last) return read;
    last = read;
  }
}

it('costs a reader of a long conversation two documents for each message: the message and its channel', async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const bruno = await openConversation('bruno');
  const send = () => bruno.sendChannelMessage(channel, 'Bruno Sá', 'Olá');
  const costOfMessage = async () => {
    const before = await readDocuments();
    await send();
    return (await readDocuments()) - before;
  };
  for (let count = 0; count < 45; count += 1) await send();
  const alone = await costOfMessage();
  const ana = await openConversation('ana');
  await send();
  await vi.waitUntil(() => ana.getConversation(channel).length > 40);
  expect((await costOfMessage()) - alone).toBe(2);
});

it('still shows the removal of a message that has left the latest page', async () => {
  const [bruno, ana] = [await openConversation('bruno', 'tablet-bruno'), await openConversation('ana', 'tablet-ana')];
  const first = ana.getConversation(channel)[0]!;
  for (let count = 0; count < 25; count += 1) await bruno.sendChannelMessage(channel, 'Bruno Sá', 'Olá');
  await bruno.deleteChannelMessage(first.id);
  await expect.poll(() => ana.getConversation(channel)[0]).toMatchObject({ id: first.id, text: 'Mensagem removida' });
});
