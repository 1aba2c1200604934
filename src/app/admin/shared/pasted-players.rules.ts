import { foldText } from '../../core/names/text-keys';

const separators = ['\t', ';', '|', ','];
/** Name, nickname, email, status and division. */
const columns = 5;

/**
 * The columns of a pasted line of players: cells copied from a spreadsheet, or parted by semicolons or commas; "-" stands
 * for nothing. Who has typed a name and an address has left no empty place between them.
 */
export function pastedCells(line: string): string[] {
  const separator = separators.find((one) => line.includes(one));
  const cells = (separator === undefined ? [line] : line.split(separator))
    .map((cell) => cell.trim())
    .map((cell) => (/^[-–—]$/.test(cell) ? '' : cell));
  return cells.length > columns ? cells : inTheirColumns(cells.length === 1 ? nameAndEmail(cells[0] ?? '') : cells);
}

const isEmail = (cell: string): boolean => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(cell);

/** "Ben Hill <ben@ria.test>", as mail programs write it. */
function nameAndEmail(text: string): string[] {
  const [, name, email] = /^(.*?)[\s<(:/-]*([^\s<>():/@]+@[^\s<>()/@]+\.[^\s<>()/@]+)[>)]?$/.exec(text) ?? [];
  return name !== undefined && email !== undefined ? [name, email] : [text];
}

function inTheirColumns(cells: readonly string[]): string[] {
  const place = cells.findIndex(isEmail);
  const [name = '', nickname = '', email = ''] = cells;
  if (place === 0) return withDivision([nickname, '', name, ...cells.slice(2)]);
  if (place === 1) return withDivision([name, '', nickname, ...cells.slice(email === '' ? 3 : 2)]);
  return [...cells];
}

/** A division that follows the address at once stands where the status would. */
const withDivision = ([name = '', nickname = '', email = '', status = '', ...rest]: readonly string[]): string[] =>
  rest.length === 0 && /^(\d+|divis.*)$/.test(foldText(status))
    ? [name, nickname, email, '', status]
    : [name, nickname, email, status, ...rest];

const headings = [/^(nome|name|nombre)$/, /^nick(name)?$/, /^e-?mail$/, /^(estado|status)$/, /^divis/];

/** The line above the players, which names its columns. */
export function isPlayerBulkImportHeaderLine(line: string): boolean {
  const [name = '', ...others] = pastedCells(line).map(foldText);
  const isHeading = (cell: string): boolean => headings.some((heading) => heading.test(cell));
  return headings[0]!.test(name) && others.length > 0 && others.every(isHeading);
}
