import { cellsOf, nameMark } from './pasted-cells.rules';
import { isPerson } from './pasted-names.rules';
import { namedParts, partsIn, separatorIn, type Part } from './pasted-parts.rules';
import {
  columnOf,
  divisionNumberIn,
  isNotActive,
  saidIn,
  isAboutPlayers,
  statusIn,
  type Column,
  type Said,
} from './pasted-words.rules';

/** The titles above the columns of a table. */
export interface Header {
  readonly separator: string;
  readonly titles: readonly string[];
  readonly columns: readonly (Column | undefined)[];
  /** What each column says about its players, if several lists stand beside each other. */
  readonly said: readonly (Said | undefined)[];
}

const isMostly = (some: readonly unknown[], all: readonly unknown[]): boolean =>
  some.length > 0 && some.length * 2 >= all.length;

/** Whether a cell is the title of a list. "suplente" is the status of a player. */
const isListTitle = (cell: string): boolean =>
  saidIn(cell).division !== undefined || (/s\W*$/i.test(cell) && statusIn(cell) !== undefined);

/** The column of a title, unless what stands below it is something else, such as "Efetivo" below "Categoria". */
function columnAbove(title: string, values: readonly string[]): Column | undefined {
  const column = columnOf(title);
  if (values.length === 0) return column;
  const isGroup = (value: string) => /^[A-H]$/.test(value) || saidIn(value).division;
  if (!column && new Set(values).size < values.length && values.every(isGroup)) return 'group';
  if (column === 'name' && isNotActive(title) && !values.some(isPerson)) return undefined;
  if (column === 'status' && !values.some((value) => statusIn(value) ?? saidIn(value).status)) return undefined;
  const isOther = column === 'group' && /^cat/i.test(title) && !isMostly(values.filter(divisionNumberIn), values);
  return isOther ? undefined : column;
}

/** One kind of column has the names, and one the divisions. Of the divisions of several years, the last ones count. */
function usedColumns(columns: readonly (Column | undefined)[]): readonly (Column | undefined)[] {
  const names = columns.includes('name') ? 'name' : 'pair';
  const divisions = columns.includes('division') ? 'division' : 'group';
  const isSingle = columns.filter((column) => column === names).length === 1;
  const now = isSingle ? columns.lastIndexOf(divisions) : -1;
  return columns.map((column, place) => {
    if (column === names) return 'name';
    if (column === divisions && (place === now || now < 0)) return 'division';
    return column === 'pair' || column === 'group' || column === 'division' ? 'other' : column;
  });
}

/** Numbers and single letters look like those below them. Titles don't. */
const formOf = (cell: string): string =>
  /\d|(^| ).$/.test(cell) ? cell.replace(/\d+/g, '0').replace(/\p{L}/gu, 'a') : cell;

/** Whether something is no title of a column, but one more value. */
function isValue(title: string, below: readonly string[], isNamed: boolean): boolean {
  if (title === '') return false;
  const isPlayer = !/^\p{Lu}\. /u.test(title) && partsIn(title).some(({ name }) => name?.isKnown);
  const isSame = below.length > 0 && below.every((cell) => formOf(cell) === formOf(title));
  return (
    (isSame && !(isNamed && /^\d+$/.test(title))) ||
    (isListTitle(title) && (isListTitle(below[0] ?? '') || isNotActive(below[0]))) ||
    (isPlayer && (title.includes(' ') ? columnOf(title) !== 'name' : !columnOf(title)))
  );
}

