import { mapLeagueChatSettings, type LeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';

export const mostCustomEmojis = 30;
const longestEmoji = 8;

const isValidAdminChatCustomEmoji = (text: string): boolean =>
  text.length <= longestEmoji &&
  !/[a-z0-9]/i.test(text) &&
  /[\p{Emoji_Presentation}\p{Extended_Pictographic}]/u.test(text);

const signs = new Intl.Segmenter();

/** What stands between spaces is one entry; a text without spaces is taken sign by sign. */
export function normalizeAdminChatCustomEmojiBatch(text: string): string[] {
  const words = text.trim().split(/\s+/);
  const pieces = words.length > 1 ? words : Array.from(signs.segment(words[0] ?? ''), ({ segment }) => segment);
  return [...new Set(pieces.filter(isValidAdminChatCustomEmoji))];
}

const normalizeAdminChatCustomEmojis = (emojis: readonly string[]): string[] =>
  [...new Set(emojis.flatMap(normalizeAdminChatCustomEmojiBatch))].slice(0, mostCustomEmojis);

/** The settings in the form in which the section shows and stores them. */
export function normalizeLeagueChatSettings(stored: LeagueChatSettings | undefined): LeagueChatSettings {
  const settings = mapLeagueChatSettings(stored);
  return { ...settings, customEmojis: normalizeAdminChatCustomEmojis(settings.customEmojis) };
}

/** A field that holds no size says the smallest. */
export const normalizeAdminChatFileSizeLimit = (typed: string, most: number): number =>
  Math.min(most, Math.max(1, Math.round(Number(typed)) || 1));
