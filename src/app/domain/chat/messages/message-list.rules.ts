import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { compareChatMessages } from '../../../core/data/chat/chat-order';
import { applyRemovedChatMessageView } from './removed-message.rules';

/** Takes in new copies and new messages, in message order; walks the list once however long it is. */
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

/** System messages of old count only when they say so. */
export const shouldCountMessageAsUnread = (message: ChatMessage): boolean =>
  message.countsTowardUnread ?? message.kind !== 'system';

/** The channel's newest messages that are held without a gap, and where its history begins, once that is known. */
export interface ChannelHistory {
  readonly oldest: number;
  readonly newest: number;
  readonly start?: number;
}

/** Messages between a notification and the latest page may be missing; the numbers tell. */
export const hasOlderMessages = ({ oldest, start }: ChannelHistory): boolean => oldest !== start;

const numberOf = (message: ChatMessage | undefined): number => message?.sequence ?? 0;

export function historyAfterLatestPage(
  history: ChannelHistory | undefined,
  page: readonly ChatMessage[],
  held: readonly ChatMessage[],
  pageSize: number,
): ChannelHistory {
  // An empty channel will begin with number 1.
  const first = numberOf(page[0]) || 1;
  const joins = history !== undefined && first <= history.newest + 1;
  const newest = Math.max(numberOf(page.at(-1)), joins ? history.newest : 0);
  const start = page.length < pageSize ? first : history?.start;
  return { oldest: unbrokenFrom(held, joins ? Math.min(first, history.oldest) : first), newest, start };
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

/** The number down to which held messages follow one another from `sequence`. */
function unbrokenFrom(held: readonly ChatMessage[], sequence: number): number {
  let place = held.findIndex((message) => message.sequence === sequence);
  while (place > 0 && held[place - 1]?.sequence === numberOf(held[place]) - 1) place--;
  return place < 0 ? sequence : numberOf(held[place]);
}