/** Reads the titles of a table. Undefined if the line is something else. */
export function headerIn(text: string, below: readonly string[], above?: Header): Header | undefined {
  if (/\S@/.test(text)) return undefined;
  const separator = separatorIn(text) ?? ',';
  const typed = cellsOf(text.replace(/[\s;|,]+$/, ''), separator);
  if (typed.filter((title) => /[\p{L}\d]/u.test(title)).length < 2) return undefined;
  const rows = below.filter((line) => line.includes(separator)).map((line) => cellsOf(line, separator));
  if (separator === ',' && rows[0]?.length !== typed.length) return undefined;
  // The last line of a list is no header.
  if (rows.length === 0 && typed.some((title) => title && !columnOf(title))) return undefined;
  const isNamed = typed.some((title) => columnOf(title) === 'name');
  const nextAt = (place: number) => rows.slice(0, 2).map((cells) => cells[place] ?? '');
  if (typed.some((title, place) => isValue(title, nextAt(place), isNamed))) return undefined;

  const titles = Array.from(
    { length: Math.max(typed.length, ...rows.map((cells) => cells.length)) },
    (_, place) => typed[place] ?? '',
  );
  const valuesAt = (place: number) => rows.flatMap((cells) => cells[place] || []);
  const columns = titles.map((title, place) => columnAbove(title, valuesAt(place)));
  if (titles.some((title, place) => /name|pair/.test(columns[place] ?? '') && !isListTitle(title))) {
    const said = titles.map((title, place) => (isNotActive(title) ? saidIn(title) : above?.said[place]));
    return { separator, titles, columns: usedColumns(columns), said };
  }
  // Above the names, there can be the title of their list, such as "Divisão 1", or nothing.
  const areNames = (values: readonly string[]) => isMostly(values.filter(isPerson), values);
  const areLists = titles.filter(isListTitle).length > 1;
  const isName = (value: string) => /\p{L}{2}/u.test(value) && !isAboutPlayers(value);
  const hasNames = (title: string, place: number) =>
    areNames(valuesAt(place)) || (areLists && isListTitle(title) && valuesAt(place).some(isName));
  // "Equipa Azul" and "Equipa Branca" are groups.
  const areTeams = titles.every((title, place) => title && areNames(valuesAt(place)) && valuesAt(place).length > 2);
  const isTable = areTeams || areLists || columns.some(Boolean) || (titles[0] === '' && /\d/.test(text));
  if (separator === ',' || !isTable || !titles.some((_, place) => areNames(valuesAt(place)))) return undefined;
  let last: Said | undefined;
  return {
    ...{ separator, titles },
    columns: usedColumns(
      titles.map((title, place) => (hasNames(title, place) ? 'name' : isListTitle(title) ? 'other' : columns[place])),
    ),
    said: titles.map((title) => (last = isListTitle(title) ? saidIn(title) : areTeams ? { division: title } : last)),
  };
}

/** Whether each division stands only in the first of its rows, as merged cells do. */
export function areMerged({ separator, columns }: Header, below: readonly string[]): boolean {
  const place = columns.indexOf('division');
  const divisions = below.flatMap((line) => (line.includes(separator) && cellsOf(line, separator)[place]) || []);
  return place >= 0 && place < columns.indexOf('name') && new Set(divisions).size === divisions.length;
}

/** The parts of a row below a header. */
export const partsBelow = (cells: readonly string[], { columns, titles }: Header): readonly Part[] =>
  cells.flatMap((cell, place): readonly Part[] => {
    const [column, title = '', by] = [columns[place], titles[place], `${place}`];
    if (cell === '') return [];
    // "X" below "Suplente" or "2ª Div."
    if (
      column !== 'name' &&
      /^(x|s[ií]m?|yes|true)$/i.test(cell) &&
      (saidIn(title).division ?? (isNotActive(title) || undefined))
    )
      return [{ by, text: title, column: 'division' }];
    // In some rows, name and address are the other way round.
    const isName = column === 'email' && cells.some((other, at) => columns[at] === 'name' && /\S@/.test(other));
    // "Reis (suplente)"
    if (column === 'surname')
      return partsIn(cell, by).map((part, index) => (index === 0 ? { ...part, column, name: undefined } : part));
    if (column !== 'name' && !isName) return [{ by, text: cell, column: column ?? 'note' }];
    // "Costa, Rui" is one person.
    return namedParts(cell.replace(nameMark, '').replace(/^([^,]+), *([^,\d]+)$/, '$2 $1'), by);
  });

