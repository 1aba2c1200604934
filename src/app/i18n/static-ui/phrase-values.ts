import type { FixedText } from './phrases';

/** A text with the values that take the places of `{0}`, `{1}` and so on. */
export type Phrase = FixedText | readonly [text: FixedText, ...values: unknown[]];

export const withValues = (text: string, values: readonly unknown[]): string =>
  text.replace(/\{(\d)\}/g, (place, index) => String(values[Number(index)] ?? place));
