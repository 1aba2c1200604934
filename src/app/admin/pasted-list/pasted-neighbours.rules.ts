import { isFirstName } from './first-names';
import { ownerOf, type Person } from './pasted-people.rules';
import type { Row } from './pasted-rows.rules';
import { bothSaid, columnOf, smallWord } from './pasted-words.rules';

/** "rui.costa@ria.test" belongs to Rui Costa. */
function nameInAddress(email: string): string {
  const words = /^([\p{L}-]{2,})[._](\p{L}{3,})@/u.exec(email)?.slice(1) ?? [];
  return isFirstName(words[0] ?? '') ? words.map((word) => word[0]!.toUpperCase() + word.slice(1)).join(' ') : '';
}

/** "Winter Jones wj@ria.test" is a player, although "winter" is a word of titles. */
function withNameBeforeAddress(row: Row): Row {
  const name = row.text.replace(/(?: [–-])?[ ,<(]+\S+@\S+$/, '').replace(/^\P{L}+/u, '');
  const isName =
    /^\p{L}[\p{L}'’-]*( \p{L}[\p{L}'’-]*){0,3}$/u.test(name) &&
    !columnOf(name) &&
    !smallWord.test(name.split(' ').at(-1)!);
  const isPlayer = isName && row.fields.email && !row.isTable && !row.message;
  return isPlayer
    ? { ...row, people: [{ name, email: row.fields.email, isKnown: true, isOdd: true }], fields: {} }
    : row;
}

/** Moves an address to the player whose name it has, or to the one above, as "Divisão: 2". */
function withLinesBelow(rows: readonly Row[]): readonly Row[] {
  const all = [...rows];
  const players = [...rows.keys()].filter((place) => rows[place]!.people.length === 1);
  const aboveOf = (place: number) => players.filter((one) => one < place).at(-1);
  const named = (email = '', among = players): number | undefined => {
    const people = among.map((place) => rows[place]!.people[0]!);
    return among[ownerOf(email, people)];
  };
  const bare = [...rows.keys()].filter((place) => rows[place]!.people.length === 0 && rows[place]!.fields.email);
  const areBelow =
    new Set(bare.map(aboveOf)).size === bare.length &&
    bare.length * 2 > players.length &&
    bare.every((place) => [undefined, aboveOf(place)].includes(named(rows[place]!.fields.email)));
  // Otherwise, an address alone can be that of the club.
  const haveAddresses =
    rows.filter(({ people, fields }) => fields.email ?? people[0]?.email).length * 2 > players.length + bare.length;
  for (const [place, row] of rows.entries()) {
    const { email, division, status } = row.fields;
    if (row.isTable || row.people.length > 0 || !(email ?? division ?? status)) continue;
    const free = players.filter((one) => !all[one]!.people[0]!.email);
    const above = aboveOf(place);
    const owner = named(email, free) ?? (!email || (areBelow && free.includes(above!)) ? above : undefined);
    if (owner !== undefined) {
      const person = all[owner]!.people[0]!;
      const people = [{ ...person, ...bothSaid(row.fields, person), email: email ?? person.email }];
      all[owner] = { ...all[owner]!, people };
      all[place] = { ...row, text: '' };
    } else if (email && haveAddresses && !/\p{L}/u.test(row.text.replace(/\S+@\S+/g, '')))
      all[place] = { ...row, people: [{ name: nameInAddress(email), email }], isTable: true };
  }
  return all.filter(({ text }) => text);
}

/** "PARDO GIL AINHOA" has the surnames first, if most names in capitals do. Spanish names have two of them. */
function withFirstNamesFirst(rows: readonly Row[]): readonly Row[] {
  const isLoud = ({ text }: Row) => !/[\p{Ll};]/u.test(text);
  const isTurned = ({ name }: Person) =>
    /^\p{L}{2}/u.test(name) && !isFirstName(name) && isFirstName(name.split(' ').at(-1)!);
  const turned = (person: Person): Person => {
    const words = person.name.split(' ');
    const count = Math.min(2, words.length - 1);
    return { ...person, name: [...words.slice(count), ...words.slice(0, count)].join(' ') };
  };
  const all = rows.filter(isLoud).flatMap(({ people }) => people);
  const clear = all.filter(isTurned);
  // Names that are typed below don't change those above.
  const areTurned = clear.length > 2 && clear.length * 2 > all.indexOf(clear.at(-1)!) + 1;
  return areTurned ? rows.map((row) => (isLoud(row) ? { ...row, people: row.people.map(turned) } : row)) : rows;
}

const mark = ({ number, remark = '' }: Person) => number ?? /^\(\p{L}+( \p{L}+)?\)$/u.exec(remark)?.[0];

/** "Ana 1" and "Ana 2" are two people, and so are "João Silva (pai)" and "João Silva (filho)". */
function withNamesakes(rows: readonly Row[]): readonly Row[] {
  const marked = rows.flatMap(({ people, message }) => (message ? [] : people.filter(mark)));
  const named = (person: Person, { isBeside }: Row): Person =>
    marked.includes(person) && marked.some((one) => one.name === person.name && mark(one) !== mark(person))
      ? {
          ...person,
          name: `${person.name} ${mark(person)}`,
          division: person.division === person.number && !isBeside ? undefined : person.division,
        }
      : person;
  return rows.map((row) => ({ ...row, people: row.people.map((person) => named(person, row)) }));
}

const initials = (name: string): string => name.replace(/(?<=\p{L})\P{Lu}+|\P{L}/gu, '');
/** A web page has "AR" in place of a photo above "Ana Reis". */
const withoutPhotos = (rows: readonly Row[]): readonly Row[] =>
  rows.filter(({ text }, place) => !/^\p{Lu}{2}$/u.test(text) || initials(rows[place + 1]?.text ?? '') !== text);

/** "Ana e Rui Reis" share a surname, if all others have one, too. */
function withSharedSurnames(rows: readonly Row[]): readonly Row[] {
  const isCouple = ({ people: [one, two] }: Row) =>
    one && /[&+]$/.test(two?.by ?? '') && !one.name.includes(' ') && two!.name.includes(' ');
  const others = rows.filter((row) => !isCouple(row)).flatMap(({ people }) => people);
  if (others.filter(({ name }) => !name.includes(' ')).length * 5 > others.length) return rows;
  return rows.map((row) => {
    const [one, two, ...more] = row.people;
    if (!isCouple(row)) return row;
    return {
      ...row,
      people: [{ ...one!, name: two!.name.replace(/^\S+/, one!.name), email: one!.email ?? two!.email }, two!, ...more],
    };
  });
}

/** Reads the rows again, with what the others say about them. */
export const withNeighbours = (rows: readonly Row[]): readonly Row[] =>
  withNamesakes(
    withSharedSurnames(withFirstNamesFirst(withLinesBelow(withoutPhotos(rows).map(withNameBeforeAddress)))),
  );
