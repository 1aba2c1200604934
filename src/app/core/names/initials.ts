import { withoutMark } from './alike-names.rules';

/** The words without the punctuation before them: 'Bernardo Costa "Bé"' must not give 'B"'. */
const wordsOf = (name: string): string[] =>
  name
    .split(/\s+/)
    .map((word) => word.replace(/^\p{P}+/u, ''))
    .filter(Boolean);

/** The first letters of the first two words: "(Sub) Eva Couto (2)" gives "EC". `fallback` if there is no word. */
export const initialsOf = (name: string, fallback: string): string =>
  wordsOf(withoutMark(name.trim()).replace(/^\(\S*\)\s+/, ''))
    .slice(0, 2)
    .map((word) => [...word][0]?.toUpperCase() ?? '')
    .join('') || fallback;

/** The first letters of the first and the last word, or the first two letters of a single word. */
export function buildInitials(name: string): string {
  const words = wordsOf(withoutMark(name.trim()));
  const [first = '?'] = words;
  const letters =
    words.length > 1 ? [first, words.at(-1) ?? ''].map((word) => [...word][0] ?? '') : [...first].slice(0, 2);
  return letters.join('').toUpperCase();
}

/** The first letters of the first two words, or the first two letters of a single word: "Liga de Verão" gives "LD". */
export function leagueInitials(name: string): string {
  const words = wordsOf(name);
  const letters = words.length > 1 ? words.slice(0, 2).map((word) => [...word][0]) : [...(words[0] ?? '')].slice(0, 2);
  return letters.join('').toUpperCase();
}

const wordsOfEveryClub = new Set(['clube', 'club', 'de', 'do', 'da', 'the']);

/** "Clube de Ténis da Praia" gives "TP". */
export const clubInitials = (name: string): string =>
  initialsOf(
    name
      .split(/\s+/)
      .filter((word) => !wordsOfEveryClub.has(word.toLowerCase()))
      .join(' '),
    'CP',
  );
