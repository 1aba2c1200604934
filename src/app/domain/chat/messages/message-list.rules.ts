import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { compareChatMessages } from '../../../core/data/chat/chat-order';
import { applyRemovedChatMessageView } from './removed-message.rules';

/** Adds new messages, and replaces those that have a newer version. */
export function mergeMessageList(held: readonly ChatMessage[], arriving: readonly ChatMessage[]): ChatMessage[] {
  const fresh = new Map(arriving.map((message) => [message.id, message]));
  const merged = held.map((message) => {
    const copy = fresh.get(message.id);
    fresh.delete(message.id);
    return copy ? applyRemovedChatMessageView(copy, message) : message;
  });
  for (const message of fresh.values()) merged.push(applyRemovedChatMessageView(message));
  return merged.sort(compareChatMessages);
}

/** Older messages have no `countsTowardUnread`: all of them count, except system messages. */
export const shouldCountMessageAsUnread = (message: ChatMessage): boolean =>
  message.countsTowardUnread ?? message.kind !== 'system';

/**
 * The range of message numbers that is loaded without a gap, up to the newest one. `start` is the number of the
 * channel's first message, once it is known.
 */
export interface ChannelHistory {
  readonly oldest: number;
  readonly newest: number;
  readonly start?: number;
}

/** Whether the channel may have messages before the loaded range. */
export const hasOlderMessages = ({ oldest, start }: ChannelHistory): boolean => oldest !== start;

const numberOf = (message: ChatMessage | undefined): number => message?.sequence ?? 0;

export function historyAfterLatestPage(
  history: ChannelHistory | undefined,
  page: readonly ChatMessage[],
  held: readonly ChatMessage[],
  pageSize: number,
): ChannelHistory {
  // The first message of an empty channel will have number 1.
  const first = numberOf(page[0]) || 1;
  const isAdjacent = history !== undefined && first <= history.newest + 1;
  const newest = Math.max(numberOf(page.at(-1)), isAdjacent ? history.newest : 0);
  const start = page.length < pageSize ? first : history?.start;
  return { oldest: unbrokenFrom(held, isAdjacent ? Math.min(first, history.oldest) : first), newest, start };
}

export function historyAfterOlderPage(
  history: ChannelHistory,
  page: readonly ChatMessage[],
  held: readonly ChatMessage[],
  pageSize: number,
): ChannelHistory {
  const oldest = page.length > 0 ? numberOf(page[0]) : history.oldest;
  return {
    ...history,
    oldest: unbrokenFrom(held, oldest),
    start: page.length < pageSize ? oldest : history.start,
  };
}

/** The number of the oldest message that is loaded without a gap between it and message `sequence`. */
function unbrokenFrom(held: readonly ChatMessage[], sequence: number): number {
  let index = held.findIndex((message) => message.sequence === sequence);
  while (index > 0 && held[index - 1]?.sequence === numberOf(held[index]) - 1) index--;
  return index < 0 ? sequence : numberOf(held[index]);
}
