import { cellsOf, divisionNames, headingIn, separatorIn, wordsIn } from './pasted-cells.rules';
import { headerIn } from './pasted-header.rules';

export interface Row {
  /** The place of the line in the text, from 1. Empty lines count, too. */
  readonly lineNumber: number;
  readonly line: string;
  /** Whether the row is from one of several lists beside each other. */
  readonly isBeside?: boolean;
  /** Whether the row is what follows the title of a division, such as "terças 20h". */
  readonly isNote?: boolean;
}

/** Matches a cell with line breaks, which a spreadsheet puts in quotes. */
const cellWithBreaks = /(?<=^|[\t;,\n])"[^"\t;]*\n[^"\t;]*"(?=[\t;,\n]|$)/g;
/** Matches the time and the sender at the start of a copied chat message. */
const messageMark = /^ *(?:\[[^\]]*\d:\d\d[^\]]*\]|\d[\d/.-]+,? \d{1,2}:\d\d[^-]* -) *(?:~ *)?([^:;|]+): */;
/** Matches a message that refers to its sender. */
const ownWords =
  /^((1|in)?$|((tambi?[eé][mn]|eu|yo|me( too| apunto)?|i['’]?m in|count me in|sim|s[ií]|yes( please)?|ok|vou|(?<!me )voy|quero|jogo|juego|alinho|presente|dentro|(cont[ae]m?|cuenta) co(m|nm)igo)(?!\p{L})[ ,]*)+)/iu;
/** Matches other answers. Their sender stays in front of them, so that the admin is asked. */
const otherAnswers = /^(tb|maybe|perhaps|tal ?vez|quiz[aá]s?|no(pe| puedo)?|can['’]?t)$/i;

/** What a chat message says: a name, or "eu". */
function withoutSender(line: string): string {
  const [mark = '', sender = ''] = messageMark.exec(line) ?? [];
  const text = line.slice(mark.length);
  // With its colon, "In:" is the title of a list, and no answer.
  const words = text.trimEnd().replace(/^[^\p{L}\d]+|[^\p{L}\d]+(?<!:)$/gu, '');
  const isAnswer = ownWords.test(words) || otherAnswers.test(words);
  if (!/\p{L}/u.test(sender) || !isAnswer) return text;
  // "Eu e o Rui" and "Eu não" say more.
  return /\p{L}/u.test(words.replace(ownWords, '')) ? `${sender}: ${text}` : sender;
}

/** Matches a recipient of an email, as in "rui@ria.test, Ana <ana@ria.test>". */
const recipient = /<[^\s<>]+@/;
/** Matches what separates them. Each address belongs to the name in front of it. */
const betweenRecipients = /(?<=@[^\s<>,;]+>?\s*)[,;] *(?=.*@)/;

export function recipientsIn(line: string): readonly string[] {
  const areAddresses = line.split(/[,;]/).every((part) => /^\s*(\S+@\S+\s*)?$/.test(part));
  return areAddresses || recipient.test(line) ? line.split(betweenRecipients) : [line];
}

/** "Divisão 2: Ana, Rui" is a heading with players. */
function partsOf(line: string): readonly Omit<Row, 'lineNumber'>[] {
  const [, title = '', rest = ''] = /^([^\t;|]+?)(?::| [-–—] )([^@]*\p{L}[^@]*)$/u.exec(line) ?? [];
  const heading = headingIn(title);
  if (!heading) return recipientsIn(line).map((part) => ({ line: part }));
  // "Divisão 1 – Ouro" has its own name.
  const names = /\p{L}/u.test(rest.replace(divisionNames, '')) ? rest.split(/[,;]/) : [];
  return [{ line: title }, ...names.map((name) => ({ line: name, isNote: names.length === 1 && !heading.status }))];
}

function linesOf(text: string): readonly Row[] {
  let next = 1;
  return text
    .replace(/\r\n?/g, '\n')
    .replace(cellWithBreaks, (cell) => cell.replaceAll('\n', '\v'))
    .split('\n')
    .flatMap((typed) => {
      const lineNumber = next;
      next += typed.split('\v').length;
      return partsOf(withoutSender(typed.replaceAll('\v', ' '))).map((part) => ({ lineNumber, ...part }));
    });
}

/** Whether a cell has the title of a list. "suplente" is the status of a player. */
const isTitle = (cell: string): boolean =>
  headingIn(cell)?.division !== undefined || /^(suplente|reserva|substitute|reserve)s\b/.test(wordsIn(cell));

/** Where the lists start, if a row has the titles of several: "Divisão 1 | Divisão 2 | Suplentes". */
function listsIn(line: string): readonly number[] {
  const cells = cellsOf(line, separatorIn(line));
  const starts = [...cells.keys()].filter((place) => isTitle(cells[place]!));
  // The lists can have other columns, such as "Pontos", but then all of them have the same.
  const others = cells.filter((cell) => /\p{L}/u.test(cell) && !/^n\W*$/i.test(cell) && !isTitle(cell));
  return starts.length > 1 && others.length === new Set(others).size * starts.length ? starts : [];
}

/** The rows of a text. Lists that stand beside each other follow one after the other. */
export function rowsOf(text: string): readonly Row[] {
  const sections: { readonly starts: readonly number[]; readonly rows: Row[] }[] = [{ starts: [], rows: [] }];
  for (const row of linesOf(text)) {
    const starts = listsIn(row.line);
    // Below the lists, there can be a table, whose header names its columns once.
    const isBelow = sections.at(-1)!.starts.length > 0 && headerIn(row.line)?.places.get('name')?.length === 1;
    if (starts.length > 0 || isBelow) sections.push({ starts, rows: [] });
    sections.at(-1)!.rows.push(row);
  }
  return sections.flatMap(({ starts, rows }) => {
    if (starts.length === 0) return rows;
    const separator = separatorIn(rows[0]!.line);
    return starts.flatMap((start, index) =>
      rows.map(({ lineNumber, line }, place) => {
        const cells = line.split(separator).slice(index && start, starts[index + 1]);
        // A heading alone in its row counts for all lists, such as "Suplentes" in a merged cell.
        const own = headingIn(line) ? line : (place > 0 ? cells : cells.filter(isTitle)).join(separator);
        return { lineNumber, line: `${own}${separator}`, isBeside: true };
      }),
    );
  });
}
