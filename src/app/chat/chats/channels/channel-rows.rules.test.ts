import { aChatChannel } from '../../../core/data/chat/chat-channel.fixture';
import { aChatMessage } from '../../../core/data/chat/chat-message.fixture';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { chatTexts } from '../texts/chat.texts';
import { channelRow, getChannelSearchBlob } from './channel-rows.rules';

const now = new Date('2026-02-04T12:00:00');

const rowOf = (fields: Parameters<typeof aChatChannel>[0], message?: ChatMessage) =>
  channelRow(aChatChannel(fields), {
    titleOf: ({ title }) => title,
    texts: chatTexts['pt-PT'],
    now,
    lastMessage: () => message,
    unread: () => 0,
  });

const stored = {
  lastMessageId: 'velha',
  lastMessageText: 'Até amanhã',
  lastMessageSenderName: 'Rui',
  lastMessageAt: '2026-02-03T21:40:00',
};

it('shows the last message and its time', () => {
  expect(rowOf(stored)).toMatchObject({ preview: 'Rui: Até amanhã', time: 'Ontem · 21:40' });
  const picture = aChatMessage({
    text: '',
    attachment: { name: 'campo.png', type: 'image' },
    createdAt: '2026-02-04T10:05:00',
  });
  expect(rowOf(stored, picture)).toMatchObject({ preview: 'Ana: Imagem', time: 'Hoje · 10:05' });
  const older = aChatMessage({ text: 'Antes', createdAt: '2026-02-01T10:05:00' });
  expect(rowOf(stored, older)).toMatchObject({ preview: 'Rui: Até amanhã' });
  expect(rowOf({})).toMatchObject({ preview: 'Ainda sem mensagens.', time: '' });
});

it('leaves the date out of the first message of a match', () => {
  const id = 'jogo';
  const begun = {
    ...stored,
    id,
    lastMessageId: `${id}__begun`,
    lastMessageText: 'Chat criado\n\nMarcação: 2026-02-05',
  };
  expect(rowOf(begun).preview).toBe('Rui: Chat criado');
  const loaded = aChatMessage({ id: begun.lastMessageId, channelId: id, text: begun.lastMessageText });
  expect(rowOf(begun, loaded).preview).toBe('Ana: Chat criado');
});

it('finds a channel by title, people and last message, and ignores accents', () => {
  const channel = aChatChannel({ title: 'Divisão 2', participantNames: ['Ana Sá'] });
  const blob = getChannelSearchBlob(channel, 'Rui: Até amanhã');
  for (const wanted of ['divisao 2', 'ana sa', 'ate amanha']) expect(blob).toContain(wanted);
});
