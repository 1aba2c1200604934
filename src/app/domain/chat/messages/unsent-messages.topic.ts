import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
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
  const sent = outbox<SentMessage>('tovalo-unsent-message', session.userId, session.isSignedIn);
  return {
    ...sent,
    waitingIn: (channelId: string): readonly ChatMessage[] =>
      sent
        .all()
        .flatMap(({ message, refusal }) => (message.channelId === channelId && refusal === undefined ? [message] : [])),
    refusedIn: (channelId: string): readonly UnsentMessage[] =>
      sent.all().filter(({ message, refusal }) => message.channelId === channelId && refusal !== undefined),
  };
}
