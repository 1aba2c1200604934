import type { ChatAttachment, ChatMessage, ChatMessageMention } from '../../../core/data/chat/chat-message.record';

/** A file that the user has chosen. The device keeps it by its id until it is uploaded or removed. */
export interface ChosenFile {
  readonly id: string;
  readonly details: ChatAttachment;
}

export interface MessageDraft {
  readonly text: string;
  readonly mentions: readonly ChatMessageMention[];
  readonly mentionAll: boolean;
  readonly reply?: ChatMessage;
  readonly attachment?: ChosenFile;
  /** The ids of the refused messages in the text. Two tabs may put them back at the same time. */
  readonly refused?: readonly string[];
}

export const emptyDraft: MessageDraft = { text: '', mentions: [], mentionAll: false };

/** Joins a draft that could not be sent (`lost`) with the one that the user has written since. */
export function rejoined(lost: MessageDraft, since: MessageDraft): MessageDraft {
  const mentioned = new Set(lost.mentions.map(({ userId }) => userId));
  return {
    text: [lost.text, since.text].filter(Boolean).join('\n'),
    mentions: [...lost.mentions, ...since.mentions.filter(({ userId }) => !mentioned.has(userId))],
    mentionAll: lost.mentionAll || since.mentionAll,
    reply: since.reply ?? lost.reply,
    attachment: since.attachment ?? lost.attachment,
    refused: [...(lost.refused ?? []), ...(since.refused ?? [])],
  };
}
