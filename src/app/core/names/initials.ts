import { withoutMark } from './alike-names.rules';

/** The first letters of the first two words: "(Sub) Eva Couto (2)" gives "EC". `fallback` if there is no word. */
export const initialsOf = (name: string, fallback: string): string =>
  withoutMark(name.trim())
    .replace(/^\(\S*\)\s+/, '')
    .split(/\s+/)
    .slice(0, 2)
    .map((word) => [...word][0]?.toUpperCase() ?? '')
    .join('') || fallback;

/** The first letters of the first and the last word, or the first two letters of a single word. */
export function buildInitials(name: string): string {
  const words = withoutMark(name.trim()).split(/\s+/).filter(Boolean);
  const [first = '?'] = words;
  const letters =
    words.length > 1 ? [first, words.at(-1) ?? ''].map((word) => [...word][0] ?? '') : [...first].slice(0, 2);
  return letters.join('').toUpperCase();
}
