import { withoutEmoji } from '../../core/names/text-keys';
import {
  isEmptyLine,
  isPlacement,
  isPlayerBulkImportHeaderLine,
  pastedCells,
  pastedHeading,
  separatorOf,
  titleAbove,
} from './pasted-cells.rules';

/** A list with lines such as "Gil, Beatriz": a surname and a first name, or a name and a nickname. */
export interface UnclearNames {
  /** The names of the first such line. */
  readonly first: string;
  readonly second: string;
  readonly count: number;
  /** The list with "Beatriz Gil" in place of "Gil, Beatriz". */
  readonly asSurnames: string;
  /** The list with "Gil Beatriz". */
  readonly asNames: string;
  /** The list with "Gil; Beatriz", the columns for name and nickname. */
  readonly asNicknames: string;
}

const isText = (cell: string): boolean => /\p{L}/u.test(cell) && !cell.includes('@');
const isName = (cell: string): boolean => isText(cell) && !isPlacement(cell);

/** A semicolon separates name and nickname, as in the format that the dialogs show. A header names the columns. */
function isClear(line: string, header: string | undefined): boolean {
  const separator = separatorOf(line);
  if (!separator || separator === ';') return true;
  return header !== undefined && separatorOf(header) === separator;
}

function unclearCells(line: string, header: string | undefined): readonly string[] | undefined {
  if (isEmptyLine(line) || pastedHeading(line) || isClear(line, header)) return undefined;
  const [first = '', second = '', ...others] = pastedCells(line);
  return isText(first) && isName(second) && !others.some(isName) ? [first, withoutEmoji(second), ...others] : undefined;
}

/** Undefined if all names are clear. An answer changes only the lines with unclear names. */
export function unclearNames(text: string): UnclearNames | undefined {
  let header: string | undefined;
  const typed = text.split(/\r\n?|\n/);
  const title = titleAbove(typed);
  const lines = typed.map((line) => {
    if (isPlayerBulkImportHeaderLine(line)) header = line;
    return { line, cells: line === header || line === title ? undefined : unclearCells(line, header) };
  });
  const unclear = lines.flatMap(({ cells }) => (cells ? [cells] : []));
  const [first, second] = unclear[0] ?? [];
  if (!first || !second) return undefined;
  const rewritten = (cellsOf: (first: string, second: string) => readonly string[]): string =>
    lines
      .map(({ line, cells: [one = '', other = '', ...others] = [] }) =>
        one ? [...cellsOf(one, other), ...others].join('; ').replace(/[; ]+$/, '') : line,
      )
      .join('\n');
  return {
    first,
    second,
    count: unclear.length,
    asSurnames: rewritten((surname, name) => [`${name} ${surname}`, '']),
    asNames: rewritten((name, surname) => [`${name} ${surname}`, '']),
    asNicknames: rewritten((name, nickname) => [name, nickname]),
  };
}
