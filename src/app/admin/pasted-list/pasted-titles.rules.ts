import { nameTyped } from '../../core/names/text-keys';
import type { Row } from './pasted-rows.rules';
import {
  bothSaid,
  closing,
  columnOf,
  divisionNumberIn,
  greeting,
  mailHeader,
  occasion,
  role,
  saidIn,
  isAboutPlayers,
  isListWord,
  statusIn,
  times,
  wordsIn,
  type Said,
} from './pasted-words.rules';

export const hasKnown = ({ people }: Row): boolean => people.some(({ isKnown }) => isKnown);
/** Whether a row can be a title. */
const isPlain = (row: Row): boolean => !row.isTable && !row.message && !hasKnown(row);

/** Whether rows below "Cumprimentos," are a signature: they have one or two names, and say nothing about players. */
const areSignature = (rows: readonly Row[]): boolean =>
  new Set(rows.flatMap(({ people }) => people.map(({ name }) => name.split(' ')[0]))).size < 3 &&
  !rows.some(({ text, isTable }) => isTable || /^\W*\d|:/.test(text) || isAboutPlayers(text));

/** The rows that greet, and those of signatures. */
export function greetingsIn(rows: readonly Row[]): ReadonlySet<Row> {
  const greets = ({ isTable, isAfterGap, people, text }: Row) =>
    !isTable && ((isAfterGap && people.length < 3 && greeting.test(wordsIn(text))) || /^\p{L}+, .*:$/u.test(text));
  const signed = new Set(rows.filter(greets));
  for (const [place, row] of rows.entries()) {
    if (row.isTable || !closing.test(wordsIn(row.text)) || !rows.slice(0, place).some(hasKnown)) continue;
    const below = rows.slice(place + 1);
    // There can be another mail below.
    const end = below.findIndex(({ isAfterGap }, index) => isAfterGap && index > 0);
    const signature = [below, below.slice(0, Math.max(end, 0))].find(areSignature) ?? [];
    for (const one of [row, ...signature]) signed.add(one);
  }
  return signed;
}

/** Matches what tells titles apart, as in "Maila 1" and "1st Team". */
const numberIn = /\b(?:([1-9])(?:st|nd|rd|th|a|ª)?|([a-h]))\b/;

/** Titles in other words than those that the reader knows, if they differ in a number. */
function numberedTitles(rows: readonly Row[]): ReadonlyMap<Row, string> {
  const keyOf = ({ text }: Row) => wordsIn(text).replace(numberIn, '#');
  const isShort = (key: string) => /^\S+ \S+$/.test(key) && key.includes('#') && !occasion.test(key);
  const plain = rows.filter(
    (row, place) => isPlain(row) && isShort(keyOf(row)) && keyOf(rows[place + 1] ?? row) !== keyOf(row),
  );
  const isSeries = (row: Row) => plain.some((one) => one !== row && keyOf(one) === keyOf(row));
  const numberOf = ({ text }: Row) => {
    const [, number, letter = ''] = numberIn.exec(wordsIn(text))!;
    return number ?? `${'abcdefgh'.indexOf(letter) + 1}`;
  };
  return new Map(plain.filter(isSeries).map((row) => [row, numberOf(row)]));
}

/** Titles such as "Fortes" and "Médios", if one stands above each block of players, or if they look different. */
function namedTitles(rows: readonly Row[]): ReadonlyMap<Row, string> {
  const isLoud = ({ text }: Row) => /^[^\p{Ll}]*\p{Lu}{3}[^\p{Ll}]*$|^[^:]+:$/u.test(text);
  const areLoud = rows.filter(isLoud).length * 3 > rows.length;
  const isTitle = (row: Row, place: number) =>
    isPlain(row) &&
    row.text.split(' ').length < 5 &&
    rows.slice(place + 1, place + 3).some(hasKnown) &&
    !/name|email/.test(columnOf(row.text.split(' ').at(-1)!) ?? '') &&
    !occasion.test(wordsIn(row.text)) &&
    !/\d[:h]|!$/.test(row.text) &&
    (row.isAfterGap || (isLoud(row) && !areLoud));
  const all = rows.filter(isTitle);
  const countBelow = (row: Row, index: number) =>
    rows.slice(rows.indexOf(row) + 1, all[index + 1] && rows.indexOf(all[index + 1]!)).flatMap(({ people }) => people)
      .length;
  const titles = all.filter((row, index) => countBelow(row, index) > 0);
  const named = titles.filter(({ text }) => statusIn(text) !== 'substitute');
  const first = rows.indexOf(titles[0]!);
  const isBelow = (row: Row, place: number) =>
    !row.isAfterGap || place < first || isPlain(row) || titles.includes(rows[place - 1]!);
  // A title above two people is the name of a pair.
  const areGroups = named.length > 1 && Math.max(...all.map(countBelow)) > 2 && rows.every(isBelow);
  if (!areGroups || named.some(({ text }) => isAboutPlayers(text))) return new Map();
  return new Map(named.map((row) => [row, nameTyped(row.text.replace(/\([^()]*\)|:$/g, ''))]));
}

