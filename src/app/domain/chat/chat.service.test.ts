import type { Injector } from '@angular/core';
import { setLogLevel } from 'firebase/firestore';

import { hook } from '../../../testing/backend-hooks';
import { openPlayer } from '../../../testing/player';
import { openWorld } from '../../../testing/open-world';
import { CodedError } from '../../core/connection/failure.rules';
import { failureTexts } from '../../core/connection/failure.texts';
import type { ChatMessage } from '../../core/data/chat/chat-message.record';
import type { ChatReadState } from '../../core/data/chat/chat-read-state.record';
import { FirebaseDataService } from '../../core/data/firebase-data.service';
import { preferredLanguage } from '../../core/language/preferred-language';
import { pause } from '../../core/tools/time';
import { ChatService } from './chat.service';

openWorld();
// Firestore logs every transaction conflict, and these tests cause many.
setLogLevel('silent');

const league = 'liga-de-verao';

let players: Record<'ana' | 'bruno' | 'carla' | 'rita', Injector>;
const chatOf = (player: keyof typeof players) => players[player].get(ChatService);

async function openChat(userId: string): Promise<Injector> {
  const player = await openPlayer(userId);
  const chat = player.get(ChatService);
  chat.startRealtimeChatForLeague(league);
  await vi.waitUntil(() => chat.getChannelsForLeague(league).length > 0);
  return player;
}

/** A new channel for some players, once each of them can write in it. */
async function newChannel(title: string, ...userIds: (keyof typeof players)[]): Promise<string> {
  const allowedUserIds = userIds;
  const { id } = await chatOf('rita').createCustomChannel({
    leagueId: league,
    title,
    accessMode: 'players',
    allowedUserIds,
  });
  for (const userId of ['rita' as const, ...userIds]) {
    await expect.poll(() => chatOf(userId).getChannelById(id)?.messageCount).toBe(0);
  }
  return id;
}

async function readThrough(chat: ChatService, channelId: string): Promise<readonly ChatMessage[]> {
  while (chat.hasMoreMessagesForChannel(channelId)) await chat.loadOlderMessagesForChannel(channelId);
  return chat.getMessagesForChannelId(channelId);
}

beforeAll(async () => {
  await hook('POST', 'reset', { seed: 'clube' });
  const [ana, bruno, carla, rita] = await Promise.all([
    openChat('ana'),
    openChat('bruno'),
    openChat('carla'),
    openChat('rita'),
  ]);
  players = { ana, bruno, carla, rita };
});

it('numbers messages that two players send at the same time without gaps, and equally for both', async () => {
  const channel = await newChannel('Corrida', 'ana', 'bruno', 'carla');
  const names = { ana: 'Ana Reis', bruno: 'Bruno Sá' };
  const senders = ['ana', 'bruno'] as const;
  await Promise.all(
    senders.flatMap((sender) => {
      const chat = chatOf(sender);
      chat.startRealtimeMessagesForChannel(channel);
      return Array.from({ length: 200 }, (_, index) =>
        chat.sendChannelMessage(channel, names[sender], `${sender} ${index}`),
      );
    }),
  );

  const seen: (readonly ChatMessage[])[] = [];
  for (const sender of senders) {
    const chat = chatOf(sender);
    await expect.poll(() => chat.getMessagesForChannelId(channel).at(-1)?.sequence).toBe(400);
    seen.push(await readThrough(chat, channel));
  }
  const [byAna = [], byBruno = []] = seen.map((messages) =>
    messages.map(({ sequence, text }) => `${sequence} ${text}`),
  );
  expect(seen[0]?.map(({ sequence }) => sequence)).toEqual(Array.from({ length: 400 }, (_, index) => index + 1));
  expect(byBruno).toEqual(byAna);
  const own = seen[0]?.filter(({ senderUserId }) => senderUserId === 'ana').map(({ text }) => text);
  expect(own).toEqual(Array.from({ length: 200 }, (_, index) => `ana ${index}`));
  await expect.poll(() => chatOf('carla').getUnreadCountForChannel(channel)).toBe(400);
});

it('counts unread messages and finds mentions of the user', async () => {
  const channel = await newChannel('Menções', 'ana', 'bruno', 'carla');
  const [ana, bruno, carla, rita] = [chatOf('ana'), chatOf('bruno'), chatOf('carla'), chatOf('rita')];
  const carlaMention = { userId: 'carla', displayName: 'Carla Pinto', leagueId: league };
  await ana.sendChannelMessage(channel, 'Ana Reis', 'Olá @Carla Pinto', { mentions: [carlaMention] });
  await rita.sendChannelMessage(channel, 'Rita Melo', 'Olá @todos', { mentionAll: true });

  const mentionsIn = (chat: ChatService) =>
    chat.getMentionNotificationMessagesForChannelId(channel).map(({ text }) => text);
  await expect.poll(() => mentionsIn(carla)).toEqual(['Olá @Carla Pinto', 'Olá @todos']);
  await expect.poll(() => mentionsIn(bruno)).toEqual(['Olá @todos']);
  expect(rita.getMentionNotificationMessagesForChannelId(channel).some(rita.isMessageMentioningCurrentUser)).toBe(
    false,
  );

  expect([ana, bruno, carla, rita].map((chat) => chat.getUnreadCountForChannel(channel))).toEqual([1, 2, 2, 1]);
  const onLaptop = (await openChat('carla')).get(ChatService);
  await expect.poll(() => onLaptop.getUnreadCountForChannel(channel)).toBe(2);
  carla.markChannelAsReadById(channel);
  expect(carla.getUnreadCountForChannel(channel)).toBe(0);
  carla.storeReadMarks();
  await expect.poll(() => onLaptop.getUnreadCountForChannel(channel)).toBe(0);
  const stored = () => hook<{ data: ChatReadState }>('GET', `documents/chatReadStates/${channel}__carla`);
  await expect.poll(async () => (await stored().catch(() => undefined))?.data.readCount).toBe(2);
  await ana.sendChannelMessage(channel, 'Ana Reis', 'Mais uma');
  await expect.poll(() => carla.getUnreadCountForChannel(channel)).toBe(1);
});

