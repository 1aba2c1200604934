import { aChatChannel } from '../../../core/data/chat/chat-channel.fixture';
import { aChatMessage } from '../../../core/data/chat/chat-message.fixture';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { getChatMessagePreview } from '../../../core/data/chat/chat-payloads';
import type { ToldStep } from '../../../core/data/chat/told-step.record';
import { aMatch } from '../../../core/data/matches/match.fixture';
import { messageInMatch } from '../../../domain/match-workflow/messages/player-steps.rules';
import { asStep } from '../../../domain/match-workflow/messages/step-identity.rules';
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
  const { id, step } = asStep.begun('jogo');
  const { text } = messageInMatch({ ...step!, language: 'es-ES' }, { match: aMatch(), isNew: true })!;
  const first = aChatMessage({ id, channelId: 'jogo', text });
  const channel = { ...stored, id: 'jogo', lastMessageId: id, lastMessageText: getChatMessagePreview(first) };
  expect(rowOf(channel).preview).toBe('Rui: 💬 Chat del partido creado');
  expect(rowOf(channel, first).preview).toBe('Ana: 💬 Chat del partido creado');
});

const score = [
  { teamA: 6, teamB: 4 },
  { teamA: 6, teamB: 3 },
];
it.each<[ToldStep, string]>([
  [{ happened: 'result_submitted', score }, 'Ana: ✅ Resultado: 6-4 · 6-3'],
  [{ happened: 'result_submitted', score, page: 'match' }, 'Ana: ✅ Resultado: 6-4 · 6-3'],
  [{ happened: 'result_approved' }, '✅ Ana concordou com o resultado submetido.'],
  [
    { happened: 'schedule_requested', date: '2026-02-07', startTime: '19:00' },
    'Ana: 📅 Pedido de alteração de calendário',
  ],
])('names the player of a step once, and shows the score: %j', (step, preview) => {
  const match = aMatch({ teamA: { player1Name: 'Ana', player2Name: 'Rui' } });
  const told = messageInMatch({ ...step, playerName: 'Ana' }, { match, isNew: true, sender: { senderName: 'Ana' } })!;
  const message = aChatMessage({ text: told.text, systemKind: told.kind });
  const channel = {
    ...stored,
    lastMessageSenderName: 'Ana',
    lastMessageText: getChatMessagePreview(message),
    lastMessageSystemKind: told.kind,
  };
  expect([rowOf(channel).preview, rowOf({}, message).preview]).toEqual([preview, preview]);
});

it('finds a channel by title, people and last message, and ignores accents', () => {
  const channel = aChatChannel({ title: 'Divisão 2', participantNames: ['Ana Sá'] });
  const blob = getChannelSearchBlob(channel, 'Rui: Até amanhã');
  for (const wanted of ['divisao 2', 'ana sa', 'ate amanha']) expect(blob).toContain(wanted);
});