/** Finds paragraphs without a usual first name. They are not part of the list if other paragraphs have players. */
function strangeBlocks(rows: readonly Row[]): ReadonlySet<Row> {
  const starts = [...rows.keys()].filter((place) => rows[place]!.isAfterGap);
  if (starts.length * 2 > rows.length) return new Set();
  const blocks = starts.map((start, index) => rows.slice(start, starts[index + 1]));
  const isList = (block: readonly Row[]) => block.some((row) => hasKnown(row) || row.isTable);
  return new Set(blocks.some(isList) ? blocks.filter((block) => !isList(block)).flat() : []);
}

/** Whether a row with an unusual name is a title. "Salen Kaya" among other names is a player. */
function isTitle(row: Row): boolean {
  const { text, people } = row;
  const isFullName =
    (!row.isAfterGap || !text.split(' ').some(isListWord)) &&
    /^\P{L}*\p{Lu}\p{Ll}+( \p{Lu}\p{Ll}+)+:?$/u.test(text) &&
    !divisionNumberIn(text);
  const isWord = (name: string) =>
    isAboutPlayers(name) ||
    (!/ [\p{Lu}\d]/u.test(name) && (columnOf(name) ?? 'group') !== 'group') ||
    [times, role].some((pattern) => pattern.test(wordsIn(name)));
  return !hasKnown(row) && !isFullName && (/:$/.test(text) || people.some(({ name }) => isWord(name)));
}

/** The rows with players, and what stands above each of them or in front of its names. */
export function listIn(rows: readonly Row[], signed: ReadonlySet<Row>) {
  const unsigned = rows.filter((row) => !signed.has(row));
  const numbered = numberedTitles(unsigned);
  const titles = numbered.size > 0 ? numbered : namedTitles(unsigned);
  const strange = strangeBlocks(rows);
  const list = new Map<Row, Said>();
  const leftOut: Row[] = [];
  let above: Said = {};
  let inFront = above;
  let hasDivisions = false;
  for (const [place, row] of rows.entries()) {
    const { before, people, text, message } = row;
    const isHeader = mailHeader.test(text) && rows[place + 1]?.lineNumber !== row.lineNumber;
    const isOther = isHeader || role.test(wordsIn(before)) || isTitle(row);
    const isList = people.length > 0 && ![signed, strange, titles].some((some) => some.has(row)) && !row.isSentence;
    if (isList && message !== 'talk' && (row.isTable || message || !isOther)) {
      if (before) inFront = bothSaid(saidIn(before), { division: divisionNumberIn(before) });
      list.set(row, bothSaid(inFront, inFront.unclear ? { division: above.division } : above));
      continue;
    }
    inFront = {};
    const title = nameTyped(text);
    const isTalk = message ?? (row.isSentence || /\?$|❌/.test(title));
    const known = isTalk ? {} : saidIn(title.replace(/\([^()]*\)/g, ''));
    const said = bothSaid({ division: row.fields.division ?? titles.get(row) }, known);
    // Below "Divisão 1", "Grupo A" is a part of it.
    if (hasDivisions && Number(said.division) && !/\bdiv/i.test(title)) continue;
    hasDivisions ||= said.division !== undefined && /\bdiv/i.test(title);
    const isSaid = (said.status ?? said.division ?? said.unclear) !== undefined;
    if (isSaid) above = said;
    // "Outros:" ends a division, but "26 jogadores" doesn't.
    else if (/:$/.test(title) || row.isAfterGap || statusIn(title) === 'active') above = {};
    // Names that the reader doesn't know can stand behind a title. "Segue a lista:" is no name.
    if (/: *\p{L}/u.test(title) || (!isSaid && (hasKnown(row) || !/[,:.!?]$/.test(title)))) leftOut.push(row);
  }
  return { list, leftOut };
}
