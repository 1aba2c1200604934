import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { compareChatMessages } from '../../../core/data/chat/chat-order';
import { uniqueById } from '../../../core/tools/lists';
import type { ChatSessionTopic } from '../chat-session.topic';
import { mapCell } from '../map-cell';

const noMessages: readonly ChatMessage[] = [];

export type MentionNotificationsTopic = ReturnType<typeof mentionNotificationsTopic>;

/** Messages that call the user or everybody, kept beside the loaded ones: their channels may never be opened. */
export function mentionNotificationsTopic(session: ChatSessionTopic) {
  const byChannel = mapCell<readonly ChatMessage[]>();

  const put = (next: Map<string, readonly ChatMessage[]>, messages: readonly ChatMessage[]): void => {
    for (const message of messages) {
      const { channelId } = message;
      next.set(channelId, uniqueById([...(next.get(channelId) ?? noMessages), message]).sort(compareChatMessages));
    }
    byChannel.replaceAll(next);
  };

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
      byChannel.get(channelId) ?? noMessages,
    channelsWithMentions: (): string[] => [...byChannel.all().keys()],
    /** One more for what is known of its channel. */
    addMentions: (messages: readonly ChatMessage[]): void => {
      if (messages.length > 0) put(new Map(byChannel.all()), messages);
    },
    /** All that there is in these channels. */
    replaceMentions(channelIds: readonly string[], messages: readonly ChatMessage[]): void {
      const others = new Map(byChannel.all());
      for (const channelId of channelIds) others.delete(channelId);
      put(others, messages);
    },
    keepChannels: byChannel.keepKeys,
    reset: byChannel.clear,
  };
}
