import { foldText, nameTyped } from '../../core/names/text-keys';
import { isFirstName } from './first-names';
import { withNeighbours } from './pasted-neighbours.rules';
import type { Person } from './pasted-people.rules';
import { rowsOf, type Row } from './pasted-rows.rules';
import { greetingsIn, hasKnown, listIn } from './pasted-titles.rules';
import { bothSaid, saidIn, statusIn, writer, type Said } from './pasted-words.rules';

export interface PastedLine extends Person {
  /** The place of the line in the text, from 1. Empty lines count, too. */
  readonly lineNumber: number;
  /** Whether the status is that of a title above. */
  readonly isTitled: boolean;
  readonly row: Row;
}

/** The player whom a later line is about, as in "Falta pagar: Rui". In "Suplentes: Rui", that can be another Rui. */
function knownIn(players: readonly PastedLine[], person: Person, row: Row): PastedLine | undefined {
  const isTitled = saidIn(row.before).division ?? statusIn(row.before) === 'substitute';
  const isAbout = (row.before && !isTitled) || row.message || / /.test(person.remark ?? '');
  const key = foldText(person.name);
  const isSame = ({ name }: Person) => foldText(key.includes(' ') ? name : name.split(' ')[0]!) === key;
  const known = isAbout && !row.isTable ? players.filter(isSame) : [];
  return known.length === 1 ? known[0] : undefined;
}

/** Lists beside each other follow one after the other. */
function inOrder(one: PastedLine, other: PastedLine): number {
  const listOf = ({ row, by = '' }: PastedLine) => (row.isBeside ? Number.parseInt(by, 10) : 0);
  const isSame = one.row.section === other.row.section;
  return (isSame && listOf(one) - listOf(other)) || one.lineNumber - other.lineNumber;
}

/** Removes people who come again with the same address, or in a list that was copied and grows. */
function withoutRepeats(players: readonly PastedLine[]): readonly PastedLine[] {
  const keys = players.map(({ name, nickname = '', division = '' }) => foldText(`${name} ${nickname} ${division}`));
  const names = [...new Set(keys)];
  const copy = keys.slice(-names.length);
  const isNext = (key: string, place: number) => key === copy[0] || key === copy[copy.indexOf(keys[place - 1]!) + 1];
  const areCopies = names.length > 2 && players.length > names.length * 1.5 && keys.every(isNext);
  return players.filter(({ email }, place) => {
    const first = keys.indexOf(keys[place]!);
    return first === place || !(email ? email === players[first]!.email : areCopies);
  });
}

/** What a row is called where it is left out: the sender of a message, or all of it. */
const titleOf = ({ text, message, isTable }: Row): string =>
  nameTyped(message && !isTable ? text.replace(/ - .*/, '') : text);

/** The players of the list, and of the sentences around it. */
function playersIn(rows: readonly Row[], list: ReadonlyMap<Row, Said>) {
  const sentences = rows.filter((row) => row.isSentence && !row.message);
  const countIn = (some: readonly Row[]) => some.flatMap(({ people }) => people).length;
  // A message can consist of sentences alone. Otherwise, they are about players whom the list names.
  const areList = countIn(sentences) * 2 >= countIn([...list.keys()]);
  const players: PastedLine[] = [];
  const others: { readonly row: Row; readonly name: string }[] = [];
  for (const row of [...list.keys(), ...sentences])
    for (const person of row.people) {
      const known = knownIn(players, person, row);
      const isPlaced = person.status || (row.isTable && !row.isBeside && person.division);
      const said = bothSaid(person, isPlaced ? {} : (list.get(row) ?? {}));
      if (known) {
        players[players.indexOf(known)] = { ...known, ...bothSaid(person, known) };
        // "Rui (irmão da Ana)" can be another Rui.
        if (list.has(row) && !row.message && !row.before) others.push({ row, name: titleOf(row) });
      } else if (list.has(row) || areList)
        players.push({ ...person, ...said, lineNumber: row.lineNumber, row, isTitled: !person.status });
      else others.push({ row, name: person.name });
    }
  return { players, others };
}

