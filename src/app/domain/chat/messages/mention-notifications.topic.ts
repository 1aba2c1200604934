import { signal } from '@angular/core';

import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { buildChatMentionRecipientKey } from '../../../core/data/chat/chat-message.record';
import type { ChatSessionTopic } from '../chat-session.topic';
import { compareChatMessages } from '../../../core/data/chat/chat-order';

const uniqueMessages = (messages: readonly ChatMessage[]): ChatMessage[] => [
  ...new Map(messages.map((message) => [message.id, message])).values(),
];

export type MentionNotificationsTopic = ReturnType<typeof mentionNotificationsTopic>;

/** Messages that call the user or everybody, kept beside the loaded ones: their channels may never be opened. */
export function mentionNotificationsTopic(session: ChatSessionTopic) {
  const personal = signal<readonly ChatMessage[]>([]);
  const toAll = signal<readonly ChatMessage[]>([]);

  function replacePersonal(leagueId: string, userId: string, messages: readonly ChatMessage[]): void {
    const key = buildChatMentionRecipientKey(leagueId, userId);
    if (!key) return;
    personal.update((held) =>
      uniqueMessages([...held.filter((message) => !message.mentionRecipientKeys?.includes(key)), ...messages]),
    );
  }

  /** `isCovered` tells which of the held messages the new ones speak for. */
  const replaceToAll = (isCovered: (message: ChatMessage) => boolean, messages: readonly ChatMessage[]): void =>
    toAll.update((held) => uniqueMessages([...held.filter((message) => !isCovered(message)), ...messages]));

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
    replacePersonal,
    replaceToAll,
    isMessageMentioningCurrentUser,
    getMentionNotificationMessagesForChannelId: (channelId: string): ChatMessage[] =>
      uniqueMessages([...personal(), ...toAll()].filter((message) => message.channelId === channelId)).sort(
        compareChatMessages,
      ),
    keepChannels(isKept: (channelId: string) => boolean): void {
      for (const list of [personal, toAll]) {
        list.update((held) => held.filter((message) => isKept(message.channelId)));
      }
    },
    reset(): void {
      personal.set([]);
      toAll.set([]);
    },
  };
}
