import type { Injector } from '@angular/core';

import { hook } from '../../../../testing/backend-hooks';
import { openPlayer } from '../../../../testing/player';
import { openWorld } from '../../../../testing/open-world';
import { ChatService } from '../chat.service';

openWorld();

const league = 'liga-de-verao';
const channel = `${league}__division__${league}-season-1-division-1`;

let ana: ChatService;
let bruno: ChatService;
let rita: ChatService;

async function openChat(player: Injector): Promise<ChatService> {
  const chat = player.get(ChatService);
  chat.startRealtimeChatForLeague(league);
  await vi.waitUntil(() => chat.getChannelById(channel));
  chat.startRealtimeMessagesForChannel(channel);
  return chat;
}

const lastOf = (chat: ChatService) => chat.getMessagesForChannelId(channel).at(-1);

/** A message of Ana's that the others have received. */
async function newMessage(text: string): Promise<string> {
  await ana.sendChannelMessage(channel, 'Ana Reis', text);
  for (const chat of [bruno, rita]) await expect.poll(() => lastOf(chat)?.text).toBe(text);
  return lastOf(ana)?.id ?? '';
}

beforeAll(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const players = await Promise.all(['ana', 'bruno', 'rita'].map((userId) => openPlayer(userId)));
  [ana, bruno, rita] = (await Promise.all(players.map(openChat))) as [ChatService, ChatService, ChatService];
});

it('keeps one reaction per user, and restores it if a new one fails', async () => {
  const id = await newMessage('Boa!');
  await Promise.all([bruno.setMessageReaction(id, '👍'), rita.setMessageReaction(id, '🎾')]);
  await bruno.setMessageReaction(id, ' 🔥 ');
  const reactionsOf = (chat: ChatService) =>
    lastOf(chat)
      ?.reactions?.map(({ userId, emoji }) => `${userId} ${emoji}`)
      .sort();
  await expect.poll(() => reactionsOf(ana)).toEqual(['bruno 🔥', 'rita 🎾']);

  await hook('POST', 'fail', { call: 'commit', code: 'permission-denied', times: 1 });
  await expect(bruno.setMessageReaction(id, '👎')).rejects.toThrow();
  expect(reactionsOf(bruno)).toEqual(['bruno 🔥', 'rita 🎾']);
});

it('removes a message for all users, and shows whether an admin did it', async () => {
  await ana.deleteChannelMessage(await newMessage('Enganei-me'));
  await expect.poll(() => lastOf(bruno)?.text).toBe('Mensagem removida');
  await expect.poll(() => bruno.getChannelById(channel)?.lastMessageText).toBe('Mensagem removida');

  const rude = await newMessage('Que vergonha');
  await expect(bruno.deleteChannelMessage(rude)).rejects.toThrow();
  expect(lastOf(bruno)?.text).toBe('Que vergonha');
  await rita.deleteChannelMessage(rude);
  await expect.poll(() => lastOf(ana)?.text).toBe('Mensagem removida pelo administrador.');
  await expect(ana.setMessageReaction(rude, '👍')).rejects.toThrow('Não é possível reagir a uma mensagem removida.');
  const logs = await hook<{ data: object }[]>('GET', 'collections/chatModerationLogs');
  expect(logs.map(({ data }) => data)).toEqual([
    expect.objectContaining({ messageId: rude, messageTextPreview: 'Que vergonha', deletedByName: 'Rita Melo' }),
  ]);
});

it('shows and stores no words of a removed message in its quotes', async () => {
  const id = await newMessage('Não contem ao Bruno');
  const replyTo = { messageId: id, senderName: 'Ana Reis', text: 'Não contem ao Bruno' };
  await bruno.sendChannelMessage(channel, 'Bruno Sá', 'O quê?', { replyTo });
  await expect.poll(() => lastOf(ana)?.replyTo).toEqual(replyTo);
  await ana.deleteChannelMessage(id);
  for (const chat of [ana, bruno]) await expect.poll(() => lastOf(chat)?.replyTo?.text).toBe('Mensagem removida');
  const stored = () => hook<object[]>('GET', 'collections/messages').then((all) => JSON.stringify(all));
  await expect.poll(stored).not.toContain('Não contem');
});

it('sends a reply without its quote if the quoted message was removed, and refuses a report of it', async () => {
  const id = await newMessage('Falta um');
  bruno.stopRealtimeMessagesForChannel(channel);
  await ana.deleteChannelMessage(id);
  expect(lastOf(bruno)?.text).toBe('Falta um');

  const replyTo = { messageId: id, senderName: 'Ana Reis', text: 'Falta um' };
  // The app waits this long if an access row may be late. Here it must not wait: the removed quote causes the error.
  Object.assign(globalThis, { TOVALO_ROWS_TAKE: 60_000 });
  await bruno.sendChannelMessage(channel, 'Bruno Sá', 'Vou eu', { replyTo });
  Object.assign(globalThis, { TOVALO_ROWS_TAKE: 0 });
  expect(bruno.hasLostQuote(channel)).toBe(true);
  await expect(bruno.reportChannelMessage(id, { userId: 'bruno', name: 'Bruno Sá' })).rejects.toThrow(
    'já foi removida',
  );
  bruno.startRealtimeMessagesForChannel(channel);
  await expect.poll(() => lastOf(bruno)).toMatchObject({ text: 'Vou eu', replyTo: undefined });
});

it('stores one report per message and user', async () => {
  const id = await newMessage('x'.repeat(300));
  await bruno.reportChannelMessage(id, { userId: 'bruno', name: 'Bruno Sá' });
  await bruno.reportChannelMessage(id, { userId: 'bruno', name: 'Bruno Sá' }, 'spam');
  const reports = await hook<{ data: object }[]>('GET', 'collections/chatMessageReports');
  expect(reports.map(({ data }) => data)).toEqual([
    expect.objectContaining({
      id: `${id}__bruno`,
      reason: 'spam',
      status: 'open',
      messageTextPreview: `${'x'.repeat(179)}…`,
    }),
  ]);
});