/** The writer of "Ana, Rui e eu", whose name is in the signature. */
function writerIn(
  rows: readonly Row[],
  signed: ReadonlySet<Row>,
  players: readonly PastedLine[],
): readonly PastedLine[] {
  const end = Math.max(...players.map(({ row }) => rows.indexOf(row)));
  const row = [...signed].filter((one) => hasKnown(one) && rows.indexOf(one) > end).at(-1);
  const isPlayer = rows.some(({ text }) => writer.test(text)) && !rows.some(({ message }) => message);
  const self = isPlayer ? row?.people.at(-1) : undefined;
  const isNew = self && !knownIn(players, { ...self, remark: ' ' }, row!);
  return isNew ? [{ ...self, lineNumber: row!.lineNumber, row: row!, isTitled: false }] : [];
}

function read(text: string, hasSeveral: boolean) {
  const { rows: own, unused } = rowsOf(text, hasSeveral);
  const rows = withNeighbours(own);
  const signed = greetingsIn(rows);
  const { list, leftOut } = listIn(rows, signed);
  const { players: found, others } = playersIn(rows, list);
  const players = [...found, ...writerIn(rows, signed, found)];
  const hasPlayer = (row: Row) => players.some((player) => player.row === row);
  const shown = foldText(
    [...players.flatMap(({ name, nickname = '' }) => [name, nickname]), ...others.map(({ name }) => name)].join(' '),
  );
  // The sender of a message can be in the list, too.
  const isShown = (row: Row) => hasPlayer(row) || (row.message && shown.includes(foldText(titleOf(row))));
  const out = new Map(leftOut.filter((row) => !isShown(row)).map((row) => [row, titleOf(row)]));
  for (const { row, name } of others) out.set(row, name);
  // Other names, as in "PS Harry Dunn is also in division 1"
  for (const row of rows.filter((one) => !signed.has(one) && !out.has(one)))
    for (const [words] of row.text.matchAll(/\p{Lu}\p{L}+(?!\S*@)(?: \p{Lu}\p{L}+)*/gu)) {
      const isBetween = hasPlayer(row) && !row.isTable && words.includes(' ');
      const first = words.split(' ').find(isFirstName) ?? (isBetween ? words : undefined);
      if (first && !shown.includes(foldText(first))) out.set(row, words.slice(words.indexOf(first)));
    }
  // "Gil, Ana" may be one player. "Ana, Rui" are two, unless the others have surnames.
  const haveSurnames = players.some(({ name }) => name.includes(' '));
  const isUnclear = ({ isTable, people: [one, two, three] }: Row) =>
    two &&
    !three &&
    !isTable &&
    /^(\d|\d?,)$/.test(two.by ?? '') &&
    !one!.name.includes(' ') &&
    (!one!.isKnown || !two.isKnown || two.email !== undefined || (haveSurnames && !two.name.includes(' ')));
  return {
    players: withoutRepeats(players.sort(inOrder)),
    ignored: [...new Set([...unused, ...out.values()])],
    leftOut: [...out.keys()]
      .filter((row) => !hasPlayer(row))
      .map((row) => ({ lineNumber: row.lineNumber, title: titleOf(row) })),
    unclear: rows
      .filter(isUnclear)
      .map(({ lineNumber, people }) => ({ lineNumber, names: people.map(({ name }) => name) })),
  };
}

const last = new Map<boolean, { readonly text: string; readonly read: ReturnType<typeof read> }>();

/** Reads a list, but each text only once. `hasSeveral` reads several players from a line of more than five cells. */
export function readPasted(text: string, hasSeveral = false): ReturnType<typeof read> {
  if (last.get(hasSeveral)?.text !== text) last.set(hasSeveral, { text, read: read(text, hasSeveral) });
  return last.get(hasSeveral)!.read;
}
