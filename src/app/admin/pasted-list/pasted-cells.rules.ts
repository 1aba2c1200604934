import { nameTyped } from '../../core/names/text-keys';

export const importHeader = 'Nome; Nickname; Email; Estado; Divisão';
/** In front of a line that is a player, even if it looks like something else. */
export const nameMark = 'Nome: ';
/** In front of a line that may be a player, but isn't read as one. */
export const leftOutMark = 'Não conta: ';

/** A line that `cellsOf` reads as these cells. */
export const lineWith = (cells: readonly string[]): string =>
  cells.map((cell) => (cell.includes(';') ? `"${cell.replaceAll('"', '')}"` : cell)).join('; ');

/** The cells of a line. Cells in quotes can contain separators, and "-" means empty. The comma in "4,5" is a decimal one. */
export function cellsOf(line: string, separator: string): string[] {
  const inQuotes = `"[^"]*"|"|(?<=(?<!\\d)\\d{1,2}),(?=\\d{1,2}(?![\\d/]))`;
  const cells = `${separator}${line}`.matchAll(new RegExp(`[${separator}]((?:${inQuotes}|[^"${separator}]+)*)`, 'g'));
  return [...cells].map(([, cell = '']) => nameTyped(nameTyped(cell).replace(/^"(.*)"$|^[-–—]$/, '$1')));
}

/** Matches a recipient of an email, as in "rui@ria.test, Ana <ana@ria.test>". */
const recipient = /<[^\s<>]+@/;
/** Matches what separates them. Each address belongs to the name in front of it. */
const betweenRecipients = /(?<=@[^\s<>,;]+>?\s*)[,;] *(?=.*@)/;

export function recipientsIn(line: string): readonly string[] {
  const areAddresses = line.split(/[,;]/).every((part) => /^\s*(\S+@\S+\s*)?$/.test(part));
  return areAddresses || recipient.test(line) ? line.split(betweenRecipients) : [line];
}
