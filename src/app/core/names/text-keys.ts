const combiningMarks = /[\u0300-\u036f]/g;

const withoutMarks = (text: string): string => text.normalize('NFD').replace(combiningMarks, '');

/** How names, e-mails and phrases are compared: " João  SÁ " and "joao sa" are the same. */
export const foldText = (text: string): string => withoutMarks(text).trim().toLowerCase().replace(/\s+/g, ' ');

const pictures =
  /\s*[\p{Extended_Pictographic}\p{Emoji_Modifier}\p{Regional_Indicator}\u{e0020}-\u{e007f}\u200d\u20e3\ufe0f]+\s*/gu;
const edges = /^[\s:/·•–—-]+|[\s:/·•–—-]+$/gu;

/** Without pictures, and without what parted it from a number that is gone: "Zita 🎾 Vale -" is "Zita Vale". */
export const bareName = (name: string): string => name.replace(pictures, ' ').replace(edges, '');

/** By which lists, forms and requests know somebody: names that were pasted once may still have a picture in them. */
export const personNameKey = (name: string): string => foldText(bareName(name));

/** How e-mail addresses are kept and compared; "" without one. */
export const emailKey = (email: string | null | undefined): string => email?.trim().toLowerCase() ?? '';

/** Whether mail can reach it. */
export const isEmailAddress = (text: string): boolean => /^[^\s@,;]+@[^\s@,;]+\.[^\s@,;]{2,}$/.test(text.trim());

/** As `foldText`, and "@ana" is the same as "ana". */
export const foldName = (text: string): string => foldText(text.trim().replace(/^@+/, ''));

/** Lower-case letters and digits with "-" between runs, for keys and slugs: "Liga de Verão!" gives "liga-de-verao". */
export const slugOf = (text: string): string =>
  withoutMarks(text)
    .trim()
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-+|-+$/g, '');
