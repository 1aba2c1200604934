import { foldText } from '../../core/names/text-keys';
import { inside, type Part } from './pasted-parts.rules';
import { bothSaid, isNotActive, isListWord, saidIn, type Column, type Said } from './pasted-words.rules';

/** A person in a text, and what the text says about them. */
export interface Person extends Said {
  readonly name: string;
  readonly nickname?: string;
  readonly email?: string;
  /** A number behind the name, which can also belong to it, as in "Ana 2". */
  readonly number?: string;
  /** What stands behind the name, such as "(pai)". */
  readonly remark?: string;
  /** What stands in front of the name: its column, a separator, or both. */
  readonly by?: string;
  /** Whether the name is usual, or in a column of names. */
  readonly isKnown?: boolean;
  /** Whether the name may have another part. */
  readonly isOdd?: boolean;
}

/** What a line has. */
export interface Found {
  readonly people: readonly Person[];
  /** What stands in front of the people, such as "Divisão 1". */
  readonly before: string;
  /** What a line without a name says about the person above, such as an address. */
  readonly fields: Partial<Person>;
  /** Whether the people are only a part of a sentence. */
  readonly isSentence?: boolean;
}

/** Which name has most in common with an address: "joana@ria.test" belongs to Joana and not to Ana. */
export function ownerOf(email: string, people: readonly { readonly name: string }[]): number {
  const [user = ''] = foldText(email).split('@');
  const isIn = (word: string) => user.includes(word);
  const common = people.map(({ name }) => foldText(name).split(/[ -]/).filter(isIn).join('').length);
  return common.indexOf(Math.max(3, ...common));
}

/** What a part says about a person. */
function saidBy({ by, text }: Part, column: Column | undefined): Partial<Person> {
  if (by.endsWith('"')) return { nickname: text };
  const said = saidIn(text);
  switch (column) {
    case 'other':
      return {};
    case 'nickname':
      return { nickname: text };
    case 'status':
      return said.unclear ? said : { status: text };
    case 'note':
      return isNotActive(text) && /\S{4}/.test(text) ? { status: text } : {};
    case 'division':
      return said.status || said.unclear ? said : { division: text };
    default:
      return /^\d+$/.test(text) ? {} : said;
  }
}

/** A person in a line, with the parts that are about them. */
interface Entry {
  readonly first: Part;
  name: string;
  isKnown: boolean;
  readonly emails: string[];
  readonly parts: Part[];
}

type ColumnOf = (part: Part) => Column | undefined;

