import { foldText } from '../../core/names/text-keys';
import { columns, emailColumn, inTheirColumns, pastedCells, withoutMarks } from './pasted-cells.rules';
import { isPlacement, pastedHeading } from './pasted-headings.rules';
import { cellsOf, separatorOf } from './pasted-text.rules';

const nameHeading =
  /^((nome|nombre)s?( completo| proprio|( d[aeo]l?)? (jogador|jugador|atleta|soci[ao])a?| [ey] apell?idos?)?|apell?idos?(,| [ey]) (nome|nombre)s?|(first |given |full |player )?names?|(jogador|jugador)(as?|es)?|(player|atleta|participante|inscrit[ao])s?)$/;
const surnameHeading = /^(apell?idos?|sobrenome|surname|(last|family) name)$/;
/** Matches "Nº", "N.º", "No." and "#" without their marks. */
const numberHeading = /^(n|no|nr|nro|num|numero|number)?$/;
const divisionColumn = /^div$|\bdivis/;
/** Matches the headings of the columns, in their order. */
const headings = [
  nameHeading,
  /^(nick(name)?|alcunha|apodo)$/,
  /^((endereco|direccion) (de )?)?(e?-?mail|correi?o|eletronico)\b/,
  /^(estado|status|situac(ao|ion))$/,
  divisionColumn,
];

/** These columns can be divisions, but also say how well or in which age group a person plays. */
const levelHeading = /^(nivel|level|escalao|categoria|category)$/;
/** Headings that have a known meaning only if no other column has it. */
const otherHeadings: readonly (readonly [usual: RegExp, other: RegExp, meaning: string])[] = [
  [divisionColumn, /^(grupo|group|serie)s?$/, 'divisao'],
  [nameHeading, /^(dupla|pareja|pair|par)s?$/, 'nome'],
];

/** Matches what may surround a heading, as in "*Jogadores (12)* 🎾". "Jogador 1" is a player, and "Suplentes:" a title. */
const aroundHeading = /^(n[.º°]+ |[^a-z\d])+|(?<=s) ?\(\d+\)|[^a-z\d:]+$/g;

/** The normalized headings of a line. Empty cells at the end have none, as in a title above a table. */
function headingsOf(line: string): string[] {
  const typed = cellsOf(line.replace(/[\s;|,]+$/, '')).map((cell) => foldText(cell).replace(aroundHeading, ''));
  const withoutNumbers = typed.map((cell) => cell.replace(/(?<=[a-z]) ?\d$/, ''));
  // "Jogador 1; Jogador 2" are the headings of a list of pairs, but "Jogador 1; ; ; ; 1" is a player.
  const isOfPairs =
    withoutNumbers.filter((cell) => nameHeading.test(cell)).length > 1 && !typed.some((cell) => /^\d/.test(cell));
  const named = isOfPairs ? withoutNumbers : typed;
  return named.map((cell) => {
    const found = otherHeadings.find(([usual, other]) => other.test(cell) && !named.some((one) => usual.test(one)));
    return found?.[2] ?? cell;
  });
}

/** The columns with a heading. A list of pairs has it once for each player. */
function columnsOf(heading: RegExp, named: readonly string[]): readonly number[] {
  const first = named.find((cell) => heading.test(cell));
  return [...named.keys()].filter((place) => named[place] === first);
}

/** Whether a line names the columns of the lines below it. It may have one column, unknown ones, and another order. */
export function isPlayerBulkImportHeaderLine(line: string): boolean {
  const named = headingsOf(line);
  const known = [nameHeading, surnameHeading, ...headings.slice(1)].filter((heading) =>
    named.some((cell) => heading.test(cell)),
  );
  const [first = ''] = named;
  const isOfPairs = columnsOf(nameHeading, named).length > 1;
  // "Ana; inscrita" is a player. "Pos.; Nome" is a header, because people have no such nickname.
  const isClear = named.some((cell) => nameHeading.test(cell) && /^(nom|nam|jog|jug)/.test(cell));
  return (
    known[0] === nameHeading &&
    (isClear || isOfPairs || nameHeading.test(first) || numberHeading.test(first) || known.length > 1)
  );
}

