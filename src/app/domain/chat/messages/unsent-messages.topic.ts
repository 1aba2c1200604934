import { computed, inject } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import type { LeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';
import { OpenContextService } from '../../../core/selection/open-context.service';
import { outbox, type Unsent } from '../../../core/session/outbox';
import type { ChatSessionTopic } from '../chat-session.topic';
import { unsentFilesTopic } from './unsent-files.topic';

export interface SentMessage {
  readonly message: ChatMessage;
  /** The channel as it was before the message. */
  readonly channel: ChatChannel;
  /** The rules that the file of the message has passed. Undefined if there is nothing to upload. */
  readonly settings?: LeagueChatSettings;
}
export type UnsentMessage = Unsent<SentMessage>;

export type UnsentMessagesTopic = ReturnType<typeof unsentMessagesTopic>;

/**
 * Sent messages that the server has not confirmed yet. A refused one stays here until its conversation is open, and the
 * text and the file are back in the field.
 */
export function unsentMessagesTopic(session: ChatSessionTopic) {
  const context = inject(OpenContextService);
  const unsent = outbox<SentMessage>({
    name: 'tovalo-unsent-message',
    user: session.userId,
    isOpen: ({ message, channel }) => !context.isLeagueClosed(message.leagueId, channel.clubAccountId),
    queueOf: ({ message }) => message.channelId,
  });
  const files = unsentFilesTopic(
    session.userId,
    computed(() => unsent.sent().flatMap(({ id, settings }) => (settings ? [id] : []))),
  );
  const inChannel = (channelId: string) => unsent.sent().filter(({ message }) => message.channelId === channelId);
  /** Messages are refused one by one. They count as refused after the last answer, so that their texts keep their order. */
  const isWaiting = (channelId: string) =>
    inChannel(channelId).some(({ refusal, id }) => refusal === undefined || files.isLoading(id));
  const withPreview = ({ id, message }: UnsentMessage): ChatMessage => {
    const { attachment } = message;
    const url = files.of(id)?.url;
    return attachment && url ? { ...message, attachment: { ...attachment, url, thumbnailUrl: url } } : message;
  };
  return {
    ...unsent,
    files,
    waitingIn: (channelId: string): readonly ChatMessage[] =>
      isWaiting(channelId) ? inChannel(channelId).map(withPreview) : [],
    refused: computed(() => unsent.sent().filter(({ message }) => !isWaiting(message.channelId))),
    refusedIn: (channelId: string): readonly UnsentMessage[] => (isWaiting(channelId) ? [] : inChannel(channelId)),
  };
}
