import { foldText, nameTyped, withoutEmoji } from '../../core/names/text-keys';

/** "active" players have a place in a division. "outside" players belong to the club, but not to the league. */
export type PastedStatus = 'active' | 'substitute' | 'outside';

const separators = ['\t', ';', '|', ','];
/** The number of columns: name, nickname, email, status and division. */
export const columns = 5;
const emailColumn = 2;

/** Matches the time and the sender at the start of a copied chat message. */
const messageMark =
  /^ *(?:\[[^\]]*\d:\d\d[^\]]*\]|\d{1,4}[/.-]\d{1,2}[/.-]\d{2,4},? \d{1,2}:\d\d(?::\d\d)?(?: ?[ap]\.?m\.?)? -)\s*([^:;|]+):\s*/i;
/** A message with only such words refers to its sender: "Rui: eu!", "Ana: +1", "Eva: contem comigo". */
const ownWords = new Set(
  (
    'eu tambem jogo vou quero alinho sim claro bora conta contem comigo estou dentro presente ca e ok ' +
    'yo tambien juego voy si me apunto cuenta contad conmigo ' +
    'me i im m in am too yes yep count play'
  ).split(' '),
);
/** Matches invisible characters, which would make equal names differ. */
const invisible = /[\u200b-\u200f\u202a-\u202e\u2060-\u2069\ufeff]/g;
/** Matches the number or bullet before a name in a list. */
const listMark = /^([^\p{L}\p{N}"@(]*(\(?\d{1,3}(?!\p{L})[^\p{L}\p{N}"@]*)?)(?=@?\p{L})/u;

