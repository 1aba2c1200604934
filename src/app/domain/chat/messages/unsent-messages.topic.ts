import { inject } from '@angular/core';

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

/** Sent messages that the server has not confirmed yet. The chat offers the text of refused ones again. */
export function unsentMessagesTopic(session: ChatSessionTopic) {
  const context = inject(OpenContextService);
  const unsent = outbox<SentMessage>({
    name: 'tovalo-unsent-message',
    user: session.userId,
    isOpen: ({ message, channel }) => !context.isLeagueClosed(message.leagueId, channel.clubAccountId),
    queueOf: ({ message }) => message.channelId,
  });
  const inChannel = (channelId: string) => unsent.sent().filter(({ message }) => message.channelId === channelId);
  return {
    ...unsent,
    waitingIn: (channelId: string): readonly ChatMessage[] =>
      inChannel(channelId).flatMap(({ message, refusal }) => (refusal === undefined ? [message] : [])),
    /** Messages that were still unsent when the app was closed, and that the server then refused. */
    refusedIn: (channelId: string): readonly UnsentMessage[] =>
      inChannel(channelId).filter(({ refusal }) => refusal !== undefined),
  };
}
