import { truncate } from '../../core/tools/truncate';
import { pastedCells, playersIn } from './pasted-cells.rules';
import {
  cellReaderFor,
  columnsIn,
  isPlayerBulkImportHeaderLine,
  missingHeader,
  type ColumnsNamed,
} from './pasted-columns.rules';
import { isAboutList, pastedHeading, type PastedHeading } from './pasted-headings.rules';
import { isEmptyLine, separatorOf, textOf } from './pasted-text.rules';
import { pastedRows, type PastedRow } from './pasted-rows.rules';

/** A line of a pasted list. Empty lines are left out. */
export interface PastedLine extends PastedRow {
  /** The index in `pastedRows`. */
  readonly row: number;
  readonly kind: 'player' | 'header' | 'heading' | 'title';
  /** The header above the line, which names its columns. */
  readonly header?: string;
  /** What a heading says about the players below it. */
  readonly heading?: PastedHeading;
  /** The columns of each player in the line. */
  readonly players: readonly (readonly string[])[];
}

/** A table has at most so many lines above its header, such as the club and the league. More are players. */
const mostTitles = 3;

const divisionWord = /\bdiv/i;

let last: { readonly text: string; readonly lines: readonly PastedLine[] } | undefined;

/** Reads a text only once, although the preview, its notes and its questions need the lines after each keystroke. */
export function pastedLines(text: string): readonly PastedLine[] {
  if (last?.text !== text) last = { text, lines: readLines(text) };
  return last.lines;
}

function readLines(text: string): readonly PastedLine[] {
  const lines: PastedLine[] = [];
  const rows = pastedRows(text);
  const headings = rows.map((row) => pastedHeading(row.text));
  const hasDivisions = rows.some((row, index) => headings[index]?.division && divisionWord.test(row.text));
  let header: string | undefined;
  let playersOf = (line: string): string[][] => [pastedCells(line)];
  for (const [row, { text: line, lineNumber, isBeside }] of rows.entries()) {
    if (isEmptyLine(line)) continue;
    const isHeader = isPlayerBulkImportHeaderLine(line);
    const isFirstBeside = isBeside && !rows[row - 1]?.isBeside;
    if (isFirstBeside || (isHeader && line !== header)) markTitles(lines, line, header === undefined);
    const next = isHeader ? line : missingHeader(line, header);
    if (next !== undefined) [header, playersOf] = [next, cellReaderFor(next)];
    const heading = isHeader ? undefined : headings[row];
    // Below the title of a division, a group is a part of it.
    const isTitle = isAboutList(line) || (hasDivisions && heading?.division && !divisionWord.test(line));
    const kind = isHeader ? 'header' : isTitle ? 'title' : heading ? 'heading' : 'player';
    lines.push({
      ...{ text: line, lineNumber, isBeside, row, kind, header },
      heading: isTitle ? undefined : heading,
      players: kind === 'player' ? playersOf(line) : [],
    });
  }
  return lines;
}

/**
 * Finds the titles of a table: the last lines above its header, if they fill only one cell. A row such as "Divisão 1" can
 * stand between them and the first table.
 */
function markTitles(lines: PastedLine[], header: string, isFirst: boolean): void {
  const separator = separatorOf(header);
  if (separator === undefined) return;
  // A title may have a comma: "Liga de Outono, 2026".
  const betweenCells = separator === ',' ? /[\t;|,]/ : /[\t;|]/;
  const isTitle = ({ kind, text, isBeside }: PastedLine) =>
    kind === 'player' && !isBeside && text.split(betweenCells).filter((cell) => cell.trim() !== '').length === 1;
  const isAbove = (line: PastedLine) =>
    isTitle(line) || (isFirst && line.kind === 'heading' && line.text.includes(separator));
  let first = lines.length;
  while (first > 0 && isAbove(lines[first - 1]!)) first--;
  const titles = lines.slice(first).filter(isTitle);
  if (titles.length > mostTitles) return;
  for (const title of titles) lines[lines.indexOf(title)] = { ...title, kind: 'title', players: [] };
}

/** What the app makes of a pasted list, apart from the players. */
export interface ListReading {
  readonly columns?: ColumnsNamed;
  /** Names that count as two players, such as "Ana / Rui". */
  readonly pairs: readonly string[];
  /** Lines that name no player and say nothing about the players below them. */
  readonly otherLines: readonly string[];
}

export function readingOf(text: string): ListReading {
  const lines = pastedLines(text);
  const header = lines.filter(({ kind }) => kind === 'header').at(-1)?.text;
  return {
    columns: header === undefined ? undefined : columnsIn(header),
    pairs: lines.flatMap(({ players }) =>
      players.filter((cells) => playersIn(cells).length > 1).map(([name = '']) => shortened(name)),
    ),
    otherLines: [
      ...new Set(
        lines
          .filter(
            ({ kind, heading, text: line }) =>
              kind === 'title' || (heading && !heading.status && (!heading.division || mayHaveName.test(textOf(line)))),
          )
          .map((line) => shortened(line.text.replace(/[\s;|]+/g, ' ').trim())),
      ),
    ],
  };
}

/** Matches "Divisão 1: Ana Reis", but also "Divisão 1: Nível avançado". */
const mayHaveName = /(:| [-–—]) *\p{Lu}\D*$/u;

const longestShown = 40;
const shortened = (line: string): string =>
  line.length > longestShown ? `${truncate(line, longestShown).trimEnd()}…` : line;
