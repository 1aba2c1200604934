import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import { speakerOf, type ChatMessage } from '../../../core/data/chat/chat-message.record';
import { timeOfChatMessage } from '../../../core/data/chat/chat-order';
import { timeOf } from '../../../core/language/text-order';

const summaryFields = [
  'lastMessageId',
  'lastMessageText',
  'lastMessageAt',
  'lastMessageLeagueId',
  'lastMessageSenderId',
  'lastMessageSenderName',
  'lastMessageKind',
  'lastMessageSystemKind',
  'lastMessageHasAttachment',
] as const;
const counterFields = ['chatSchemaVersion', 'counterEpoch', 'messageCount', 'messageCountUpdatedAt'] as const;

type ChannelSummary = Pick<ChatChannel, (typeof summaryFields)[number]>;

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

const take = (channel: ChatChannel, fields: readonly (keyof ChatChannel)[]): Partial<ChatChannel> =>
  Object.fromEntries(fields.map((field) => [field, channel[field]]));

/** The channel with the last message and the update time of its earlier version `before`. */
export const withSummaryOf = (channel: ChatChannel, before: ChatChannel): ChatChannel => ({
  ...channel,
  ...take(before, [...summaryFields, 'updatedAt']),
});

/** Returns `held` with the counter and last message of `stored`, unless `held` already counts a later message. */
export function mergeChannelProgress(held: ChatChannel, stored: ChatChannel): ChatChannel {
  const isAhead = held.counterEpoch === stored.counterEpoch && (held.messageCount ?? 0) > (stored.messageCount ?? 0);
  return isAhead ? held : { ...held, ...take(stored, [...counterFields, ...summaryFields, 'updatedAt']) };
}

/** Whether a loaded message is at least as new as the channel's summary. */
export function shouldUseLoadedMessageForChannelSummary(channel: ChatChannel, message: ChatMessage | null): boolean {
  if (message?.channelId !== channel.id) return false;
  return message.id === channel.lastMessageId || timeOfChatMessage(message) > timeOf(channel.lastMessageAt);
}
