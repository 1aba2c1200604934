import { withoutEmoji } from '../../core/names/text-keys';
import { pastedCells } from './pasted-cells.rules';
import { isPlacement } from './pasted-headings.rules';
import { pastedLines, type PastedLine } from './pasted-lines.rules';
import { pastedRows } from './pasted-rows.rules';
import { separatorOf } from './pasted-text.rules';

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

function unclearCells({ kind, text, header }: PastedLine): readonly string[] {
  if (kind !== 'player' || isClear(text, header)) return [];
  const [first = '', second = '', ...others] = pastedCells(text);
  return isText(first) && isName(second) && !others.some(isName) ? [first, withoutEmoji(second), ...others] : [];
}

/** Undefined if all names are clear. An answer changes only the lines with unclear names. */
export function unclearNames(text: string): UnclearNames | undefined {
  const unclear = pastedLines(text)
    .map((line) => ({ row: line.row, cells: unclearCells(line) }))
    .filter(({ cells }) => cells.length > 0);
  const [first, second] = unclear[0]?.cells ?? [];
  if (!first || !second) return undefined;
  const rewritten = (cellsOf: (first: string, second: string) => readonly string[]): string => {
    const lines = pastedRows(text).map((row) => row.text);
    for (const { row, cells } of unclear) {
      const [one = '', other = '', ...others] = cells;
      lines[row] = [...cellsOf(one, other), ...others].join('; ').replace(/[; ]+$/, '');
    }
    return lines.join('\n');
  };
  return {
    first,
    second,
    count: unclear.length,
    asSurnames: rewritten((surname, name) => [`${name} ${surname}`, '']),
    asNames: rewritten((name, surname) => [`${name} ${surname}`, '']),
    asNicknames: rewritten((name, nickname) => [name, nickname]),
  };
}
