/** The first letters of the first two words, or `fallback` where there is no word. */
export const initialsOf = (name: string, fallback: string): string =>
  name
    .trim()
    .split(/\s+/)
    .slice(0, 2)
    .map((word) => [...word][0]?.toUpperCase() ?? '')
    .join('') || fallback;
