/** The first letters of the first two words, or `fallback` where there is no word: "(Sub) Eva Couto" gives "EC". */
export const initialsOf = (name: string, fallback: string): string =>
  name
    .trim()
    .replace(/^\(\S*\)\s+/, '')
    .split(/\s+/)
    .slice(0, 2)
    .map((word) => [...word][0]?.toUpperCase() ?? '')
    .join('') || fallback;
