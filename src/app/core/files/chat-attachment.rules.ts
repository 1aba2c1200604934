import { Refusal } from '../connection/refusal';
import type { ChatAttachmentType } from '../data/chat/chat-message.record';
import { mapLeagueChatSettings, type LeagueChatSettings } from '../data/leagues/league-chat-settings.record';
import { formatFileSize } from './file-names.rules';
import { fileRefusals } from './file-refusals.texts';

export function normalizeChatAttachmentSettings(
  settings: Partial<LeagueChatSettings> | null | undefined,
): Omit<LeagueChatSettings, 'customEmojis'> {
  const { customEmojis: _, ...attachmentSettings } = mapLeagueChatSettings(settings);
  return attachmentSettings;
}

type FileRefusals = (typeof fileRefusals)['pt-PT'];
export type AttachmentRefusal = Refusal<FileRefusals, 'attachmentsOff' | 'attachmentTypes' | 'attachmentSize'>;

export interface ChatAttachmentCheck {
  readonly valid: boolean;
  readonly refusal?: AttachmentRefusal;
  /** The refusal in Portuguese. */
  readonly error?: string;
  readonly attachment?: {
    readonly name: string;
    readonly type: ChatAttachmentType;
    readonly mimeType: string;
    readonly sizeLabel: string;
  };
}

const megabyte = 1024 * 1024;

const typesByExtension: Readonly<Record<string, string>> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  pdf: 'application/pdf',
};

const typeNames: Readonly<Record<string, string>> = {
  'image/jpeg': 'JPG / JPEG',
  'image/png': 'PNG',
  'image/webp': 'WEBP',
  'application/pdf': 'PDF',
};

/** The types of files as users know them: "PNG, PDF". */
export const fileTypesLabel = (types: readonly string[]): string =>
  types.map((type) => typeNames[type] ?? type).join(', ');

/** Checks a file against the chat settings of its league. Without a `wantedType`, the lists of allowed types decide. */
export function validateAttachmentFile(
  { name, type: givenType, size }: Pick<File, 'name' | 'type' | 'size'>,
  chatSettings?: Partial<LeagueChatSettings> | null,
  wantedType?: ChatAttachmentType,
): ChatAttachmentCheck {
  const settings = mapLeagueChatSettings(chatSettings);
  const { allowedImageMimeTypes: images, allowedDocumentMimeTypes: documents } = settings;
  if (!settings.attachmentsEnabled) return refused(new Refusal(fileRefusals, 'attachmentsOff'));
  // Some phones leave out the type of a file.
  const extension = name.split('.').at(-1)?.toLowerCase() ?? '';
  const mimeType = givenType.trim().toLowerCase() || (typesByExtension[extension] ?? '');
  const type = wantedType ?? (images.includes(mimeType) ? 'image' : 'document');
  const [allowed, limit] =
    type === 'image' ? [images, settings.imageMaxSizeMb] : [documents, settings.documentMaxSizeMb];
  if (!allowed.includes(mimeType)) {
    return refused(new Refusal(fileRefusals, 'attachmentTypes', [...images, ...documents].join(', ')));
  }
  if (size > limit * megabyte) return refused(new Refusal(fileRefusals, 'attachmentSize', limit));
  return { valid: true, attachment: { name, type, mimeType, sizeLabel: formatFileSize(Math.max(1, size)) } };
}

const refused = (refusal: AttachmentRefusal): ChatAttachmentCheck => ({
  valid: false,
  refusal,
  error: refusal.message,
});