/** Matches phone numbers. They are removed, because other players can see the names. */
const phone =
  /(?<![\p{L}\p{N}@._+-])(?:\(\+?\d(?:[ .-]{0,2}\d){8,14}\)|\(?\+?\d(?:[ ().-]{0,2}\d){8,14})(?![\p{L}\p{N}@._-])/gu;

/** Matches a nickname in quotes, as in 'Bernardo Costa "Bé"'. */
const quoted = /\s*["“”«]([^"“”«»]+)["“”»]\s*/;

/** A list number alone is no name, as in "6. ana@ria.test". */
const withoutMarks = (name: string): string =>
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

const status =
  /^(supl|substitut|sub$|(na|en la|in( the)?) (liga|league)|(fora|fuera|outside)\b|(in)?ac?tiv[aoe]$|s[ei][mn] divis)/;
/** Whether a cell has a status or a division, such as "suplente", "2" or "2ª divisão". */
export function isPlacement(cell: string): boolean {
  const folded = foldText(cell);
  return status.test(folded) || /^\d+[aoªº]?$/.test(folded) || divisionHeading(folded) !== undefined;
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

/** True for an empty line, and for a list number without a name. */
export const isEmptyLine = (line: string): boolean => /^[^\p{L}\d@]*\d{0,3}[^\p{L}\d@]*$/u.test(line);

/** What a heading says about the players below it. Their own status and division take precedence. */
export interface PastedHeading {
  readonly status?: PastedStatus;
  readonly division?: string;
}

/** In "Rui?", the player may still decline. In "Liga da Foz: quem joga?", there is no player. */
const questionWord = /\b(quem|alguem|quien|quienes|alguien|who|anyone)\b/;

/** Matches "divisao 3", "1. div. 3", "3ª divisao" and "terceira divisao". */
const divisionTitle =
  /^(?:[^a-z]*div(?:isao|ision)?\.? ?(\d{1,2})|(?:(\d{1,2}) ?(?:[aoªº.]|st|nd|rd|th)*|([a-z]+)) div(?:isao|ision)?)[^a-z\d]*$/;
const ordinals = [/^(prim|first)/, /^(segund|second)/, /^(ter[cz]|third)/, /^(quart|cuart|fourth)/];

/** Reads a heading such as "3ª divisao - tercas 19h" or "divisao 3: suplentes". */
function divisionHeading(folded: string): PastedHeading | undefined {
  const [title = '', about = ''] = folded.replace(/^[^a-z\d]+/, '').split(/ *[-–—:] *(.*)/);
  const [, after, before, word = ''] = divisionTitle.exec(title) ?? [];
  const place = ordinals.findIndex((ordinal) => ordinal.test(word));
  const division = after ?? before ?? (place < 0 ? undefined : `${place + 1}`);
  // "Divisão 3: Ana, Rui" names players.
  if (!division || /[,;|\t]/.test(about)) return undefined;
  return /^(suplente|substitute)/.test(about) ? { status: 'substitute' } : { division };
}

/** Matches "liga de los martes" and "tuesday league", but not "ana na liga". */
const leagueTitle = /^(\w+day\b.* )?(liga|league|torneio|torneo|tournament)\b[^@;|\t,:]*$/;
const edgeEmoji = /^[^\p{L}\p{N}]*\p{Extended_Pictographic}|\p{Extended_Pictographic}[^\p{L}\p{N}]*$/u;

/** Undefined if the line isn't a heading, such as "Liga da Foz 🎾 inscritos:", "*Divisão 2*" or "Total: 14". */
export function pastedHeading(line: string): PastedHeading | undefined {
  const text = withoutMessageMark(line.replace(invisible, ''));
  const folded = foldText(text.replace(/\(.*\)/, ''));
  const words = folded.replace(/^[^a-z]+|[^a-z\d]+$/g, '');
  const division = divisionHeading(folded);
  if (division) return division;
  if (/^(suplente|substitute)s?$/.test(words)) return { status: 'substitute' };
  if (/^(grand |sub-?)?total\b/.test(words)) return {};
  // Without an emoji, the line may be a name.
  if (leagueTitle.test(words) && edgeEmoji.test(text)) return {};
  if (/\?[^\p{L}\p{N}]*$/u.test(text) && questionWord.test(words)) return {};
  if (!/^[^@;|\t]*:[\s*_~]*$/.test(text)) return undefined;
  return /^[^a-z]*(suplente|substitute)s?\b/.test(foldText(text)) ? { status: 'substitute' } : {};
}

function withoutMessageMark(line: string): string {
  const [mark, writer = ''] = messageMark.exec(line) ?? [];
  if (mark === undefined) return line;
  const text = line.slice(mark.length);
  const isOwn = foldText(text)
    .split(/[^\p{L}]+/u)
    .every((word) => word === '' || ownWords.has(word));
  // Use the sender's name, unless it is a phone number, as for senders who aren't in the phone's contacts.
  return isOwn && /\p{L}/u.test(writer) ? writer : text;
}

/** The text of a line, in which all commas separate cells. */
const separatedText = (typed: string): string =>
  withoutMessageMark(typed.replace(invisible, ''))
    .replace(phone, '')
    .replace(mistypedDot, `$1${keptComma}`)
    .replace(quotedCell, (cell) => cell.replaceAll(',', keptComma));

const separatorIn = (line: string): string | undefined => separators.find((one) => line.includes(one));
export const separatorOf = (typed: string): string | undefined => separatorIn(separatedText(typed));

function cellsOf(typed: string): string[] {
  const line = separatedText(typed);
  const separator = separatorIn(line);
  return (
    (separator === undefined ? [line] : line.split(separator))
      // Remove quotes, because exported files have quotes around their cells.
      .map((cell) =>
        nameTyped(
          cell
            .replaceAll(keptComma, ',')
            .trim()
            .replace(/^"(.*)"$/, '$1'),
        ),
      )
      .map((cell) => (/^[-–—]$/.test(cell) ? '' : cell.replace(afterAddress, '')))
  );
}

/**
 * Matches a comma that was typed instead of a dot: "xico@amigos,test" is one address, not an address and a cell "test".
 */
const mistypedDot = /(@[^\s@.,;|]+),(?=[a-z]{2,})/gi;
/** Matches emojis and punctuation after an address. */
const afterAddress = /(?<=@\S+)[^\p{L}\p{N}>)]+$/u;
/** A comma within a quoted cell of an exported file: "Gil, Beatriz". */
const quotedCell = /(?<=^|[\t;|,]\s*)"[^"]*"(?=\s*(?:[\t;|,]|$))/g;
const keptComma = '\u0000';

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

