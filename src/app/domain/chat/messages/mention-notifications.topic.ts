import { computed } from '@angular/core';

import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { compareChatMessages } from '../../../core/data/chat/chat-order';
import { groupedBy, uniqueById } from '../../../core/tools/lists';
import type { ChatSessionTopic } from '../chat-session.topic';
import { mapCell } from '../map-cell';

const noMessages: readonly ChatMessage[] = [];

export type MentionNotificationsTopic = ReturnType<typeof mentionNotificationsTopic>;

/** Messages that mention the user or everyone, including those in channels that are not open. */
export function mentionNotificationsTopic(session: ChatSessionTopic) {
  /** The found messages, by live query. */
  const found = mapCell<readonly ChatMessage[]>();
  const byChannel = computed(() => {
    const messages = uniqueById([...found.all().values()].flat()).sort(compareChatMessages);
    return groupedBy(messages, ({ channelId }) => channelId);
  });

  function isMessageMentioningCurrentUser(message: ChatMessage): boolean {
    const userId = session.userId();
    if (!userId || message.deletedAt || message.kind !== 'user') return false;
    return (
      (message.mentionAll === true && message.senderUserId !== userId) ||
      !!message.mentions?.some((mention) => mention.userId === userId) ||
      !!message.mentionRecipientKeys?.some((key) => key.endsWith(`__${userId}`))
    );
  }

  return {
    isMessageMentioningCurrentUser,
    getMentionNotificationMessagesForChannelId: (channelId: string): readonly ChatMessage[] =>
      byChannel().get(channelId) ?? noMessages,
    /** Sets the messages that a live query has found, and drops its earlier ones. */
    replaceMentions: found.set,
    keepChannels(isKept: (channelId: string) => boolean): void {
      for (const [query, messages] of found.all()) {
        const kept = messages.filter(({ channelId }) => isKept(channelId));
        if (kept.length < messages.length) found.set(query, kept);
      }
    },
    reset: found.clear,
  };
}
