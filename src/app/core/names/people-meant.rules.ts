import { groupedBy } from '../tools/lists';
import { emailKey, foldName, isEmailAddress, personNameKey } from './text-keys';

/** What a line of a list, a form or a request says of somebody. What it leaves out excludes nobody. */
export interface DescribedPerson {
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
}

/** Somebody of the club, by all that it has ever been told of them. */
export interface KnownPerson {
  /** That of their card. */
  readonly id: string;
  /** As people compare them: `personNameKey`, `foldName` and `emailKey` have been there. */
  readonly names: readonly string[];
  readonly nicknames: readonly string[];
  readonly emails: readonly string[];
  readonly hasAccount: boolean;
}

export interface PersonMeant<P> {
  /** Missing for somebody new, and as long as nobody has said which of several it is. */
  readonly person?: P;
  /** Nobody has said yet. */
  readonly isOpen: boolean;
  /** Everybody whom it can be, the likeliest first. */
  readonly among: readonly P[];
  /** By which somebody says who it is. */
  readonly key: string;
}

/** By the key of a line: the id of the person, or `somebodyNew`. */
export type PeopleChosen = ReadonlyMap<string, string>;
export const somebodyNew = '';

function isShortFor(typed: string, whole: string): boolean {
  const words = whole.split(' ');
  return typed
    .replaceAll('.', '')
    .split(' ')
    .every((start) => {
      const place = words.findIndex((word) => word.startsWith(start));
      words.splice(0, place + 1);
      return place >= 0;
    });
}

const doubtful = 0;
const strongest = 7;

/** "ana" is "ana reis" at one address; so is "ana r.", but "ana reis" is not "ana reis filha". */
const mayBeCalled = (typed: string, known: string): boolean =>
  isShortFor(typed, known) || (!known.includes(' ') && isShortFor(known, typed));

/** How much speaks for the person; undefined when nothing does, or when one of the two says otherwise. */
function signsFor(line: Folded, { names, nicknames, emails }: KnownPerson): number | undefined {
  const hasName = names.includes(line.name);
  const hasEmail = emails.includes(line.email);
  const hasNickname = nicknames.includes(line.nickname);
  const isOther =
    (line.email !== '' && emails.length > 0 && !hasEmail) ||
    (line.nickname !== '' && nicknames.length > 0 && !hasNickname);
  if (isOther) return hasName ? doubtful : undefined;
  const isShort = nicknames.includes(line.name) || names.some((name) => mayBeCalled(line.name, name));
  // Who is called otherwise at home may be another one of the family.
  const isOfFamily = hasEmail && isShort && (line.nickname === '' || hasNickname);
  if (hasName || isOfFamily) return Number(hasEmail) * 4 + Number(hasNickname) * 2 + Number(hasName);
  return isShort || names.some((name) => isShortFor(name, line.name)) ? doubtful : undefined;
}

interface Folded {
  readonly name: string;
  readonly nickname: string;
  readonly email: string;
}

const folded = ({ displayName, nickname = '', email }: DescribedPerson): Folded => ({
  name: personNameKey(displayName),
  nickname: foldName(nickname),
  // A broken one says nothing.
  email: isEmailAddress(email ?? '') ? emailKey(email) : '',
});

/** Whether two lines can mean one person: they say one name, and nothing that differs. */
export function maySayTheSame(one: DescribedPerson, other: DescribedPerson): boolean {
  const [a, b] = [folded(one), folded(other)];
  const isSaid = [a.name, a.nickname, a.email].some((part) => part !== '');
  const agrees = (part: 'nickname' | 'email') => a[part] === '' || b[part] === '' || a[part] === b[part];
  return isSaid && a.name === b.name && agrees('nickname') && agrees('email');
}

/** Nobody could tell one from the other by what the club knows. */
const areAlike = (people: readonly KnownPerson[]): boolean =>
  people.length === 1 ||
  (people.every(({ hasAccount }) => !hasAccount) &&
    new Set(people.map(({ names, nicknames, emails }) => JSON.stringify([names, nicknames, emails]))).size === 1);

const firstWord = (name: string): string => name.split(' ', 1)[0]!;

/**
 * Whom of the people there each line means: the one who fits best, where only one does. Where several fit, somebody has to
 * say who it is; also where a line means somebody whom another line means already.
 */
export function peopleMeant<P extends KnownPerson>(
  lines: readonly DescribedPerson[],
  people: readonly P[],
  chosen: PeopleChosen = new Map(),
): PersonMeant<P>[] {
  const byWord = groupedBy(
    people.flatMap((person) =>
      [...new Set([...person.names.map(firstWord), ...person.nicknames])].map((word) => ({ word, person })),
    ),
    ({ word }) => word,
  );
  const times = new Map<string, number>();
  const asked = lines.map((described) => {
    const line = folded(described);
    const said = [line.name, line.nickname, line.email].join('|');
    const time = (times.get(said) ?? 0) + 1;
    times.set(said, time);
    const near = [firstWord(line.name), line.name].flatMap((word) => byWord.get(word) ?? []);
    const found = [...new Set(line.name ? near.map(({ person }) => person) : [])].flatMap((person) => {
      const signs = signsFor(line, person);
      return signs === undefined ? [] : { person, signs };
    });
    return { key: `${said}|${time}`, found: found.sort((a, b) => b.signs - a.signs) };
  });

  const meant = new Map<string, P | undefined>();
  const taken = new Set<P>();
  const take = (key: string, person: P | undefined): void => {
    meant.set(key, person);
    if (person) taken.add(person);
  };
  for (const { key, found } of asked) {
    const id = chosen.get(key);
    const person = found.find((one) => one.person.id === id)?.person;
    if (id === somebodyNew || (person && !taken.has(person))) take(key, person);
  }

  const bestOf = ({ found }: (typeof asked)[number]) => {
    const free = found.filter(({ person, signs }) => signs > doubtful && !taken.has(person));
    const signs = Math.max(doubtful, ...free.map((one) => one.signs));
    return { signs, people: free.filter((one) => one.signs === signs).map(({ person }) => person) };
  };
  // Who says most comes first, and leaves fewer for the others.
  for (let hasSettled = true; hasSettled;) {
    hasSettled = false;
    for (let signs = strongest; signs > doubtful; signs--) {
      for (const line of asked) {
        if (meant.has(line.key)) continue;
        const best = bestOf(line);
        if (best.signs !== signs || !areAlike(best.people)) continue;
        take(line.key, best.people[0]);
        hasSettled = true;
      }
    }
  }

  return asked.map((line) => {
    const person = meant.get(line.key);
    return {
      key: line.key,
      person,
      isOpen: !meant.has(line.key) && line.found.some(({ signs }) => signs > doubtful),
      among: line.found.map((one) => one.person).filter((one) => one === person || !taken.has(one)),
    };
  });
}

/** Whom the club has already of those whom a form describes: the one who fits, else the likeliest of several. */
export function personThere<P extends KnownPerson>(described: DescribedPerson, people: readonly P[]): P | undefined {
  const [meant] = peopleMeant([described], people);
  return meant?.person ?? (meant?.isOpen ? meant.among[0] : undefined);
}
