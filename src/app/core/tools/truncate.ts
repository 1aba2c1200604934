/** The first `length` characters. A surrogate pair, such as an emoji, is never cut in half. */
export const truncate = (text: string, length: number): string => text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '');
