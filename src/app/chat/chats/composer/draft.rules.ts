import type { ChatAttachment, ChatMessage, ChatMessageMention } from '../../../core/data/chat/chat-message.record';

export interface DraftAttachment {
  /** The attachment for the preview. An image has a `blob:` URL until it is uploaded. */
  readonly shown: ChatAttachment;
  readonly details: ChatAttachment;
  readonly file: File;
}

export function attached(details: ChatAttachment, file: File): DraftAttachment {
  const url = details.type === 'image' ? URL.createObjectURL(file) : undefined;
  return { shown: { ...details, url, thumbnailUrl: url }, details, file };
}

export interface Draft {
  readonly text: string;
  readonly mentions: readonly ChatMessageMention[];
  readonly mentionAll: boolean;
  readonly reply?: ChatMessage;
  readonly attachment?: DraftAttachment;
  /** The name of the file that the draft had before a restart of the app. */
  readonly lostFile?: string;
  /** The ids of the refused messages in the text. Two tabs may put them back at the same time. */
  readonly refused?: readonly string[];
}

export const emptyDraft: Draft = { text: '', mentions: [], mentionAll: false };

export const localAddressOf = ({ attachment }: Draft): string | undefined => {
  const url = attachment?.shown.url;
  return url?.startsWith('blob:') ? url : undefined;
};

/** Joins a draft that could not be sent (`lost`) with the one that the user has written since. */
export function rejoined(lost: Draft, since: Draft): Draft {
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
