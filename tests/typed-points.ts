/** What is stored after these keys. "<" is Backspace. What is no number leaves the last one. */
export const typedPoints: readonly (readonly [keys: string, stored: number])[] = [
  ['1,5', 1.5],
  ['2.5', 2.5],
  ['1.4<5', 1.5],
  [',5', 0.5],
  ['2', 2],
  ['3,5,', 3.5],
  ['abc', 3.5],
  ['-1', 0],
  ['10', 10],
];
