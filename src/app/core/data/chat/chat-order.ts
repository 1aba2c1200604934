import { uniqueById } from '../../tools/lists';
import { dictionaryOrder, naturalOrder, timeOf } from '../../language/text-order';
import { chatChannelTypes, type ChatChannel } from './chat-channel.record';
import type { ChatMessage } from './chat-message.record';

type ChannelTimes = Pick<ChatChannel, 'lastMessageAt' | 'updatedAt' | 'createdAt'>;

/** Time of the last activity in the channel, 0 if it is unknown. */
const getChatChannelActivityTime = ({ lastMessageAt, updatedAt, createdAt }: ChannelTimes): number =>
  [lastMessageAt, updatedAt, createdAt].map(timeOf).find((time) => time > 0) ?? 0;

/** Drops duplicates. Sorts the latest activity first, then by type, from general to specific. */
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

/** A message's number for sorting. A message that is still being sent will get the next number, so it comes last. */
const numberOf = ({ sequence, schemaVersion }: ChatMessage): number =>
  sequence ?? (schemaVersion === 2 ? Infinity : NaN);

/** Sorts messages of the same channel by number, because device clocks differ. Others are sorted by time. */
export function compareChatMessages(a: ChatMessage, b: ChatMessage): number {
  const byNumber = a.channelId === b.channelId ? numberOf(a) - numberOf(b) : 0;
  return byNumber || timeOfChatMessage(a) - timeOfChatMessage(b) || dictionaryOrder(a.id, b.id);
}

/** The newest `limit` messages, at least one, oldest first. */
export const mergeAndLimitMessages = (messages: readonly ChatMessage[], limit: number): ChatMessage[] =>
  uniqueById(messages).sort(compareChatMessages).slice(-Math.max(1, limit));
