import { groupedBy } from '../tools/lists';
import { emailKey, foldName, isEmailAddress, personNameKey, withoutSpaces } from './text-keys';

/** A person as described in a pasted list, a form or a request. A missing field matches any value. */
export interface DescribedPerson {
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
}

/** A person in the club, with all names and email addresses that the club knows. */
export interface KnownPerson {
  /** The id of their card. */
  readonly id: string;
  /** Normalized by `personNameKey`, `foldName` and `emailKey`. */
  readonly names: readonly string[];
  readonly nicknames: readonly string[];
  readonly emails: readonly string[];
  readonly hasAccount: boolean;
}

export interface PersonMeant<P> {
  /** Missing for a new person, and while `isOpen`. */
  readonly person?: P;
  /** The user has to say who it is: several people fit, the name is short, or an earlier line may mean the same person. */
  readonly isOpen: boolean;
  /** An earlier line may mean the same person. */
  readonly isRepeated: boolean;
  /** All candidates, the likeliest first. */
  readonly among: readonly P[];
  /** The key of this line in `PeopleChosen`. */
  readonly key: string;
}

/** The choices of the user: the key of a line, and the id of a person or `somebodyNew`. */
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

/** Scores below 1. People with them are never chosen automatically. */
const unlikely = 0;
const possible = 0.5;
/** "Ana Reis Lopes" may be Ana Reis, unless another line means her. */
const longer = 0.4;
/** The names differ only in a space. */
const alike = 0.9;
const highest = 7;

/** "ana" and "ana r." match the known name "ana reis"; "ana reis filha" does not. */
const mayBeCalled = (typed: string, known: string): boolean =>
  isShortFor(typed, known) || (!known.includes(' ') && isShortFor(known, typed));

/** How well the person fits; undefined if not at all. */
function scoreOf(line: Folded, { names, nicknames, emails }: KnownPerson): number | undefined {
  const hasName = names.includes(line.name);
  const hasEmail = emails.includes(line.email);
  const hasNickname = nicknames.includes(line.nickname);
  const isAlike = names.some((name) => withoutSpaces(name) === withoutSpaces(line.name));
  const isOther =
    (line.email !== '' && emails.length > 0 && !hasEmail) ||
    (line.nickname !== '' && nicknames.length > 0 && !hasNickname);
  if (isOther) return isAlike ? unlikely : undefined;
  // "Joca" and "Joca Silva" may be João Silva.
  const isNickname = nicknames.some(
    (nickname) =>
      nickname === line.name ||
      names.some((name) =>
        isShortFor(
          line.name,
          name.replace(/^\S+/, () => nickname),
        ),
      ),
  );
  const isShort = isAlike || isNickname || names.some((name) => mayBeCalled(line.name, name));
  // Families share an address: a different nickname may mean another member.
  const isOfFamily = hasEmail && isShort && (line.nickname === '' || hasNickname);
  if (hasName || isOfFamily) return Number(hasEmail) * 4 + Number(hasNickname) * 2 + Number(hasName);
  if (isShort) return isAlike ? alike : possible;
  return names.some((name) => isShortFor(name, line.name)) ? longer : undefined;
}

interface Folded {
  readonly name: string;
  readonly nickname: string;
  readonly email: string;
}

const folded = ({ displayName, nickname = '', email }: DescribedPerson): Folded => ({
  name: personNameKey(displayName),
  nickname: foldName(nickname),
  // Ignores an invalid address.
  email: isEmailAddress(email ?? '') ? emailKey(email) : '',
});

/** Whether two lines with the same name can mean the same person: nickname and address do not contradict. */
const maySayTheSame = (a: Folded, b: Folded): boolean =>
  (['nickname', 'email'] as const).every((part) => a[part] === '' || b[part] === '' || a[part] === b[part]);

/** Whether it makes no difference who is chosen: the club knows the same about all of them, and none has an account. */
const areAlike = (people: readonly KnownPerson[]): boolean =>
  people.length === 1 ||
  (people.every(({ hasAccount }) => !hasAccount) &&
    new Set(people.map(({ names, nicknames, emails }) => JSON.stringify([names, nicknames, emails]))).size === 1);

const firstWord = (name: string): string => name.split(' ', 1)[0]!;

/**
 * Finds the person whom each line means: the one who fits best. The user has to choose if several fit equally well, or
 * if another line already means that person.
 */
export function peopleMeant<P extends KnownPerson>(
  lines: readonly DescribedPerson[],
  people: readonly P[],
  chosen: PeopleChosen = new Map(),
): PersonMeant<P>[] {
  const byWord = groupedBy(
    people.flatMap((person) =>
      [
        ...new Set([...person.names.flatMap((name) => [firstWord(name), withoutSpaces(name)]), ...person.nicknames]),
      ].map((word) => ({ word, person })),
    ),
    ({ word }) => word,
  );
  const times = new Map<string, number>();
  const earlier = new Map<string, Folded[]>();
  const asked = lines.map((described) => {
    const line = folded(described);
    const whole = withoutSpaces(line.name);
    const namesakes = earlier.get(whole) ?? [];
    earlier.set(whole, [...namesakes, line]);
    const isRepeated = line.name !== '' && namesakes.some((other) => maySayTheSame(line, other));
    const said = [line.name, line.nickname, line.email].join('|');
    const time = (times.get(said) ?? 0) + 1;
    times.set(said, time);
    const near = [firstWord(line.name), line.name, whole].flatMap((word) => byWord.get(word) ?? []);
    const found = [...new Set(line.name ? near.map(({ person }) => person) : [])].flatMap((person) => {
      const score = scoreOf(line, person);
      return score === undefined ? [] : { person, score };
    });
    // The key contains the candidates: if another admin adds one, the user has to choose again.
    const key = [said, time, ...found.map(({ person }) => person.id)].join('|');
    return { key, isRepeated, found: found.sort((a, b) => b.score - a.score) };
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
    const free = found.filter(({ person, score }) => score > possible && !taken.has(person));
    const score = Math.max(unlikely, ...free.map((one) => one.score));
    return { score, people: free.filter((one) => one.score === score).map(({ person }) => person) };
  };
  // Lines with the highest score choose first, which leaves fewer candidates for the others.
  for (let hasSettled = true; hasSettled;) {
    hasSettled = false;
    for (let score = highest; score > unlikely; score--) {
      for (const line of asked) {
        if (meant.has(line.key)) continue;
        const best = bestOf(line);
        if (best.score !== score || !areAlike(best.people)) continue;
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
      isOpen:
        !meant.has(line.key) &&
        (line.isRepeated || line.found.some(({ person, score }) => score >= (taken.has(person) ? possible : longer))),
      isRepeated: line.isRepeated,
      among: line.found.map((one) => one.person).filter((one) => one === person || !taken.has(one)),
    };
  });
}

/** The known person who fits a description, or the likeliest of several. */
export function personThere<P extends KnownPerson>(described: DescribedPerson, people: readonly P[]): P | undefined {
  const likeliest = peopleMeant([described], people)[0]?.among[0];
  return likeliest && (scoreOf(folded(described), likeliest) ?? unlikely) > possible ? likeliest : undefined;
}
