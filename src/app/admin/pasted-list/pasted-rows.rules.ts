import { cellsOf, leftOutMark, nameMark } from './pasted-cells.rules';
import { areMerged, columnsOf, headerIn, partsBelow, type Header } from './pasted-columns.rules';
import { areUsual, hasUsualFormat, playersIn } from './pasted-format.rules';
import { isPerson } from './pasted-names.rules';
import { partsOf, separatorIn, withRests, type Part } from './pasted-parts.rules';
import { peopleIn, type Found, type Person } from './pasted-people.rules';
import { linesOf, type Line } from './pasted-text.rules';
import { bothSaid, columnOf, isListWord, isAboutPlayers } from './pasted-words.rules';

/** A line, and the people in it. */
export interface Row extends Line, Found {
  /** Whether the line is a row of a table, or in the format of this app. */
  readonly isTable: boolean;
  readonly isAfterGap: boolean;
  /** The place of the header above. */
  readonly section: number;
  /** Whether the row is from several lists beside each other, which follow one after the other. */
  readonly isBeside?: boolean;
}

/** A row whose parts are known, but not yet what they mean. */
interface SplitRow extends Omit<Row, keyof Found> {
  readonly parts: readonly Part[];
  /** The players of a line in the format of this app. */
  readonly people?: readonly Person[];
  readonly before?: string;
  readonly header?: Header;
}

/** Splits the lines of a text. Also returns the titles of the columns that don't count, such as "Telemóvel". */
function split(text: string, hasSeveral: boolean) {
  const lines = linesOf(text);
  const unused: string[] = [];
  const rows: SplitRow[] = [];
  let header: Header | undefined;
  /** The division of merged cells. */
  let merged: string | undefined;
  let isAfterGap = true;
  let section = 0;
  /** Whether a line continues a list in this app's format. */
  const isOwn = (typed: string) =>
    !isAfterGap &&
    (rows.at(-1)?.people ?? (header?.separator === ';' && areUsual(header.columns))) &&
    columnOf(typed.split(';')[0]!) !== 'name';
  for (const [place, line] of lines.entries()) {
    const next = lines.slice(place + 1, place + 20).map((one) => one.text);
    const end = next.findIndex((one, index) => index > 0 && !/\S/.test(one));
    const below = next.slice(0, end < 0 ? undefined : end);
    const own =
      line.message || line.text.startsWith(nameMark) || isOwn(line.text)
        ? undefined
        : headerIn(line.text, below, isAfterGap ? undefined : header);
    if (own) {
      // What stands above a header is its title.
      const title = rows.at(-1);
      if (title && !title.people && title.parts.length < 2 && !isPerson(title.text.trim()))
        rows.push({ ...rows.pop()!, parts: title.parts.filter(({ column }) => column && column !== 'name') });
      header = own;
      section += 1;
      merged = areMerged(own, below) ? '' : undefined;
      const isUnused = (_: string, index: number) => (own.columns[index] ?? 'other') === 'other' && !own.said[index];
      unused.push(...own.titles.filter(isUnused).filter((title) => /[a-z]{2}/i.test(title)));
      isAfterGap = false;
    } else if (!/(?!º)[\p{L}@]/u.test(line.text)) isAfterGap ||= !/\S/.test(line.text);
    else {
      rows.push({ ...line, isAfterGap, section, ...cellsIn(line.text) });
      isAfterGap = false;
    }
  }
  return { rows, unused };

  function cellsIn(
    typed: string,
  ): Pick<SplitRow, 'text' | 'message' | 'isTable' | 'parts' | 'people' | 'before' | 'header'> {
    const isBelow = header !== undefined && typed.includes(header.separator);
    if (typed.startsWith(leftOutMark))
      return { text: typed.replace(leftOutMark, ''), isTable: true, message: 'talk', parts: [] };
    const isUsual = isBelow ? header!.separator === ';' && areUsual(header!.columns) : hasUsualFormat(typed);
    if (typed.includes(';') && isUsual)
      return { text: typed, isTable: true, parts: [], ...playersIn(typed, hasSeveral, header?.columns) };
    const separator = isBelow ? header!.separator : separatorIn(typed);
    const cells = separator ? cellsOf(typed, separator) : [];
    const filled = cells.filter((cell) => /\p{L}/u.test(cell));
    // A title alone in its row, such as "Suplentes", counts for all columns.
    const column = isBelow ? header!.columns[cells.indexOf(filled[0]!)] : undefined;
    const isWord =
      column === 'name'
        ? !typed.startsWith(nameMark) &&
          !isPerson(filled[0]) &&
          (isAboutPlayers(filled[0]!) || filled[0]!.split(' ').every(isListWord))
        : !/nick|email/.test(column ?? '');
    if (!isBelow || (filled.length === 1 && isWord)) {
      const whole = filled.length === 1 && (isBelow || cells.filter(Boolean).length === 1) ? filled[0]! : typed;
      return { text: whole, isTable: typed.startsWith(nameMark), parts: partsOf(whole) };
    }
    if (merged !== undefined) merged = cells[header!.columns.indexOf('division')] ||= merged;
    return { text: typed, isTable: true, parts: partsBelow(cells, header!), header };
  }
}

/** In a list with capitals, words in small letters are only names at the start of a line. */
function withoutWords(rows: readonly SplitRow[]): readonly SplitRow[] {
  const starts = rows.flatMap(({ parts }) => parts.find(({ name }) => name?.isKnown)?.name ?? []);
  const areSmall = starts.filter(({ isSmall }) => isSmall).length * 2 > starts.length;
  return rows.map((row) => {
    const first = row.parts.find(({ text }) => /\p{L}/u.test(text));
    // "bekas - suplente"
    const isSaid = row.parts.some((part) => part !== first && isAboutPlayers(part.text));
    const isWord = (part: Part) =>
      !areSmall && part.name?.isSmall && !part.column && !(part === first && (part.name.isKnown || isSaid));
    const parts = row.parts.map((part) => (isWord(part) ? { ...part, name: undefined } : part));
    return { ...row, parts: withRests(parts) };
  });
}

/** Reads each line by itself, but with what separators and columns mean in the whole list. */
export function rowsOf(text: string, hasSeveral: boolean): { rows: readonly Row[]; unused: readonly string[] } {
  const { rows, unused } = split(text, hasSeveral);
  const clear = withoutWords(rows);
  const columns = columnsOf(clear.map(({ parts }) => parts));
  return {
    unused,
    rows: clear.map(({ parts, header, people, before, ...row }) => {
      const found = peopleIn(parts, columns);
      const above = ({ by = '' }: Person) => header?.said[Number.parseInt(by, 10)] ?? {};
      // A player without a name has a nickname or an address.
      const isNameless = header && found.people.length === 0 && (found.fields.nickname ?? found.fields.email);
      const own = isNameless ? [{ name: '', ...found.fields }] : found.people;
      return {
        ...{ ...row, ...found, before: before ?? found.before },
        isBeside: (header?.said.filter(Boolean).length ?? 0) > 1,
        people: people ?? own.map((person) => ({ ...person, ...bothSaid(above(person), person) })),
      };
    }),
  };
}
