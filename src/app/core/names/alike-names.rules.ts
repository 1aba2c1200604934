import { groupedBy } from '../tools/lists';
import { personIdOf, type KnownPerson } from './person-id.rules';
import { foldText } from './text-keys';

export interface ListedName {
  readonly id: string;
  readonly name: string;
  readonly nickname?: string;
  /** When the person came. */
  readonly since?: string;
}

/**
 * What stands beside a name, in brackets, where others in the list are called the same: the nickname, else a number in the
 * order in which they came. Names that say it all have no mark.
 */
export function marksOf(people: readonly ListedName[]): ReadonlyMap<string, string> {
  const marks = new Map<string, string>();
  for (const [key, alike] of groupedBy(people, ({ name }) => foldText(name))) {
    if (!key || alike.length < 2) continue;
    const inOrder = [...alike].sort((a, b) => compare(a.since ?? '', b.since ?? '') || compare(a.id, b.id));
    const nicknames = groupedBy(alike, ({ nickname = '' }) => foldText(nickname));
    inOrder.forEach(({ id, nickname = '' }, place) => {
      const says = foldText(nickname);
      const isOwn = says !== '' && says !== key && nicknames.get(says)?.length === 1;
      marks.set(id, isOwn ? nickname.trim() : String(place + 1));
    });
  }
  return marks;
}

interface Listed extends KnownPerson {
  readonly displayName: string;
  readonly nickname?: string;
  readonly createdAt?: string;
}

/** The same for the people of a division, by their ids. */
export const marksIn = (members: readonly Listed[]): ReadonlyMap<string, string> =>
  marksOf(
    members.map((member) => ({
      id: personIdOf(member),
      name: member.displayName,
      nickname: member.nickname,
      since: member.createdAt,
    })),
  );

const compare = (a: string, b: string): number => (a < b ? -1 : Number(a > b));

export const withMark = (name: string, mark: string | undefined): string => (mark ? `${name} (${mark})` : name);
