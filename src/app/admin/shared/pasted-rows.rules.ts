import { isNumberHeading, isPlayerBulkImportHeaderLine } from './pasted-columns.rules';
import { pastedHeading } from './pasted-headings.rules';
import { cellsOf, textOf } from './pasted-text.rules';

/** A row of a pasted list. A line of the text has several rows if lists stand beside each other. */
export interface PastedRow {
  readonly text: string;
  /** The place of the line in the text, from 1. Empty lines count, too. */
  readonly lineNumber: number;
  /** Whether the row is from one of several lists beside each other. */
  readonly isBeside?: boolean;
}

/** Matches a cell with line breaks, which a spreadsheet puts in quotes. */
const cellWithBreaks = /(?<=^|[\t;,\n])"[^"\t;]*\n[^"\t;]*"(?=[\t;,\n]|$)/g;
const keptBreak = '\v';

function linesOf(text: string): PastedRow[] {
  let lineNumber = 1;
  return text
    .replace(/\r\n?/g, '\n')
    .replace(cellWithBreaks, (cell) => cell.replaceAll('\n', keptBreak))
    .split('\n')
    .map((line) => {
      const parts = line.split(keptBreak);
      const row = { text: parts.join(' / ').replaceAll(' / (', ' ('), lineNumber };
      lineNumber += parts.length;
      return row;
    });
}

/** Puts the recipients of an email into rows of their own: "Ana <ana@ria.test>, Rui <rui@ria.test>". */
function recipientsInRows(row: PastedRow): readonly PastedRow[] {
  const recipients = row.text.split(/(?<=<[^<>]+@[^<>]+>) *[,;] */).filter((text, place) => place === 0 || text !== '');
  return recipients.every((text) => text.endsWith('>')) ? recipients.map((text) => ({ ...row, text })) : [row];
}

/** Whether a text says something about the players below it. A single "suplente" is the status of a player. */
function isHeading(text: string): boolean {
  const { division, status } = pastedHeading(text) ?? {};
  return division !== undefined || (status !== undefined && !/[ae]$/i.test(text.trim()));
}

/** Puts names that follow a heading into rows of their own: "Divisão 1: Ana, Rui" or "Suplentes - Eva". */
function namesInRows(row: PastedRow): readonly PastedRow[] {
  const [, title = '', rest = ''] = /^([^:;|,\t]+?)(?::| [-–—] )(.+)$/.exec(textOf(row.text)) ?? [];
  const names = rest.split(/[,;]/).map((name) => name.trim());
  // "Divisão 1: terças" and "Divisão 1: terças, 19h" say when a division plays.
  const areNames =
    (names.length > 1 || !pastedHeading(title)?.division) && names.every((name) => /^[^\d@]*\p{L}[^\d@]*$/u.test(name));
  return areNames && isHeading(title) ? [title, ...names].map((text) => ({ ...row, text })) : [row];
}

/** The first column of each list, if a line has the headings of several: "Divisão 1 | Divisão 2 | Suplentes". */
function listsStartingIn(cells: readonly string[]): readonly number[] {
  const first = cells.findIndex((cell) => !isNumberHeading(cell));
  if (first < 0 || !isHeading(cells[first]!)) return [];
  const headings = [...cells.keys()].filter((place) => isHeading(cells[place]!));
  // The lists can have other columns, such as "Pontos", but then all of them have the same.
  const others = cells.filter((cell) => !isNumberHeading(cell) && !isHeading(cell));
  const isRepeated = others.length === new Set(others).size * headings.length;
  if (headings.length < 2 || !isRepeated) return [];
  // Each list has its own columns before the heading, or they belong to all lists, such as "Nº".
  const before = headings[1]! - first > first ? first : 0;
  return headings.map((place, index) => (index === 0 ? 0 : place - before));
}

/** One of several lists that stand beside each other. `end` is the first column of the next one. */
function listIn(rows: readonly PastedRow[], start: number, end?: number): PastedRow[] {
  let isTable = false;
  return rows.map(({ text, lineNumber }, index) => {
    const all = cellsOf(text);
    // A heading alone in its line belongs to all lists, such as "Suplentes" in a merged cell.
    const isForAll = isHeading(text) && all.filter((cell) => cell !== '').length === 1;
    const cells = isForAll ? all : all.slice(start, end);
    isTable ||= isPlayerBulkImportHeaderLine(cells.join('\t'));
    // Without headings, numbers are positions or points.
    const own = isTable ? cells : cells.filter((cell) => (index === 0 ? isHeading(cell) : /\p{L}/u.test(cell)));
    // The tab at the end keeps "Gil, Beatriz" in one cell.
    return { text: own.length > 0 ? `${own.join('\t')}\t` : '', lineNumber, isBeside: true };
  });
}

/** Whether a line names the columns of one table, and not those of each list. */
function isOfOneTable(line: string, starts: readonly number[]): boolean {
  const cells = cellsOf(line);
  const parts = starts.map((start, index) =>
    cells
      .slice(start, starts[index + 1])
      .join('\t')
      .trim(),
  );
  return (
    isPlayerBulkImportHeaderLine(line) && !parts.every((part) => part === '' || isPlayerBulkImportHeaderLine(part))
  );
}

/** The rows of a pasted text. Lists that stand beside each other follow one after the other. */
export function pastedRows(text: string): PastedRow[] {
  const sections: { readonly starts: readonly number[]; readonly rows: PastedRow[] }[] = [{ starts: [], rows: [] }];
  for (const row of linesOf(text).flatMap(recipientsInRows).flatMap(namesInRows)) {
    const starts = listsStartingIn(cellsOf(row.text));
    const present = sections.at(-1)!.starts;
    const isNext = starts.length > 0 || (present.length > 0 && isOfOneTable(row.text, present));
    if (isNext) sections.push({ starts, rows: [] });
    sections.at(-1)!.rows.push(row);
  }
  return sections.flatMap(({ starts, rows }) =>
    starts.length > 0 ? starts.flatMap((start, index) => listIn(rows, start, starts[index + 1])) : rows,
  );
}
