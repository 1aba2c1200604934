import { foldText, withoutEmoji } from '../../core/names/text-keys';
import { isPlacement } from './pasted-headings.rules';
import { cellsOf, isEmptyLine, separatorOf } from './pasted-text.rules';

/** The number of columns: name, nickname, email, status and division. */
export const columns = 5;
export const emailColumn = 2;
/** Matches the number or bullet before a name in a list. */
const listMark = /^([^\p{L}\p{N}"@(]*(\(?\d{1,3}(?!\p{L})[^\p{L}\p{N}"@]*)?)(?=@?\p{L})/u;

/** Matches a nickname in quotes, as in 'Bernardo Costa "Bé"'. */
const quoted = /\s*["“”«]([^"“”«»]+)["“”»]\s*/;

/** A list number alone is no name, as in "6. ana@ria.test". */
export const withoutMarks = (name: string): string =>
  isEmptyLine(name) ? '' : withoutEmoji(name.replace(listMark, '')).replace(surnameFirst, '$2 $1');

/** Matches "Gil, Beatriz" in a single cell. */
const surnameFirst = /^([^,@]+), *(?! |(?:jr|júnior|junior|filho|neto|sr|hijo)\b)([^,@]+)$/i;

/** The name and nickname of a player. Without another name, the words in quotes are the name. */
function nameAndNickname(typed: string, nickname = ''): [string, string] {
  const called = nickname === '' ? quoted.exec(typed)?.[1]?.trim() : undefined;
  if (!called) return [withoutMarks(typed), nickname];
  const name = withoutMarks(typed.replace(quoted, ' ').trim());
  return name ? [name, called] : [called, ''];
}

/**
 * Splits a pasted line into columns: cells of a spreadsheet, or text with semicolons or commas. "-" means empty. A line
 * with only a name and an address gets an empty nickname. `tableSeparator` is that of the headings above the line. It
 * means that each cell is already in its column.
 */
export function pastedCells(line: string, tableSeparator?: string): string[] {
  const [first = '', ...others] = cellsOf(line);
  const isNumbered = /^\d{1,3}[.)ºª°]?$/.test(first) && /\p{L}/u.test(others[0] ?? '') && !isEmailLike(others[0]!);
  const cells = isNumbered ? others : [first, ...others];
  if (cells.length > columns) return [withoutMarks(cells[0]!), ...cells.slice(1)];
  const withEmail = cells.length > 2 ? cells : [...cells.slice(0, -1), ...nameAndEmail(cells.at(-1) ?? '')];
  // A typed line may leave out the email address: "Ana Reis; suplente" or "Ana Reis; Nita; 2".
  const [email = '', ...placement] = cells.slice(emailColumn);
  const hasEmailColumn = !isPlacement(email) && [email, ...placement].some((cell) => cell !== '');
  const isInTable = separatorOf(line) === tableSeparator && hasEmailColumn;
  const isInColumns = cells.length === columns || isInTable;
  const [name = '', nickname, ...about] = isInColumns ? inTheirColumns(withEmail) : withPlacement(withEmail);
  return [...nameAndNickname(name, nickname), ...about];
}

/** Moves a status and a division that directly follow the names to their columns, as in "Ana Reis, suplente". */
function withPlacement(cells: readonly string[]): string[] {
  const [first = '', ...others] = cells;
  if (!others.slice(0, 2).some(isPlacement)) return inTheirColumns(cells);
  const [name = '', nickname = '', email = ''] = inTheirColumns([
    first,
    ...others.filter((cell) => !isPlacement(cell)),
  ]);
  return withDivision([name, nickname, email, ...others.filter(isPlacement)]);
}

/** Also matches an incomplete address, which would otherwise become a nickname. */
const isEmailLike = (cell: string): boolean => /^[^\s@]+@[^\s@]*$/.test(cell);

/** Splits a name and an address, such as "Ben Hill <ben@ria.test>" or "Ben ben@ria.test (sub)". */
function nameAndEmail(text: string): string[] {
  const [, name, email, note = ''] = /^(.*?)[\s<(:/-]*([^\s<>():/@]+@[^\s<>()/@]+)[>)]?(\s.*)?$/.exec(text) ?? [];
  return name !== undefined && email !== undefined ? [`${name}${note}`.trim(), email] : [text];
}

/** Moves an email address from the name or nickname column to the email column. */
export function inTheirColumns(cells: readonly string[]): string[] {
  const place = cells.findIndex(isEmailLike);
  const [name = '', nickname = '', email = ''] = cells;
  // The columns for name and email are swapped.
  if (place === 0 && nickname === '') return withDivision([email, '', name, ...cells.slice(3)]);
  if (place === 0) return withDivision([nickname, '', name, ...cells.slice(2, columns - 1)]);
  if (place === 1) return withDivision([name, '', nickname, ...cells.slice(email === '' ? 3 : 2)]);
  return [...cells];
}

/** Moves a division that directly follows the address out of the status column. */
const withDivision = ([name = '', nickname = '', email = '', status = '', ...rest]: readonly string[]): string[] =>
  rest.every((cell) => cell === '') && /^(\d|divis)/.test(foldText(status))
    ? [name, nickname, email, '', status]
    : [name, nickname, email, status, ...rest];