/** The people in a line, each with the parts that are about them, and what stands in front of them. */
function entriesIn(parts: readonly Part[], columnOf: ColumnOf) {
  const entries: Entry[] = [];
  const before: Part[] = [];
  const addresses: { readonly email: string; readonly place: number }[] = [];

  /** Unusual names are people where the list has people, and between others. */
  const isPerson = (part: Part, next?: Part): boolean => {
    const { by, name } = part;
    const column = columnOf(part);
    if (!name || (column && column !== 'name')) return false;
    const isFirst = entries.length === 0;
    // "Bajas: Luis Cano"
    const isLabel = isFirst && !part.column && !(name.isKnown && !isListWord(name.name));
    if (isLabel && (next?.by.endsWith(':') || next?.by.endsWith(inside))) return false;
    // "Mota, Xica" may be two people.
    const isShort = !/ /.test(`${entries[0]?.name}${name.name}`);
    const isBetween =
      /[/&+]$/.test(by) ||
      (by.endsWith(':') && isFirst) ||
      (by.endsWith(',') && (before.length + entries.length > 1 || isShort));
    const isNamed = isFirst || by.endsWith(inside) || (name.name.includes(' ') && !/["(-]$/.test(by));
    return column === 'name' || isBetween || (name.isKnown && isNamed);
  };

  for (const [place, part] of parts.entries()) {
    const { text, name } = part;
    const last = entries.at(-1);
    const column = columnOf(part);
    const next = parts[place + 1];
    if (/\S@/.test(text) && column !== 'other') {
      for (const email of text.match(/[^\s<]+@[^\s,;/<>]*/g) ?? [])
        addresses.push({ email, place: entries.length - 1 });
    } else if (column === 'given' && name && last) {
      last.name = `${name.name} ${last.name}`;
      last.isKnown = true;
    } else if (column === 'surname' && last) last.name += ` ${name?.name ?? text}`;
    else if (isPerson(part, next)) {
      const surnames = before.filter((one) => columnOf(one) === 'surname');
      const words = [name!.name, ...surnames.map((one) => one.name?.name ?? one.text.replace(/^\P{L}+/u, ''))];
      for (const one of surnames) before.splice(before.indexOf(one), 1);
      entries.push({ first: part, name: words.join(' '), isKnown: name!.isKnown, emails: [], parts: [] });
    } else if (last) last.parts.push(part);
    // "1ª: Ana" names a division, and "1ª Ana" a place.
    else if (part.column || /(?!ª)\p{L}/u.test(text) || (text.includes('ª') && /[:-]$/.test(next?.by ?? '')))
      before.push(part);
  }
  // "Marta, afinal o Pedro também joga" is about Pedro.
  if (entries[1]?.first.by.endsWith(inside) && entries[0]!.parts[0]?.by === ',' && !entries[0]!.name.includes(' '))
    before.push(...entries.shift()!.parts);
  for (const [index, { email, place }] of addresses.entries()) {
    const named = ownerOf(email, entries);
    const owner = named >= 0 ? named : addresses.length === entries.length ? index : Math.max(place, 0);
    entries[owner]?.emails.push(email);
  }
  return { entries, before, email: addresses[0]?.email };
}

/** Reads a line, if it is known what stands in each column and behind each separator. */
export function peopleIn(parts: readonly Part[], columns: ReadonlyMap<string, Column>): Found {
  const columnOf: ColumnOf = (part) => part.column ?? columns.get(part.by);
  const { entries, before, email } = entriesIn(parts, columnOf);
  const saidOf = (all: readonly Part[]): Partial<Person> =>
    all
      .map((part) => saidBy(part, columnOf(part)))
      .reduce((one, two) => ({ ...bothSaid(one, two), nickname: one.nickname ?? two.nickname }), {});
  // The cells of a table count for all people in their row.
  const cells = [...before, ...entries.flatMap((entry) => entry.parts)].filter(({ column }) => column);
  const people = entries.map(({ first, name, isKnown, emails, parts: own }): Person => {
    // "Nando (Fernando Lopes)"
    const full = own.find((part) => part.by.endsWith('(') && part.name?.isKnown && part.name.name.includes(' '))?.name;
    const isNickname = full && !name.includes(' ');
    return {
      ...{ name: isNickname ? full.name : name, by: first.by, isKnown, isOdd: first.name!.isOdd, email: emails[0] },
      number: own.find(({ text }) => /^\d+$/.test(text))?.text,
      remark: own.map(({ by, text }) => (by.endsWith('(') ? `(${text})` : text)).join(' '),
      ...saidOf([...own, ...cells]),
      ...(emails[1] && { unclear: emails.slice(1).join(', ') }),
      ...(isNickname && { nickname: name }),
    };
  });
  const label = parts.some(({ column }) => column) ? '' : before.map(({ text }) => text).join(' ');
  const isSentence = people[0]?.by?.endsWith(inside) === true && label !== '';
  // "Ana e Rui - 2ª"
  const told = bothSaid(isSentence ? saidIn(label) : {}, { division: people.at(-1)?.division });
  return {
    before: label,
    isSentence,
    people: people.map((person) => ({ ...person, ...bothSaid(person, told) })),
    fields: people.length > 0 ? {} : { email, ...saidOf(cells) },
  };
}
