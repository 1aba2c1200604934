import { codeOf, judgeFailure } from '../../../core/connection/failure.rules';
import type { ChatAttachment, ChatMessage, ChatMessageReply } from '../../../core/data/chat/chat-message.record';
import type { LeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';
import { fileTypesLabel, type AttachmentRefusal } from '../../../core/files/chat-attachment.rules';
import type { AppLanguage } from '../../../core/language/app-language';
import { truncate } from '../../../core/tools/truncate';
import { systemMessageView } from '../../../domain/match-workflow/messages/system-message-view.rules';
import type { ChatTexts } from '../texts/chat.texts';

const emojiShortcutMap = new Map([
  [':)', '🙂'],
  [':-)', '🙂'],
  [':D', '😃'],
  [':-D', '😃'],
  [':(', '🙁'],
  [':-(', '🙁'],
  [';)', '😉'],
  [';-)', '😉'],
  [':P', '😛'],
  [':-P', '😛'],
  ['<3', '❤️'],
]);

/** Replaces only shortcuts that are separate words, not "x:)" or ":)!". */
export const applyEmojiShortcuts = (text: string): string =>
  text
    .split(/(\s+)/)
    .map((word) => emojiShortcutMap.get(word) ?? word)
    .join('');

/** Inserts the emoji as a separate word. Returns the text, and the position behind the emoji. */
export function withEmoji(text: string, emoji: string, at = text.length): { text: string; cursor: number } {
  const [before, after] = [text.slice(0, at), text.slice(at).replace(/^ /, '')];
  const written = `${before}${before === '' || /\s$/.test(before) ? '' : ' '}${emoji} `;
  return { text: written + after, cursor: written.length };
}

/** Explains why a file was rejected or not sent, and what the league allows. */
export interface ChatAttachmentDialog {
  readonly title: string;
  readonly subtitle: string;
  readonly intro: string;
  readonly reasonLabel: string;
  readonly reason: string;
  readonly imageRules: string;
  readonly documentRules: string;
}

const rulesOf = (settings: LeagueChatSettings, texts: ChatTexts) => ({
  imageRules: `${fileTypesLabel(settings.allowedImageMimeTypes)} · ${texts.upTo(settings.imageMaxSizeMb)}`,
  documentRules: `${fileTypesLabel(settings.allowedDocumentMimeTypes)} · ${texts.upTo(settings.documentMaxSizeMb)}`,
});

/** Returns the dialog for a rejected file. Unsupported types have their own text, because the dialog lists the others. */
export const buildAttachmentRejectedDialog = (
  refusal: AttachmentRefusal | undefined,
  settings: LeagueChatSettings,
  texts: ChatTexts,
  language: AppLanguage,
): ChatAttachmentDialog => ({
  title: texts.rejectedTitle,
  subtitle: texts.rejectedSubtitle,
  intro: texts.rejectedIntro,
  reasonLabel: texts.reason,
  reason: !refusal || refusal.reason === 'attachmentTypes' ? texts.typeUnsupported : refusal.wordsIn(language),
  ...rulesOf(settings, texts),
});

function getAttachmentUploadFailureReason(error: unknown, texts: ChatTexts): string {
  const { kind } = judgeFailure(error);
  if (kind === 'rights') return texts.uploadForbidden;
  if (kind === 'connection' || kind === 'late') return texts.uploadDisconnected;
  return codeOf(error) === 'no-room-for-files' ? texts.uploadOverQuota : texts.uploadFailed;
}

export const buildAttachmentUploadFailedDialog = (
  error: unknown,
  settings: LeagueChatSettings,
  texts: ChatTexts,
): ChatAttachmentDialog => ({
  title: texts.uploadFailedTitle,
  subtitle: texts.uploadFailedSubtitle,
  intro: texts.uploadFailedIntro,
  reasonLabel: texts.problem,
  reason: getAttachmentUploadFailureReason(error, texts),
  ...rulesOf(settings, texts),
});

export const getAttachmentPreviewUrl = ({ thumbnailUrl, url }: ChatAttachment): string => thumbnailUrl || url || '';

export function getAttachmentMeta({ type, sizeLabel, mimeType }: ChatAttachment, texts: ChatTexts): string {
  const kind = type === 'image' ? texts.image : texts.document;
  return [kind, sizeLabel, mimeType].filter(Boolean).join(' · ') || texts.noDetails;
}

const longestQuote = 140;

function truncateMessageText(text: string, longest: number): string {
  const line = text.replace(/\s+/g, ' ').trim();
  return line.length > longest ? `${truncate(line, longest - 1)}…` : line;
}

export function getMessageTextForReply(message: ChatMessage, language: AppLanguage): string {
  const text = message.kind === 'system' ? systemMessageView(language, message).text : message.text;
  return truncateMessageText(text || message.attachment?.name || '—', longestQuote) || '—';
}

export const buildChatMessageReply = (message: ChatMessage, language: AppLanguage): ChatMessageReply => ({
  messageId: message.id,
  senderName: message.senderName,
  text: getMessageTextForReply(message, language),
});
