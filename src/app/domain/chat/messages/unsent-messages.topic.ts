import { computed, inject } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import { OpenContextService } from '../../../core/selection/open-context.service';
import { outbox, type Unsent } from '../../../core/session/outbox';
import type { ChatSessionTopic } from '../chat-session.topic';

interface SentMessage {
  readonly message: ChatMessage;
  /** The channel as it was before the message. */
  readonly channel: ChatChannel;
}
export type UnsentMessage = Unsent<SentMessage>;

export type UnsentMessagesTopic = ReturnType<typeof unsentMessagesTopic>;

/**
 * Sent messages that the server has not confirmed yet. A refused one stays here until its conversation is open, and the
 * text is back in the field.
 */
export function unsentMessagesTopic(session: ChatSessionTopic) {
  const context = inject(OpenContextService);
  const unsent = outbox<SentMessage>({
    name: 'tovalo-unsent-message',
    user: session.userId,
    isOpen: ({ message, channel }) => !context.isLeagueClosed(message.leagueId, channel.clubAccountId),
    queueOf: ({ message }) => message.channelId,
  });
  const inChannel = (channelId: string) => unsent.sent().filter(({ message }) => message.channelId === channelId);
  /** Messages are refused one by one. They count as refused after the last answer, so that their texts keep their order. */
  const isWaiting = (channelId: string) => inChannel(channelId).some(({ refusal }) => refusal === undefined);
  return {
    ...unsent,
    waitingIn: (channelId: string): readonly ChatMessage[] =>
      isWaiting(channelId) ? inChannel(channelId).map(({ message }) => message) : [],
    refused: computed(() => unsent.sent().filter(({ message }) => !isWaiting(message.channelId))),
    refusedIn: (channelId: string): readonly UnsentMessage[] => (isWaiting(channelId) ? [] : inChannel(channelId)),
  };
}
