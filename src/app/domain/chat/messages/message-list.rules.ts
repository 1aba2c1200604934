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

/** The newest messages of a channel, without a gap. */
export interface LoadedMessages {
  readonly messages: readonly ChatMessage[];
  /** Whether the first message of the channel is loaded. */
  readonly isWhole: boolean;
  /** The `counterEpoch` of the channel. A channel that was deleted and created again with the same id has another one. */
  readonly epoch?: string;
}

/**
 * Replaces the end of the loaded messages by the latest page. If the page doesn't join them, it replaces them all, and
 * paging loads them again: some are missing, or they are of a deleted channel with the same id.
 */
export function withLatestPage(
  loaded: LoadedMessages | undefined,
  page: readonly ChatMessage[],
  pageSize: number,
): LoadedMessages {
  const isWhole = page.length < pageSize;
  const held = loaded?.messages ?? [];
  const joint = isWhole ? 0 : held.findIndex(({ id }) => id === page[0]?.id);
  const ids = new Set(page.map(({ id }) => id));
  const kept = held.filter(({ id }, index) => index < joint || ids.has(id));
  return { messages: mergeMessageList(kept, page), isWhole: isWhole || (joint >= 0 && loaded?.isWhole === true) };
}

/**
 * Adds what is on its way to the server: messages that are not stored yet, and new versions of stored ones. They are few,
 * and most of the time there are none.
 */
export function withUnstored(stored: readonly ChatMessage[], unstored: readonly ChatMessage[]): readonly ChatMessage[] {
  const isStored = ({ id }: ChatMessage) => stored.some((message) => message.id === id);
  const shown = unstored.filter((message) => isStored(message) === (message.sequence !== undefined));
  return shown.length > 0 ? mergeMessageList(stored, shown) : stored;
}
