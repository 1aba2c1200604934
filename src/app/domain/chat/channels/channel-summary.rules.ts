import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { speakerOf, type ChatMessage } from '../../../core/data/chat/chat-message.record';
import { timeOfChatMessage } from '../../../core/data/chat/chat-order';
import { timeOf } from '../../../core/language/text-order';

type ChannelSummary = Pick<ChatChannel, Extract<keyof ChatChannel, `lastMessage${string}`>>;

export const messageSummary = (message: ChatMessage | undefined): ChannelSummary => ({
  lastMessageId: message?.id,
  lastMessageText: message && (message.text || message.attachment?.name || ''),
  lastMessageAt: message?.createdAt,
  lastMessageLeagueId: message?.leagueId,
  lastMessageSenderId: message?.senderUserId,
  lastMessageSenderName: message && speakerOf(message),
  lastMessageKind: message?.kind,
  lastMessageSystemKind: message?.systemKind,
  lastMessageHasAttachment: !!message?.attachment,
});

/** Whether a loaded message is at least as new as the channel's summary. */
export function shouldUseLoadedMessageForChannelSummary(channel: ChatChannel, message: ChatMessage | null): boolean {
  if (message?.channelId !== channel.id) return false;
  return message.id === channel.lastMessageId || timeOfChatMessage(message) > timeOf(channel.lastMessageAt);
}
