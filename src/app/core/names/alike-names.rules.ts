import { groupedBy } from '../tools/lists';
import { withoutSubstituteMark } from './match-player-name.rules';
import { personIdOf, type KnownPerson } from './person-id.rules';
import { shownName } from './shown-name.rules';
import { foldText, personNameKey } from './text-keys';

/** A person in a list, with everything that can distinguish them from others of the same name. */
export interface ListedName {
  readonly id: string;
  /** The name in the list: the nickname or the full name. */
  readonly called: string;
  readonly name?: string;
  readonly nickname?: string;
  readonly division?: string;
  readonly league?: string;
  /** The email address. Set it only in lists that admins see. */
  readonly email?: string;
  /** When the person joined. */
  readonly since?: string;
}

/**
 * Finds the people in a list who share a name. Returns, by their ids, the text in brackets after the name: the first of
 * full name, nickname, division, league and email address that is unique among them, or else a number in the order of
 * joining. Numbers count within a division, so that a player usually has the same one in the lists of the division and
 * of the league.
 */
export function marksOf(people: readonly ListedName[]): ReadonlyMap<string, string> {
  const marks = new Map<string, string>();
  for (const [key, alike] of groupedBy(people, ({ called }) => personNameKey(called))) {
    if (!key || alike.length < 2) continue;
    const unmarked = alike.filter((person) => {
      const trait = traits.find((traitOf) => isUnique(traitOf, person, alike));
      if (trait) marks.set(person.id, trait(person));
      return !trait;
    });
    const numbered = [...groupedBy(unmarked, ({ division = '' }) => division)].filter(([, group]) => group.length > 1);
    for (const [division, group] of numbered) {
      const inOrder = group.sort((a, b) => compare(a.since ?? '', b.since ?? '') || compare(a.id, b.id));
      const place = numbered.length > 1 && division ? `${division}, ` : '';
      inOrder.forEach(({ id }, index) => marks.set(id, `${place}${index + 1}`));
    }
  }
  return marks;
}

type Trait = (person: ListedName) => string;

const traits: readonly Trait[] = [
  ({ called, name }) => restOfName(called, shownName(name)),
  ({ called, nickname }) => restOfName(called, shownName(nickname)),
  ({ division = '' }) => division.trim(),
  ({ league = '' }) => league.trim(),
  ({ email = '' }) => email.trim(),
];

/**
 * The part of `name` that the list does not show: "Lobo" for "Rui Lobo" in a list with "Rui", and "Joca" for "Rui (Joca)".
 */
function restOfName(called: string, name: string): string {
  const [first, whole] = [foldText(called), foldText(name)];
  if (first === whole) return '';
  const words = name.split(/\s+/);
  if (!whole.startsWith(`${first} `)) return name;
  return words
    .slice(first.split(' ').length)
    .join(' ')
    .replace(/^\((.*)\)$/, '$1');
}

function isUnique(traitOf: Trait, person: ListedName, alike: readonly ListedName[]): boolean {
  const trait = foldText(traitOf(person));
  return trait !== '' && alike.every((other) => other === person || foldText(traitOf(other)) !== trait);
}

interface Listed extends KnownPerson {
  readonly displayName: string;
  readonly nickname?: string;
  readonly createdAt?: string;
}

/** Describes a place for `marksOf`, for lists that show full names. */
export const listedName = (place: Listed, division?: string): ListedName => ({
  id: personIdOf(place),
  called: place.displayName,
  nickname: place.nickname,
  division,
  since: place.createdAt,
});

const compare = (a: string, b: string): number => (a < b ? -1 : Number(a > b));

export const withMark = (name: string, mark: string | undefined): string => (mark ? `${name} (${mark})` : name);

/** Returns the names of a list. Names that several people share get a mark in brackets, see `marksOf`. */
export function toldApart(people: readonly ListedName[]): string[] {
  const marks = marksOf(people);
  return people.map(({ id, called }) => withMark(called, marks.get(id)));
}

/** Adds the season to the names of divisions that have the same name in several seasons: "Divisão 1 (Época 2)". */
export function divisionsToldApart<T extends { readonly name: string; readonly season?: string }>(
  divisions: readonly T[],
): T[] {
  const alike = groupedBy(divisions, ({ name }) => foldText(name));
  return divisions.map((division) => {
    const { name, season } = division;
    const isShared = alike.get(foldText(name))?.some((other) => other.season && other.season !== season);
    return isShared ? { ...division, name: withMark(name, season) } : division;
  });
}

/**
 * Returns a function that adds a person's mark to their name in a match or message. A name that they no longer have
 * stays without a mark.
 */
export function nameMarker(people: readonly ListedName[]): (id: string, name: string) => string {
  const marks = marksOf(people);
  const marked = new Map(people.flatMap(({ id, called }) => (marks.has(id) ? [[id, foldText(called)] as const] : [])));
  return (id, name) =>
    marked.get(id) === foldText(withoutSubstituteMark(name)) ? withMark(name, marks.get(id)) : name;
}

export const withoutMark = (name: string): string => name.replace(/(\S)\s+\([^()]*\)\s*$/, '$1');

/** For lists that show the nickname separately: removes a mark that repeats it. */
export const besideNickname = (called: string, nickname: string | undefined): string =>
  nickname && called.endsWith(` (${nickname})`) ? withoutMark(called) : called;
