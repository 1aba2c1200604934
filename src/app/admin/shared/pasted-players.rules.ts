import { foldText } from '../../core/names/text-keys';

const separators = ['\t', ';', '|', ','];
/** Name, nickname, email, status and division. */
const columns = 5;

/**
 * The columns of a pasted line of players: cells copied from a spreadsheet, or parted by semicolons or commas; "-" stands
 * for nothing. Who has typed a name and an address has left no empty place between them.
 */
export function pastedCells(line: string): string[] {
  const cells = cellsOf(line);
  return cells.length > columns ? cells : inTheirColumns(cells.length === 1 ? nameAndEmail(cells[0] ?? '') : cells);
}

function cellsOf(line: string): string[] {
  const separator = separators.find((one) => line.includes(one));
  return (
    (separator === undefined ? [line] : line.split(separator))
      // Exported files put their cells into quotes.
      .map((cell) =>
        cell
          .trim()
          .replace(/^"(.*)"$/, '$1')
          .trim(),
      )
      .map((cell) => (/^[-–—]$/.test(cell) ? '' : cell))
  );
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

const nameHeading =
  /^((nome|nombre)( completo| proprio| d[aeo]l? (jogador|jugador|atleta|soci[ao])a?)?|(first |full |player )?name|jogador|jugador|player)$/;
const surnameHeading = /^(apell?idos?|sobrenome|surname|last name)$/;
/** In the order of the columns. */
const headings = [nameHeading, /^(nick(name)?|alcunha|apodo)$/, /^(e-?mail|correo)\b/, /^(estado|status)$/, /^divis/];

const headingsOf = (line: string): string[] => cellsOf(line).map(foldText);
const placeOf = (heading: RegExp, named: readonly string[]): number => named.findIndex((cell) => heading.test(cell));

/** The line above the players, which names its columns: more of them than we ask for, perhaps, and in another order. */
export function isPlayerBulkImportHeaderLine(line: string): boolean {
  const named = headingsOf(line);
  const known = headings.filter((heading) => placeOf(heading, named) >= 0);
  return named.length > 1 && known[0] === nameHeading && (nameHeading.test(named[0]!) || known.length > 1);
}

/** Reads the lines below such a line: each cell as its column is called. What we don't ask for is left out. */
export function cellsBelow(header: string): (line: string) => string[] {
  const named = headingsOf(header);
  const isAsAsked = named.every((cell, place) => headings[place % columns]!.test(cell));
  if (isAsAsked) return pastedCells;
  const surname = placeOf(surnameHeading, named);
  const places = headings.map((heading) => placeOf(heading, named));
  return (line) => {
    const cells = cellsOf(line);
    if (cells.length === 1) return pastedCells(line);
    const [name = '', ...others] = places.map((place) => cells[place] ?? '');
    return inTheirColumns([`${name} ${cells[surname] ?? ''}`.trim(), ...others]);
  };
}
