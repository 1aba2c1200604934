import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import type { ChatSessionTopic } from '../chat-session.topic';
import { foundMessages } from './found-messages';

export type MentionNotificationsTopic = ReturnType<typeof mentionNotificationsTopic>;

/** Messages that mention the user or everyone, including those in channels that are not open. */
export function mentionNotificationsTopic(session: ChatSessionTopic) {
  const found = foundMessages();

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
    getMentionNotificationMessagesForChannelId: found.in,
    take: found.take,
    keepChannels: found.keepChannels,
  };
}
