import { groupedBy } from '../tools/lists';
import { withoutSubstituteMark } from './match-player-name.rules';
import { personIdOf, type KnownPerson } from './person-id.rules';
import { shownName } from './shown-name.rules';
import { foldText } from './text-keys';

/** Somebody in a list, with all by which people know each other. */
export interface ListedName {
  readonly id: string;
  /** As the list calls them: by the nickname, or by the name. */
  readonly called: string;
  readonly name?: string;
  readonly nickname?: string;
  readonly division?: string;
  readonly league?: string;
  /** For lists that admins alone see. */
  readonly email?: string;
  /** When the person came. */
  readonly since?: string;
}

/**
 * What stands beside a name, in brackets, where others are called the same: the first of their name, nickname, division,
 * league and address that nobody else there has. Only whom nothing tells apart has a number, in the order in which they came to their
 * division. Every list and every match has its marks from here, so that one person has one mark.
 */
export function marksOf(people: readonly ListedName[]): ReadonlyMap<string, string> {
  const marks = new Map<string, string>();
  for (const [key, alike] of groupedBy(people, ({ called }) => foldText(called))) {
    if (!key || alike.length < 2) continue;
    const unclear = alike.filter((person) => {
      const sign = signs.find((signOf) => isOwn(signOf, person, alike));
      if (sign) marks.set(person.id, sign(person));
      return !sign;
    });
    const crowds = [...groupedBy(unclear, ({ division = '' }) => division)].filter(([, group]) => group.length > 1);
    for (const [division, group] of crowds) {
      const inOrder = group.sort((a, b) => compare(a.since ?? '', b.since ?? '') || compare(a.id, b.id));
      const place = crowds.length > 1 && division ? `${division}, ` : '';
      inOrder.forEach(({ id }, index) => marks.set(id, `${place}${index + 1}`));
    }
  }
  return marks;
}

type Sign = (person: ListedName) => string;

const signs: readonly Sign[] = [
  ({ called, name }) => beyond(called, shownName(name)),
  ({ called, nickname }) => beyond(called, shownName(nickname)),
  ({ division = '' }) => division.trim(),
  ({ league = '' }) => league.trim(),
  ({ email = '' }) => email.trim(),
];

/** Of "Rui Lobo", whom a list calls "Rui", only "Lobo" is new. */
function beyond(called: string, name: string): string {
  const [first, whole] = [foldText(called), foldText(name)];
  if (first === whole) return '';
  const words = name.split(/\s+/);
  return whole.startsWith(`${first} `) ? words.slice(first.split(' ').length).join(' ') : name;
}

function isOwn(signOf: Sign, person: ListedName, alike: readonly ListedName[]): boolean {
  const sign = foldText(signOf(person));
  return sign !== '' && alike.every((other) => other === person || foldText(signOf(other)) !== sign);
}

interface Listed extends KnownPerson {
  readonly displayName: string;
  readonly nickname?: string;
  readonly createdAt?: string;
}

/** A place in a division as a list names it that shows full names. */
export const listedName = (place: Listed, division?: string): ListedName => ({
  id: personIdOf(place),
  called: place.displayName,
  nickname: place.nickname,
  division,
  since: place.createdAt,
});

const compare = (a: string, b: string): number => (a < b ? -1 : Number(a > b));

export const withMark = (name: string, mark: string | undefined): string => (mark ? `${name} (${mark})` : name);

/** All of a list as it calls them, in its order, each with the mark where there is one. */
export function toldApart(people: readonly ListedName[]): string[] {
  const marks = marksOf(people);
  return people.map(({ id, called }) => withMark(called, marks.get(id)));
}

/** Adds the marks to names that stand in matches and messages: whoever is called something else by now has none there. */
export function nameMarker(people: readonly ListedName[]): (id: string, name: string) => string {
  const marks = marksOf(people);
  const marked = new Map(people.flatMap(({ id, called }) => (marks.has(id) ? [[id, foldText(called)] as const] : [])));
  return (id, name) =>
    marked.get(id) === foldText(withoutSubstituteMark(name)) ? withMark(name, marks.get(id)) : name;
}

export const withoutMark = (name: string): string => name.replace(/(\S)\s+\([^()]*\)\s*$/, '$1');

/** For lists that show the nickname anyway: it isn't said twice. */
export const besideNickname = (called: string, nickname: string | undefined): string =>
  nickname && called.endsWith(` (${nickname})`) ? withoutMark(called) : called;
