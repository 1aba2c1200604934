import { mapChatChannel, type ChatChannel } from './chat-channel.record';

export const aChatChannel = (fields: Partial<ChatChannel> = {}): ChatChannel => ({
  ...mapChatChannel('liga__global', { leagueId: 'liga', type: 'global', createdAt: '2026-01-05T09:00:00.000Z' }),
  ...fields,
});
