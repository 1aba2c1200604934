import { uniqueById } from '../../tools/lists';
import { dictionaryOrder, naturalOrder, timeOf } from '../../language/text-order';
import { chatChannelTypes, type ChatChannel } from './chat-channel.record';
import type { ChatMessage } from './chat-message.record';

type ChannelTimes = Pick<ChatChannel, 'lastMessageAt' | 'updatedAt' | 'createdAt'>;

/** When something last happened in the channel, 0 when that is not known. */
const getChatChannelActivityTime = ({ lastMessageAt, updatedAt, createdAt }: ChannelTimes): number =>
  [lastMessageAt, updatedAt, createdAt].map(timeOf).find((time) => time > 0) ?? 0;

/** The liveliest channel comes first, then the more general one. */
export function mergeAndSortChatChannels(channels: readonly ChatChannel[]): ChatChannel[] {
  const activity = new Map(channels.map((channel) => [channel.id, getChatChannelActivityTime(channel)]));
  const activityOf = ({ id }: ChatChannel): number => activity.get(id) ?? 0;
  const rankOf = ({ type }: ChatChannel): number => chatChannelTypes.indexOf(type);
  return uniqueById(channels).sort(
    (a, b) => activityOf(b) - activityOf(a) || rankOf(a) - rankOf(b) || naturalOrder(a.title, b.title),
  );
}

export const timeOfChatMessage = ({ firestoreCreatedAt, createdAt, sentAt }: ChatMessage): number =>
  timeOf(firestoreCreatedAt || createdAt || sentAt);

/** What is on its way will get the next number, however long ago it was written. */
const numberOf = ({ sequence, schemaVersion }: ChatMessage): number =>
  sequence ?? (schemaVersion === 2 ? Infinity : NaN);

/** Within a channel its own numbers count: clocks differ. */
export function compareChatMessages(a: ChatMessage, b: ChatMessage): number {
  const byNumber = a.channelId === b.channelId ? numberOf(a) - numberOf(b) : 0;
  return byNumber || timeOfChatMessage(a) - timeOfChatMessage(b) || dictionaryOrder(a.id, b.id);
}

/** The newest `limit` messages, at least one, oldest first. */
export const mergeAndLimitMessages = (messages: readonly ChatMessage[], limit: number): ChatMessage[] =>
  uniqueById(messages).sort(compareChatMessages).slice(-Math.max(1, limit));