/** What stands in a column, or behind a separator: names, the numbers of divisions, or something else. */
function kindOf(by: string, parts: readonly Part[], countOfRows: number): Column | undefined {
  const texts = parts.filter(({ text }) => !/\S@/.test(text));
  const words = texts.filter(({ text }) => /\p{L}/u.test(text));
  const numbers = texts.filter(({ text }) => /^\W*\d+\W*$/.test(text));
  const known = words.filter(({ name }) => name?.isKnown);
  if (!/["(]$/.test(by) && isMostly(known, words)) return 'name';
  // Higher numbers are points, ages or the like.
  const areLow = numbers.every(({ text }) => /^[1-9]$/.test(text));
  const areSeveral = by.endsWith(' ') ? texts.length * 2 >= countOfRows : numbers.length > 1 || !by.endsWith('(');
  const areDivisions =
    areLow && areSeveral && numbers.length > texts.filter(({ text }) => !isAboutPlayers(text)).length * 0.7;
  return areDivisions && !/^0?$|\+$/.test(by) ? 'division' : undefined;
}

/** Whether "Costa, Rui" and "Rui⇥Costa" are one person, and what the second part is. */
function secondPartOf(by: string, rows: readonly (readonly Part[])[]): Column | undefined {
  const own = rows.filter((row) => row.slice(1).some((part) => part.by === by));
  const pairs = own
    .filter((row) => !(row[0]!.name!.isKnown && row[0]!.name!.name.includes(' ')) && !(by === ',' && row.length > 2))
    .map((row) => [row[0]!.name!, row.find((part) => part.by === by)!.name!] as const);
  const countGiven = (place: 0 | 1) => pairs.filter((pair) => pair[place].isKnown && pair[place].isGiven).length;
  const [first, second] = [countGiven(0), countGiven(1)];
  if (pairs.length * 2 < own.length) return undefined;
  if (second > first) return second * 2 >= pairs.length ? 'given' : undefined;
  // "12 Mar⇥Rui Sá": the second part is a person of its own.
  const isOther = pairs.filter((pair) => pair[1].isKnown).length * 2 > pairs.length;
  return first > second && !isOther && first * 2 >= pairs.length && (own.length > 1 || by !== ',')
    ? 'surname'
    : undefined;
}

/** What stands in each column, and behind each separator. In one list, this is the same in all lines. */
export function columnsOf(rows: readonly (readonly Part[])[]): ReadonlyMap<string, Column> {
  const columns = new Map<string, Column>();
  const parts = rows.filter((row) => row.some(({ name }) => name?.isKnown)).flat();
  const add = (by: string, column: Column | undefined) => column && columns.set(by, column);
  for (const by of new Set(parts.map((part) => part.by)))
    add(
      by,
      kindOf(
        by,
        parts.filter((part) => part.by === by && !part.column),
        rows.length,
      ),
    );
  const named = rows.map((row) => row.filter(({ name, by }) => name && !/["(]$/.test(by)));
  // "Net Gains - Rob Hale & Jen Okoro" starts with a label.
  for (const start of ['', '0']) {
    const own = named.filter(([first]) => first?.by === start);
    const isLabelled = (row: readonly Part[]) =>
      row.some(({ by, name }) => /[-:]$/.test(by) && name!.isKnown && columns.get(by) === 'name');
    if (!columns.has(start) && !isMostly(own.filter(isLabelled), own)) columns.set(start, 'name');
  }
  for (const by of new Set(named.flatMap((row) => row.slice(1).map((part) => part.by))))
    if (/^(\d|\d?,)$/.test(by)) add(by, secondPartOf(by, named));
  return columns;
}
