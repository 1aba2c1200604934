import { computed } from '@angular/core';

import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { timeOfChatMessage } from '../../../core/data/chat/chat-order';
import { mapCell } from '../map-cell';
import { mergeMessageList } from './message-list.rules';

const noMessages: readonly ChatMessage[] = [];

function groupByChannel(messages: readonly ChatMessage[]): Map<string, ChatMessage[]> {
  const groups = new Map<string, ChatMessage[]>();
  for (const message of messages) {
    const group = groups.get(message.channelId);
    if (group) group.push(message);
    else groups.set(message.channelId, [message]);
  }
  return groups;
}

export type MessageStoreTopic = ReturnType<typeof messageStoreTopic>;

/** All loaded messages. They are grouped by channel, so that a change copies only the list of its channel. */
export function messageStoreTopic() {
  const channels = mapCell<readonly ChatMessage[]>();
  const messages = computed(() => [...channels.all().values()].flat());

  const getMessagesForChannelId = (channelId: string): readonly ChatMessage[] => channels.get(channelId) ?? noMessages;

  function mergeMessages(arriving: readonly ChatMessage[]): void {
    if (arriving.length === 0) return;
    const next = new Map(channels.all());
    for (const [channelId, group] of groupByChannel(arriving)) {
      next.set(channelId, mergeMessageList(next.get(channelId) ?? noMessages, group));
    }
    channels.replaceAll(next);
  }

  function getMessageById(messageId: string): ChatMessage | undefined {
    for (const list of channels.all().values()) {
      const found = list.find((message) => message.id === messageId);
      if (found) return found;
    }
    return undefined;
  }

  return {
    messages,
    getMessagesForChannelId,
    getMessageById,
    mergeMessages,
    /** Replaces the loaded version of a message. Unlike `mergeMessages`, this can undo its removal. */
    putMessage: (message: ChatMessage): void =>
      channels.set(
        message.channelId,
        getMessagesForChannelId(message.channelId).map((held) => (held.id === message.id ? message : held)),
      ),
    removeMessage: ({ id, channelId }: ChatMessage): void =>
      channels.set(
        channelId,
        getMessagesForChannelId(channelId).filter((held) => held.id !== id),
      ),
    lastMessageTime(channelId: string): number {
      const last = channels.get(channelId)?.at(-1);
      return last ? timeOfChatMessage(last) : 0;
    },
    keepChannels: channels.keepKeys,
    reset: channels.clear,
  };
}
