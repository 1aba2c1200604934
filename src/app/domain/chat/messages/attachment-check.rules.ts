import { mapLeagueChatSettings, type LeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';

export interface ChatAttachmentCheck {
  readonly valid: boolean;
  readonly reason?: 'off' | 'type' | 'size';
  readonly error?: string;
  readonly attachment?: {
    readonly name: string;
    readonly type: 'image' | 'document';
    readonly mimeType: string;
    readonly sizeLabel: string;
  };
}

const megabyte = 1024 * 1024;

const typesByExtension: Record<string, string | undefined> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  pdf: 'application/pdf',
};

export function validateAttachmentFile(
  file: Pick<File, 'name' | 'type' | 'size'>,
  chatSettings?: LeagueChatSettings,
): ChatAttachmentCheck {
  const settings = mapLeagueChatSettings(chatSettings);
  if (!settings.attachmentsEnabled) return refused('off', 'Os anexos estão desativados para esta liga.');
  const extension = file.name.split('.').at(-1)?.toLowerCase() ?? '';
  const mimeType = file.type.trim().toLowerCase() || typesByExtension[extension] || '';
  const isImage = settings.allowedImageMimeTypes.includes(mimeType);
  if (!isImage && !settings.allowedDocumentMimeTypes.includes(mimeType)) {
    const types = [...settings.allowedImageMimeTypes, ...settings.allowedDocumentMimeTypes].join(', ');
    return refused('type', `Tipo de ficheiro não permitido. Tipos aceites: ${types}.`);
  }
  const limit = isImage ? settings.imageMaxSizeMb : settings.documentMaxSizeMb;
  if (file.size > limit * megabyte) return refused('size', `O ficheiro excede o limite de ${limit} MB.`);
  const type = isImage ? 'image' : 'document';
  return { valid: true, attachment: { name: file.name, type, mimeType, sizeLabel: formatAttachmentSize(file.size) } };
}

const refused = (reason: ChatAttachmentCheck['reason'], error: string): ChatAttachmentCheck => ({
  valid: false,
  reason,
  error,
});

function formatAttachmentSize(bytes: number): string {
  if (bytes < megabyte) return `${Math.max(1, Math.round(bytes / 1024))} KB`;
  const size = bytes / megabyte;
  return `${size >= 10 ? Math.round(size) : size.toFixed(1)} MB`;
}
