import { foldText } from '../../core/names/text-keys';
import { isEmptyLine, isPlayerBulkImportHeaderLine, pastedCells, pastedHeading } from './pasted-cells.rules';

/** A list with lines such as "Gil, Beatriz": a surname and a first name, or a name and a nickname. */
export interface UnclearNames {
  readonly first: string;
  readonly second: string;
  /** The list with "Beatriz Gil" in place of "Gil, Beatriz". */
  readonly asSurnames: string;
  /** The list with "Gil; Beatriz", the columns for name and nickname. */
  readonly asNicknames: string;
}

const about = /^(supl|substitut|sub$|na liga|in the league|en la liga|fora|fuera|outside|divis|sem )/;
const isName = (cell: string): boolean => /^[\p{L}][\p{L}\p{M}'’. -]*$/u.test(cell) && !about.test(foldText(cell));

function namesIn(line: string): readonly [first: string, second: string, ...others: string[]] | undefined {
  if (/[\t;|"“”]/.test(line) || !line.includes(',')) return undefined;
  const [first = '', second = '', ...others] = pastedCells(line);
  return isName(first) && isName(second) && !others.some(isName) ? [first, second, ...others] : undefined;
}

/** Undefined if the names are clear, as in lists with semicolons or with a header that names the columns. */
export function unclearNames(text: string): UnclearNames | undefined {
  const lines = text.split(/\r\n?|\n/);
  const headers = lines.filter(isPlayerBulkImportHeaderLine);
  const players = lines.filter((line) => !isEmptyLine(line) && !headers.includes(line) && !pastedHeading(line));
  const [example, ...others] = players.flatMap((line) => [namesIn(line) ?? []].filter(([name]) => name));
  const isUsual = (others.length + 1) * 2 > players.length;
  if (!example || !isUsual || headers.some((line) => !line.includes(';'))) return undefined;
  const [first = '', second = ''] = example;
  const rewritten = (cellsOf: (names: readonly string[]) => readonly string[]): string =>
    lines
      .map((line) => {
        const names = players.includes(line) ? namesIn(line) : undefined;
        return names
          ? cellsOf(names)
              .join('; ')
              .replace(/[; ]+$/, '')
          : line;
      })
      .join('\n');
  return {
    first,
    second,
    asSurnames: rewritten(([surname = '', name = '', ...rest]) => [`${name} ${surname}`, '', ...rest]),
    asNicknames: rewritten((names) => names),
  };
}
