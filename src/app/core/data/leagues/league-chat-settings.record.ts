export const maxChatImageSizeMb = 20;
export const maxChatDocumentSizeMb = 50;

export interface LeagueChatSettings {
  readonly attachmentsEnabled: boolean;
  readonly imageMaxSizeMb: number;
  readonly documentMaxSizeMb: number;
  readonly allowedImageMimeTypes: readonly string[];
  readonly allowedDocumentMimeTypes: readonly string[];
  readonly customEmojis: readonly string[];
}

export const defaultLeagueChatSettings: LeagueChatSettings = {
  attachmentsEnabled: true,
  imageMaxSizeMb: 5,
  documentMaxSizeMb: 10,
  allowedImageMimeTypes: ['image/jpeg', 'image/png', 'image/webp'],
  allowedDocumentMimeTypes: ['application/pdf'],
  customEmojis: [],
};
