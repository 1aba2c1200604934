import type { ChatAttachment, ChatMessage, ChatMessageMention } from '../../../core/data/chat/chat-message.record';

export interface DraftAttachment {
  /** The preview. The URL of an image is local. */
  readonly shown: ChatAttachment;
  readonly file: File;
}

export interface Draft {
  readonly text: string;
  readonly mentions: readonly ChatMessageMention[];
  readonly mentionAll: boolean;
  readonly reply?: ChatMessage;
  readonly attachment?: DraftAttachment;
}

export const emptyDraft: Draft = { text: '', mentions: [], mentionAll: false };

export const localAddressOf = ({ attachment }: Draft): string | undefined => {
  const url = attachment?.shown.url;
  return url?.startsWith('blob:') ? url : undefined;
};

/** Puts a draft that could not be sent before the current one, with its mentions. */
export function rejoined(lost: Draft, since: Draft): Draft {
  const mentioned = new Set(lost.mentions.map(({ userId }) => userId));
  return {
    text: [lost.text, since.text].filter(Boolean).join('\n'),
    mentions: [...lost.mentions, ...since.mentions.filter(({ userId }) => !mentioned.has(userId))],
    mentionAll: lost.mentionAll || since.mentionAll,
    reply: since.reply ?? lost.reply,
    attachment: since.attachment ?? lost.attachment,
  };
}
