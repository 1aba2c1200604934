import { fieldsOf, flag, texts } from '../stored-values';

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

export function mapLeagueChatSettings(value: unknown): LeagueChatSettings {
  const stored = fieldsOf(value) ?? {};
  const defaults = defaultLeagueChatSettings;
  return {
    attachmentsEnabled: flag(stored['attachmentsEnabled'], defaults.attachmentsEnabled),
    imageMaxSizeMb: sizeOf(stored['imageMaxSizeMb'], defaults.imageMaxSizeMb, maxChatImageSizeMb),
    documentMaxSizeMb: sizeOf(stored['documentMaxSizeMb'], defaults.documentMaxSizeMb, maxChatDocumentSizeMb),
    allowedImageMimeTypes: mimeTypesOf(stored['allowedImageMimeTypes'], defaults.allowedImageMimeTypes),
    allowedDocumentMimeTypes: mimeTypesOf(stored['allowedDocumentMimeTypes'], defaults.allowedDocumentMimeTypes),
    customEmojis: distinct(texts(stored['customEmojis']))
      .filter((emoji) => emoji.length <= maxEmojiLength)
      .slice(0, maxCustomEmojis),
  };
}

const maxEmojiLength = 8;
const maxCustomEmojis = 48;

const sizeOf = (value: unknown, fallback: number, most: number): number =>
  typeof value === 'number' && Number.isFinite(value) && value > 0
    ? Math.min(most, Math.max(1, Math.round(value)))
    : fallback;

function mimeTypesOf(value: unknown, defaults: readonly string[]): string[] {
  const types = distinct(texts(value).map((type) => type.toLowerCase()));
  return types.length > 0 ? types : [...defaults];
}

const distinct = (values: readonly string[]): string[] => [
  ...new Set(values.map((value) => value.trim()).filter(Boolean)),
];
