import { emailKey, foldName, foldText } from '../../core/names/text-keys';
import { groupedBy } from '../../core/tools/lists';

interface DescribedPerson {
  readonly displayName: string;
  readonly nickname?: string;
  readonly email?: string;
}

/** The whole name first: families share an address, and some of them a first name. */
const signs: readonly ((person: DescribedPerson) => string)[] = [
  ({ displayName, email }) => `${emailKey(email)} ${foldText(displayName)}`,
  ({ displayName, email }) => emailKey(email) && `${emailKey(email)} ${foldText(displayName).split(' ')[0]}`,
];

/** A line may leave the nickname out; another one tells somebody else. */
const hasNickname = (nickname: string | undefined, { nickname: own = '' }: DescribedPerson): boolean =>
  !nickname || foldName(nickname) === foldName(own);

/**
 * Whom of the people there each line of a typed list means, by name and address together. Everybody is meant by one line
 * only: the next one that says the same is somebody else.
 */
export function peopleMeant<P extends DescribedPerson>(
  lines: readonly DescribedPerson[],
  people: readonly P[],
): (P | undefined)[] {
  const meant = new Map<DescribedPerson, P>();
  const taken = new Set<P>();
  for (const signOf of signs) {
    const alike = groupedBy(people, signOf);
    alike.delete('');
    for (const line of lines) {
      if (meant.has(line)) continue;
      const person = alike.get(signOf(line))?.find((one) => !taken.has(one) && hasNickname(line.nickname, one));
      if (!person) continue;
      meant.set(line, person);
      taken.add(person);
    }
  }
  return lines.map((line) => meant.get(line));
}
