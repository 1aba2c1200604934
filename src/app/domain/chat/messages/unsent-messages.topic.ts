import { computed, inject } from '@angular/core';

import type { ChatChannel } from '../../../core/data/chat/chat-channel.record';
import type { ChatMessage } from '../../../core/data/chat/chat-message.record';
import type { LeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';
import { OpenContextService } from '../../../core/selection/open-context.service';
import { keptFiles } from '../../../core/session/kept-files';
import { outbox, type Unsent } from '../../../core/session/outbox';
import type { ChatSessionTopic } from '../chat-session.topic';
import { draftsTopic } from './drafts.topic';

/** A file to upload before its message is stored. */
export interface SentFile {
  readonly id: string;
  /** The rules that the file has passed. */
  readonly settings: LeagueChatSettings;
}

export interface SentMessage {
  readonly message: ChatMessage;
  /** The channel as it was before the message. */
  readonly channel: ChatChannel;
  readonly file?: SentFile;
}
export type UnsentMessage = Unsent<SentMessage>;

export type UnsentMessagesTopic = ReturnType<typeof unsentMessagesTopic>;

/**
 * Drafts, and sent messages that the server has not confirmed yet. A refused one stays here until its conversation is
 * open, and the text and the file are back in the field.
 */
export function unsentMessagesTopic(session: ChatSessionTopic) {
  const context = inject(OpenContextService);
  const drafts = draftsTopic();
  const unsent = outbox<SentMessage>({
    name: 'tovalo-unsent-message',
    user: session.userId,
    isOpen: ({ message, channel }) => !context.isLeagueClosed(message.leagueId, channel.clubAccountId),
    // Texts don't wait for the upload of a file.
    queueOf: ({ message, file }) => (file ? `${message.channelId} files` : message.channelId),
  });
  const files = keptFiles(session.userId, () => [
    ...drafts.fileIds(),
    ...unsent.sent().flatMap(({ file }) => (file ? [file.id] : [])),
  ]);
  const inChannel = (channelId: string) => unsent.sent().filter(({ message }) => message.channelId === channelId);
  /** Messages are refused one by one. They count as refused after the last answer, so that their texts keep their order. */
  const isWaiting = (channelId: string) =>
    inChannel(channelId).some(({ refusal, file }) => refusal === undefined || (file && files.isLoading(file.id)));
  const withPreview = ({ file, message }: UnsentMessage): ChatMessage => {
    const { attachment } = message;
    const url = file && files.of(file.id)?.url;
    return attachment && url ? { ...message, attachment: { ...attachment, url, thumbnailUrl: url } } : message;
  };
  return {
    ...unsent,
    drafts,
    files,
    waitingIn: (channelId: string): readonly ChatMessage[] =>
      isWaiting(channelId) ? inChannel(channelId).map(withPreview) : [],
    isUploadingIn: (channelId: string): boolean =>
      inChannel(channelId).some(({ file, refusal }) => file && refusal === undefined),
    /** The messages of the same channel that were sent before this one, and are still on their way. */
    sentBefore({ id, channelId }: ChatMessage): readonly UnsentMessage[] {
      const sent = inChannel(channelId);
      const place = sent.findIndex((one) => one.id === id);
      return sent.slice(0, Math.max(0, place)).filter(({ refusal }) => refusal === undefined);
    },
    refused: computed(() => unsent.sent().filter(({ message }) => !isWaiting(message.channelId))),
    refusedIn: (channelId: string): readonly UnsentMessage[] => (isWaiting(channelId) ? [] : inChannel(channelId)),
  };
}