/** Whether a cell is empty, or the heading of the list numbers, such as "Nº". */
export const isNumberHeading = (cell: string): boolean => headingsOf(cell).every((named) => numberHeading.test(named));

/** Whether a header has columns of this app in their usual order, also several times beside each other. */
const isInUsualOrder = (named: readonly string[]): boolean =>
  named.every((cell, place) => headings[place % columns]!.test(cell));

/**
 * Returns a function that reads the lines below a header by its column names, and returns the columns of each player in
 * the line. Unknown columns are ignored.
 */
export function cellReaderFor(header: string): (line: string) => string[][] {
  const [named, separator] = [headingsOf(header), separatorOf(header)];
  if (isInUsualOrder(named)) return (line) => [pastedCells(line, named.length > emailColumn ? separator : undefined)];
  const places = headings.map((heading) => columnsOf(heading, named));
  const surnames = columnsOf(surnameHeading, named);
  return (line) => {
    // A line that was typed below the table has the usual columns.
    if (separatorOf(line) !== separator) return [pastedCells(line)];
    const cells = cellsOf(line);
    const players = places[0]!.map((_, index) => {
      // The players of a pair can share a status and a division, but not an address.
      const [name = '', ...others] = places.map(
        (same, column) => cells[same[index] ?? (column > emailColumn ? same[0]! : -1)] ?? '',
      );
      return inTheirColumns([`${withoutMarks(name)} ${cells[surnames[index]!] ?? ''}`.trim(), ...others]);
    });
    const described = players.filter(([name, nickname, email]) => name || nickname || email);
    return described.length > 0 ? described : players.slice(0, 1);
  };
}

/** Whether the division stands left of the names, where it often is a merged cell that counts for the rows below. */
export function hasDivisionFirst(header: string): boolean {
  const named = headingsOf(header);
  const [division = Infinity] = columnsOf(divisionColumn, named);
  return division < (columnsOf(nameHeading, named)[0] ?? 0);
}

/** The header that is missing above lines such as "Divisão 1; Ana Reis; ana@ria.test". */
export function missingHeader(line: string, header?: string): string | undefined {
  if (header !== undefined && hasDivisionFirst(header)) return undefined;
  const [separator, [first = '', second = '']] = [separatorOf(line), cellsOf(line)];
  // "1ª; Ana Reis" is the first player, and "Divisão 1: Ana, Rui" names two.
  const isTitle = /[a-z]{3}/i.test(first) && !first.includes(':');
  const hasDivision = separator && second && !isPlacement(second) && isTitle && pastedHeading(first)?.division;
  return hasDivision ? ['Divisão', 'Nome', 'Nickname', 'Email', 'Estado'].join(separator) : undefined;
}

/** The columns that a header names, as they are typed. */
export interface ColumnsNamed {
  readonly read: readonly string[];
  readonly ignored: readonly string[];
  /** An ignored column that may have the divisions, such as "Nível", if no other column has them. */
  readonly level?: string;
}

/** Undefined for the columns of this app in their usual order. */
export function columnsIn(header: string): ColumnsNamed | undefined {
  const named = headingsOf(header);
  if (isInUsualOrder(named)) return undefined;
  const places = [...headings, surnameHeading].flatMap((heading) => columnsOf(heading, named));
  const typed = cellsOf(header).slice(0, named.length);
  return {
    read: typed.filter((_, place) => places.includes(place)),
    ignored: typed.filter((_, place) => !places.includes(place) && !numberHeading.test(named[place]!)),
    level: named.some((cell) => divisionColumn.test(cell))
      ? undefined
      : typed[named.findIndex((cell) => levelHeading.test(cell))],
  };
}
