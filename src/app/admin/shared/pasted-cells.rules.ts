import { withoutEmoji } from '../../core/names/text-keys';
import { isDivision, isPlacement } from './pasted-headings.rules';
import { cellsOf, isEmptyLine, separatorOf } from './pasted-text.rules';

/** The number of columns: name, nickname, email, status and division. */
export const columns = 5;
export const emailColumn = 2;
/** Matches the number or bullet before a name in a list. */
const listMark = /^([^\p{L}\p{N}"@(]*(\(?\d{1,3}(?:\.?[ºª]|(?!\p{L}))[^\p{L}\p{N}"@]*)?)(?=@?\p{L})/u;
/** Matches the end of "*Ana Reis*", which is bold in a chat. */
const formatting = /[*_~]+$/;

/** Matches a nickname in quotes, as in 'Bernardo Costa "Bé"'. */
const quoted = /\s*["“”«]([^"“”«»]+)["“”»]\s*/;

/** A list number alone is no name, as in "6. ana@ria.test". */
export const withoutMarks = (name: string): string =>
  isEmptyLine(name)
    ? ''
    : withoutEmoji(name.replace(listMark, '').replace(formatting, '')).replace(surnameFirst, '$2 $1');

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
  const [first = '', ...others] = withAddressesJoined(cellsOf(line));
  const isNumbered = /^\d{1,3}\.?[)ºª°]?$/.test(first) && /\p{L}/u.test(others[0] ?? '') && !isEmailLike(others[0]!);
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
const isEmailLike = (cell: string): boolean => /^[^\s@]+@[^\s@]*( [^\s@]+@[^\s@]+)*$/.test(cell);

/** Splits a name and an address, such as "Ben Hill <ben@ria.test>" or "Ben ben@ria.test (sub)". */
function nameAndEmail(text: string): string[] {
  const [, name, email, note = ''] = /^(.*?)[\s<(:/-]*([^\s<>():/@]+@[^\s<>()/@]+)[>)]?(\s.*)?$/.exec(text) ?? [];
  if (name === undefined || email === undefined) return [text];
  const addresses = [email, ...(note.match(address) ?? [])].join(' ');
  const others = note.replace(address, '').trim();
  return isPlacement(others) ? [name, addresses, others] : [`${name} ${others}`.trim(), addresses];
}

const address = /[^\s<>(),;:/@]+@[^\s<>(),;:/@]+/g;
/** The addresses in a cell such as "ana@ria.test / ana2@ria.test". A single one can be incomplete. */
export function addressesIn(cell: string): readonly string[] {
  const found = [...new Set(cell.match(address))];
  return found.length > 1 ? found : [cell];
}

/** Puts several addresses of a person into one cell: "Ana; ana@ria.test; ana2@ria.test". */
const withAddressesJoined = (cells: readonly string[]): string[] =>
  cells.reduce<string[]>((joined, cell) => {
    const isAnother = isEmailLike(cell) && isEmailLike(joined.at(-1)?.split(' ').at(-1) ?? '');
    return isAnother ? [...joined.slice(0, -1), `${joined.at(-1)} ${cell}`] : [...joined, cell];
  }, []);

/**
 * Matches what stands between the names of a pair. Surnames can have an "e" or "y", as in "Sá e Melo". "Ana (drive/revés)"
 * and "Ana s/ email" are one person.
 */
const betweenNames = /(?<! [a-z])\s*[/+&]\s*(?![^(]*\))/;

/** Two or more players if the name is that of a pair, as in "Ana / Rui; ; ana@ria.test / rui@ria.test". */
export function playersIn(cells: readonly string[]): (readonly string[])[] {
  const [typed = '', nickname = '', email = '', ...about] = cells;
  const names = typed.split(betweenNames).map(withoutMarks);
  if (names.length === 1 || !names.every((name) => /\p{L}{2}/u.test(name) && !isPlacement(name))) return [cells];
  const [nicknames, addresses] = [nickname.split(betweenNames), addressesIn(email)];
  return names.map((name, index) => [name, nicknames[index] ?? '', addresses[index] ?? '', ...about]);
}

/** Moves an email address from the name or nickname column to the email column. */
export function inTheirColumns(cells: readonly string[]): string[] {
  const place = cells.findIndex(isEmailLike);
  const [name = '', nickname = '', email = ''] = cells;
  // The columns for name and email are swapped.
  if (place === 0 && nickname === '') return withDivision([email, '', name, ...cells.slice(3)]);
  if (place === 0) return withDivision([nickname, '', name, ...cells.slice(2, columns - 1)]);
  if (place === 1) return withDivision([name, '', nickname, ...cells.slice(email === '' ? 3 : 2)]);
  return withDivision(cells);
}

/** Moves a division that directly follows the address out of the status column. */
const withDivision = ([name = '', nickname = '', email = '', status = '', ...rest]: readonly string[]): string[] =>
  rest.every((cell) => cell === '') && isDivision(status)
    ? [name, nickname, email, '', status]
    : [name, nickname, email, status, ...rest];
