import { withoutMark } from './alike-names.rules';

/**
 * The first letters of the first two words, or `fallback` where there is no word: "(Sub) Eva Couto" gives "EC". What tells
 * namesakes apart is no part of a name.
 */
export const initialsOf = (name: string, fallback: string): string =>
  withoutMark(name.trim())
    .replace(/^\(\S*\)\s+/, '')
    .split(/\s+/)
    .slice(0, 2)
    .map((word) => [...word][0]?.toUpperCase() ?? '')
    .join('') || fallback;

/** As conversations show people and channels: the first and the last word, or two letters of a single one. */
export function buildInitials(name: string): string {
  const words = withoutMark(name.trim()).split(/\s+/).filter(Boolean);
  const [first = '?'] = words;
  const letters =
    words.length > 1 ? [first, words.at(-1) ?? ''].map((word) => [...word][0] ?? '') : [...first].slice(0, 2);
  return letters.join('').toUpperCase();
}
