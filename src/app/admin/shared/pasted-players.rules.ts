import { foldText } from '../../core/names/text-keys';

/** The columns of a pasted line of players. Cells copied from a spreadsheet are parted by tabs; "-" stands for nothing. */
export const pastedCells = (line: string): string[] =>
  line
    .split(line.includes('\t') ? '\t' : ';')
    .map((cell) => cell.trim())
    .map((cell) => (/^[-–—]$/.test(cell) ? '' : cell));

const headings = [/^(nome|name|nombre)$/, /^nick(name)?$/, /^e-?mail$/, /^(estado|status)$/, /^divis/];

/** The line above the players, which names its columns. */
export function isPlayerBulkImportHeaderLine(line: string): boolean {
  const cells = pastedCells(line).map(foldText);
  return headings.every((heading, place) => heading.test(cells[place] ?? ''));
}
