import { truncate } from '../../core/tools/truncate';
import { columnsIn, isPlayerBulkImportHeaderLine, type ColumnsNamed } from './pasted-columns.rules';
import { pastedHeading, type PastedHeading } from './pasted-headings.rules';
import { isEmptyLine, separatorOf } from './pasted-text.rules';

/** A line of a pasted list. Empty lines are left out. */
export interface PastedLine {
  readonly text: string;
  /** The place in the text, from 1. Empty lines count, too. */
  readonly lineNumber: number;
  readonly kind: 'player' | 'header' | 'heading' | 'title';
  /** The header above the line, which names its columns. */
  readonly header?: string;
  /** What a heading says about the players below it. */
  readonly heading?: PastedHeading;
}

/** A table has at most so many lines above its header, such as the club and the league. More are players. */
const mostTitles = 3;

export function pastedLines(text: string): PastedLine[] {
  const lines: PastedLine[] = [];
  let header: string | undefined;
  for (const [index, line] of text.split(/\r\n?|\n/).entries()) {
    if (isEmptyLine(line)) continue;
    const isHeader = isPlayerBulkImportHeaderLine(line);
    if (isHeader && line !== header) markTitles(lines, line, header === undefined);
    if (isHeader) header = line;
    const heading = isHeader ? undefined : pastedHeading(line);
    const kind = isHeader ? 'header' : heading ? 'heading' : 'player';
    lines.push({ text: line, lineNumber: index + 1, kind, header, heading });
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
  const isTitle = ({ kind, text }: PastedLine) =>
    kind === 'player' && text.split(betweenCells).filter((cell) => cell.trim() !== '').length === 1;
  const isAbove = (line: PastedLine) =>
    isTitle(line) || (isFirst && line.kind === 'heading' && line.text.includes(separator));
  let first = lines.length;
  while (first > 0 && isAbove(lines[first - 1]!)) first--;
  const titles = lines.slice(first).filter(isTitle);
  if (titles.length > mostTitles) return;
  for (const title of titles) lines[lines.indexOf(title)] = { ...title, kind: 'title' };
}

/** What the app makes of a pasted list, apart from the players. */
export interface ListReading {
  readonly columns?: ColumnsNamed;
  /** Lines that name no player and say nothing about the players below them. */
  readonly otherLines: readonly string[];
}

export function readingOf(text: string): ListReading {
  const lines = pastedLines(text);
  const header = lines.at(-1)?.header;
  return {
    columns: header === undefined ? undefined : columnsIn(header),
    otherLines: lines
      .filter(({ kind, heading }) => kind === 'title' || (heading && !heading.status && !heading.division))
      .map((line) => shortened(line.text.replace(/[\s;|]+/g, ' ').trim())),
  };
}

const longestShown = 40;
const shortened = (line: string): string =>
  line.length > longestShown ? `${truncate(line, longestShown).trimEnd()}…` : line;
