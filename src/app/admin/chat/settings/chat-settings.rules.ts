import { mapLeagueChatSettings, type LeagueChatSettings } from '../../../core/data/leagues/league-chat-settings.record';
import { numberIn } from '../../../core/tools/typed-number';

export const mostCustomEmojis = 30;
const longestEmoji = 8;

const isValidAdminChatCustomEmoji = (text: string): boolean =>
  text.length <= longestEmoji &&
  !/[a-z0-9]/i.test(text) &&
  /[\p{Emoji_Presentation}\p{Extended_Pictographic}]/u.test(text);

/** Without `Intl.Segmenter`, as in Firefox before 125, emojis need spaces between them. */
const signsIn = (word: string): string[] =>
  'Segmenter' in Intl ? Array.from(new Intl.Segmenter().segment(word), ({ segment }) => segment) : [word];

/** Reads the emojis in a typed text, with or without spaces between them. */
export function normalizeAdminChatCustomEmojiBatch(text: string): string[] {
  const words = text.trim().split(/\s+/);
  const pieces = words.length > 1 ? words : signsIn(words[0] ?? '');
  return [...new Set(pieces.filter(isValidAdminChatCustomEmoji))];
}

/** Adds as many emojis as there is room for. Emojis that the league already has use up room, too. */
export const withMoreEmojis = (known: readonly string[], typed: readonly string[]): string[] => [
  ...new Set([...known, ...typed.slice(0, Math.max(0, mostCustomEmojis - known.length))]),
];

const normalizeAdminChatCustomEmojis = (emojis: readonly string[]): string[] =>
  [...new Set(emojis.flatMap(normalizeAdminChatCustomEmojiBatch))].slice(0, mostCustomEmojis);

/** Normalizes stored settings, for display and for saving. */
export function normalizeLeagueChatSettings(stored: LeagueChatSettings | undefined): LeagueChatSettings {
  const settings = mapLeagueChatSettings(stored);
  return { ...settings, customEmojis: normalizeAdminChatCustomEmojis(settings.customEmojis) };
}

/** Keeps a typed size between 1 and `most`. An invalid text becomes 1. */
export const normalizeAdminChatFileSizeLimit = (typed: string, most: number): number =>
  Math.min(most, Math.max(1, Math.round(numberIn(typed)) || 1));
