/** Reads a number with a decimal comma or point. An empty text is 0. Returns NaN if the text isn't a number. */
export function numberIn(text: string): number {
  const number = Number(text.replace(',', '.'));
  return Number.isFinite(number) ? number : NaN;
}