const nameHeading =
  /^((nome|nombre)s?( completo| proprio| d[aeo]l? (jogador|jugador|atleta|soci[ao])a?| [ey] apell?idos?)?|apell?idos?(,| [ey]) (nome|nombre)s?|(first |given |full |player )?names?|(jogador|jugador)(as?|es)?|(player|atleta|participante|inscrit[ao])s?)$/;
const surnameHeading = /^(apell?idos?|sobrenome|surname|(last|family) name)$/;
/** Matches "Nº", "N.º", "No." and "#" without their marks. */
const numberHeading = /^(n|no|nr|nro|num|numero|number)?$/;
/** Matches the headings of the columns, in their order. */
const headings = [
  nameHeading,
  /^(nick(name)?|alcunha|apodo)$/,
  /^((endereco|direccion) (de )?)?(e?-?mail|correi?o|eletronico)\b/,
  /^(estado|status|situac(ao|ion))$/,
  /^div(is|$)/,
];

/** Matches what may surround a heading, as in "*Jogadores (12)* 🎾". "Jogador 1" is a player, and "Suplentes:" a title. */
const aroundHeading = /^(n[.º°]+ |[^a-z\d])+|(?<=s) ?\(\d+\)|[^a-z\d:]+$/g;

/** Empty cells at the end have no heading, as in a title above a table. */
const headingsOf = (line: string): string[] =>
  cellsOf(line.replace(/[\s;|,]+$/, '')).map((cell) => foldText(cell).replace(aroundHeading, ''));
const columnOf = (heading: RegExp, named: readonly string[]): number => named.findIndex((cell) => heading.test(cell));

/** Whether a line names the columns of the lines below it. It may have one column, unknown ones, and another order. */
export function isPlayerBulkImportHeaderLine(line: string): boolean {
  const named = headingsOf(line);
  const known = [nameHeading, surnameHeading, ...headings.slice(1)].filter((heading) => columnOf(heading, named) >= 0);
  const [first = ''] = named;
  return known[0] === nameHeading && (nameHeading.test(first) || numberHeading.test(first) || known.length > 1);
}

/** Whether a header has columns of this app in their usual order, also several times beside each other. */
const isInUsualOrder = (named: readonly string[]): boolean =>
  named.every((cell, place) => headings[place % columns]!.test(cell));

/** Returns a function that reads the lines below a header by its column names. Unknown columns are ignored. */
export function cellReaderFor(header: string): (line: string) => string[] {
  const [named, separator] = [headingsOf(header), separatorOf(header)];
  if (isInUsualOrder(named)) return (line) => pastedCells(line, named.length > emailColumn ? separator : undefined);
  const surname = columnOf(surnameHeading, named);
  const places = headings.map((heading) => columnOf(heading, named));
  return (line) => {
    // A line that was typed below the table has the usual columns.
    if (separatorOf(line) !== separator) return pastedCells(line);
    const cells = cellsOf(line);
    const [name = '', ...others] = places.map((place) => cells[place] ?? '');
    return inTheirColumns([`${withoutMarks(name)} ${cells[surname] ?? ''}`.trim(), ...others]);
  };
}

/** The columns that a header names, as they are typed. */
export interface ColumnsNamed {
  readonly read: readonly string[];
  readonly ignored: readonly string[];
}

/** Undefined for the columns of this app in their usual order. */
export function columnsIn(header: string): ColumnsNamed | undefined {
  const named = headingsOf(header);
  if (isInUsualOrder(named)) return undefined;
  const places = [...headings, surnameHeading].map((heading) => columnOf(heading, named));
  const typed = cellsOf(header).slice(0, named.length);
  return {
    read: typed.filter((_, place) => places.includes(place)),
    ignored: typed.filter((_, place) => !places.includes(place) && !numberHeading.test(named[place]!)),
  };
}