it('says until when the server has paused the user', async () => {
  const channel = await newChannel('Pausa', 'carla');
  const end = new Date(Date.now() + 3_600_000).toISOString();
  const { data } = await hook<{ data: object }>('GET', 'documents/rights/carla');
  await hook('PUT', 'documents/rights/carla', { ...data, quietUntil: end });
  await hook('PUT', 'documents/userNotifications/carla/items/pause', { forgetAt: end });
  const sending = chatOf('carla').sendChannelMessage(channel, 'Carla Pinto', 'Olá');
  await expect(sending).rejects.toThrow(/a partir das \d\d:\d\d\./);
  await hook('PUT', 'documents/rights/carla', data);
});

it.each([
  ['aborted', 0, null],
  ['unavailable', 0, null],
  ['permission-denied', 1, expect.stringContaining('Falha ao guardar leitura do chat')],
])('stores a read mark despite conflicts and lost connections: %s', async (code, unread, reported) => {
  const channel = await newChannel(`Por ler ${code}`, 'ana', 'carla');
  const carla = chatOf('carla');
  await chatOf('ana').sendChannelMessage(channel, 'Ana Reis', 'Olá');
  await expect.poll(() => carla.getUnreadCountForChannel(channel)).toBe(1);
  const data = players.carla.get(FirebaseDataService);
  const marking = vi.spyOn(data, 'markChatChannelReadV2').mockRejectedValueOnce(new CodedError(code));
  carla.markChannelAsReadById(channel);
  expect(carla.getUnreadCountForChannel(channel)).toBe(0);
  carla.storeReadMarks();
  const ends = () => marking.mock.settledResults.map(({ type }) => type);
  await expect.poll(ends).toEqual(['rejected', ...(unread ? [] : ['fulfilled'])]);
  await expect.poll(() => carla.getUnreadCountForChannel(channel)).toBe(unread);
  expect(carla.getErrorForLeague(league)).toEqual(reported);
});

it('does not report a read mark that comes after the deletion of the channel', async () => {
  const channel = await newChannel('Festa', 'ana', 'bruno');
  const bruno = chatOf('bruno');
  await chatOf('ana').sendChannelMessage(channel, 'Ana Reis', 'Olá');
  await expect.poll(() => bruno.getUnreadCountForChannel(channel)).toBe(1);
  const data = players.bruno.get(FirebaseDataService);
  const mark = data.markChatChannelReadV2;
  const olga = (await openPlayer('olga')).get(FirebaseDataService);
  const marking = vi.spyOn(data, 'markChatChannelReadV2').mockImplementationOnce(async (state) => {
    await olga.deleteChatChannelDocument(channel);
    return mark(state);
  });
  bruno.markChannelAsReadById(channel);
  bruno.storeReadMarks();
  await vi.waitUntil(() => ['fulfilled', 'rejected'].includes(marking.mock.settledResults[0]?.type ?? ''));
  await pause(0);
  expect(bruno.getErrorForLeague(league)).toBeNull();
});

it('stores system messages and reactions later if many others write at the same time', async () => {
  const channel = await newChannel('Movimento', 'ana');
  const rita = chatOf('rita');
  rita.startRealtimeMessagesForChannel(channel);
  const data = players.rita.get(FirebaseDataService);
  for (const write of ['createChatMessageV2', 'tellOnce', 'updateChatMessageReactionV2'] as const) {
    // The error of a write that has met conflicts for 15 seconds.
    vi.spyOn(data, write).mockRejectedValueOnce(new CodedError('aborted'));
  }
  await rita.sendSystemMessage(channel, 'Há torneio no sábado.');
  await rita.tellOnce(rita.getChannelById(channel)!, { id: 'told', text: 'Falta um.', kind: 'announcement' });
  await rita.setMessageReaction('told', '🎾');
  const shown = () => rita.getConversation(channel).map(({ text, reactions = [] }) => [text, reactions.length]);
  await expect.poll(shown).toEqual([
    ['Há torneio no sábado.', 0],
    ['Falta um.', 1],
  ]);
});

it('removes a message that could not be stored, and reports why', async () => {
  const channel = await newChannel('Falhas', 'ana');
  const ana = chatOf('ana');
  ana.startRealtimeMessagesForChannel(channel);
  await ana.sendChannelMessage(channel, 'Ana Reis', 'Primeira');
  await hook('POST', 'fail', { call: 'commit', code: 'permission-denied', times: 1 });

  const sending = ana.sendChannelMessage(channel, 'Ana Reis', 'Perdida');
  expect(ana.getMessagesForChannelId(channel).at(-1)?.text).toBe('Perdida');
  // The players have their own app instances. The default one is signed out, so the text is that of an expired session.
  const refusal = failureTexts[preferredLanguage()].session;
  await expect(sending).rejects.toThrow(refusal);
  expect(ana.getMessagesForChannelId(channel).map(({ text }) => text)).toEqual(['Primeira']);
  expect(ana.getChannelById(channel)?.lastMessageText).toBe('Primeira');
  expect(ana.getErrorForLeague(league)).toBe(`Falha ao guardar mensagem: ${refusal}`);

  await ana.sendChannelMessage(channel, 'Ana Reis', 'Perdida');
  expect(ana.getErrorForLeague(league)).toBeNull();
  expect(ana.getMessagesForChannelId(channel).map(({ sequence }) => sequence)).toEqual([1, 2]);
});
