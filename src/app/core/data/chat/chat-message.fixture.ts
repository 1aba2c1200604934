import { mapChatMessage, type ChatMessage } from './chat-message.record';

export const aChatMessage = (fields: Partial<ChatMessage> = {}): ChatMessage => ({
  ...mapChatMessage('message', {
    leagueId: 'liga',
    channelId: 'liga__global',
    senderName: 'Ana',
    text: 'Olá',
    sentAt: '2026-02-03T19:00:00.000Z',
  }),
  ...fields,
});
