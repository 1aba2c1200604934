const combiningMarks = /[\u0300-\u036f]/g;

const withoutMarks = (text: string): string => text.normalize('NFD').replace(combiningMarks, '');

/** A name as it is stored: " João  Sá " becomes "João Sá". */
export const nameTyped = (text: string): string => text.trim().replace(/\s+/g, ' ');

/** Normalizes a text for comparisons: " João  SÁ " becomes "joao sa". */
export const foldText = (text: string): string => withoutMarks(text).trim().toLowerCase().replace(/\s+/g, ' ');

/** People type "O’Neill", as an iPhone writes it, or "O'Neill". */
export const withoutApostrophes = (name: string): string => name.replace(/['’‘ʼ`´′]/g, '');

/** People type "Gómez-Pérez" or "Gómez Pérez", and different apostrophes: "O’Neill" becomes "ONeill". */
export const withoutPunctuation = (name: string): string => withoutApostrophes(name).replace(/[-‐‑‒–—−]/g, ' ');

/** Normalizes what is searched for, and the text in which it is searched. */
export const searchKey = (text: string): string => foldText(withoutPunctuation(text));

/** For names that may be the same person's: "O Neill" and "O'Neill", or "Sant Ana" and "Sant'Ana". */
export const withoutSpaces = (key: string): string => key.replaceAll(' ', '');

/** Whether a search finds a text. Both are normalized by `searchKey`, but "o neill" also finds "oneill", and vice versa. */
export function isFoundIn(text: string, wanted: string): boolean {
  if (text.includes(wanted)) return true;
  const [words, whole] = [text.split(' '), withoutSpaces(wanted)];
  return words.some((_, place) => words.slice(place).join('').startsWith(whole));
}

const emoji =
  /\s*[\p{Extended_Pictographic}\p{Emoji_Modifier}\p{Regional_Indicator}\u{e0020}-\u{e007f}\u200d\u20e3\ufe0f]+\s*/gu;
const edges = /^[\s:/·•–—-]+|[\s:/·•–—-]+$/gu;

/** Removes emoji, and separators at both ends: "Zita 🎾 Vale -" becomes "Zita Vale". */
const withoutEmoji = (name: string): string => name.replace(emoji, ' ').replace(edges, '');

/** Normalizes a person's name for comparisons. Removes emoji, which names in pasted lists may contain. */
export const personNameKey = (name: string): string => searchKey(withoutEmoji(name));

/** Normalizes an email address. Addresses are stored and compared in this form. */
export const emailKey = (email: string | null | undefined): string => email?.trim().toLowerCase() ?? '';

export const isEmailAddress = (text: string): boolean => /^[^\s@,;]+@[^\s@,;]+\.[^\s@,;]{2,}$/.test(text.trim());

/** "@ana" becomes "ana". */
export const withoutAtSigns = (nickname: string): string => nickname.replace(/^@+/, '');

/** Normalizes a nickname for comparisons. */
export const foldName = (text: string): string => searchKey(withoutAtSigns(text.trim()));

/** "Liga de Verão!" becomes "liga-de-verao". */
export const slugOf = (text: string): string =>
  withoutMarks(text)
    .trim()
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-+|-+$/g, '');
