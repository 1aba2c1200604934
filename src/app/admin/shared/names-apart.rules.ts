import { foldText } from '../../core/names/text-keys';
import { groupedBy } from '../../core/tools/lists';

interface NamedPerson {
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
}

/**
 * People as lists for admins call them: beside a name that several have stands what tells its bearer apart, the nickname,
 * else the address, else where they play.
 */
export function namesApart<P extends NamedPerson>(people: readonly P[], whereOf: (person: P) => string): string[] {
  const namesakes = groupedBy(people, ({ displayName }) => foldText(displayName));
  const signs = [({ nickname }: P) => nickname, ({ email }: P) => email, whereOf];
  return people.map((person) => {
    const { displayName } = person;
    const others = (namesakes.get(foldText(displayName)) ?? []).filter((other) => other !== person);
    if (others.length === 0) return displayName;
    const clear = signs.find((signOf) => signOf(person) && others.every((other) => signOf(other) !== signOf(person)));
    const beside = (clear ? [clear] : signs).map((signOf) => signOf(person)).filter(Boolean);
    return beside.length > 0 ? `${displayName} (${beside.join(', ')})` : displayName;
  });
}
