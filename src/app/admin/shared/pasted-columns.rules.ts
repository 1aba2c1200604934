import { foldText } from '../../core/names/text-keys';
import { columns, emailColumn, inTheirColumns, pastedCells, withoutMarks } from './pasted-cells.rules';
import { cellsOf, separatorOf } from './pasted-text.rules';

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
