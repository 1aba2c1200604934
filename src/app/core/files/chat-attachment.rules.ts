import type { ChatAttachmentType } from '../data/chat/chat-message.record';
import { mapLeagueChatSettings, type LeagueChatSettings } from '../data/leagues/league-chat-settings.record';
import { fileRefusals } from './file-refusals.texts';
import { Refusal } from '../connection/refusal';

type ChatAttachmentSettings = Omit<LeagueChatSettings, 'customEmojis'>;

export function normalizeChatAttachmentSettings(
  settings: Partial<LeagueChatSettings> | null | undefined,
): ChatAttachmentSettings {
  const { customEmojis: _, ...attachmentSettings } = mapLeagueChatSettings(settings);
  return attachmentSettings;
}

const mimeTypes: Readonly<Record<string, string>> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  pdf: 'application/pdf',
};

/** The type of a file. Some phones leave it out: then the extension decides. */
const getAttachmentMimeType = ({ name, type }: File): string =>
  type.trim().toLowerCase() || (mimeTypes[name.slice(name.lastIndexOf('.') + 1).toLowerCase()] ?? '');

function getAttachmentTypeFromMimeType(mimeType: string): ChatAttachmentType | undefined {
  if (mimeType.startsWith('image/')) return 'image';
  return mimeType === 'application/pdf' ? 'document' : undefined;
}

/** Fails with a `Refusal` if the settings of the league do not allow the file. */
export function validateChatAttachmentFile(
  file: File,
  { attachmentsEnabled, ...settings }: ChatAttachmentSettings,
  wantedType?: ChatAttachmentType,
): { readonly type: ChatAttachmentType; readonly mimeType: string } {
  if (!attachmentsEnabled) throw new Refusal(fileRefusals, 'attachmentsOff');
  const mimeType = getAttachmentMimeType(file);
  const type = wantedType ?? getAttachmentTypeFromMimeType(mimeType);
  const [allowed, limit] =
    type === 'image'
      ? [settings.allowedImageMimeTypes, settings.imageMaxSizeMb]
      : [settings.allowedDocumentMimeTypes, settings.documentMaxSizeMb];
  if (!type || !allowed.includes(mimeType)) throw new Refusal(fileRefusals, 'wrongType');
  if (file.size > limit * 1024 * 1024) throw new Refusal(fileRefusals, 'tooLarge', limit);
  return { type, mimeType };
}
