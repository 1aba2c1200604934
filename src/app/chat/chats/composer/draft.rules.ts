import type { ChatAttachment, ChatMessage, ChatMessageMention } from '../../../core/data/chat/chat-message.record';

export interface DraftAttachment {
  /** How it is shown until it is sent; a picture has an address on this device only. */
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

/** What could not be sent, before anything that was written since: it still calls whom it called. */
export function rejoined(lost: Draft, since: Draft): Draft {
  const called = new Set(lost.mentions.map(({ userId }) => userId));
  return {
    text: [lost.text, since.text].filter(Boolean).join('\n'),
    mentions: [...lost.mentions, ...since.mentions.filter(({ userId }) => !called.has(userId))],
    mentionAll: lost.mentionAll || since.mentionAll,
    reply: since.reply ?? lost.reply,
    attachment: since.attachment ?? lost.attachment,
  };
}
